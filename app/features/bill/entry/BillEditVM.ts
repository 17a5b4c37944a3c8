/*
 * Holds a bill while it is typed, sends it to the server or hands it back to the page before, and
 * can go on with the next one in place. Amount and owner live in observables of their own and join
 * the rest of the request only in filledRequest. Saving runs through saveBill, which gives an
 * existing bill to EditedBill and a new one to BillDraft. Changes also reach keepTyped, so that
 * the draft can store unfinished input for a later editor to take up. The constructor sets up the
 * state and initViewModel the subscriptions, so both have to run before input is kept.
 */
import { formatDate, minutePattern } from '../../../../shared/dates'
import { AssetAccountModel } from '../../../../shared/records/asset'
import {
  BillBelongType,
  BillFlowRequest,
  BillTabType,
  FlowType,
  flowTypeFromValue,
} from '../../../../shared/records/bill'
import {
  type AppTypesConfig,
  type BillCategoryModel,
  categoriesForType,
} from '../../../../shared/records/category'
import { appEventBus } from '../../../core/AppEventBus'
import { amountText, centsOfYuan } from '../../../core/amounts'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable, ValueNotifier } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { initWithLocation } from '../../../host/lastLocation'
import { followToday } from '../../../host/today'
import { AmountCalculator, endsInput, evaluateAmountExpression } from '../../../ui/keypad/amountCalculator'
import { CalculatorBtnType } from '../../../ui/keypad/CalculatorBtnType'
import { whileLoading } from '../../../ui/loading'
import { showRemarkDialog } from '../../../ui/sheets/NoteBubble'
import { speak } from '../../../ui/speak'
import { showToast } from '../../../ui/toast'
import { MatchStateEvent } from '../../account/events'
import { userService } from '../../account/UserService'
import { userStore } from '../../account/UserStore'
import { claimUnsaved } from '../../account/unsaved'
import { loadLatestAsset, storeSelectedAssetAccount } from '../../asset/latestAsset'
import { tellOfLostAccount } from '../../asset/tellOfLostAccount'
import { readAppTypesConfig, rememberCategoryRemark } from '../../category/categoryConfig'
import { BillCategoryDidChangedEvent } from '../../category/events'
import { openCategorySettings } from '../../category/openCategorySettings'
import { maybeShowRatingPrompt } from '../../feedback/ratingPrompt'
import { notifyMarks } from '../../notice/notifySwitch'
import { amountUserForBelongType, billBelongOfAmountUser, presentOwner } from '../billBelongType'
import { BillChangeEvent, BillSaveEvent } from '../events'
import { BillDraft } from './BillDraft'
import { BillGuides } from './BillGuides'
import { type BillEditArguments, BillEditScene } from './billEditArguments'
import { assetFieldsOf, buildBillFlowRequest } from './buildBillFlowRequest'
import { EditedBill } from './EditedBill'

/** The editor of one bill after another: what is typed, and what becomes of it. */
export class BillEditVM extends BaseViewModel {
  /**
   * Its amount and amount_user may be out of date while the bill is edited; filledRequest has the
   * current ones.
   */
  readonly request: Observable<BillFlowRequest>
  readonly belongType = new Observable<BillBelongType>(BillBelongType.self)
  /** As typed: "12.5+3". */
  readonly amountText: Observable<string>
  /** Shown dark; one that the bill came with stands in grey until it is confirmed. */
  readonly isRemarkConfirmed = new Observable(false)
  /**
   * Null as long as no config is stored. Code that looks up categories has to allow for that.
   */
  readonly config = new Observable<AppTypesConfig | null>(readAppTypesConfig())
  /** 0 expense, 1 income */
  readonly tabIndex = new ValueNotifier(0)
  /** "再记" saves and stays, "清空" empties the amount. */
  readonly functionKey: CalculatorBtnType
  readonly guides = new BillGuides()
  private readonly calculator: AmountCalculator
  /**
   * Replaced after "再记", so that the next bill goes out under a request ID of its own.
   */
  private draft = new BillDraft()
  /** None for a new bill. */
  private edited: EditedBill | null = null
  /**
   * Stops a second save while the first still waits for its answer.
   */
  private isSaving = false
  /**
   * Stays set for the following bills too, since "再记" keeps day and time.
   */
  private isTimePicked = false
  /** Where what is typed outlives the app. */
  private place: string | null = null
  /** "再记" has saved a bill, and nothing has been typed for the next one. */
  private isBetweenBills = false

