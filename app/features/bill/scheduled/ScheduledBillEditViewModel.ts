import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import { firstDueDay } from '../../../../shared/dueDays'
import { formatPlaceholders } from '../../../../shared/placeholders'
import { BillBelongType, type BillTabType } from '../../../../shared/records/bill'
import type { BillCategoryModel } from '../../../../shared/records/category'
import { generateCompactUuid } from '../../../../shared/records/message'
import { BillTimerMethodType, DialyItems, ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import { centsOfYuan, yuanText } from '../../../core/amounts'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { FilledForm } from '../../../core/FilledForm'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { apiGet, apiPost, apiPut, type RequestOptions } from '../../../net/apiRequest'
import { closeGonePage } from '../../../ui/closeGonePage'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../../ui/loading'
import { showDateWheelPicker } from '../../../ui/pickers/DateWheelPicker'
import { closeNumberKeyboard, showNumberKeyboardDialog } from '../../../ui/sheets/NumberKeyboardDialog'
import { showToast } from '../../../ui/toast'
import { showAccountPickerDialog } from '../../asset/AccountPickerDialog'
import { tellOfLostAccount } from '../../asset/tellOfLostAccount'
import { amountUserForBelongType, billBelongOfAmountUser } from '../billBelongType'
import { showBelongPicker } from './BillBelongPickerSheet'
import { showScheduledBillCategoryDialog } from './ScheduledBillCategoryDialog'
import { periodForEditing, periodValueForSave } from './schedule'
import { showTimerBillMethodDialog } from './TimerBillMethodPicker'

/** A new rule, or one that there is. */
export class ScheduledBillEditViewModel extends BaseViewModel {
  /** Names the new rule until the server has it: a call that is repeated makes no second one. */
  private readonly draftId = generateCompactUuid()
  /** As it will be sent, save for what is typed and picked below. */
  readonly rule = new Observable<ScheduledBillModel>({
    ...ScheduledBillModel.fromJson({}),
    method: BillTimerMethodType.daily.value,
    period: DialyItems.daily.value,
    start_time: formatDate(new Date()),
    end_time: '',
    forever: true,
    remark: '',
    asset_name: '',
    asset_id: 0,
  })
  /** As typed. */
  readonly amountText = new Observable('')
  readonly belongType = new Observable<BillBelongType>(BillBelongType.self)
  private readonly form = new FilledForm([this.rule, this.amountText, this.belongType])

  /** Of a rule that there is: nothing can be entered before it has come. */
  readonly loadState: Observable<NetLoadState>

  constructor(readonly id: number | null) {
    super()
    this.loadState = new Observable<NetLoadState>(id === null ? 'done' : 'loading')
  }

  override initViewModel(): void {
    this.watchObservables([this.rule, this.amountText, this.belongType, this.loadState])
    trackCmgoEvent('Account.Regular.Set.IM')
    void this.loadScheduledBill()
  }

  override get isHalfFilled(): boolean {
    return this.form.isChanged
  }

  /** What still keeps the rule from being saved; none when nothing does. */
  get problem(): string | null {
    const { amount_type, forever, end_time } = this.rule.value
    if (!amount_type) return '请选择类别'
    if (!this.amountText.value) return '请输入金额'
    if (forever) return null
    if (!end_time) return '定期结束需要选择结束时间哦～'
    if (end_time < formatDate(new Date())) return '截止日期不能早于今天哦～'
    const first = this.firstDay
    return end_time < first ? `${first.replaceAll('-', '.')}才记第一笔，截止日期不能早于这一天哦～` : null
  }

  /** On which a new rule books first. One that there is may end before it books again. */
  private get firstDay(): string {
    const { method, period } = this.rule.value
    const today = formatDate(new Date())
    return this.id === null ? firstDueDay({ method: method ?? '', period: period ?? '' }, today) : today
  }

  async loadScheduledBill(options?: RequestOptions): Promise<void> {
    if (this.id === null) return
    this.loadState.value = 'loading'
    const path = formatPlaceholders('/api/regular/%1', [this.id])
    const reply = await apiGet(path, ScheduledBillModel, undefined, options)
    if (reply.code === 404) return closeGonePage(this, reply.msg)
    const rule = reply.dataOnSuccess
    if (rule) this.takeRule(rule)
    this.loadState.value = rule ? 'done' : 'error'
  }

  openScheduledBillCategoryDialog(): void {
    showScheduledBillCategoryDialog(this)
  }

  takeCategory(tab: BillTabType, { id, name, icon }: BillCategoryModel): void {
    this.change({ flow_type: tab.value, amount_type: name, amount_type_id: id, amount_type_icon: icon })
  }

  openScheduledBillAmountKeypad(): void {
    void showNumberKeyboardDialog({
      onChange: (text) => {
        this.amountText.value = text
      },
      onConfirm: closeNumberKeyboard,
    })
  }

  openScheduledBillAssetPicker(): void {
    void showAccountPickerDialog({
      currentAccountId: this.rule.value.asset_id,
      onPick: (account) => this.change({ asset_name: account?.name ?? '', asset_id: account?.id ?? 0 }),
    })
  }

  async pickBelongType(): Promise<void> {
    const picked = await showBelongPicker(this.belongType.value)
    if (picked) this.belongType.value = picked
  }

  async openTimerBillMethodDialog(): Promise<void> {
    const picked = await showTimerBillMethodDialog(this.rule.value)
    if (picked) this.confirmTimerBillMethod(picked.method, picked.label)
  }

  confirmTimerBillMethod(method: BillTimerMethodType, label: string): void {
    this.change({ method: method.value, period: periodValueForSave(method, label) })
  }

  /** A rule that ends needs its last day, so that is asked for at once. */
  async chooseEndMode(forever: boolean): Promise<void> {
    this.change({ forever })
    if (!forever) await this.pickScheduledBillDeadline()
  }

  typeRemark(remark: string): void {
    this.change({ remark })
  }

  async saveScheduledBill(): Promise<void> {
    const { problem } = this
    if (problem) return showToast(problem)
    if (this.id !== null && !(await confirmScheduledBillChange())) return
    const body = ScheduledBillModel.toJson(this.filledRule())
    const reply = await whileLoading(() =>
      this.id === null
        ? apiPost('/api/regular', body, ScheduledBillModel, { requestId: this.draftId })
        : apiPut(formatPlaceholders('/api/regular/%1', [this.id]), body, ScheduledBillModel),
    )
    if (reply.code === 404) return closeGonePage(this, reply.msg)
    if (!reply.isSuccess) return showToast('失败了,再试一次吧')
    trackCmgoEvent('Account.Regular.Set.SUC')
    showToast(this.id === null ? '创建成功' : '更新成功')
    tellOfLostAccount(this.rule.value, reply.data)
    appRouter().popPageOf(this, { update: true })
  }

  private filledRule(): ScheduledBillModel {
    const { forever, end_time, start_time } = this.rule.value
    return {
      ...this.rule.value,
      id: null,
      // The page may have been open for days.
      start_time: this.id === null ? formatDate(new Date()) : start_time,
      amount: centsOfYuan(Number(this.amountText.value) || 0),
      amount_user: amountUserForBelongType(this.belongType.value),
      end_time: forever ? '' : end_time,
    }
  }

  private takeRule(rule: ScheduledBillModel): void {
    const end_time = rule.end_time?.slice(0, 10) ?? ''
    const forever = rule.forever === true || !end_time
    this.rule.value = { ...rule, period: periodForEditing(rule), end_time, forever }
    this.amountText.value = yuanText(rule.amount ?? 0)
    this.belongType.value = billBelongOfAmountUser(rule.amount_user)
    this.form.begin()
  }

  private async pickScheduledBillDeadline(): Promise<void> {
    const thisYear = new Date().getFullYear()
    const initial = parseLocalDateTime(this.rule.value.end_time || this.firstDay) ?? new Date()
    const picked = await showDateWheelPicker({
      title: '选择截止日期',
      initial,
      firstYear: Math.min(thisYear, initial.getFullYear()),
      lastYear: thisYear + 1,
    })
    if (picked) this.change({ end_time: picked })
  }

  private change(values: Partial<ScheduledBillModel>): void {
    this.rule.value = { ...this.rule.value, ...values }
  }
}

async function confirmScheduledBillChange(): Promise<boolean> {
  const confirmed = await showCustomMessageDialog({
    title: '确认修改？',
    content: '本次修改定时记账不会影响已攒入的历史记录，次日按照修改内容自动生效',
    buttons: 'both',
  })
  return confirmed === true
}
