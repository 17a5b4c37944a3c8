import { lenient, optionalListOf, partOf, record, strict, type ValueOf } from '../record'

/** What one category may cost in a month, and what it has cost. Amounts are cents. */
export const CategoryBudgetModel = record({
  amount_type_id: lenient.int,
  expense: lenient.int,
  target: lenient.int,
  amount_type_icon: lenient.text,
  amount_type_name: lenient.text,
})
export type CategoryBudgetModel = ValueOf<typeof CategoryBudgetModel>

/** What a month may cost for one owner, and what it has cost. */
export const MonthBudgetModel = record({
  daily_target: lenient.int,
  total_expense: lenient.int,
  /** 0 while no budget is set. */
  total_target: lenient.int,
  /** The month before has a budget that can be copied. */
  has_prev: lenient.flag,
  type_target_list: optionalListOf(CategoryBudgetModel),
})
export type MonthBudgetModel = ValueOf<typeof MonthBudgetModel>

const budget = partOf(MonthBudgetModel)

/** The month's budgets of the signed-in user, of the partner, and what both spend together. */
export const ScopedBudgetModel = record({ self: budget, ta: budget, both: budget })
export type ScopedBudgetModel = ValueOf<typeof ScopedBudgetModel>

/** A savings plan, and what it asks of both in a month. */
export const PlanInfoModel = record({ name: strict.text, target: strict.int })
export type PlanInfoModel = ValueOf<typeof PlanInfoModel>

/** What the two want to spend, earn and save in a month. Amounts are cents. */
export const PlanTargetModel = record({
  /** Of both, together with the own ones of each. */
  expense_target: strict.int,
  income_target: strict.int,
  store_target: strict.int,
  plan_info: optionalListOf(PlanInfoModel),
  self_target: strict.int,
  ta_target: strict.int,
})
export type PlanTargetModel = ValueOf<typeof PlanTargetModel>
