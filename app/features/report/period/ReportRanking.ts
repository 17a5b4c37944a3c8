import { type BillFlowModel, FlowType } from '../../../../shared/records/bill'
import { FormBillEnum } from '../../../../shared/records/billChoices'
import { ReportFlowListModel, rankedBill } from '../../../../shared/records/report'
import { Observable } from '../../../core/Observable'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiGet } from '../../../net/apiRequest'
import { askedOwner, ownerFilter } from '../../bill/billBelongType'
import type { ReportDateController } from '../ReportDateController'

type Reply = ApiResponse<ReportFlowListModel>
type Bills = ReportFlowListModel['list']

const billsOfPage = 50
const mostInOneAnswer = 200
const firstShown = 4

interface OpenList {
  type: FlowType
  scope: FormBillEnum
  bills: Bills
}

/** The largest bills of a period. Each list shows the first few of its own, and more once it is opened. */
export class ReportRanking {
  readonly shown = new Observable({
    period: '',
    /** Of all kinds and owners. */
    largest: undefined as ReportFlowListModel | undefined,
    opened: new Map<string, OpenList>(),
  })

  constructor(private readonly dates: ReportDateController) {}

  /** Of the chosen period the largest bills, then those of the lists that are open. */
  load(options: { isAsked: boolean }): Promise<Reply[]> {
    const { period, opened } = this.shown.value
    const lists = period === this.dates.getSnapshot() ? [...opened.values()] : []
    return Promise.all([
      this.fetchBills({ page: 1, page_size: billsOfPage }, options),
      ...lists.map(({ type, scope, bills }) => {
        // One that has become empty asks for a page all the same: a bill may come.
        const pages = Math.max(1, Math.ceil(bills.length / billsOfPage))
        const size = Math.min(pages * billsOfPage, mostInOneAnswer)
        return this.fetchBills({ ...queryOf(type, scope), page: 1, page_size: size }, options)
      }),
    ])
  }

  /** What `load` has brought. Lists that were opened stay open while it is the same period. */
  show([largest, ...lists]: readonly ReportFlowListModel[]): void {
    const period = this.dates.getSnapshot()
    const open = period === this.shown.value.period ? [...this.shown.value.opened] : []
    const opened = open.map(([key, list], index) => {
      return [key, { ...list, bills: lists[index]?.list ?? list.bills }] as const
    })
    this.shown.value = { period, largest, opened: new Map(opened) }
  }

  forget(): void {
    this.shown.value = { period: '', largest: undefined, opened: new Map() }
  }

  billsOf(type: FlowType, scope: FormBillEnum): BillFlowModel[] {
    const open = this.shown.value.opened.get(keyOf(type, scope))
    return (open?.bills ?? this.largestOf(type, scope).slice(0, firstShown)).map(rankedBill)
  }

  /** In the whole period. */
  scopeFlowCount(type: FlowType, scope: FormBillEnum): number {
    const kind = type === FlowType.expense ? 'expense' : 'income'
    const key = `${ownerWords.get(scope) ?? ''}${kind}_total` as const
    return this.shown.value.largest?.[key] ?? 0
  }

  /** First opens the list with what is there already, then goes on page by page. */
  async loadMoreReportDetails(type: FlowType, scope: FormBillEnum): Promise<void> {
    const { largest, opened } = this.shown.value
    const open = opened.get(keyOf(type, scope))
    let bills = open?.bills ?? this.largestOf(type, scope)
    if (open || bills.length <= firstShown) {
      const pages = Math.floor(bills.length / billsOfPage)
      const query = { ...queryOf(type, scope), page: pages + 1, page_size: billsOfPage }
      const next = (await this.fetchBills(query, { isAsked: true })).dataOnSuccess
      // Another period shows by now, or a bill has changed.
      if (!next || this.shown.value.largest !== largest) return
      bills = [...bills.slice(0, pages * billsOfPage), ...next.list]
    }
    const now = this.shown.value
    this.shown.value = { ...now, opened: new Map(now.opened).set(keyOf(type, scope), { type, scope, bills }) }
  }

  private largestOf(type: FlowType, scope: FormBillEnum): Bills {
    const bills = this.shown.value.largest?.list ?? []
    const isCounted = ownerFilter(scope.belongType)
    return bills.filter((bill) => bill.flow_type === type.value && isCounted(bill))
  }

  private fetchBills(query: object, options: { isAsked: boolean }): Promise<Reply> {
    const { periodStart: begin, periodEnd: end } = this.dates
    return apiGet('/api/flows/interval', ReportFlowListModel, { begin, end, ...query }, options)
  }
}

const keyOf = (type: FlowType, scope: FormBillEnum) => `${type.name} ${scope.name}`

const queryOf = (type: FlowType, scope: FormBillEnum) => ({
  flow_type: type.value,
  amount_user: askedOwner(scope.belongType),
})

/** In the names of the counts. */
const ownerWords = new Map<FormBillEnum, 'self_' | 'ta_' | 'both_'>([
  [FormBillEnum.self, 'self_'],
  [FormBillEnum.ta, 'ta_'],
  [FormBillEnum.together, 'both_'],
])
