import { BillAnalysisState } from '../../../../shared/records/billChoices'
import { PillButton, RoundBackButton } from '../../../ui/buttons'
import magnifier from '../../../ui/icons/magnifier.svg'
import { PagAssetView } from '../../../ui/motion/PagAssetView'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import paper from '../../../ui/pictures/analysis-paper.svg'
import { adaptHeight, screenWidth } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { showToast } from '../../../ui/toast'
import { useObservable } from '../../../ui/useObservable'
import { multipleBillService } from '../MultipleBillService'
import { AnalysisProgressBar } from './AnalysisProgressBar'
import styles from './MultipleBillAnalysisDialog.module.css'
import {
  abandonFailedRecognition,
  analysisDialogTag,
  followCycle,
  retryAfterFailure,
} from './recognitionActions'

const { nothing, doing, success, failed } = BillAnalysisState

/** Follows the reading of screenshots over the whole screen, up to the bills. `freshJob`: it has just begun. */
export async function showMultipleBillAnalysisDialog({ freshJob = false } = {}): Promise<void> {
  const service = multipleBillService()
  const openResult = () => service.openMultiBillResultPage('分析 dialog')
  if (freshJob) service.analysisState.value = doing
  // It may have ended while the banner's bar was still filling.
  else if (service.analysisState.value === success) return openResult()
  const end = service.analysisState.subscribe(() => {
    if (service.analysisState.value !== success) return
    dismissOverlay(analysisDialogTag)
    void openResult()
  })
  await showOverlay(<MultipleBillAnalysisDialog />, {
    tag: analysisDialogTag,
    align: 'bottom',
    keepSingle: true,
  })
  end()
}

function MultipleBillAnalysisDialog() {
  const state = useObservable(multipleBillService().analysisState)
  const isRunning = useObservable(multipleBillService().analysisRunning)
  const hasFailed = (state === nothing || state === failed) && !isRunning
  return (
    <section className={styles.dialog} aria-label="账单截图AI解析">
      {hasFailed ? <FailureView /> : <ProgressView state={state} />}
    </section>
  )
}

function ProgressView({ state }: { state: BillAnalysisState }) {
  const endCycle = (isLast: boolean) => {
    if (isLast && multipleBillService().analysisState.value !== success) showToast('解析失败')
    followCycle(isLast)
  }
  const continueBehind = () => {
    dismissOverlay(analysisDialogTag)
    multipleBillService().analysisRunning.value = true
  }
  return (
    <>
      <div className={styles.stage}>
        <img src={paper} alt="" width={134} height={172} />
        <PagAssetView
          name="readingScreenshots"
          width={screenWidth()}
          height={250}
          repeat={-1}
          onCreated={(player) => player.start()}
        />
      </div>
      <h2 className="medium17_333333" style={{ marginTop: adaptHeight(40) }}>
        账单截图AI解析中…
      </h2>
      <div className={styles.bar} style={{ marginTop: adaptHeight(28) }}>
        <AnalysisProgressBar state={state} onCycleEnd={endCycle} segment={130} height={16} radius={8} />
      </div>
      <TapGuard
        className={`${styles.background} medium17_999999`}
        style={{ marginBottom: adaptHeight(60) - 8 }}
        onTap={continueBehind}
      >
        后台解析
      </TapGuard>
    </>
  )
}

function FailureView() {
  return (
    <>
      <div className={styles.back}>
        <RoundBackButton onTap={abandonFailedRecognition} />
      </div>
      <div className={styles.stage}>
        <img src={paper} alt="" width={134} height={172} />
        <div className={styles.failed}>
          <img src={magnifier} alt="" width={28} height={28} />
        </div>
      </div>
      <h2 className="medium17_333333" style={{ marginTop: adaptHeight(40) }}>
        账单截图AI解析失败
      </h2>
      <div className={styles.retry} style={{ marginTop: adaptHeight(104) }}>
        <PillButton onTap={retryAfterFailure}>再次上传</PillButton>
      </div>
    </>
  )
}
