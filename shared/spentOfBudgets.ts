interface Sides {
  self: number
  ta: number
}

/** What counts against the budgets of a month together: with a shared one all, else what those spend who have one. */
export function spentOfBudgets(budgets: Sides & { both: number }, spent: Sides & { all: number }): number {
  if (budgets.both > 0) return spent.all
  return (budgets.self > 0 ? spent.self : 0) + (budgets.ta > 0 ? spent.ta : 0)
}
