import { LoadStatePageScaffold } from '../../../../ui/LoadStatePageScaffold'
import { useObservable } from '../../../../ui/useObservable'
import { AnalysisCateDetailPage } from './AnalysisCateDetailPage'
import { AnalysisCateDetailViewModel } from './AnalysisCateDetailViewModel'
import { AnalysisCatePage } from './AnalysisCatePage'
import { AnalysisCateViewModel } from './AnalysisCateViewModel'
import { AnalysisIntroPage } from './AnalysisIntroPage'
import { AnalysisIntroViewModel } from './AnalysisIntroViewModel'
import type { AnalysisStepViewModel } from './AnalysisStepViewModel'
import { AnalysisSuggestPage } from './AnalysisSuggestPage'
import { AnalysisSuggestViewModel } from './AnalysisSuggestViewModel'
import styles from './ReportAnalysisPager.module.css'
import type { ReportAnalysisViewModel } from './ReportAnalysisViewModel'

/** One page of the report at a time. The next one fades in over it: a second tap was still meant for the last one. */
export function ReportAnalysisPager({ viewModel }: { viewModel: ReportAnalysisViewModel }) {
  const shown = useObservable(viewModel.shown)
  if (shown.length === 0)
    return (
      <LoadStatePageScaffold title="AI月报" titleView={false} background="white">
        {null}
      </LoadStatePageScaffold>
    )
  return (
    <div className={styles.pager}>
      {shown.map((step) => (
        <div key={viewModel.steps.indexOf(step)} inert={shown.length > 1}>
          <StepPage step={step} />
        </div>
      ))}
    </div>
  )
}

function StepPage({ step }: { step: AnalysisStepViewModel }) {
  if (step instanceof AnalysisIntroViewModel) return <AnalysisIntroPage viewModel={step} />
  if (step instanceof AnalysisCateViewModel) return <AnalysisCatePage viewModel={step} />
  if (step instanceof AnalysisCateDetailViewModel) return <AnalysisCateDetailPage viewModel={step} />
  return step instanceof AnalysisSuggestViewModel && <AnalysisSuggestPage viewModel={step} />
}
