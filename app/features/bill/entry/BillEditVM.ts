import { formatDate, minutePattern, parseDate, parseLocalDateTime } from '../../../../shared/dates'
import { readJsonString } from '../../../../shared/json'
import { formatPlaceholders } from '../../../../shared/placeholders'
import { AssetAccountModel } from '../../../../shared/records/asset'
import {
  BillBelongType,
  BillFlowModel,
  BillFlowRequest,
  BillTabType,
  billFieldGroups,
  FlowType,
} from '../../../../shared/records/bill'
import {
  type AppTypesConfig,
  type BillCategoryModel,
  categoriesForType,
} from '../../../../shared/records/category'
import { generateCompactUuid, TMMessageBodyType } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { centsOfYuan, yuanText } from '../../../core/amounts'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable, ValueNotifier } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { initWithLocation, lastLocationJson } from '../../../host/lastLocation'
import { apiGet, apiPost, apiPut } from '../../../net/apiRequest'
import { AmountCalculator, endsInput, evaluateAmountExpression } from '../../../ui/keypad/amountCalculator'
import { CalculatorBtnType } from '../../../ui/keypad/CalculatorBtnType'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { MatchStateEvent } from '../../account/events'
import { userService } from '../../account/UserService'
import { userStore } from '../../account/UserStore'
import { loadLatestAsset, readSelectedAssetAccount, storeSelectedAssetAccount } from '../../asset/latestAsset'
import { BookFollower } from '../../book/BookFollower'
import { readAppTypesConfig, rememberCategoryRemark } from '../../category/categoryConfig'
import { BillCategoryDidChangedEvent, HomeAppConfigDidChangedEvent } from '../../category/events'
import { openCategorySettings } from '../../category/openCategorySettings'
import { maybeShowRatingPrompt } from '../../feedback/ratingPrompt'
import { notifyMarks } from '../../notice/notifySwitch'
import { BillChangeEvent, BillSaveEvent } from '../events'
import { BillGuideTarget } from './BillGuideTarget'
import {
  type BillEditArguments,
  BillEditScene,
  billEditExtra,
  readBillEditArguments,
} from './billEditArguments'
import { amountUserForBelongType, billBelongOfAmountUser, buildBillFlowRequest } from './billFlowRequest'
import { showRemarkDialog } from './NoteBubble'

const longestRemark = 25
export const remarkHint = '点击输入备注 0/25'

