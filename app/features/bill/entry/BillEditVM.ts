import { formatDate, minutePattern, parseDate, parseLocalDateTime } from '../../../../shared/dates'
import { formatPlaceholders } from '../../../../shared/placeholders'
import { BillBelongType, BillFlowRequest, type BillTabType, FlowType } from '../../../../shared/records/bill'
import {
  type AppTypesConfig,
  type BillCategoryModel,
  categoriesForType,
} from '../../../../shared/records/category'
import { generateCompactUuid } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { centsOfYuan } from '../../../core/amounts'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable, ValueNotifier } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { connectivityService } from '../../../host/ConnectivityService'
import { initWithLocation, lastLocationJson } from '../../../host/lastLocation'
import { apiPost, apiPut } from '../../../net/apiRequest'
import { AmountCalculator, evaluateAmountExpression } from '../../../ui/keypad/amountCalculator'
import { CalculatorBtnType } from '../../../ui/keypad/CalculatorBtnType'
import { whileLoading } from '../../../ui/loading'
import { openBillTimePicker } from '../../../ui/pickers/SecondsDateTimeSelectDialog'
import { showToast } from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import { loadLatestAsset } from '../../asset/latestAsset'
import { readAppTypesConfig, rememberCategoryRemark } from '../../category/categoryConfig'
import { BillCategoryDidChangedEvent, HomeAppConfigDidChangedEvent } from '../../category/events'
import { maybeShowRatingPrompt } from '../../feedback/ratingPrompt'
import { BillChangeEvent, BillSaveEvent } from '../events'
import type { BillEditArguments } from './billEditArguments'
import { amountUserForBelongType, buildBillFlowRequest } from './billFlowRequest'
import { showRemarkDialog } from './NoteBubble'

const longestRemark = 25
export const remarkHint = '点击输入备注 0/25'

/** The editor of one bill after another. */
export class BillEditVM extends BaseViewModel {
  readonly request = new Observable(buildBillFlowRequest())
  readonly belongType = new Observable<BillBelongType>(BillBelongType.self)
  /** As typed: "12.5+3". */
  readonly amountText = new Observable('')
  /** Shown dark; one that the bill came with stands in grey until it is confirmed. */
  readonly isRemarkConfirmed = new Observable(false)
  readonly config = new Observable<AppTypesConfig | null>(readAppTypesConfig())
  /** 0 expense, 1 income */
  readonly tabIndex = new ValueNotifier(0)
  readonly startedWithoutCategory: boolean
  private readonly calculator: AmountCalculator
  /** Names the bill being entered until it is saved: a call that is repeated makes no second one. */
  private draftId = generateCompactUuid()
  /** The bill being edited, empty for a new one. */
  private billId: string
  private isSaving = false
  /** "再记" has saved a bill, and nothing has been typed for the next one. */
  private isBetweenBills = false

  constructor(private readonly given: BillEditArguments) {
    super()
    this.billId = given.billID
    this.calculator = new AmountCalculator(given.isPrefilled)
    this.amountText.value = given.money
    this.request.value = requestOf(given)
    this.tabIndex.value = this.request.value.flow_type === FlowType.income.value ? 1 : 0
    const { belongType } = given
    if (belongType !== null) {
      this.belongType.value = [BillBelongType.self, BillBelongType.ta][belongType] ?? BillBelongType.together
    }
    this.startedWithoutCategory = !this.request.value.amount_type
  }

  override initViewModel(): void {
    trackCmgoEvent('Account.IM')
    this.watchObservables([
      this.request,
      this.belongType,
      this.amountText,
      this.isRemarkConfirmed,
      this.config,
    ])
    const reload = () => this.loadTypesConfig()
    const bus = appEventBus()
    this.keep(
      initWithLocation(),
      bus.subscribeEvent(BillCategoryDidChangedEvent, reload, 'BillEditVMBillCategoryDidChangedEvent'),
      bus.subscribeEvent(HomeAppConfigDidChangedEvent, reload, 'BillEditVMHomeAppConfigDidChangedEvent'),
    )
  }

  /** The last remarks written with the chosen category. */
  get remarkSuggestions(): string[] {
    const { flow_type, amount_type_id } = this.request.value
    const config = this.config.valueOrNull
    const isShown = this.tabIndex.value === (flow_type === FlowType.expense.value ? 0 : 1)
    if (!config || !amount_type_id || !isShown) return []
    const type = flow_type === FlowType.income.value ? FlowType.income : FlowType.expense
    return categoriesForType(config, type).active.find(({ id }) => id === amount_type_id)?.remarks ?? []
  }

  /** "再记" saves and stays, "清空" empties the amount. */
  get functionKey(): CalculatorBtnType {
    const isForNext = this.startedWithoutCategory && !this.given.fromOCR
    return isForNext ? CalculatorBtnType.again : CalculatorBtnType.clear
  }

  pickCategory(tab: BillTabType, { id, name, icon }: BillCategoryModel): void {
    this.change({ flow_type: tab.value, amount_type: name, amount_type_id: id, amount_type_icon: icon })
  }

  pickBelongType(type: BillBelongType): void {
    this.belongType.value = type
  }

  pickTime(): Promise<void> {
    return openBillTimePicker(
      (time) => this.change({ date: formatDate(time), flow_time: formatDate(time, minutePattern) }),
      this.request.value.flow_time ?? '',
    )
  }

