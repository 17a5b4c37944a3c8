import { appRouter } from '../../../core/router'
import { packageText } from '../../../core/texts/packageTexts'
import bug from '../../../ui/icons/bug-blue.svg'
import question from '../../../ui/icons/question.svg'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { LoadFailedNotice } from '../../../ui/PictureNotice'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { RecordsEntry } from '../RecordsEntry'
import { FaqTabsView } from './FaqTabsView'
import styles from './SopHomePage.module.css'
import type { SopHomeViewModel } from './SopHomeViewModel'

/** Answers for who is stuck, and the way to the makers. */
export function SopHomePage({ viewModel }: { viewModel: SopHomeViewModel }) {
  useObservable(viewModel)
  const { chosen, loadState } = viewModel
  return (
    <LoadStatePageScaffold
      title={packageText('mx_sop', 'sopReportAndHelp')}
      actions={<RecordsEntry className={styles.records} />}
    >
      <section className={styles.card}>
        <h2 className="medium15_333333">
          <img src={question} alt="" width={20} height={20} />
          {packageText('mx_sop', 'sopGeussYouWant')}
        </h2>
        {chosen.valueOrNull && <FaqTabsView viewModel={viewModel} chosen={chosen.value} />}
        {loadState.value === 'error' && <LoadFailedNotice onRetry={() => viewModel.load()} />}
      </section>
      <footer className={styles.bar}>
        <TapGuard onTap={() => void appRouter().push('/sop_home/sop_bug_main')}>
          <img src={bug} alt="" width={20} height={20} />
          {packageText('mx_sop', 'sopBugAndSuggests')}
        </TapGuard>
      </footer>
    </LoadStatePageScaffold>
  )
}
