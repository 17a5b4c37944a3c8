import { appRouter } from '../../../../core/router'
import { PrimaryButton, RoundBackButton } from '../../../../ui/buttons'
import home from '../../../../ui/icons/tab-home.svg'
import { ThinDivider } from '../../../../ui/marks'
import { TapGuard } from '../../../../ui/TapGuard'
import { openReportShareDialog } from '../ReportAnalysisShareDialog'
import { openReportAction } from '../reportRequests'
import styles from './AnalysisSuggestPage.module.css'
import type { AnalysisSuggestViewModel } from './AnalysisSuggestViewModel'
import { AnimatedSlideInItem, FadeInItem } from './AnimatedSlideInItem'
import { ReportAnalysisPageFrame } from './ReportAnalysisPageFrame'

export function AnalysisSuggestPage({ viewModel }: { viewModel: AnalysisSuggestViewModel }) {
  const { report, heading, homeButton, suggestions, finished } = viewModel
  return (
    <ReportAnalysisPageFrame viewModel={viewModel}>
      <AnimatedSlideInItem by={homeButton} className={styles.home}>
        <RoundBackButton
          label="首页"
          icon={home}
          onTap={() => viewModel.guardedTap(() => appRouter().go('/home'))}
        />
      </AnimatedSlideInItem>
      <div ref={viewModel.column} className={styles.column}>
        <AnimatedSlideInItem by={heading}>
          <h1 className="medium20_333333">如果这样会更好</h1>
        </AnimatedSlideInItem>
        {suggestions.map(({ action, card, button }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the suggestions of a report stay as they are
          <AnimatedSlideInItem key={index} by={card}>
            <TapGuard
              className={styles.card}
              onTap={() => viewModel.guardedTap(() => openReportAction(action))}
            >
              <span className={styles.title}>
                <span className="medium15_333333">{action.title}</span>
                <FadeInItem by={button} className={styles.button}>
                  {action.button}
                </FadeInItem>
              </span>
              <ThinDivider color="#e1e1e1" />
              <span className="regular14_666666">{action.desc}</span>
            </TapGuard>
          </AnimatedSlideInItem>
        ))}
      </div>
      <FadeInItem by={finished} className={styles.share}>
        <PrimaryButton onTap={() => viewModel.guardedTap(() => openReportShareDialog(report))}>
          分享我的{report.month}月报告
        </PrimaryButton>
      </FadeInItem>
    </ReportAnalysisPageFrame>
  )
}