  editRemark(): void {
    showRemarkDialog({
      hint: remarkHint,
      longest: longestRemark,
      initialText: this.request.value.remark ?? '',
      quickNotes: this.remarkSuggestions,
      onConfirm: (remark) => {
        this.change({ remark })
        this.isRemarkConfirmed.value = remark !== ''
      },
    })
  }

  changeImages(images: string[]): void {
    this.change({ images })
  }

  clearAmountText(): void {
    this.amountText.value = ''
  }

  pressKey(key: CalculatorBtnType): void {
    if (key !== CalculatorBtnType.save && key !== CalculatorBtnType.again) {
      this.amountText.value = this.calculator.type(this.amountText.value, key)
      this.isBetweenBills = false
      return
    }
    const value = evaluateAmountExpression(this.amountText.value)
    if (value === null) return
    // An impatient second tap means no bill of ¥0.00.
    if (this.isBetweenBills) {
      if (key === CalculatorBtnType.save) appRouter().popPageOf(this)
    } else if (key === CalculatorBtnType.again) void this.saveAndContinue(Number(value))
    else if (this.given.fromOCR) this.handBack(Number(value))
    else void this.saveAndClose(Number(value))
  }

  /** True when the server has the bill. Otherwise the editor stays as it is. */
  async saveBill(yuan: number): Promise<boolean> {
    const [problem] = this.problemsWith(yuan)
    if (problem) showToast(problem)
    if (problem || this.isSaving) return false
    this.isSaving = true
    const body = { ...BillFlowRequest.toJson(this.filledRequest(yuan)), ...lastLocationJson() }
    const reply = await whileLoading(() =>
      this.billId
        ? apiPut(formatPlaceholders('/api/flows/%1', [encodeURIComponent(this.billId)]), body)
        : apiPost('/api/flows', body, null, { headers: { 'X-Request-ID': this.draftId } }),
    )
    this.isSaving = false
    if (!reply.isSuccess) {
      // Every other failure has been told by now.
      if (reply.code === -1 && connectivityService().isOnline.value) showToast(reply.msg)
      return false
    }
    void loadLatestAsset()
    trackCmgoEvent('Account.SUC')
    appEventBus().fireEvent(new BillChangeEvent())
    return true
  }

  private async saveAndClose(yuan: number): Promise<void> {
    if (!(await this.saveBill(yuan))) return
    trackEvent('manage_manual')
    this.afterSave()
    if (!this.billId) maybeShowRatingPrompt()
    const saved = this.filledRequest(yuan)
    appRouter().popPageOf(this, this.given.needPop ? { ...saved, id: this.billId || null } : saved)
  }

  /** The next bill is a new one, also after an edit. It keeps day, time, category and pictures. */
  private async saveAndContinue(yuan: number): Promise<void> {
    if (!(await this.saveBill(yuan))) return
    this.afterSave()
    const { date, flow_time, amount_type, amount_type_id, amount_type_icon, flow_type, images } =
      this.request.value
    this.billId = ''
    this.draftId = generateCompactUuid()
    this.clearAmountText()
    this.isBetweenBills = true
    this.isRemarkConfirmed.value = false
    this.request.value = buildBillFlowRequest({
      date,
      flow_time,
      amount_type,
      amount_type_id,
      amount_type_icon,
      flow_type,
      images,
    })
    showToast('添加成功')
  }

  /** A recognised bill goes back to where it was opened, corrected; nothing is sent. */
  private handBack(yuan: number): void {
    for (const problem of this.problemsWith(yuan)) showToast(problem)
    appRouter().popPageOf(this, BillFlowRequest.toJson({ ...this.filledRequest(yuan), id: this.billId }))
  }

  private problemsWith(yuan: number): string[] {
    return [
      yuan < 0 ? '金额必须大于等于 0 哦~' : '',
      this.request.value.amount_type ? '' : '请选择类别',
    ].filter(Boolean)
  }

  private filledRequest(yuan: number): BillFlowRequest {
    return {
      ...this.request.value,
      amount: centsOfYuan(yuan),
      amount_user: amountUserForBelongType(this.belongType.value),
    }
  }

  private afterSave(): void {
    this.config.value = rememberCategoryRemark(this.request.value)
    appEventBus().fireEvent(new BillSaveEvent())
    setStoreValue(getStoreValue(0, 'manual_bill_count', userStore()) + 1, 'manual_bill_count', userStore())
  }

  private loadTypesConfig(): void {
    this.config.value = readAppTypesConfig()
  }

  private change(values: Partial<BillFlowRequest>): void {
    this.request.value = { ...this.request.value, ...values }
  }
}

function requestOf(given: BillEditArguments): BillFlowRequest {
  const day = parseLocalDateTime(given.time) ?? parseDate(given.time, 'yyyy-M-d')
  const time = parseLocalDateTime(given.flowTime)
  // A recognised bill goes back with seconds.
  const seconds = given.fromOCR ? ':00' : ''
  return buildBillFlowRequest({
    ...(given.type === '1' && { flow_type: FlowType.income.value }),
    ...(given.amountType && { amount_type: given.amountType }),
    amount_type_id: given.amountTypeId,
    amount_type_icon: given.amountTypeIcon,
    remark: given.remark || null,
    auto: given.auto,
    asset_name: given.linkedAccout,
    asset_id: given.linkedAccountId || null,
    asset_icon: given.linkedAccountIcon || null,
    images: given.images,
    comments: given.comments,
    reactions: given.reactions,
    ...(day && { date: given.fromOCR ? `${formatDate(day, minutePattern)}${seconds}` : formatDate(day) }),
    ...(time && { flow_time: formatDate(time, minutePattern) + seconds }),
  })
}
