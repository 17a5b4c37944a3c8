import { daysInMonth } from '../../../shared/dates'
import type { BookMonth } from '../../../shared/months'
import type { MonthSummaryModel } from '../../../shared/records/bill'
import type { CategoryBudgetModel, MonthBudgetModel } from '../../../shared/records/budget'
import { spentOfBudgets } from '../../../shared/spentOfBudgets'

type ExpenseTargets = Pick<MonthSummaryModel, 'expense_target' | 'self_target' | 'ta_target'>

export function remainingBudget({ total_target, total_expense }: MonthBudgetModel): number {
  return Math.max(total_target - total_expense, 0)
}

/** Each day of the calendar month may cost as much. */
export function dailyBudget({ total_target }: MonthBudgetModel, { year, month }: BookMonth): number {
  return Math.trunc(total_target / daysInMonth(year, month))
}

/** 1 at most, also for an overspent budget. */
export function usageRatio(spent: number, target: number): number {
  return target === 0 ? 0 : Math.min(spent / target, 1)
}

const sumOfTargets = (budgets: readonly CategoryBudgetModel[]) =>
  budgets.reduce((sum, { target }) => sum + target, 0)

/** What no category has yet; less than nothing when they were given more than there is. */
export function remainingForNewCategory({ total_target, type_target_list }: MonthBudgetModel): number {
  return total_target - sumOfTargets(type_target_list ?? [])
}

/** The most that a category's budget may be. */
export function remainingForCategory(budget: MonthBudgetModel, categoryId: number): number {
  const others =
    budget.type_target_list?.filter(({ amount_type_id }) => amount_type_id !== categoryId) ?? null
  return remainingForNewCategory({ ...budget, type_target_list: others })
}

/** What counts against the budgets of the two together, of a month or a day. */
export function spentOfTargets(
  { expense_target, self_target, ta_target }: ExpenseTargets,
  spent: Parameters<typeof spentOfBudgets>[1],
): number {
  const both = expense_target - self_target - ta_target
  return spentOfBudgets({ self: self_target, ta: ta_target, both }, spent)
}

export const spentOfMonth = (month: MonthSummaryModel) =>
  spentOfTargets(month, { self: month.self_expense, ta: month.ta_expense, all: month.total_expense })