  constructor(private readonly given: BillEditArguments) {
    super()
    this.calculator = new AmountCalculator(given.isPrefilled)
    this.amountText = new Observable(given.money)
    this.request = new Observable(buildBillFlowRequest(given))
    const { amount_type } = this.request.value
    // Reads flow_type from the request, which therefore has to be built first.
    this.showKind()
    // A bill that already has a category, or was recognised, is usually a single one to correct,
    // so it gets "清空".
    this.functionKey = amount_type || given.fromOCR ? CalculatorBtnType.clear : CalculatorBtnType.again
    const { self, ta, together } = BillBelongType
    // 0 is self, 1 is ta, and any other number falls through the lookup to together: 5 gives
    // undefined, hence together. Null leaves the default.
    if (given.belongType !== null) this.belongType.value = [self, ta][given.belongType] ?? together
    // The ID of a recognised bill belongs to the page that opened this one, so there is nothing on
    // the server to load or change.
    if (given.billID && !given.fromOCR) this.edited = new EditedBill(given.billID, this)
    // Not awaited: the editor appears empty at first and is filled when the kept input arrives.
    // Prefilled editors skip this, or old input would overwrite what they were given.
    if (!given.isPrefilled) void this.takeUpTyped()
  }

  override initViewModel(): void {
    trackCmgoEvent('Account.IM')
    const { request, belongType, amountText, isRemarkConfirmed, config } = this
    this.watchObservables([request, belongType, amountText, isRemarkConfirmed, config])
    if (this.given.type && !config.valueOrNull) getLogger('AppLog').info('typesV3 is null, value: {}')
    const reload = () => this.loadTypesConfig()
    const bus = appEventBus()
    // A bill that was given a time keeps it; only one without follows the calendar past midnight.
    if (!this.given.time) this.keep(followToday(() => this.turnDay()))
    // The last entry looks up edited only when it runs, because "再记" may have set it to null long
    // before the page goes.
    this.keep(
      this.subscribe(() => this.keepTyped()),
      initWithLocation(),
      bus.subscribeEvent(BillCategoryDidChangedEvent, reload, 'BillEditVMBillCategoryDidChangedEvent'),
      bus.subscribeEvent(MatchStateEvent, () => this.dropLostPartner(), 'BillEditVMMatch'),
      () => this.edited?.leave(),
    )
    this.edited?.follow()
    this.guides.begin(this.given.scene === BillEditScene.exclusePlan.position)
  }

  /** The categories among which that of the bill stands. */
  showKind(): void {
    // Anything that isn't income counts as an expense, also a missing value.
    this.tabIndex.value = this.request.value.flow_type === FlowType.income.value ? 1 : 0
  }

  /** What was typed goes with the page, without a question, unless it was to be saved. */
  override onSystemBack(): boolean {
    this.draft.leave()
    return false
  }

  leave(): void {
    this.draft.leave()
    void appRouter().goBack()
  }

  /** The last remarks written with the chosen category. */
  get remarkSuggestions(): string[] {
    const { flow_type, amount_type_id } = this.request.value
    const config = this.config.valueOrNull
    const type = this.tabIndex.value === 0 ? FlowType.expense : FlowType.income
    // The list searched is that of the visible tab. Without comparing the kinds, a chosen expense
    // could be looked up among the income categories.
    if (!config || !amount_type_id || flow_type !== type.value) return []
    // Only active categories are searched, so one that has been put away offers no remarks.
    return categoriesForType(config, type).active.find(({ id }) => id === amount_type_id)?.remarks ?? []
  }

