import { AssistantDailyTasks } from '../../../../shared/dailyTasks'
import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import { jsonMapOf, readJsonString } from '../../../../shared/json'
import type { BookMonth } from '../../../../shared/months'
import { FlowType, flowTypeFromValue, type MonthSummaryModel } from '../../../../shared/records/bill'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { completeAssistantDailyTask } from '../../assistant/dailyTasks'
import { bookMonthLabel, followThisMonth, pickBookMonth, thisBookMonth } from '../../book/bookMonths'
import { BillFlowPageViewModel } from './BillFlowPageViewModel'
import { isMonthGiven } from './openDayTransactions'

type Tabs = readonly [expense: BillFlowPageViewModel, income: BillFlowPageViewModel]

/** One month of the book: what was spent, and what was earned. */
export class MonthTransactionsViewModel extends BaseViewModel {
  readonly tabs: Observable<Tabs>
  readonly chosenType: Observable<FlowType>
  private readonly started = new Set<BillFlowPageViewModel>()

  constructor(extra: unknown) {
    super()
    const given = jsonMapOf(extra)
    const flowType = readJsonString(given, 'flowType')
    const isExpense = !flowType || flowTypeFromValue(flowType) === FlowType.expense
    this.chosenType = new Observable<FlowType>(isExpense ? FlowType.expense : FlowType.income)
    const summary = isMonthGiven(extra) ? extra.summary : undefined
    this.tabs = new Observable(tabsOf(monthOf(readJsonString(given, 'date')), summary))
  }

  override initViewModel(): void {
    this.watchObservables([this.tabs, this.chosenType])
    trackCmgoEvent('Bill.IM')
    trackEvent('page_bill_show')
    void completeAssistantDailyTask(AssistantDailyTasks.lookFlow)
    this.startTab(this.chosenType.value)
    this.keep(
      () => this.closeTabs(),
      followThisMonth(
        () => this.month,
        (month) => this.showMonth(month),
      ),
    )
  }

  tabOf(type: FlowType): BillFlowPageViewModel {
    const [expense, income] = this.tabs.value
    return type === FlowType.income ? income : expense
  }

  get monthLabel(): string {
    return bookMonthLabel(this.month)
  }

  pickMonth(): Promise<void> {
    return pickBookMonth(this.month, (month) => this.showMonth(month))
  }

  showMonth({ year, month }: BookMonth): void {
    if (this.disposed || (year === this.month.year && month === this.month.month)) return
    this.closeTabs()
    this.tabs.value = tabsOf({ year, month })
    this.startTab(this.chosenType.value)
  }

  chooseType(type: FlowType): void {
    this.startTab(type)
    this.chosenType.value = type
  }

  /** Each loads when it first comes into sight. */
  startTab(type: FlowType): void {
    const tab = this.tabOf(type)
    if (this.started.has(tab)) return
    this.started.add(tab)
    tab.initViewModel()
  }

  openSearch(): void {
    trackEvent('search_ck')
    void appRouter().push('/bill/search', {
      date: formatDate(new Date(this.month.year, this.month.month - 1)),
    })
  }

  private closeTabs(): void {
    for (const tab of this.tabs.value) tab.disposeViewModel()
  }

  private get month(): BookMonth {
    return this.tabs.value[0].month
  }
}

const tabsOf = (month: BookMonth, summary?: MonthSummaryModel): Tabs => [
  new BillFlowPageViewModel(month, FlowType.expense, summary),
  new BillFlowPageViewModel(month, FlowType.income, summary),
]

/** A day names its calendar month; without one it is the book's month of today. */
function monthOf(day: string): BookMonth {
  const date = parseLocalDateTime(day)
  return date ? { year: date.getFullYear(), month: date.getMonth() + 1 } : thisBookMonth()
}
