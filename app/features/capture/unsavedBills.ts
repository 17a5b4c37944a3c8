import { formatDate, parseLocalDateTime } from '../../../shared/dates'
import { groupBy } from '../../../shared/groupBy'
import {
  type BillFlowModel,
  BillFlowRequest,
  DailyFlowGroupModel,
  flowTypeFromValue,
} from '../../../shared/records/bill'

/** As much as a row shows well. */
const longestName = 10

export const shortenRecognisedName = (name: string) => [...name].slice(0, longestName).join('')

/** The newest day first. A time that can't be read counts as now: under that day the bill stands, and is saved. */
export function groupBillsByDay(bills: readonly BillFlowModel[]): DailyFlowGroupModel[] {
  const days = groupBy(bills, ({ datetime }) => formatDate(parseLocalDateTime(datetime) ?? new Date()))
  return Array.from(days, ([date, list]) => ({ ...DailyFlowGroupModel.fromJson({}), date, list })).toSorted(
    (one, other) => (one.date < other.date ? 1 : -1),
  )
}

export function toBillFlowRequest(bill: BillFlowModel): BillFlowRequest {
  return { ...BillFlowRequest.fromFlow(bill), id: null, flow_type: flowTypeFromValue(bill.flow_type).value }
}

/** Many bills in one call. None has been saved, so nobody has answered them. `more` holds for all. */
export const flowListToJson = (bills: readonly BillFlowRequest[], more?: { auto: null }) => ({
  list: bills.map((bill) => ({
    ...BillFlowRequest.toJson(bill),
    comments: null,
    reactions: null,
    ...more,
  })),
})
