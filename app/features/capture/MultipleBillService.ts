import { BillAnalysisState } from '../../../shared/records/billChoices'
import { FlowOcrResult, hasReadBills } from '../../../shared/records/capture'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { single } from '../../core/single'
import { connectivityService } from '../../host/ConnectivityService'
import type { ApiResponse } from '../../net/ApiResponse'
import { apiDelete, apiGet } from '../../net/apiRequest'
import { userService } from '../account/UserService'
import { imService } from '../chat/IMService'
import { forgetChecked } from './CheckedBills'
import { OcrEvent } from './events'
import { SerialTaskQueue } from './SerialTaskQueue'

const firstLookAfter = 3000
const nextLookAfter = 5000
const { nothing, doing, success, failed } = BillAnalysisState

/** What the app knows of the screenshots that the server reads. Upload page, dialog, banner and result follow it. */
export class MultipleBillService {
  /** Whose bill list was captured: "微信", "支付宝", "银行卡" or nothing. */
  screenshotSource = ''
  resultPageClosed = true
  /** The home page stands, so that others can open over it. */
  navigationReady = false
  readonly pendingNavigation = new SerialTaskQueue()
  readonly analysisState = new Observable<BillAnalysisState>(nothing)
  /** Somebody follows it on the screen. */
  readonly analysisRunning = new Observable(false)
  /** The person has closed the banner; whatever comes next shows again. */
  readonly isBannerPutAway = new Observable(false)
  private readonly log = getLogger('MultipleBillService')
  /** The screenshots that were heard of last. */
  private jobId = 0
  private nextLook: ReturnType<typeof setTimeout> | undefined
  /** Counts what makes the answer to an older question worthless. */
  private looks = 0
  private waitsForConnection = false

  constructor() {
    imService().addMessageHandler((message) => {
      const match = message.bodyOf('match')
      if (match?.matched) this.refreshOcrJobs()
      else if (match) this.forgetJob()
    }, 'multiple_bill_service')
    this.refreshOcrJobs()
    this.analysisState.subscribe(() => this.followState())
    connectivityService().isOnline.subscribe(() => {
      if (this.waitsForConnection) this.lookAfter(0)
    })
  }

  refreshOcrJobs(): void {
    if (userService().isLoggedIn() && userService().isMatched()) this.lookAfter(0)
    else this.forgetJob()
  }

  /** Those that another window has sent would be lost by new ones. */
  async lookForOthers(): Promise<void> {
    const state = this.analysisState.value
    if (state === doing || state === success) return
    this.stopLooking()
    await this.look()
  }

  /** Drops what couldn't be read. Others that another window has sent since stay. */
  dropFailed(isAsked = true) {
    return apiDelete('/api/flow_ocr', null, { id: this.jobId }, { isAsked })
  }

  /** Takes over what the server said about the screenshots. */
  pollOcrJob(reply: ApiResponse<FlowOcrResult>): void {
    // What is shown there may have been saved meanwhile.
    if (!this.resultPageClosed) return
    const state = this.analysisState.value
    if (reply.code === -1 && state !== nothing) {
      if (state === doing) this.lookAfter(nextLookAfter)
      return
    }
    const result = reply.dataOnSuccess
    const hasBills = result !== null && hasReadBills(result)
    this.jobId = result?.id ?? this.jobId
    const isOver = result?.status === 'success' || result?.status === 'fail'
    // Each new connection asks again: what is known isn't news.
    if (isOver && state === (hasBills ? success : failed)) return
    if (result?.status === 'success') this.takeBills(hasBills)
    else if (result?.status === 'fail') {
      this.analysisState.value = failed
      this.analysisRunning.value = false
      trackScreenshotBillDetail('图片识别失败', this.screenshotSource)
    } else if (result?.status === 'pending') {
      if (state !== doing) this.analysisState.value = doing
      else this.lookAfter(nextLookAfter)
    } else if (result?.status !== 'none' || state === doing) this.forgetJob()
    // The bills were saved, though nobody has heard of it.
    if (result?.status === 'none') forgetChecked('screenshots')
  }

  /** Opens the bills that were read. `source` names the place that asked. */
  async openMultiBillResultPage(source: string): Promise<void> {
    this.analysisRunning.value = true
    this.analysisState.value = nothing
    if (!this.resultPageClosed) {
      this.log.info(`重复打开识别结果页 ---> ${source}`)
      return
    }
    if (this.navigationReady) await this.showResultPage()
    else this.pendingNavigation.add(() => this.showResultPage())
  }

  async startNavigation(): Promise<void> {
    this.navigationReady = true
    await this.pendingNavigation.runTasks()
  }

  private async showResultPage(): Promise<void> {
    this.resultPageClosed = false
    try {
      await appRouter().push('/home/multiple/multiple_result')
    } finally {
      this.resultPageClosed = true
      this.analysisRunning.value = false
      // Whoever has left before the bills came still has them.
      this.refreshOcrJobs()
    }
  }

  private takeBills(hasBills: boolean): void {
    const source = this.screenshotSource
    if (hasBills) {
      appEventBus().fireEvent(new OcrEvent(true))
      this.analysisState.value = success
      trackScreenshotBillDetail('图片识别成功', source)
    } else {
      this.analysisState.value = failed
      trackScreenshotBillDetail('图片识别失败', source)
      appEventBus().fireEvent(new OcrEvent(false))
    }
  }

  private forgetJob(): void {
    this.analysisState.value = nothing
    this.analysisRunning.value = false
  }

  private followState(): void {
    this.isBannerPutAway.value = false
    const state = this.analysisState.value
    if (state === nothing) this.stopLooking()
    if (state !== doing) return
    this.analysisRunning.value = true
    this.lookAfter(firstLookAfter)
  }

  private stopLooking(): void {
    clearTimeout(this.nextLook)
    this.looks += 1
    this.waitsForConnection = false
  }

  private lookAfter(wait: number): void {
    this.stopLooking()
    this.nextLook = setTimeout(() => void this.look(), wait)
  }

  private async look(): Promise<void> {
    // Each call without a connection would say that there is none.
    this.waitsForConnection = !connectivityService().isOnline.value
    if (this.waitsForConnection) return
    const number = this.looks
    const reply = await apiGet('/api/flow_ocr', FlowOcrResult)
    if (number === this.looks) this.pollOcrJob(reply)
  }
}

export const multipleBillService = single(() => new MultipleBillService())

export function trackScreenshotBillDetail(action: string, source: string): void {
  trackEvent('manage_screenshot_bill', { action_detail: action, screenshot_source: source })
}
