import { BelongType, type MonthSummaryModel } from '../../../../shared/records/bill'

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
