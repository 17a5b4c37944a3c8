import { type BookMonth, bookMonthOfDay } from '../../../../shared/months'
import { formatPlaceholders } from '../../../../shared/placeholders'
import { BelongType, DailyFlowGroupModel, FlowType, MonthSummaryModel } from '../../../../shared/records/bill'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { commonStore } from '../../../core/stores'
import { apiGet } from '../../../net/apiRequest'
import { BookFollower } from '../../book/BookFollower'
import { dailyAverage } from '../../book/bookMonths'
import { filterDayGroupsByBelong } from '../list/filterDayGroupsByBelong'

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
  readonly monthSummary: Observable<MonthSummaryModel | null>
  readonly belongFilter = new Observable<BelongType>(BelongType.all)
  /** The only day to list. */
  readonly selectedDay = new Observable<string | null>(null)
  private readonly summary: BookFollower<MonthSummaryModel>

  constructor(
    readonly month: BookMonth,
    readonly flowType: FlowType,
    /** All bills of the month, when whoever opens the page has them. */
    given?: MonthSummaryModel,
  ) {
    super()
    this.monthSummary = new Observable(given ? billsOfType(given, flowType) : null)
    this.summary = new BookFollower<MonthSummaryModel>(
      {
        ask: (options) => {
          const { year, month } = this.month
          const path = formatPlaceholders('/api/flows/%1', [this.flowType.value])
          return apiGet(path, MonthSummaryModel, { year, month }, options)
        },
        show: (summary) => {
          this.monthSummary.value = summary
        },
        forget: () => {
          this.monthSummary.value = null
        },
        // What is given shows already: the page may come in before anything is loaded.
        isDebounced: given !== undefined,
      },
      given !== undefined,
    )
  }

  override initViewModel(): void {
    const { loadState } = this.summary
    this.watchObservables([this.monthSummary, loadState, this.belongFilter, this.selectedDay])
    this.keep(this.summary.follow())
  }

  /** Nothing shows yet, but may come. */
  get busy(): boolean {
    return this.summary.loadState.value === 'loading'
  }

  /** True when the month has come. The month shown stays when it can't be loaded. */
  loadMonthFlowSummary(): Promise<boolean> {
    return this.summary.load({ isAsked: true })
  }

  /** The same day again shows all of them. */
  selectFlowPageDay(day: string): void {
    this.selectedDay.value = day === this.selectedDay.valueOrNull ? null : day
  }

  /** Of a day that only fills the first or last week of this month. */
  get otherMonthOfSelectedDay(): BookMonth | null {
    const day = this.selectedDay.valueOrNull
    const month = day ? bookMonthOfDay(day, commonStore().startDay) : this.month
    return month.month === this.month.month ? null : month
  }

  get figures(): MonthFigures {
    const all = filterDayGroupsByBelong(this.monthSummary.valueOrNull?.list ?? [], this.belongFilter.value)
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

function billsOfType(month: MonthSummaryModel, type: FlowType): MonthSummaryModel {
  const days = month.list ?? []
  const list = days.map((day) => ({
    ...day,
    list: day.list?.filter(({ flow_type }) => flow_type === type.value) ?? [],
  }))
  return { ...month, list: list.filter((day) => day.list.length > 0) }
}
