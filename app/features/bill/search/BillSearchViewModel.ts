import { FlowSearchResultModel } from '../../../../shared/records/bill'
import { TMMessageBodyType } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiPost } from '../../../net/apiRequest'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { imService } from '../../chat/IMService'
import { BillChangeEvent } from '../events'
import { showMonthSelectDialog } from './BillDateRangeSheet'
import { type BillSearchFilter, emptyFilter, filterValues } from './BillSearchFilter'
import { showBillSearchFilterDialog } from './BillSearchFilterDialog'
import { type DateRangeChoice, monthChoiceOf } from './DateRangeChoice'

const name = 'mq_search_bill_change'
const pageSize = 3000

type Question = ReturnType<typeof questionOf>

/** Bills whose text holds a keyword, from a period and through a filter. */
export class BillSearchViewModel extends BaseViewModel {
  readonly keyword = new Observable('')
  readonly period: Observable<DateRangeChoice>
  readonly filter = new Observable(emptyFilter)
  /** None before the first search. */
  readonly result = new Observable<FlowSearchResultModel | null>(null)
  /** The newest question. Answers to older ones are dropped. */
  private asked: Question | null = null
  /** What the result answers. Its further pages belong to it, whatever is being typed by then. */
  private answered: Question | null = null
  private pages = 0
  hasMore = false

  /** `date` is a day of the month that was shown where the search began. */
  constructor(date: string) {
    super()
    this.period = new Observable(monthChoiceOf(date))
  }

  override initViewModel(): void {
    this.watchObservables([this.keyword, this.period, this.filter, this.result])
    const reload = () => void (this.asked && this.ask({ ...this.asked }))
    this.keep(
      imService().addMessageHandler(({ type }) => {
        if (type === TMMessageBodyType.billState) reload()
      }, name),
      appEventBus().subscribeEvent(BillChangeEvent, reload, name),
    )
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
    if (!this.answered) return
    const page = await this.loadPage(this.answered, this.pages + 1)
    if (page) this.result.value = joined(this.result.value, page)
  }

  private async searchIfKeyword(): Promise<void> {
    if (!this.keyword.value) return
    const question = questionOf(this.keyword.value, this.period.value, this.filter.value)
    await whileLoading(() => this.ask(question))
  }

  private async ask(question: Question): Promise<void> {
    this.asked = question
    const page = await this.loadPage(question, 1)
    if (!page) return
    this.answered = question
    this.result.value = page
  }

  private async loadPage(question: Question, page: number): Promise<FlowSearchResultModel | null> {
    const { asked } = this
    const body = { ...question, page, page_size: pageSize }
    const reply = await apiPost('/api/flows/search', body, FlowSearchResultModel)
    if (asked !== this.asked) return null
    const found = reply.dataOnSuccess
    if (!found) {
      if (reply.code === -1) showToast('请检查网络连接~', { replace: true })
      return null
    }
    trackEvent('search_result_show', { state: found.list.length > 0 ? '有结果' : '无结果' })
    this.pages = page
    this.hasMore = found.list.reduce((count, { list }) => count + (list?.length ?? 0), 0) >= pageSize
    return found
  }
}

function questionOf(keyword: string, { year, month, start, end }: DateRangeChoice, filter: BillSearchFilter) {
  return {
    keyword,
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
