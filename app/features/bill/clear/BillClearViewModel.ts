import { formatDate } from '../../../../shared/dates'
import { readJsonInt } from '../../../../shared/json'
import { BillAmountUserType } from '../../../../shared/records/billChoices'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiDelete } from '../../../net/apiRequest'
import { RequestIds } from '../../../net/RequestIds'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../../ui/loading'
import { showMonthPicker } from '../../../ui/pickers/DateWheelPicker'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { userStore } from '../../account/UserStore'
import { BillChangeEvent } from '../events'

/** None stands for the bills of all. */
function amountUserForClearTarget(target: BillAmountUserType): number | null {
  if (target === BillAmountUserType.all) return null
  if (target === BillAmountUserType.common) return -1
  const person =
    target === BillAmountUserType.self ? userService().getUserInfo() : userService().getFriendInfo()
  return person?.id ?? 0
}

export class BillClearViewModel extends BaseViewModel {
  readonly startDate = new Observable<Date | null>(null)
  readonly endDate = new Observable<Date | null>(null)
  readonly target = new Observable<BillAmountUserType>(BillAmountUserType.self)
  /** What is chosen here means the book of this pairing, and never one that has begun since. */
  private readonly matchId = userStore().readMatchInfo()?.id || undefined
  private readonly requestIds = new RequestIds()

  override initViewModel(): void {
    this.watchObservables([this.startDate, this.endDate, this.target])
    trackEvent('manage_export_show')
    trackEvent('clear_bill_show')
  }

  pickStartDate(): Promise<void> {
    return pickDay(this.startDate, (picked) => {
      const end = this.endDate.valueOrNull
      return end && picked > end ? '开始时间不能大于结束时间' : null
    })
  }

  pickEndDate(): Promise<void> {
    return pickDay(this.endDate, (picked) => {
      const start = this.startDate.valueOrNull
      return start && picked < start ? '结束时间不能小于开始时间' : null
    })
  }

  chooseTarget(target: BillAmountUserType): void {
    this.target.value = target
  }

  async clearBillsInRange(): Promise<void> {
    const [start, end] = [this.startDate.valueOrNull, this.endDate.valueOrNull]
    if (!start) return showToast('请选择开始时间')
    if (!end) return showToast('请选择结束时间')
    if (end < start) return showToast('结束时间不能小于开始时间')
    await this.requestBillClear(formatDate(start), formatDate(end))
  }

  private async requestBillClear(start_date: string, end_date: string): Promise<void> {
    const amount_user = amountUserForClearTarget(this.target.value)
    // Without an owner the server clears the bills of all.
    if (!userService().isMatched() || amount_user === 0) return showToast('请先进行匹配')
    const isConfirmed = await showCustomMessageDialog({
      title: '是否确认清除账单数据？',
      content: '清除所选的账单数据后，将无法再恢复，请谨慎操作。',
      confirmText: '确定',
      buttons: 'both',
    })
    if (!isConfirmed) return
    const query = { start_date, end_date, amount_user, match_id: this.matchId }
    const requestId = this.requestIds.idFor(JSON.stringify(query))
    const reply = await whileLoading(() => apiDelete('/api/flows/batch', null, query, { requestId }))
    if (reply.isAnswered) this.requestIds.forgetAll()
    const count = readJsonInt(reply.dataOnSuccess ?? {}, 'count')
    if (count > 0) appEventBus().fireEvent(new BillChangeEvent())
    if (reply.isSuccess) showToast(`成功清除${count}条流水`)
  }
}

/** A day that doesn't fit is told, and the old one stays. */
function pickDay(day: Observable<Date | null>, problemOf: (picked: Date) => string | null): Promise<void> {
  const pattern = 'yyyy.MM.dd'
  return showMonthPicker({
    withDay: true,
    pattern,
    initialText: day.valueOrNull ? formatDate(day.valueOrNull, pattern) : '',
    onPicked(picked) {
      const problem = problemOf(picked)
      if (problem) showToast(problem)
      else day.value = picked
    },
  })
}
