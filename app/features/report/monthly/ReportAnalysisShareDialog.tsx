import { useRef } from 'react'
import type { MonthlyReportModel } from '../../../../shared/records/monthlyReport'
import { trackEvent } from '../../../core/analytics'
import { captureElement } from '../../../host/captureElement'
import { FitHeightBox } from '../../../ui/FitHeightBox'
import { whileLoading } from '../../../ui/loading'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { screenHeight } from '../../../ui/screen'
import { SharePanel } from '../../../ui/sheets/SharePanel'
import { showToast } from '../../../ui/toast'
import styles from './ReportAnalysisShareDialog.module.css'
import { ReportPoster } from './ReportPoster'

const tag = 'ReportAnalysisShareDialog'
const panelHeight = 232

/** A month's report as a poster, and who may get it. */
export function openReportShareDialog(report: MonthlyReportModel): void {
  const dialog = <ReportAnalysisShareDialog report={report} />
  void showOverlay(dialog, { tag, align: 'bottom', maskColor: 'transparent' })
  trackEvent('ai_report_share_ck')
}

function ReportAnalysisShareDialog({ report }: { report: MonthlyReportModel }) {
  const poster = useRef<HTMLDivElement>(null)
  const drawPoster = async () => {
    const picture = await whileLoading(() => captureElement(poster.current))
    if (!picture) showToast('图片生成失败')
    return picture
  }
  return (
    <section className={styles.dialog} aria-label="分享月报">
      <FitHeightBox height={screenHeight() - panelHeight}>
        <ReportPoster ref={poster} report={report} />
      </FitHeightBox>
      <SharePanel
        makePicture={drawPoster}
        canSave
        onChoose={(action) => trackEvent('ai_report_share_channel_ck', { action })}
        onClose={() => dismissOverlay(tag)}
      />
    </section>
  )
}