  /** To the minute, although a recognised bill has seconds. */
  get timeText(): string {
    // The pattern is as long as the text it produces, so "2026-01-02 03:04:00" is cut to
    // "2026-01-02 03:04".
    return this.request.value.flow_time?.slice(0, minutePattern.length) ?? ''
  }

  pickCategory(tab: BillTabType, { id, name, icon }: BillCategoryModel): void {
    // Kind and category change in one step, so no observer sees an expense category on an income
    // bill.
    this.change({ flow_type: tab.value, amount_type: name, amount_type_id: id, amount_type_icon: icon })
  }

  openCategorySettings(): Promise<void> {
    const { expense, income } = BillTabType
    return openCategorySettings(this.tabIndex.value === 0 ? expense : income, '记一笔')
  }

  pickBelongType(type: BillBelongType): void {
    this.belongType.value = type
  }

  async pickTime(): Promise<void> {
    const { openBillTimePicker } = await import('../../../ui/pickers/SecondsDateTimeSelectDialog')
    await openBillTimePicker((time) => {
      // Set in the callback, so merely opening the picker doesn't stop the bill from following the
      // day.
      this.isTimePicked = true
      // The day is stored twice, alone and with the time, and both have to come from the same
      // choice.
      this.change({ date: formatDate(time), flow_time: formatDate(time, minutePattern) })
    }, this.timeText)
  }