/** Another try tells the place of the first one, although the phone has moved: it would pass for a corrected bill. */
const newDraft = (): { id: string; place?: ReturnType<typeof lastLocationJson> } => ({
  id: generateCompactUuid(),
})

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
  /** Somebody's first task began here: the panel is pointed out, once and for all. */
  readonly showFirstTaskGuide = new ValueNotifier(false)
  readonly firstTaskTarget = new BillGuideTarget()
  /** A friendly word, once a day; empty until it has come. */
  readonly feedbackText = new ValueNotifier('')
  readonly feedbackTarget = new BillGuideTarget()
  private readonly calculator: AmountCalculator
  /** Names the bill being entered until it is saved: a call that is repeated makes no second one. */
  private draft = newDraft()
  /** The bill being edited, empty for a new one. */
  private billId: string
  /** The edited bill as the book has it: what differs from it was changed here. */
  private original: BillFlowRequest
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
    this.original = this.filledRequest(Number(given.money) || 0)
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
    if (this.given.type && !this.config.valueOrNull) {
      getLogger('AppLog').info('typesV3 is null, value: {}')
    }
    const reload = () => this.loadTypesConfig()
    const bus = appEventBus()
    this.keep(
      initWithLocation(),
      bus.subscribeEvent(BillCategoryDidChangedEvent, reload, 'BillEditVMBillCategoryDidChangedEvent'),
      bus.subscribeEvent(HomeAppConfigDidChangedEvent, reload, 'BillEditVMHomeAppConfigDidChangedEvent'),
      bus.subscribeEvent(MatchStateEvent, () => this.dropLostPartner(), 'BillEditVMMatch'),
      this.feedbackTarget.subscribe(() => {
        if (this.feedbackTarget.value) userStore().billBubbleShows.countUp()
      }),
    )
    if (this.billId && !this.given.fromOCR) this.keep(this.followBill())
    this.offerFirstTaskGuide()
    void this.loadFlowFeedback()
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

  /** To the minute, although a recognised bill has seconds. */
  get timeText(): string {
    return this.request.value.flow_time?.slice(0, minutePattern.length) ?? ''
  }

  pickCategory(tab: BillTabType, { id, name, icon }: BillCategoryModel): void {
    this.change({ flow_type: tab.value, amount_type: name, amount_type_id: id, amount_type_icon: icon })
  }

  openCategorySettings(): Promise<void> {
    return openCategorySettings(
      this.tabIndex.value === 0 ? BillTabType.expense : BillTabType.income,
      '记一笔',
    )
  }

  pickBelongType(type: BillBelongType): void {
    this.belongType.value = type
  }

  async pickTime(): Promise<void> {
    const { openBillTimePicker } = await import('../../../ui/pickers/SecondsDateTimeSelectDialog')
    await openBillTimePicker(
      (time) => this.change({ date: formatDate(time), flow_time: formatDate(time, minutePattern) }),
      this.timeText,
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

  async pickAssetAccount(): Promise<void> {
    const { showAccountPickerDialog } = await import('../../asset/AccountPickerDialog')
    await showAccountPickerDialog({
      currentAccountId: this.request.value.asset_id,
      onPick: (account) => this.change(assetFieldsOf(account)),
    })
  }

  changeImages(images: string[]): void {
    this.change({ images })
  }

  clearAmountText(): void {
    this.amountText.value = ''
  }

  pressKey(key: CalculatorBtnType): void {
    if (!endsInput(key)) {
      this.amountText.value = this.calculator.type(this.amountText.value, key)
      this.isBetweenBills = false
      return
    }
    const value = evaluateAmountExpression(this.amountText.value)
    if (value === null || key === CalculatorBtnType.confirm) return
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
    const request = this.filledRequest(yuan)
    this.draft.place ??= lastLocationJson()
    const body = { ...BillFlowRequest.toJson(request), ...this.draft.place }
    const reply = await whileLoading(() =>
      this.billId
        ? apiPut(this.path, { ...body, changed: changedFields(this.original, request) }, BillFlowModel)
        : apiPost('/api/flows', body, BillFlowModel, { requestId: this.draft.id }),
    )
    this.isSaving = false
    // What this draft had made was deleted meanwhile: the next save makes another bill.
    if (reply.code === 404) this.draft = newDraft()
    if (!reply.isSuccess) return false
    if (!userService().getFriendInfo()) showToast('账单已保存，匹配搭子后就会显示')
    // On a slow connection the next one is begun before the server has told its account.
    if (!this.billId) storeSelectedAssetAccount(userStore(), assetOf(request))
    void loadLatestAsset()
    notifyMarks().billSavedSinceGuide = true
    trackCmgoEvent('Account.SUC')
    appEventBus().fireEvent(new BillChangeEvent({ saved: reply.data }))
    return true
  }

  /** A friendly word that has waited for it takes its place. */
  dismissFirstTaskGuide(): void {
    const panel = this.firstTaskTarget.value
    this.firstTaskTarget.dismissBillGuide()
    this.showFirstTaskGuide.value = false
    if (panel && this.feedbackText.value) this.feedbackTarget.acceptTargetRect(panel)
  }

  private offerFirstTaskGuide(): void {
    const isTask = this.given.scene === BillEditScene.exclusePlan.position
    if (!isTask || getStoreValue(false, 'is_showed_bill_guide', commonStore())) return
    setStoreValue(true, 'is_showed_bill_guide', commonStore())
    this.showFirstTaskGuide.value = true
  }

  private async loadFlowFeedback(): Promise<void> {
    if (userStore().billBubbleShows.today > 0) return
    const reply = (await apiGet('/api/flows/feedback')).dataOnSuccess
    if (reply) this.feedbackText.value = readJsonString(reply, 'content')
  }

  private async saveAndClose(yuan: number): Promise<void> {
    if (!(await this.saveBill(yuan))) return
    trackEvent('manage_manual')
    this.afterSave()
    if (!this.billId) maybeShowRatingPrompt()
    const saved = this.filledRequest(yuan)
    appRouter().popPageOf(this, this.given.needPop ? { ...saved, id: this.billId || null } : saved)
  }

  /** The next bill is a new one, also after an edit. It keeps day, time, category, account and pictures. */
  private async saveAndContinue(yuan: number): Promise<void> {
    if (!(await this.saveBill(yuan))) return
    this.afterSave()
    const { date, flow_time, amount_type, amount_type_id, amount_type_icon, flow_type, images } =
      this.request.value
    const { asset_id, asset_name, asset_icon } = this.request.value
    this.billId = ''
    this.draft = newDraft()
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
      asset_id,
      asset_name,
      asset_icon,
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

  private get path(): string {
    return formatPlaceholders('/api/flows/%1', [encodeURIComponent(this.billId)])
  }

  /** While the bill is open here the partner may change it as well: what wasn't touched here follows. */
  private followBill(): () => void {
    return new BookFollower(
      {
        // A glance: the editor shows no comments, so they stay new.
        ask: (options) => apiGet(this.path, BillFlowModel, { glance: 1 }, options),
        show: (bill) => this.takeBill(bill),
        forget: () => appRouter().popPageOf(this),
        // "再记" leaves it behind.
        question: () => this.billId || null,
        concerns: ({ type }) => type === TMMessageBodyType.billState,
      },
      true,
    ).follow()
  }

  private takeBill(bill: BillFlowModel): void {
    const given = readBillEditArguments(billEditExtra(bill))
    const newest = { ...requestOf(given), amount: bill.amount, amount_user: bill.amount_user }
    const yuan = Number(evaluateAmountExpression(this.amountText.value) ?? Number.NaN)
    const touched = changedFields(this.original, this.filledRequest(yuan))
    const isFollowed = (field: keyof BillFlowRequest) => !touched.includes(field)
    const followed = Object.fromEntries(
      Object.entries(newest).filter(([field]) => isFollowed(field as keyof BillFlowRequest)),
    )
    // A sum that somebody is typing may be worth what the bill is: "12.50+".
    if (this.amountText.value === yuanText(this.original.amount)) this.amountText.value = given.money
    this.original = newest
    this.change(followed)
    if (isFollowed('amount_user')) this.belongType.value = billBelongOfAmountUser(bill.amount_user)
  }

  /** "对方" stands for nobody any more. */
  private dropLostPartner(): void {
    if (this.belongType.value === BillBelongType.ta && !userService().getFriendInfo())
      this.belongType.value = BillBelongType.self
  }

  private loadTypesConfig(): void {
    this.config.value = readAppTypesConfig()
  }

  private change(values: Partial<BillFlowRequest>): void {
    this.request.value = { ...this.request.value, ...values }
  }
}

/** The fields that differ, each with those that make no sense without it. */
function changedFields(original: BillFlowRequest, now: BillFlowRequest): (keyof BillFlowRequest)[] {
  return billFieldGroups
    .filter((group) => group.some((field) => JSON.stringify(original[field]) !== JSON.stringify(now[field])))
    .flat()
}

const assetOf = ({ asset_id: id, asset_name: name, asset_icon: icon }: BillFlowRequest) =>
  id ? AssetAccountModel.fromJson({ id, name, icon }) : null

const assetFieldsOf = (account: AssetAccountModel | null) => ({
  asset_id: account?.id ?? null,
  asset_name: account?.name ?? '',
  asset_icon: account?.icon ?? null,
})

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
    ...(given.billID || given.linkedAccout
      ? {
          asset_name: given.linkedAccout,
          asset_id: given.linkedAccountId || null,
          asset_icon: given.linkedAccountIcon || null,
        }
      : assetFieldsOf(readSelectedAssetAccount())),
    images: given.images,
    comments: given.comments,
    reactions: given.reactions,
    ...(day && { date: given.fromOCR ? `${formatDate(day, minutePattern)}${seconds}` : formatDate(day) }),
    ...(time && { flow_time: formatDate(time, minutePattern) + seconds }),
  })
}
