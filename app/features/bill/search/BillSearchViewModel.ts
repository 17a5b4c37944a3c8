import { FlowSearchResultModel } from '../../../../shared/records/bill'
import { amountText } from '../../../core/amounts'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiPost, type RequestOptions } from '../../../net/apiRequest'
import { whileLoading } from '../../../ui/loading'
import { speak } from '../../../ui/speak'
import { showToast } from '../../../ui/toast'
import { BookFollower } from '../../book/BookFollower'
import { showMonthSelectDialog } from './BillDateRangeSheet'
import { type BillSearchFilter, emptyFilter, filterValues } from './BillSearchFilter'
import { showBillSearchFilterDialog } from './BillSearchFilterDialog'
import { type DateRangeChoice, monthChoiceOf } from './DateRangeChoice'

const pageSize = 3000
export const nothingFoundText = '暂未搜索到符合条件的账单'

type Question = ReturnType<typeof questionOf>

/** Bills whose text holds a keyword, from a period and through a filter. */
export class BillSearchViewModel extends BaseViewModel {
  readonly keyword = new Observable('')
  readonly period: Observable<DateRangeChoice>
  readonly filter = new Observable(emptyFilter)
  /** None before the first search. */
  readonly result = new Observable<FlowSearchResultModel | null>(null)
  private asked: Question | null = null
  /** What the result answers. Its further pages belong to it, whatever was asked since. */
  private answered: Question | null = null
  private pages = 0
  hasMore = false
  private readonly search = new BookFollower<FlowSearchResultModel>({
    question: () => this.asked && JSON.stringify(this.asked),
    ask: (options) => askForPage(this.asked, 1, options),
    show: (found) => {
      this.answered = this.asked
      this.showPages(1, found)
    },
    forget: () => {
      this.asked = null
      this.result.value = null
    },
  })
  readonly loadState = this.search.loadState

  /** `date` is a day of the month that was shown where the search began. */
  constructor(date: string) {
    super()
    this.period = new Observable(monthChoiceOf(date))
  }

  override initViewModel(): void {
    this.watchObservables([this.keyword, this.period, this.filter, this.result, this.loadState])
    this.keep(this.search.follow())
  }

  /** What the result answers, in one word. */
  get answeredKey(): string {
    return JSON.stringify(this.answered)
  }

  async submitBillSearch(): Promise<void> {
    if (this.keyword.value) await this.searchIfKeyword()
    else showToast('输入关键字进行搜索')
  }

  async openSearchMonthRange(): Promise<void> {
    const period = await showMonthSelectDialog(this.period.value)
    if (!period) return
    this.period.value = period
    await this.searchIfKeyword()
  }

  async openSearchFilter(): Promise<void> {
    const filter = await showBillSearchFilterDialog(this.filter.value)
    if (!filter) return
    this.filter.value = filter
    await this.searchIfKeyword()
  }

  async loadNextPage(): Promise<void> {
    const shown = this.result.valueOrNull
    if (!shown) return
    const next = (await askForPage(this.answered, this.pages + 1)).dataOnSuccess
    // Another result has come meanwhile, with pages of its own.
    if (next && shown === this.result.valueOrNull) this.showPages(this.pages + 1, next, shown)
  }

  private async searchIfKeyword(): Promise<void> {
    if (!this.keyword.value) return
    this.asked = questionOf(this.keyword.value, this.period.value, this.filter.value)
    await whileLoading(() => this.search.load({ isAsked: true }))
    if (this.result.valueOrNull) speak(summaryOf(this.result.value))
  }

  private showPages(pages: number, newest: FlowSearchResultModel, before?: FlowSearchResultModel): void {
    trackEvent('search_result_show', { state: newest.list.length > 0 ? '有结果' : '无结果' })
    this.pages = pages
    this.hasMore = newest.list.reduce((count, { list }) => count + (list?.length ?? 0), 0) >= pageSize
    this.result.value = before ? joined(before, newest) : newest
  }
}

function summaryOf(found: FlowSearchResultModel): string {
  const { list, expense_count, total_expense, income_count, total_income } = found
  if (list.length === 0) return nothingFoundText
  return `支出${expense_count}笔 ${amountText(total_expense)}，收入${income_count}笔 ${amountText(total_income)}`
}

function askForPage(question: Question | null, page: number, options?: RequestOptions) {
  return apiPost('/api/flows/search', { ...question, page }, FlowSearchResultModel, options)
}

function questionOf(keyword: string, { year, month, start, end }: DateRangeChoice, filter: BillSearchFilter) {
  return {
    keyword,
    page: 1,
    page_size: pageSize,
    start_date: start ?? null,
    end_date: end ?? null,
    year: year ?? null,
    month: month ?? null,
    ...filterValues(filter),
  }
}

function joined(one: FlowSearchResultModel, other: FlowSearchResultModel): FlowSearchResultModel {
  return {
    expense_count: one.expense_count + other.expense_count,
    income_count: one.income_count + other.income_count,
    total_expense: one.total_expense + other.total_expense,
    total_income: one.total_income + other.total_income,
    list: [...one.list, ...other.list],
  }
}
