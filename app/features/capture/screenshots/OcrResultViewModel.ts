import type { BillFlowModel } from '../../../../shared/records/bill'
import {
  type BillFlowRequest,
  DailyFlowGroupModel,
  MonthSummaryModel,
  withEdits,
} from '../../../../shared/records/bill'
import { BillAnalysisState } from '../../../../shared/records/billChoices'
import { FlowOcrResult, type OcrBillItem, screenshotsAreGone } from '../../../../shared/records/capture'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Debouncer } from '../../../core/Debouncer'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { apiDelete, apiGet, apiPost } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { BillChangeEvent } from '../../bill/events'
import { maybeShowRatingPrompt } from '../../feedback/ratingPrompt'
import { BottomNavigatorType } from '../../home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../../home/events'
import { CheckedBills } from '../CheckedBills'
import { OcrEvent } from '../events'
import { multipleBillService } from '../MultipleBillService'
import { flowListToJson, groupBillsByDay, toBillFlowRequest } from '../unsavedBills'
import { recognisedBill } from './recognisedBills'

const { nothing, doing, success, failed } = BillAnalysisState
const nextLookAfter = 5000

/** What was read from screenshots, to be checked before it is saved. */
export class OcrResultViewModel extends BaseViewModel {
  readonly resultState = new Observable<BillAnalysisState>(nothing)
  readonly monthSummary = new Observable(MonthSummaryModel.fromJson({}))
  readonly dayGroups = new Observable([DailyFlowGroupModel.fromJson({})])
  readonly jobImageUrls = new ObservableList<string>()
  /** What else stands in the pictures, and makes no bill. */
  readonly leftOut = new Observable<readonly string[]>([])
  private readonly taps = new Debouncer()
  private checks = checksOf([])
  private jobId = 0
  private isImporting = false
  private nextLook: ReturnType<typeof setTimeout> | undefined

  get candidateBills(): readonly BillFlowModel[] {
    return this.checks.bills.value
  }

  override initViewModel(): void {
    trackCmgoEvent('JUJZ.Result.IM')
    this.watchObservables([this.resultState, this.monthSummary, this.dayGroups, this.jobImageUrls])
    this.keep(this.taps.cancelDebounce, () => clearTimeout(this.nextLook))
    void this.loadRecognitionResult()
  }

  override onSystemBack(): boolean {
    void this.confirmLeaveResultPage()
    return true
  }

  async loadRecognitionResult(): Promise<void> {
    if (this.resultState.value === failed) this.resultState.value = nothing
    const result = (await apiGet('/api/flow_ocr', FlowOcrResult)).dataOnSuccess
    if (this.disposed) return
    if (result) await this.applyRecognitionResult(result)
    else this.resultState.value = failed
  }

  selectBill(bill: BillFlowModel, isSelected: boolean): void {
    this.checks.pick([bill], isSelected)
    this.safeNotifyListeners()
  }

  updateCandidateBill(edited: BillFlowRequest): void {
    trackScreenshotBillResult('编辑')
    void this.checks.correct(edited)
  }

  tapImport(): void {
    this.taps.debounce(() => void this.importRecognisedBills())
  }

  async importRecognisedBills(): Promise<void> {
    if (this.isImporting) return
    trackScreenshotBillResult('点击导入')
    const bills = this.dayGroups.value.flatMap(({ list }) => list ?? [])
    const selected = bills.filter(({ isSelected }) => isSelected).map(toBillFlowRequest)
    if (selected.length === 0) return showToast('请选择要导入的账单')
    if (this.checks.isGone) return this.leaveGone()
    this.isImporting = true
    const { checks, jobId: job_id } = this
    const { requestId } = checks
    checks.keep()
    const reply = await whileLoading(() =>
      apiPost('/api/flow_batch', { ...flowListToJson(selected, { auto: null }), job_id }, null, {
        requestId,
      }),
    )
    this.isImporting = false
    if (reply.code === screenshotsAreGone) return this.leaveGone()
    if (!reply.isSuccess) return showToast('失败了,再试一次吧')
    this.checks.forget()
    trackScreenshotBillResult('导入成功')
    const bus = appEventBus()
    bus.fireEvent(new BillChangeEvent())
    if (!this.disposed) {
      await appRouter().go('/home')
      bus.fireEvent(new SwitchHomeTabEvent(BottomNavigatorType.home))
    }
    bus.fireEvent(new OcrEvent(false))
    showToast('导入成功')
    maybeShowRatingPrompt()
  }

  async confirmLeaveResultPage(): Promise<void> {
    // Without a result there is nothing to lose, and without a connection nobody has to stay.
    if (this.resultState.value !== success) return appRouter().popPageOf(this)
    const isConfirmed = await showCustomMessageDialog({
      title: '确认退出？',
      content: '退出会舍弃本次的识别结果',
      buttons: 'both',
    })
    if (!isConfirmed) return
    const { code } = await whileLoading(() => apiDelete('/api/flow_ocr', null, { id: this.jobId }))
    if (code !== 200) return
    this.checks.forget()
    multipleBillService().analysisState.value = nothing
    appEventBus().fireEvent(new OcrEvent(false))
    appRouter().popPageOf(this)
  }

  /** Another window has saved or dropped them. */
  private leaveGone(): void {
    this.checks.leaveGone(this)
    appEventBus().fireEvent(new OcrEvent(false))
  }

  private async applyRecognitionResult(result: FlowOcrResult): Promise<void> {
    const { id, status, image_urls, list, left_out } = result
    if (status === 'success') {
      this.jobId = id
      this.jobImageUrls.replaceObservableList(image_urls)
      this.checks = checksOf(image_urls)
      this.leftOut.value = left_out
      await this.buildRecognisedCandidates(list)
      this.resultState.value = success
    } else if (status === 'pending') {
      if (this.resultState.value !== doing) this.resultState.value = doing
      this.nextLook = setTimeout(() => void this.loadRecognitionResult(), nextLookAfter)
    } else this.resultState.value = failed
  }

  private async buildRecognisedCandidates(list: readonly OcrBillItem[]): Promise<void> {
    const userId = userService().getUserInfo()?.id ?? null
    const showDays = () => {
      this.dayGroups.value = groupBillsByDay(this.candidateBills)
    }
    this.keep(this.checks.bills.subscribe(showDays))
    await this.checks.takeUp(list.map((item) => recognisedBill(item, userId)))
  }
}

const checksOf = (pictures: readonly string[]) =>
  new CheckedBills({ way: 'screenshots', id: pictures.join(' '), edit: withEdits })

function trackScreenshotBillResult(result: string): void {
  const { screenshotSource } = multipleBillService()
  trackEvent('manage_screenshot_bill', { action_result: result, screenshot_source: screenshotSource })
}
