import { BillAnalysisState } from '../../../../shared/records/billChoices'
import closeIcon from '../../../ui/icons/close.svg'
import failedIcon from '../../../ui/icons/status-failed.svg'
import succeedIcon from '../../../ui/icons/status-succeed.svg'
import { overlayService } from '../../../ui/overlay'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { multipleBillService } from '../MultipleBillService'
import { AnalysisProgressBar } from './AnalysisProgressBar'
import styles from './AnalysisStatusBanner.module.css'
import { showMultipleBillAnalysisDialog } from './MultipleBillAnalysisDialog'
import { analysisDialogTag, followCycle, putAwayBanner, reuploadFromBanner } from './recognitionActions'

const { nothing, doing, success } = BillAnalysisState

/** Over every page: how far the server has come with the screenshots. */
export function AnalysisStatusBanner() {
  const service = multipleBillService()
  const state = useObservable(service.analysisState)
  const isRunning = useObservable(service.analysisRunning)
  useObservable(overlayService())
  const isPutAway = useObservable(service.isBannerPutAway) && !isRunning
  // The dialog has a bar of its own, and only one of them may tell the end.
  if (state === nothing || isPutAway || overlayService().isOverlayShowing(analysisDialogTag)) return null
  const isFollowed = state === doing || isRunning
  const height = service.resultPageClosed ? (isRunning ? 80 : 60) : 0
  const line = isFollowed ? (
    <span className="medium15_666666">账单截图解析中......</span>
  ) : (
    <>
      <img src={state === success ? succeedIcon : failedIcon} alt="" width={20} height={20} />
      <span className="medium15_666666">{state === success ? '账单截图解析成功' : '账单截图解析失败'}</span>
      {state === success ? (
        <TapGuard className="medium15_E8BC1B" onTap={() => service.openMultiBillResultPage('点击结果')}>
          查看结果 &gt;
        </TapGuard>
      ) : (
        <TapGuard className="medium15_E8BC1B" onTap={reuploadFromBanner}>
          重新上传 &gt;
        </TapGuard>
      )}
    </>
  )
  const content = (
    <>
      <div className={styles.line}>{line}</div>
      {isRunning && <AnalysisProgressBar state={state} onCycleEnd={followCycle} />}
    </>
  )
  return (
    <div className={styles.place} role="status">
      <div className={styles.card} style={{ height }}>
        {isFollowed ? (
          <TapGuard className={styles.content} onTap={() => showMultipleBillAnalysisDialog()}>
            {content}
          </TapGuard>
        ) : (
          <div className={styles.content}>{content}</div>
        )}
        <TapGuard
          className={styles.close}
          aria-label={isFollowed ? '收起解析进度' : '收起解析结果'}
          onTap={putAwayBanner}
        >
          <img src={closeIcon} alt="" width={14} height={14} />
        </TapGuard>
      </div>
    </div>
  )
}
