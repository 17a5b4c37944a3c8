import type { BillFlowModel, DailyFlowGroupModel, MonthSummaryModel } from '../../../shared/records/bill'

/** The month as the server will send it after this bill was saved: new or changed, in its day and in the sums. */
export function withBill(
  month: MonthSummaryModel,
  bill: BillFlowModel,
  userId: number | null,
): MonthSummaryModel {
  const others = withoutBill(month, bill.id, userId)
  const days = others.list ?? []
  const day = days.find(({ date }) => date === bill.datetime) ?? emptyDay(bill.datetime)
  const list = [...days.filter((other) => other !== day), dayWith(day, bill)].sort((one, other) =>
    other.date.localeCompare(one.date),
  )
  return countedIn({ ...others, list }, bill, 1, userId)
}

/** After it was deleted, or has gone to another month. The same month when it isn't there. */
export function withoutBill(month: MonthSummaryModel, id: number, userId: number | null): MonthSummaryModel {
  const days = month.list ?? []
  const old = days.flatMap(({ list }) => list ?? []).find((bill) => bill.id === id)
  if (!old) return month
  const list = days.map((day) => dayWithout(day, old)).filter(({ list }) => list?.length)
  return countedIn({ ...month, list }, old, -1, userId)
}

const emptyDay = (date: string): DailyFlowGroupModel => ({ date, income: 0, expense: 0, store: 0, list: [] })

function dayWithout(day: DailyFlowGroupModel, bill: BillFlowModel): DailyFlowGroupModel {
  if (!day.list?.some(({ id }) => id === bill.id)) return day
  return addedTo({ ...day, list: day.list.filter(({ id }) => id !== bill.id) }, bill, -1)
}

/** The newest first, as the server lists them. */
function dayWith(day: DailyFlowGroupModel, bill: BillFlowModel): DailyFlowGroupModel {
  const list = [...(day.list ?? []), bill].sort(
    (one, other) => other.flow_time.localeCompare(one.flow_time) || other.id - one.id,
  )
  return addedTo({ ...day, list }, bill, 1)
}

function addedTo(day: DailyFlowGroupModel, { flow_type, amount }: BillFlowModel, sign: 1 | -1) {
  if (flow_type !== 'income' && flow_type !== 'expense' && flow_type !== 'store') return day
  return { ...day, [flow_type]: day[flow_type] + sign * amount }
}

function countedIn(
  month: MonthSummaryModel,
  { flow_type, amount, amount_user }: BillFlowModel,
  sign: 1 | -1,
  userId: number | null,
): MonthSummaryModel {
  if (flow_type !== 'income' && flow_type !== 'expense') return month
  const change = sign * amount
  const left = flow_type === 'income' ? change : -change
  const owner = amount_user === null ? null : amount_user === userId ? 'self' : 'ta'
  return {
    ...month,
    [`total_${flow_type}`]: month[`total_${flow_type}`] + change,
    remain: month.remain + left,
    ...(owner && {
      [`${owner}_${flow_type}`]: month[`${owner}_${flow_type}`] + change,
      [`${owner}_remain`]: month[`${owner}_remain`] + left,
    }),
  }
}
