import {
  BelongType,
  type BillFlowModel,
  type DailyFlowGroupModel,
  FlowType,
  type MonthSummaryModel,
} from '../../../shared/records/bill'

interface People {
  userId: number | null
  partnerId: number | null
}

export const isSharedFlow = (bill: BillFlowModel) => bill.amount_user === null

/** The month's days for one owner tab. Their totals count only the bills that are kept. */
export function filterDayGroupsByBelong(
  days: readonly DailyFlowGroupModel[],
  belong: BelongType,
  { userId, partnerId }: People,
): DailyFlowGroupModel[] {
  if (belong === BelongType.all) return days.filter((day) => day.list?.length)
  const isKept = (bill: BillFlowModel) => {
    if (belong === BelongType.match) return isSharedFlow(bill)
    return bill.amount_user !== null && bill.amount_user === (belong === BelongType.me ? userId : partnerId)
  }
  return days
    .map((day) => {
      const list = (day.list ?? []).filter(isKept)
      const sum = ({ value }: FlowType) =>
        list.reduce((total, bill) => total + (bill.flow_type === value ? bill.amount : 0), 0)
      return {
        ...day,
        list,
        income: sum(FlowType.income),
        expense: sum(FlowType.expense),
        store: sum(FlowType.store),
      }
    })
    .filter((day) => day.list.length > 0)
}

interface CardFigures {
  budget: number
  expense: number
  income: number
  remain: number
}

/** What a month card shows: the book's figures, one's own, or the partner's. */
export function cardFigures(month: MonthSummaryModel, card: BelongType): CardFigures {
  if (card === BelongType.me)
    return {
      budget: month.self_target,
      expense: month.self_expense,
      income: month.self_income,
      remain: month.self_remain,
    }
  if (card === BelongType.other)
    return {
      budget: month.ta_target,
      expense: month.ta_expense,
      income: month.ta_income,
      remain: month.ta_remain,
    }
  return {
    budget: month.expense_target,
    expense: month.total_expense,
    income: month.total_income,
    remain: month.remain,
  }
}
