import { useRef } from 'react'
import type { MonthlyReportModel } from '../../../../shared/records/monthlyReport'
import { trackEvent } from '../../../core/analytics'
import { drawPicture } from '../../../ui/drawPicture'
import { FitHeightBox } from '../../../ui/FitHeightBox'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { screenHeight } from '../../../ui/screen'
import { SharePanel } from '../../../ui/sheets/SharePanel'
import styles from './ReportAnalysisShareDialog.module.css'
import { ReportPoster } from './ReportPoster'

const tag = 'ReportAnalysisShareDialog'
const panelHeight = 232

/** A month's report as a poster, and who may get it. */
export function openReportShareDialog(report: MonthlyReportModel): void {
  const dialog = <ReportAnalysisShareDialog report={report} />
  void showOverlay(dialog, { tag, align: 'bottom' })
  trackEvent('ai_report_share_ck')
}

function ReportAnalysisShareDialog({ report }: { report: MonthlyReportModel }) {
  const poster = useRef<HTMLDivElement>(null)
  return (
    <section className={styles.dialog} aria-label="分享月报">
      <FitHeightBox height={screenHeight() - panelHeight}>
        <ReportPoster ref={poster} report={report} />
      </FitHeightBox>
      <SharePanel
        makePicture={() => drawPicture(poster.current)}
        canSave
        onChoose={(action) => trackEvent('ai_report_share_channel_ck', { action })}
        onClose={() => dismissOverlay(tag)}
      />
    </section>
  )
}
