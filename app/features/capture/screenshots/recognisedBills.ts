import { formatDate, parseLocalDateTime, secondPattern } from '../../../../shared/dates'
import { groupBy } from '../../../../shared/groupBy'
import {
  BillFlowModel,
  BillFlowRequest,
  DailyFlowGroupModel,
  FlowType,
  flowTypeFromValue,
} from '../../../../shared/records/bill'
import type { OcrBillItem } from '../../../../shared/records/capture'

/** As much as a row shows well. */
const longestName = 10

export const shortenRecognisedName = (name: string) => [...name].slice(0, longestName).join('')

/** What was read becomes a bill of whoever has sent the screenshots. */
export function recognisedBill(item: OcrBillItem, userId: number | null): BillFlowModel {
  return {
    ...BillFlowModel.fromJson({ in_book: item.in_book }),
    tempId: item.id,
    flow_type: (item.amount < 1 ? FlowType.expense : FlowType.income).value,
    amount: Math.abs(item.amount),
    remark: shortenRecognisedName(item.name),
    datetime: item.datetime || formatDate(new Date(), secondPattern),
    amount_type: item.type,
    amount_type_icon: item.amount_type_icon,
    amount_type_id: item.amount_type_id,
    amount_user: userId,
    action_uid: userId,
  }
}

/** A time that can't be read counts as now: under that day the bill stands, and is saved. */
const momentOf = (text: string) => parseLocalDateTime(text) ?? new Date()

/** The newest day first. */
export function groupBillsByDay(bills: readonly BillFlowModel[]): DailyFlowGroupModel[] {
  const days = groupBy(bills, ({ datetime }) => formatDate(momentOf(datetime)))
  return Array.from(days, ([date, list]) => ({ ...DailyFlowGroupModel.fromJson({}), date, list })).toSorted(
    (one, other) => (one.date < other.date ? 1 : -1),
  )
}

export function toBillFlowRequest(bill: BillFlowModel): BillFlowRequest {
  return {
    ...BillFlowRequest.fromFlow(bill),
    id: null,
    flow_type: flowTypeFromValue(bill.flow_type).value,
  }
}
