import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import { formatPlaceholders } from '../../../../shared/placeholders'
import { BillBelongType, type BillTabType } from '../../../../shared/records/bill'
import type { BillCategoryModel } from '../../../../shared/records/category'
import { BillTimerMethodType, DialyItems, ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import { centsOfYuan, yuanText } from '../../../core/amounts'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { apiGet, apiPost, apiPut } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../../ui/loading'
import { dismissOverlay } from '../../../ui/overlay'
import { showDateWheelPicker } from '../../../ui/pickers/DateWheelPicker'
import { numberKeyboardTag, showNumberKeyboardDialog } from '../../../ui/sheets/NumberKeyboardDialog'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { amountUserForBelongType } from '../entry/billFlowRequest'
import { showBelongPicker } from './BelongPickerSheet'
import { showScheduledBillCategoryDialog } from './ScheduledBillCategoryDialog'
import { periodValueForSave } from './schedule'
import { showTimerBillMethodDialog } from './TimerBillMethodPicker'

/** A new rule, or one that there is. */
export class ScheduledBillEditViewModel extends BaseViewModel {
  /** As it will be sent, save for what is typed and picked below. */
  readonly rule = new Observable<ScheduledBillModel>({
    ...ScheduledBillModel.fromJson({}),
    method: BillTimerMethodType.daily.value,
    period: DialyItems.daily.value,
    start_time: formatDate(new Date()),
    end_time: '',
    forever: true,
    asset_name: '',
    asset_id: 0,
  })
  /** As typed. */
  readonly amountText = new Observable('')
  readonly belongType = new Observable<BillBelongType>(BillBelongType.self)

  constructor(readonly id: number | null) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.rule, this.amountText, this.belongType])
    trackCmgoEvent('Account.Regular.Set.IM')
    if (this.id !== null) void this.loadScheduledBill(this.id)
  }

  /** What still keeps the rule from being saved; none when nothing does. */
  get problem(): string | null {
    const { amount_type, forever, end_time } = this.rule.value
    if (!amount_type) return '请选择类别'
    if (!this.amountText.value) return '请输入金额'
    if (forever) return null
    if (!end_time) return '定期结束需要选择结束时间哦～'
    return end_time < formatDate(new Date()) ? '截止日期不能早于今天哦～' : null
  }

  pickCategory(): void {
    showScheduledBillCategoryDialog(this)
  }

  takeCategory(tab: BillTabType, { id, name, icon }: BillCategoryModel): void {
    this.change({ flow_type: tab.value, amount_type: name, amount_type_id: id, amount_type_icon: icon })
  }

  typeAmount(): void {
    const take = (text: string) => {
      this.amountText.value = text
    }
    void showNumberKeyboardDialog({
      onChange: take,
      onConfirm(value) {
        take(value)
        dismissOverlay(numberKeyboardTag)
      },
    })
  }

  async pickBelongType(): Promise<void> {
    const picked = await showBelongPicker(this.belongType.value)
    if (picked) this.belongType.value = picked
  }

  async pickMethod(): Promise<void> {
    const picked = await showTimerBillMethodDialog(this.rule.value)
    if (picked) this.takeMethod(picked.method, picked.label)
  }

  takeMethod(method: BillTimerMethodType, label: string): void {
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
        ? apiPost('/api/regular', body)
        : apiPut(formatPlaceholders('/api/regular/%1', [this.id]), body),
    )
    if (!reply.isSuccess) return showToast('失败了,再试一次吧')
    trackCmgoEvent('Account.Regular.Set.SUC')
    showToast(this.id === null ? '创建成功' : '更新成功')
    appRouter().popPageOf(this, { update: true })
  }

  private filledRule(): ScheduledBillModel {
    const { forever, end_time } = this.rule.value
    return {
      ...this.rule.value,
      id: null,
      amount: centsOfYuan(Number(this.amountText.value) || 0),
      amount_user: amountUserForBelongType(this.belongType.value),
      end_time: forever ? '' : end_time,
    }
  }

  private async loadScheduledBill(id: number): Promise<void> {
    const path = formatPlaceholders('/api/regular/%1', [id])
    const rule = (await apiGet(path, ScheduledBillModel)).dataOnSuccess
    if (this.disposed) return
    if (!rule) return showToast('加载失败')
    const end_time = rule.end_time?.slice(0, 10) ?? ''
    this.rule.value = { ...rule, end_time, forever: rule.forever === true || !end_time }
    this.amountText.value = yuanText(rule.amount ?? 0)
    this.belongType.value = belongTypeOf(rule)
  }

  private async pickScheduledBillDeadline(): Promise<void> {
    const initial = parseLocalDateTime(this.rule.value.end_time ?? '') ?? new Date()
    const picked = await showDateWheelPicker({
      title: '选择截止日期',
      initial,
      firstYear: initial.getFullYear(),
      lastYear: new Date().getFullYear() + 1,
    })
    if (picked) this.change({ end_time: picked })
  }

  private change(values: Partial<ScheduledBillModel>): void {
    this.rule.value = { ...this.rule.value, ...values }
  }
}

function belongTypeOf({ amount_user }: ScheduledBillModel): BillBelongType {
  if (amount_user === null) return BillBelongType.together
  return userService().isCurrentUserId(amount_user) ? BillBelongType.self : BillBelongType.ta
}

async function confirmScheduledBillChange(): Promise<boolean> {
  const confirmed = await showCustomMessageDialog({
    title: '确认修改？',
    content: '本次修改定时记账不会影响已攒入的历史记录，次日按照修改内容自动生效',
    confirmText: '确认',
    cancelText: '取消',
    buttons: 'both',
  })
  return confirmed === true
}