  editRemark(): void {
    showRemarkDialog({
      initialText: this.request.value.remark ?? '',
      quickNotes: this.remarkSuggestions,
      onConfirm: (remark) => {
        this.change({ remark })
        // Confirming an empty text removes the remark, and then there is nothing to show dark.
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
    // The calculator works on the text it is passed, so emptying the text is enough to start over.
    this.amountText.value = ''
  }

  pressKey(key: CalculatorBtnType): void {
    // Digits and operators only extend the text; the remaining keys need its value, so "12.5+3"
    // counts as 15.5 from here on.
    if (!endsInput(key)) {
      this.amountText.value = this.calculator.type(this.amountText.value, key)
      this.isBetweenBills = false
      return
    }
    const value = evaluateAmountExpression(this.amountText.value)
    // Text without a value does nothing, and confirm ends here without saving.
    if (value === null || key === CalculatorBtnType.confirm) return
    // An impatient second tap means no bill of ¥0.00.
    if (this.isBetweenBills) {
      // The last bill is already on the server, so this key has only to close the page, without a
      // result.
      if (key === CalculatorBtnType.save) appRouter().popPageOf(this)
    } else if (key === CalculatorBtnType.again) void this.saveAndContinue(Number(value))
    else if (this.given.fromOCR) this.handBack(Number(value))
    else void this.saveAndClose(Number(value))
  }

  /** The bill as it would be saved. */
  filledRequest(
    yuan = Number(evaluateAmountExpression(this.amountText.value) ?? Number.NaN),
  ): BillFlowRequest {
    // Both fields stand after the spread so that they replace the old ones. 19.99 yuan become 1999
    // cents, and the owner is worked out from the present choice.
    return {
      ...this.request.value,
      amount: centsOfYuan(yuan),
      amount_user: amountUserForBelongType(this.belongType.value),
    }
  }

  /** True when the server has the bill. Otherwise the editor stays as it is. */
  async saveBill(yuan: number): Promise<boolean> {
    // Only the first problem is told, although there may be two. An amount of exactly 0 is
    // accepted.
    const [problem] = this.problemsWith(yuan)
    if (problem) showToast(problem)
    if (problem || this.isSaving) return false
    this.isSaving = true
    // Taken before the wait, so keys pressed meanwhile change neither what is sent nor the sum
    // spoken below.
    const request = this.filledRequest(yuan)
    const reply = await whileLoading(() => (this.edited ?? this.draft).save(request))
    this.isSaving = false
    if (!reply.isSuccess) return false
    if (!userService().getFriendInfo()) showToast('账单已保存，匹配搭子后就会显示')
    // Has to come before the account is remembered below, which reads this.request; otherwise the
    // deleted account would be offered for the next bill.
    if (tellOfLostAccount(request, reply.data)) this.change(assetFieldsOf(null))
    // On a slow connection the next one is begun before the server has told its account.
    if (!this.edited) storeSelectedAssetAccount(userStore(), assetOf(this.request.value))
    // Not awaited, so a slow answer doesn't hold up the bill that has been saved.
    void loadLatestAsset()
    // Others see it in the list.
    speak(`已保存 ${request.amount_type} ${amountText(request.amount)}`)
    notifyMarks().billSavedSinceGuide = true
    trackCmgoEvent('Account.SUC')
    // The value of isNew depends on edited, which saveAndContinue clears only after this method
    // has returned.
    appEventBus().fireEvent(new BillChangeEvent({ saved: reply.data, isNew: !this.edited }))
    return true
  }

  private async takeUpTyped(): Promise<void> {
    const claimed = await claimUnsaved('bill')
    // The page may have gone during the wait. The claim is then given back at once, or the input
    // would stay out of reach of other editors.
    if (!claimed || this.disposed) return claimed?.letGo()
    // Registered before the next wait, so the place is released even if the page closes while the
    // input is being read.
    this.keep(claimed.letGo)
    this.place = claimed.place
    const typed = await this.draft.takeUp(this.place)
    if (this.disposed) return
    // Nothing was stored there, so whatever has been typed since the page opened is stored now.
    if (!typed) return this.keepTyped()
    const { request, amountText } = typed
    // The present category replaces the kept one. The owner is emptied because belongType decides
    // it: it is set from the kept ID below, and filledRequest turns it back into one.
    this.request.value = { ...request, ...this.categoryNow(request), amount_user: null }
    this.amountText.value = amountText
    // A kept owner who is no longer the partner comes out as self.
    this.belongType.value = billBelongOfAmountUser(presentOwner(request.amount_user))
    this.isRemarkConfirmed.value = Boolean(request.remark)
    this.tabIndex.value = request.flow_type === FlowType.income.value ? 1 : 0
    // A friendly word would lie below it, and comes with the next bill.
    this.guides.feedbackTarget.isArmed = false
    showToast('上次没保存的账单还在')
  }

  /** It may have another name since it was picked. Where a match has begun or ended, the book has others. */
  private categoryNow({ amount_type, amount_type_id, flow_type }: BillFlowRequest): Partial<BillFlowRequest> {
    // Without a config nothing can be compared, and the empty result leaves the category as it is.
    const config = this.config.valueOrNull
    if (!config) return {}
    const { active, in_active } = categoriesForType(config, flowTypeFromValue(flow_type))
    // Categories that were put away count too, so a bill that has one keeps it.
    const all = [...active, ...in_active]
    const category =
      all.find(({ id }) => id === amount_type_id) ?? all.find(({ name }) => name === amount_type)
    // Neither ID nor name was found. The ID is tried first and finds a renamed category; the name
    // finds the same one in another book, such as 餐饮 moving from 1 to 70.
    if (!category) return {}
    return { amount_type: category.name, amount_type_id: category.id, amount_type_icon: category.icon }
  }

  /** A bill is of the moment at which it is begun, unless somebody has picked another one. */
  private turnDay(): void {
    if (this.isBegun || this.isTimePicked) return
    // The request is built anew for its day and time only; a category or account already chosen
    // stays.
    const { date, flow_time } = buildBillFlowRequest(this.given)
    this.change({ date, flow_time })
  }

  private get isBegun(): boolean {
    const { remark, images } = this.request.value
    // Category, account and owner alone don't make a bill begun. After "再记" the pictures are still
    // there, and without the first condition they would count as new input.
    return !this.isBetweenBills && Boolean(this.amountText.value || remark || images.length > 0)
  }

  private keepTyped(): void {
    // The amount is a mere 0 because the text is kept beside it: an unfinished "12.5+" could not
    // be restored from a number.
    const typed = { request: this.filledRequest(0), amountText: this.amountText.value }
    // Null tells the draft that there is nothing worth keeping.
    this.draft.keep(this.isBegun ? typed : null)
  }

  private async saveAndClose(yuan: number): Promise<void> {
    // After a failure the page stays open with its input, ready for another try.
    if (!(await this.saveBill(yuan))) return
    trackEvent('manage_manual')
    this.afterSave()
    if (!this.edited) maybeShowRatingPrompt()
    // Without needPop, or for a new bill, the result carries no ID.
    const id = this.edited && this.given.needPop ? this.given.billID : null
    appRouter().popPageOf(this, { ...this.filledRequest(yuan), id })
  }

  /** The next bill is a new one, also after an edit. It keeps day, time, category, account and pictures. */
  private async saveAndContinue(yuan: number): Promise<void> {
    if (!(await this.saveBill(yuan))) return
    // Comes before the remark is cleared below, since it stores the remark with its category.
    this.afterSave()
    // Done here because the clean-up on closing the page will find null.
    this.edited?.leave()
    this.edited = null
    // Replaced before the fields are emptied, so those changes reach the new draft and not the one
    // just saved.
    this.draft = new BillDraft()
    // The editor still holds its place, and the new draft goes on storing there. What takeUp
    // returns is not needed.
    if (this.place) void this.draft.takeUp(this.place)
    this.clearAmountText()
    this.isBetweenBills = true
    this.isRemarkConfirmed.value = false
    // Drops what belonged to the saved bill alone; the fields not named here carry over to the
    // next one.
    this.change({ remark: null, auto: false, comments: [], reactions: [] })
    showToast('添加成功')
  }

  /** A recognised bill goes back to where it was opened, corrected; nothing is sent. */
  private handBack(yuan: number): void {
    // Unlike in saveBill, a problem is told but doesn't stop the bill from going back.
    for (const problem of this.problemsWith(yuan)) showToast(problem)
    appRouter().popPageOf(
      this,
      BillFlowRequest.toJson({ ...this.filledRequest(yuan), id: this.given.billID }),
    )
  }

  private problemsWith(yuan: number): string[] {
    // The order decides which message saveBill shows: with -0.01 and no category it is the one
    // about the amount.
    return [
      yuan < 0 ? '金额必须大于等于 0 哦~' : '',
      this.request.value.amount_type ? '' : '请选择类别',
    ].filter(Boolean)
  }

  private afterSave(): void {
    // Takes over the updated config at once, so the suggestions for the next bill already begin
    // with this remark.
    this.config.value = rememberCategoryRemark(this.request.value)
    appEventBus().fireEvent(new BillSaveEvent())
    setStoreValue(getStoreValue(0, 'manual_bill_count', userStore()) + 1, 'manual_bill_count', userStore())
  }

  /** "对方" stands for nobody any more. */
  private dropLostPartner(): void {
    // Only a bill meant for the partner changes; together and self stay as chosen.
    if (this.belongType.value === BillBelongType.ta && !userService().getFriendInfo())
      this.belongType.value = BillBelongType.self
  }

  private loadTypesConfig(): void {
    // If nothing can be read, the config already loaded is better than none.
    this.config.value = readAppTypesConfig() ?? this.config.valueOrNull
    // Follows the line above because categoryNow searches the new config; a renamed category thus
    // reaches the open bill.
    this.change(this.categoryNow(this.request.value))
  }

  private change(values: Partial<BillFlowRequest>): void {
    // Makes a new object instead of altering the old one, so a request read earlier stays as it
    // was.
    this.request.value = { ...this.request.value, ...values }
  }
}

/**
 * Null when the bill has no account, which is remembered too, so the next bill then starts without
 * one.
 */
const assetOf = ({ asset_id: id, asset_name: name, asset_icon: icon }: BillFlowRequest) =>
  id ? AssetAccountModel.fromJson({ id, name, icon }) : null
