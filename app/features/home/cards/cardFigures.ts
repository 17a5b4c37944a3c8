import { BelongType, type MonthSummaryModel } from '../../../../shared/records/bill'
import { spentOfMonth } from '../../budget/budgetFigures'

interface CardFigures {
  budget: number
  /** What counts against it. */
  spent: number
  expense: number
  income: number
  remain: number
}

/** What a month card shows: the book's figures, one's own, or the partner's. */
export function cardFigures(month: MonthSummaryModel, card: BelongType): CardFigures {
  if (card === BelongType.me)
    return {
      budget: month.self_target,
      spent: month.self_expense,
      expense: month.self_expense,
      income: month.self_income,
      remain: month.self_remain,
    }
  if (card === BelongType.other)
    return {
      budget: month.ta_target,
      spent: month.ta_expense,
      expense: month.ta_expense,
      income: month.ta_income,
      remain: month.ta_remain,
    }
  return {
    budget: month.expense_target,
    spent: spentOfMonth(month),
    expense: month.total_expense,
    income: month.total_income,
    remain: month.remain,
  }
}
