import { type BillFlowModel, FlowType } from '../../../../shared/records/bill'
import { FormBillEnum } from '../../../../shared/records/billChoices'
import { ReportFlowListModel, rankedBill } from '../../../../shared/records/report'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiGet } from '../../../net/apiRequest'
import type { ReportDateController } from '../ReportDateController'
import { isOfScope } from '../reportScopes'

const log = getLogger('ReportFormHomeViewModel')

type Reply = ApiResponse<ReportFlowListModel>
type Pages = readonly ReportFlowListModel[]

const billsOfPage = 50
const firstShown = 4

/** The largest bills of a period. Its pages hold all kinds and owners; each list shows its own of them. */
export class ReportRanking {
  /** `opened`: of how many pages a list shows all bills. Before that it shows the first few. */
  readonly shown = new Observable({ period: '', pages: [] as Pages, opened: new Map<string, number>() })
  /** Also those on their way, which all who ask for them share. A changed bill makes them worthless. */
  private replies = new Map<string, Promise<Reply>>()
  private asked = ''

  constructor(private readonly dates: ReportDateController) {}

  /** The first page of the chosen period, and what else shows of it. */
  load(options: { isAsked: boolean }): Promise<Reply[]> {
    const period = this.dates.getSnapshot()
    // Who asks for the same again has heard of a change.
    if (period === this.asked) this.replies = new Map()
    this.asked = period
    const count = period === this.shown.value.period ? this.shown.value.pages.length : 1
    return Promise.all(Array.from({ length: count }, (_, index) => this.fetchPage(index + 1, options)))
  }

  /** Lists that were opened stay open while it is the same period. */
  show(pages: Pages): void {
    const period = this.dates.getSnapshot()
    const { period: before, opened } = this.shown.value
    this.shown.value = { period, pages, opened: period === before ? opened : new Map() }
  }

  forget(): void {
    this.replies = new Map()
    this.shown.value = { period: '', pages: [], opened: new Map() }
  }

  billsOf(type: FlowType, scope: FormBillEnum): BillFlowModel[] {
    const { pages, opened } = this.shown.value
    const count = opened.get(keyOf(type, scope))
    const bills = billsIn(pages.slice(0, count ?? 1), type, scope)
    return (count ? bills : bills.slice(0, firstShown)).map(rankedBill)
  }

  /** In the whole period. */
  countOf(type: FlowType, scope: FormBillEnum): number {
    const kind = type === FlowType.expense ? 'expense' : 'income'
    const key = `${ownerWords.get(scope) ?? ''}${kind}_total` as const
    return this.shown.value.pages.at(-1)?.[key] ?? 0
  }

  /** Opens the list, or brings pages until one of them has something for it. */
  async loadMore(type: FlowType, scope: FormBillEnum): Promise<void> {
    const before = this.billsOf(type, scope).length
    let count = this.shown.value.opened.get(keyOf(type, scope)) ?? 0
    do {
      count += 1
      if (count > this.shown.value.pages.length && !(await this.addPage())) return
    } while (billsIn(this.shown.value.pages.slice(0, count), type, scope).length <= before)
    const { opened } = this.shown.value
    this.shown.value = { ...this.shown.value, opened: new Map(opened).set(keyOf(type, scope), count) }
  }

  private async addPage(): Promise<boolean> {
    const { period, pages } = this.shown.value
    if (period !== this.dates.getSnapshot()) return false
    const page = (await this.fetchPage(pages.length + 1, { isAsked: true })).dataOnSuccess
    if (!page?.list.length || this.shown.value.pages !== pages) return false
    this.shown.value = { ...this.shown.value, pages: [...pages, page] }
    return true
  }

  private fetchPage(page: number, options: { isAsked: boolean }): Promise<Reply> {
    const { replies } = this
    const { periodStart: begin, periodEnd: end } = this.dates
    const key = `${begin} ${end} ${page}`
    const known = replies.get(key)
    log.info(`${known ? 'hit' : 'not hit'} cache, key: ${key}`)
    if (known) return known
    const query = { begin, end, page, page_size: billsOfPage }
    const reply = apiGet('/api/flows/interval', ReportFlowListModel, query, options).then((answer) => {
      if (!answer.hasData || answer.isKept) replies.delete(key)
      return answer
    })
    replies.set(key, reply)
    return reply
  }
}

const keyOf = (type: FlowType, scope: FormBillEnum) => `${type.name} ${scope.name}`

/** In the names of the counts. */
const ownerWords = new Map<FormBillEnum, 'self_' | 'ta_' | 'both_'>([
  [FormBillEnum.self, 'self_'],
  [FormBillEnum.ta, 'ta_'],
  [FormBillEnum.together, 'both_'],
])

const billsIn = (pages: Pages, type: FlowType, scope: FormBillEnum) =>
  pages.flatMap(({ list }) =>
    list.filter(({ flow_type, amount_user }) => flow_type === type.value && isOfScope(amount_user, scope)),
  )
