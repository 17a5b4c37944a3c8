import { SubmitType } from '../../../../shared/records/feedback'
import { packageText } from '../../../core/texts/packageTexts'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { SwipedPages, TabBar } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import { RecordsEntry } from '../RecordsEntry'
import { checkFeedbackReplyRemind } from '../replyRemind'
import styles from './BugFeedbackPage.module.css'
import type { BugFeedbackViewModel } from './BugFeedbackViewModel'
import { SopTabPage } from './SopTabPage'

export function BugFeedbackPage({ viewModel }: { viewModel: BugFeedbackViewModel }) {
  const kind = useObservable(viewModel.kind)
  const names = [packageText('mx_sop', 'sopReportBug'), packageText('mx_sop', 'sopSubmitSuggest')]
  const kindOf = (name: string) => SubmitType.members[names.indexOf(name)] ?? SubmitType.bug
  return (
    <LoadStatePageScaffold
      title={packageText('mx_sop', 'sopBugAndSuggests')}
      onBack={() => void viewModel.leave()}
      actions={<RecordsEntry className="medium15_999999" onBack={checkFeedbackReplyRemind} />}
    >
      <div className={styles.tabs}>
        <TabBar
          tabs={names}
          chosen={names[kind.position] ?? ''}
          onChoose={(name) => viewModel.show(kindOf(name))}
          indicator={null}
        />
      </div>
      <SwipedPages
        tabs={SubmitType.members}
        chosen={kind}
        onChoose={(kind) => viewModel.show(kind)}
        onPeek={(kind) => viewModel.begin(kind)}
      >
        {(kind) => {
          const form = viewModel.formOf(kind)
          return form && <SopTabPage viewModel={form} />
        }}
      </SwipedPages>
    </LoadStatePageScaffold>
  )
}
