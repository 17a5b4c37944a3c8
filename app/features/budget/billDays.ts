import { addDays } from '../../../shared/dates'
import { bookMonthOfDay, daysOfBookMonth } from '../../../shared/months'
import { BillFlowRequest } from '../../../shared/records/bill'
import { CalenderType } from '../../../shared/records/billChoices'
import { type DayExpenseModel, FlowListItemModel } from '../../../shared/records/billLists'
import { userService } from '../account/UserService'
import type { ReportDateController } from '../report/ReportDateController'

/** The row as the bill is now. */
export function mergeBillEdit(row: FlowListItemModel, edit: BillFlowRequest): FlowListItemModel {
  return FlowListItemModel.fromJson({
    ...row,
    ...BillFlowRequest.toJson(edit),
    datetime: edit.date ?? row.date,
    id: row.id,
    auto: row.auto,
    user_name: userService().profileForUserId(edit.amount_user)?.nickname ?? '我们共同',
  })
}

/** A day without bills is none. */
function dayWith({ date }: Pick<DayExpenseModel, 'date'>, list: FlowListItemModel[]): DayExpenseModel[] {
  const total = list.reduce((sum, { amount }) => sum + amount, 0)
  return list.length > 0 ? [{ date, total, list }] : []
}

export function withoutBill(days: readonly DayExpenseModel[], billId: number): DayExpenseModel[] {
  return days.flatMap((day) => {
    const list = day.list ?? []
    const others = list.filter(({ id }) => id !== billId)
    return others.length === list.length ? day : dayWith(day, others)
  })
}

/** In its place, or first among the bills of its new day. It may have been on any day, or on none. */
export function withBill(days: readonly DayExpenseModel[], bill: FlowListItemModel): DayExpenseModel[] {
  const list = days.find(({ date }) => date === bill.date)?.list ?? []
  const isInPlace = list.some(({ id }) => id === bill.id)
  const changed = isInPlace ? list.map((one) => (one.id === bill.id ? bill : one)) : [bill, ...list]
  return withoutBill(days, bill.id)
    .filter(({ date }) => date !== bill.date)
    .concat(dayWith(bill, changed))
    .sort((one, other) => (one.date < other.date ? 1 : -1))
}

/** Whether a day belongs to the period; a month lasts until the same day of the next one. */
export function isInPeriod(day: string, { periodKind, periodStart }: ReportDateController): boolean {
  if (periodKind === CalenderType.year) return day.slice(0, 4) === periodStart.slice(0, 4)
  const startDay = Number(periodStart.slice(-2))
  const { until } =
    periodKind === CalenderType.week
      ? { until: addDays(periodStart, 7) }
      : daysOfBookMonth(bookMonthOfDay(periodStart, startDay), startDay)
  return day >= periodStart && day < until
}
