import { BillAnalysisState } from '../../../../shared/records/billChoices'
import { appEventBus } from '../../../core/AppEventBus'
import { appRouter } from '../../../core/router'
import { whileLoading } from '../../../ui/loading'
import { dismissOverlay } from '../../../ui/overlay'
import { OcrEvent, RePullEvent } from '../events'
import { multipleBillService } from '../MultipleBillService'

export const analysisDialogTag = 'MultipleBillAnalysisDialog'
const uploadPage = '/home/multiple'
/** ms, for the upload page to be seen before a chooser covers it. */
const timeToArrive = 1000

/** Nobody wants the screenshots any more that couldn't be read. */
export function abandonFailedRecognition(): void {
  void multipleBillService().dropFailed(false)
  multipleBillService().analysisState.value = BillAnalysisState.nothing
  appEventBus().fireEvent(new OcrEvent(false))
  dismissOverlay(analysisDialogTag)
}

/** The banner covers the way back of every page. Bills that were read wait behind 懒人记账. */
export function putAwayBanner(): void {
  const { analysisState, analysisRunning, isBannerPutAway } = multipleBillService()
  const state = analysisState.value
  // A bar that is still filling only makes way for the outcome.
  isBannerPutAway.value = state === BillAnalysisState.doing || !analysisRunning.value
  if (state === BillAnalysisState.failed && !analysisRunning.value) abandonFailedRecognition()
  analysisRunning.value = false
}

export async function retryAfterFailure(): Promise<void> {
  if (!(await dropScreenshots())) return
  dismissOverlay(analysisDialogTag)
  await chooseOthers(0)
}

export async function reuploadFromBanner(): Promise<void> {
  if (await dropScreenshots()) await chooseOthers(timeToArrive)
}

async function dropScreenshots(): Promise<boolean> {
  const { isSuccess } = await whileLoading(() => multipleBillService().dropFailed())
  if (!isSuccess) return false
  multipleBillService().analysisState.value = BillAnalysisState.nothing
  multipleBillService().analysisRunning.value = false
  return true
}

/** On the upload page that is open, after `pause` ms, and with its pictures; else on a new one. */
async function chooseOthers(pause: number): Promise<void> {
  const isThere = appRouter().returnTo(uploadPage)
  const isOpen = isThere || (await appRouter().go(uploadPage, { pull: true, from: '上传失败' }))
  if (!isOpen) return
  setTimeout(() => appEventBus().fireEvent(new RePullEvent()), isThere ? pause : timeToArrive)
}

/** The bar has shown the end of the reading: what stands around it may show it too. */
export function followCycle(isLast: boolean): void {
  const { analysisRunning } = multipleBillService()
  if (analysisRunning.value === isLast) analysisRunning.value = !isLast
}
