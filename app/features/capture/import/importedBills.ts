import {
  isJsonObject,
  type JsonObject,
  readJsonInt,
  readJsonList,
  readJsonString,
} from '../../../../shared/json'
import {
  BillFlowModel,
  type BillFlowRequest,
  DailyFlowGroupModel,
  FlowType,
  flowTypeFromValue,
  withEdits,
} from '../../../../shared/records/bill'
import type { ImportSummaryModel } from '../../../../shared/records/billFile'
import { groupBillsByDay, toBillFlowRequest } from '../unsavedBills'

/** The bills of a file day by day. One day without bills when there is no file. */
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
    amount_user: userId,
    ...flow,
    // The book doesn't have it yet.
    id: null,
    tempId: readJsonString(flow, 'id'),
    amount: Math.abs(readJsonInt(flow, 'amount')),
    action_uid: userId,
    auto: false,
  })
}

/** A bill of a file is sent like one of a screenshot. */
export const importedBillToRequest = toBillFlowRequest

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
  return groupBillsByDay(newestFirst).map((day) => ({ ...day, ...sumsOf(day.list ?? []) }))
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
