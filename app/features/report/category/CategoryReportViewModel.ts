import { addDays } from '../../../../shared/dates'
import { BelongType } from '../../../../shared/records/bill'
import { CalenderType } from '../../../../shared/records/billChoices'
import { type DayExpenseModel, FlowPageModel } from '../../../../shared/records/billLists'
import type { BillCategoryModel } from '../../../../shared/records/category'
import { generateCompactUuid } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { pause } from '../../../core/pause'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiGet } from '../../../net/apiRequest'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileOpening } from '../../../ui/loading'
import { askedOwner } from '../../bill/billBelongType'
import { BookFollower } from '../../book/BookFollower'
import { cachedCategoryConfig } from '../../category/categoryConfig'
import { HomeAppConfigDidChangedEvent } from '../../category/events'
import { ReportDateController } from '../ReportDateController'

const log = getLogger('CategoryReportViewModel')

/** What a report of one category is asked for, in the words of its page. */
interface CategoryReport {
  typeName: string
  /** The first day of the period. */
  selectedTime: string
  /** The label of a `CalenderType`. */
  calendarType: string
  /** "自己", "对方", "共同"; any other word stands for all bills. */
  billType: string
  /** "收入" or "支出" */
  flowType: string
  /** Of the category. */
  icon?: string | undefined
}

/** How many days further back each next page reaches. */
const daysOfPage = 7
/** ms from one further page to the next, however fast somebody scrolls. */
const pauseBetweenPages = 500

/** The bills of one category in a period, day by day; those of a year come page by page. */
export class CategoryReportViewModel extends BaseViewModel {
  readonly dayGroups = new ObservableList<DayExpenseModel>()
  readonly totalAmount = new Observable(0)
  readonly totalCount = new Observable(0)
  readonly loadingMore = new Observable(false)
  readonly dateController: ReportDateController
  /** The next older day with such bills; empty behind the last one. */
  private readonly nextDate = new Observable('')
  /** How far the further pages reach, to load them again together with the first one. */
  private loadedFrom: string | null = null
  private lastLoadMoreAt = 0
  /** A further page was asked for and didn't come. */
  private isMoreDue = false
  /** Counts the loads of all that is there. */
  private reloads = 0
  /** By it the category is found again when it has another name. */
  private readonly categoryId: number | undefined
  private readonly bills = new BookFollower<FlowPageModel>({
    question: () => `${this.report.typeName} ${this.dateController.getSnapshot()}`,
    ask: (options) => {
      this.reloads += 1
      const ask = () =>
        this.loadCategoryReportPage(this.loadedFrom, this.dateController.periodEnd, options.isAsked)
      // After a change the bills that are there stay in reach.
      return this.loadState.value === 'loading' ? whileOpening(ask) : ask()
    },
    show: (page) => {
      this.dayGroups.replaceObservableList(page.list ?? [])
      this.showTotals(page)
      if (this.isMoreDue) void this.loadMoreCategoryReport()
    },
    forget: () => this.forgetDays(),
  })
  readonly loadState: Observable<NetLoadState> = this.bills.loadState

  constructor(public report: CategoryReport) {
    super()
    const kind = CalenderType.members.find(({ label }) => label === report.calendarType) ?? CalenderType.month
    this.dateController = new ReportDateController(kind, report.selectedTime)
    this.categoryId = this.categories.find(({ name }) => name === report.typeName)?.id
  }

  override initViewModel(): void {
    this.watchObservables([
      this.dayGroups,
      this.totalAmount,
      this.totalCount,
      this.loadState,
      this.loadingMore,
      this.nextDate,
    ])
    this.keep(
      this.dateController.subscribeReportDateEvents(),
      this.dateController.subscribe(() => {
        this.forgetDays()
        void this.bills.load()
      }),
      appEventBus().subscribeEvent(
        HomeAppConfigDidChangedEvent,
        () => {
          const category = this.categories.find(({ id }) => id === this.categoryId)
          if (category) this.renameCategory(category.name)
        },
        `CategoryReport${generateCompactUuid()}`,
      ),
      this.bills.follow(),
    )
  }

  get hasMore(): boolean {
    return this.nextDate.value !== ''
  }

  refreshCategoryReport(): Promise<boolean> {
    return this.bills.load({ isAsked: true })
  }

  /** Its name may change while its bills show. */
  renameCategory(typeName: string): void {
    if (typeName === this.report.typeName) return
    this.report = { ...this.report, typeName }
    void this.bills.load()
  }

  /** The days before those that are there. */
  async loadMoreCategoryReport(): Promise<void> {
    const [end, period] = [this.nextDate.value, this.dateController.getSnapshot()]
    if (!end || this.loadingMore.value) return
    this.loadingMore.value = true
    const wait = this.lastLoadMoreAt + pauseBetweenPages - Date.now()
    if (wait > 0) await pause(wait)
    const start = this.clampToPeriodStart(addDays(end, -daysOfPage))
    const { reloads } = this
    const reply = await this.loadCategoryReportPage(start, end)
    this.lastLoadMoreAt = Date.now()
    this.loadingMore.value = false
    const page = reply.dataOnSuccess
    if (!page) log.warning(`load report category details more error: ${reply.msg}`)
    // The list may show another period by now, or go on with another day.
    if (period !== this.dateController.getSnapshot() || end !== this.nextDate.value) return
    this.isMoreDue = !page
    if (!page) return
    this.loadedFrom = start
    this.dayGroups.replaceObservableList([...this.dayGroups, ...(page.list ?? [])])
    this.showTotals(page)
    // A change that came meanwhile may not be in this page.
    if (reloads !== this.reloads) void this.bills.load()
  }

  /** Whose bills count: see `askedOwner`. */
  get owner(): number | null {
    const scope = BelongType.members.find(({ label }) => label === this.report.billType)
    return askedOwner(scope ?? BelongType.all)
  }

  get flowKind(): 'income' | 'expense' {
    return this.report.flowType === '收入' ? 'income' : 'expense'
  }

  private get categories(): BillCategoryModel[] {
    const { active, in_active } = cachedCategoryConfig()[this.flowKind]
    return [...active, ...in_active]
  }

  buildCategoryReportQuery(): Record<string, unknown> {
    const { owner, flowKind } = this
    return {
      type_name: this.report.typeName,
      flow_type: flowKind,
      ...(owner !== null && { amount_user: owner }),
      ...this.periodQuery,
    }
  }

  private loadCategoryReportPage(
    start: string | null,
    end: string,
    isAsked = false,
  ): Promise<ApiResponse<FlowPageModel>> {
    const days = start && { start_date: start, end_date: end }
    const query = { ...this.buildCategoryReportQuery(), ...days }
    return apiGet('/api/flows/type', FlowPageModel, query, { isAsked })
  }

  private clampToPeriodStart(day: string): string {
    const { periodStart } = this.dateController
    return day < periodStart ? periodStart : day
  }

  private showTotals({ total_amount, total_count, next_date }: FlowPageModel): void {
    this.totalAmount.value = total_amount
    this.totalCount.value = total_count
    this.nextDate.value = next_date
  }

  private forgetDays(): void {
    this.dayGroups.clearList()
    this.nextDate.value = ''
    this.loadedFrom = null
    this.isMoreDue = false
    this.loadState.value = 'loading'
  }

  private get periodQuery(): object {
    const { periodKind, periodStart } = this.dateController
    if (periodKind === CalenderType.week)
      return { week_start: periodStart, week_end: addDays(periodStart, 6) }
    const [year, month] = periodStart.split('-').map(Number)
    return periodKind === CalenderType.year ? { year } : { year, month }
  }
}
