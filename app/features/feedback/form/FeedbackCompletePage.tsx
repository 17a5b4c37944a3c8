import { SubmitType } from '../../../../shared/records/feedback'
import { packageText } from '../../../core/texts/packageTexts'
import { PillButton } from '../../../ui/buttons'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import sent from '../../../ui/pictures/plan-complete.svg'
import styles from './FeedbackCompletePage.module.css'
import { type FeedbackCompleteViewModel, goBackToSopHome } from './FeedbackCompleteViewModel'

/** The report has arrived. */
export function FeedbackCompletePage({ viewModel }: { viewModel: FeedbackCompleteViewModel }) {
  const isBug = viewModel.kind === SubmitType.bug
  return (
    <LoadStatePageScaffold
      title={packageText('mx_sop', isBug ? 'sopReportBug' : 'sopSuggestionFeedback')}
      onBack={goBackToSopHome}
    >
      <div className={styles.thanks}>
        <img src={sent} alt="" width={88} height={88} />
        <h2 className="medium17_333333">{packageText('mx_sop', 'sopSubmitSuccess')}</h2>
        <p className="regular14_666666">
          {packageText('mx_sop', isBug ? 'sopThanksReport' : 'sopSuggestThanks')}
        </p>
      </div>
      <PillButton className={styles.done} onTap={goBackToSopHome}>
        {packageText('mx_sop', 'sopComplete')}
      </PillButton>
    </LoadStatePageScaffold>
  )
}
