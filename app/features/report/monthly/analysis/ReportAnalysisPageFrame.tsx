import type { ReactNode } from 'react'
import { TapGuard } from '../../../../ui/TapGuard'
import { AnalyzeReportPageTrack } from '../AnalyzeReportPageTrack'
import type { AnalysisStepViewModel } from './AnalysisStepViewModel'
import { FadeInItem } from './AnimatedSlideInItem'
import styles from './ReportAnalysisPageFrame.module.css'

interface Props {
  viewModel: AnalysisStepViewModel
  children: ReactNode
}

export function ReportAnalysisPageFrame({ viewModel: { kind }, children }: Props) {
  const background = kind === AnalyzeReportPageTrack.intro ? 'white' : undefined
  return (
    <main className={styles.page} style={{ background }} aria-label={kind.label}>
      {children}
    </main>
  )
}

/** A page that leads on by a tap at its lower end. */
export function ContinuedPageFrame({ viewModel, children }: Props) {
  return (
    <ReportAnalysisPageFrame viewModel={viewModel}>
      <div ref={viewModel.column} className={styles.column}>
        {children}
      </div>
      <FadeInItem by={viewModel.finished}>
        <TapGuard className={styles.next} onTap={() => viewModel.guardedTap(viewModel.onNext)}>
          点击底部继续分析
        </TapGuard>
      </FadeInItem>
    </ReportAnalysisPageFrame>
  )
}
