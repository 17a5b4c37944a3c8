import { daysBetween, formatDate } from '../../../../shared/dates'
import { type BookMonth, daysOfBookMonth } from '../../../../shared/months'
import { formatPlaceholders } from '../../../../shared/placeholders'
import { BelongType, DailyFlowGroupModel, FlowType, MonthSummaryModel } from '../../../../shared/records/bill'
import { TMMessageBodyType } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { commonStore } from '../../../core/stores'
import { apiGet } from '../../../net/apiRequest'
import { userService } from '../../account/UserService'
import { imService } from '../../chat/IMService'
import { filterDayGroupsByBelong } from '../../home/monthFigures'
import { BillChangeEvent } from '../events'

/** What a month comes to, as far as it passes the filter. Amounts are cents. */
interface MonthFigures {
  total: number
  dailyAverage: number
  byDay: ReadonlyMap<string, number>
  days: readonly DailyFlowGroupModel[]
}

/** What was spent, or earned, in one month. */
export class BillFlowPageViewModel extends BaseViewModel {
  /** None until it has come. */
  readonly monthSummary = new Observable<MonthSummaryModel | null>(null)
  readonly busy = new Observable(false)
  readonly belongFilter = new Observable<BelongType>(BelongType.all)
  /** The only day to list. */
  readonly selectedDay = new Observable<string | null>(null)
  private loads = 0

  constructor(
    readonly month: BookMonth,
    readonly flowType: FlowType,
  ) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.monthSummary, this.busy, this.belongFilter, this.selectedDay])
    const name = `mq_refresh_bill_${this.flowType.value}`
    const reload = () => void this.loadMonthFlowSummary()
    this.keep(
      imService().addMessageHandler(({ type }) => {
        if (type === TMMessageBodyType.billState) reload()
      }, name),
      appEventBus().subscribeEvent(BillChangeEvent, reload, name),
    )
    reload()
  }

  /** The month shown stays when it can't be loaded. */
  async loadMonthFlowSummary(): Promise<void> {
    this.loads += 1
    const asked = this.loads
    this.busy.value = true
    const path = formatPlaceholders('/api/flows/%1', [this.flowType.value])
    const { year, month } = this.month
    const summary = (await apiGet(path, MonthSummaryModel, { year, month })).dataOnSuccess
    if (asked !== this.loads) return
    if (summary) this.monthSummary.value = summary
    this.busy.value = false
  }

  /** The same day again shows all of them. */
  selectFlowPageDay(day: string): void {
    this.selectedDay.value = day === this.selectedDay.valueOrNull ? null : day
  }

  get figures(): MonthFigures {
    const users = userService()
    const people = { userId: users.currentUserId(), partnerId: users.getFriendInfo()?.id ?? null }
    const all = filterDayGroupsByBelong(
      this.monthSummary.valueOrNull?.list ?? [],
      this.belongFilter.value,
      people,
    )
    const byDay = new Map(all.map((day) => [day.date, this.amountOf(day)]))
    const total = all.reduce((sum, day) => sum + this.amountOf(day), 0)
    const selected = this.selectedDay.valueOrNull
    const days = selected
      ? [all.find(({ date }) => date === selected) ?? DailyFlowGroupModel.fromJson({ date: selected })]
      : all
    return { total, dailyAverage: dailyAverage(this.month, total), byDay, days }
  }

  private amountOf(day: DailyFlowGroupModel): number {
    return this.flowType === FlowType.income ? day.income : day.expense
  }
}

/** Over the days of the month that have come; none of a month that hasn't begun. */
export function dailyAverage(month: BookMonth, total: number): number {
  const { from, until } = daysOfBookMonth(month, commonStore().startDay)
  const days = Math.min(daysBetween(from, formatDate(new Date())) + 1, daysBetween(from, until))
  return days < 1 ? 0 : total / days
}
