import { BillAnalysisState } from '../../../../shared/records/billChoices'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import type { PickedImage } from '../../../host/album'
import { apiPost } from '../../../net/apiRequest'
import { uploadFile } from '../../../net/uploadFile'
import { whileLoading, whileWaiting } from '../../../ui/loading'
import { pickAlbumImages } from '../../../ui/photos/album'
import { showToast } from '../../../ui/toast'
import { showVideoDialog } from '../../../ui/videos/showVideoDialog'
import { RePullEvent } from '../events'
import { multipleBillService, trackScreenshotBillDetail } from '../MultipleBillService'
import { showMultipleBillAnalysisDialog } from '../progress/MultipleBillAnalysisDialog'
import alipay from '../videos/screenshots-alipay.mp4'
import bankCard from '../videos/screenshots-bank.mp4'
import wechat from '../videos/screenshots-wechat.mp4'

export const mostScreenshots = 5
const largestFile = 10 * 1024 * 1024
/** Height by width. */
const longestShape = 4
const { nothing, doing, success, failed } = BillAnalysisState
/** In the order of the tutorial's tabs. */
const tutorialVideos = [wechat, alipay, bankCard]
const log = getLogger('MultipleBillViewModel')

/** The screenshots of payment lists, until the server reads them. */
export class MultipleBillViewModel extends BaseViewModel {
  readonly uploadedImageUrls = new ObservableList<string>()
  /** The tab of the tutorial that was chosen last, and its name; none before it shows. */
  selectedWayIndex = 0
  screenshotSource = ''

  /** `from` names the place that has led here. */
  constructor(private readonly from = '') {
    super()
  }

  override initViewModel(): void {
    trackCmgoEvent('JTJZ.IM')
    trackEvent('manage_screenshot_bill_show', { from: this.from })
    this.watchObservables([this.uploadedImageUrls])
    this.keep(
      appEventBus().subscribeEvent(
        RePullEvent,
        () => void this.resetScreenshotRecognition(),
        'MultipleBillViewModelrePull',
      ),
    )
  }

  override onSystemBack(): boolean {
    void this.confirmLeaveUploadPage()
    return true
  }

  chooseWay(index: number, name: string): void {
    trackEvent('manage_screenshot_bill_ck', { type: name })
    this.selectedWayIndex = index
    this.screenshotSource = name
  }

  playTutorialVideo(): Promise<void> {
    return showVideoDialog(tutorialVideos[this.selectedWayIndex] ?? wechat)
  }

  async pickAndUploadBillScreenshots(): Promise<void> {
    trackScreenshotBillDetail('点击上传截图', this.screenshotSource)
    const places = mostScreenshots - this.uploadedImageUrls.length
    if (places === 0) return showToast('单次最多识别5张图片')
    if (!(await this.isServerFree())) return
    const picked = await pickAlbumImages({
      maxCount: places,
      explanation: '读取图片时，将要使用您的相册权限，以便识别账单截图。',
    })
    const fitting = picked.filter(isFitting)
    if (fitting.length > 0 && !this.disposed) await this.upload(fitting)
  }

  removeScreenshot(url: string): void {
    this.uploadedImageUrls.removeItem(url)
  }

  async startScreenshotRecognition(): Promise<void> {
    const image_urls = [...this.uploadedImageUrls.items]
    if (image_urls.length === 0) return
    await whileLoading(() => multipleBillService().lookForOthers())
    if (!(await this.isServerFree())) return
    const reply = await whileLoading(() => apiPost('/api/flow_ocr/v2', { image_urls }))
    if (!reply.isSuccess) {
      log.info(`多账单上传失败--服务器错误:${reply.msg}`)
      multipleBillService().analysisState.value = failed
      return
    }
    this.uploadedImageUrls.replaceObservableList([])
    trackCmgoEvent('JUJZ.Upload.SUC')
    trackScreenshotBillDetail('上传成功', this.screenshotSource)
    void showMultipleBillAnalysisDialog({ freshJob: true })
  }

  /** Drops what couldn't be read, and chooses anew. */
  async resetScreenshotRecognition(): Promise<void> {
    const reply = await whileLoading(() => multipleBillService().dropFailed())
    if (!reply.isSuccess) return
    multipleBillService().analysisState.value = nothing
    await this.pickAndUploadBillScreenshots()
  }

  async confirmLeaveUploadPage(): Promise<void> {
    if (this.uploadedImageUrls.length > 0) {
      const { showCustomMessageDialog } = await import('../../../ui/dialogs/CustomMessageDialog')
      const isConfirmed = await showCustomMessageDialog({
        title: '确认退出？',
        content: '有已上传的图片尚未进行识别导入，退出后将不会保留已经上传图片的信息哦~',
        buttons: 'both',
      })
      if (!isConfirmed) return
    }
    appRouter().popPageOf(this)
  }

  /** It reads the screenshots of one job at a time. After one that failed other pictures are chosen first. */
  private async isServerFree(): Promise<boolean> {
    const service = multipleBillService()
    service.screenshotSource = this.screenshotSource
    const state = service.analysisState.value
    if (state === doing) showToast('还有正在解析中的截图噢~')
    if (state === success) {
      showToast('请先查看已有的结果~')
      // It leads there.
      service.isBannerPutAway.value = false
    }
    if (state === failed) await this.resetScreenshotRecognition()
    return state === nothing
  }

  private async upload(images: PickedImage[]): Promise<void> {
    const uploads = await whileWaiting(() => Promise.all(images.map(({ file }) => uploadFile(file))))
    for (const { url, error } of uploads ?? []) {
      if (/^https?:\/\//.test(url ?? '')) {
        this.uploadedImageUrls.addItem(url as string)
        continue
      }
      log.info(`多账单上传失败--七牛错误:${error}`)
      multipleBillService().analysisState.value = failed
      showToast('上传的截图失败，请稍后重试~')
    }
  }
}

function isFitting({ file, width, height }: PickedImage): boolean {
  const problem =
    file.size > largestFile
      ? '图片大于10MB，请重试'
      : height / width > longestShape
        ? '上传的截图太长啦，请重新上传~'
        : ''
  showToast(problem)
  return !problem
}
