import { formatDate, minutePattern, parseLocalDateTime } from '../../../../shared/dates'
import { groupBy } from '../../../../shared/groupBy'
import {
  isJsonObject,
  type JsonObject,
  readJsonInt,
  readJsonList,
  readJsonString,
} from '../../../../shared/json'
import {
  BillFlowModel,
  BillFlowRequest,
  DailyFlowGroupModel,
  FlowType,
  flowTypeFromValue,
} from '../../../../shared/records/bill'
import type { ImportSummaryModel } from '../../../../shared/records/billFile'
import { withEdits } from '../withEdits'

/** As much as a row shows well. */
const longestRemark = 10

/** The bills of a file day by day, as those of whoever imports them. One day without bills when there is no file. */
export function importedDays(
  summary: ImportSummaryModel | null,
  userId: number | null,
): DailyFlowGroupModel[] {
  return (summary?.list ?? [{}]).map((day) => ({
    ...DailyFlowGroupModel.fromJson({}),
    date: readJsonString(day, 'date'),
    income: readJsonInt(day, 'income'),
    expense: readJsonInt(day, 'expense'),
    list: readJsonList(day, 'flows')
      .filter(isJsonObject)
      .map((flow) => importedBill(flow, userId)),
  }))
}

function importedBill(flow: JsonObject, userId: number | null): BillFlowModel {
  return BillFlowModel.fromJson({
    ...flow,
    // The book doesn't have it yet.
    id: null,
    tempId: readJsonString(flow, 'id'),
    amount: Math.abs(readJsonInt(flow, 'amount')),
    remark: [...readJsonString(flow, 'remark')].slice(0, longestRemark).join(''),
    amount_user: userId,
    action_uid: userId,
    auto: false,
  })
}

export function importedBillToRequest(bill: BillFlowModel): BillFlowRequest {
  const moment = (text: string) => parseLocalDateTime(text) ?? new Date()
  return {
    ...BillFlowRequest.fromFlow(bill),
    id: null,
    date: formatDate(moment(bill.datetime)),
    flow_time: formatDate(moment(bill.flow_time || bill.datetime), minutePattern),
    flow_type: flowTypeFromValue(bill.flow_type).value,
    auto: false,
    comments: [],
    reactions: [],
  }
}

/** The bill as the editor has left it. Its time of day stays, whatever day it has moved to. */
export function editedBill(bill: BillFlowModel, edited: BillFlowRequest): BillFlowModel {
  const [day = ''] = (edited.date ?? '').split(' ')
  const [, time = ''] = bill.datetime.split(' ')
  return { ...withEdits(bill, edited), datetime: `${day} ${time}`.trim() }
}

/** Day by day, the newest first. */
export function regroupImportedBills(bills: readonly BillFlowModel[]): DailyFlowGroupModel[] {
  const newestFirst = bills.toSorted(({ datetime: one }, { datetime: other }) =>
    one < other ? 1 : one > other ? -1 : 0,
  )
  return Array.from(
    groupBy(newestFirst, ({ datetime }) => datetime.slice(0, 10)),
    ([date, list]) => ({ ...DailyFlowGroupModel.fromJson({}), ...sumsOf(list), date, list }),
  )
}

export function sumsOf(bills: readonly BillFlowModel[]) {
  const ofKind = (type: FlowType) => bills.filter((bill) => flowTypeFromValue(bill.flow_type) === type)
  const sum = (some: BillFlowModel[]) => some.reduce((all, { amount }) => all + amount, 0)
  const [incomes, expenses] = [ofKind(FlowType.income), ofKind(FlowType.expense)]
  return {
    income: sum(incomes),
    income_count: incomes.length,
    expense: sum(expenses),
    expense_count: expenses.length,
  }
}
