import { expect, test } from 'vitest'
import { MonthSummaryModel } from '../../../shared/records/bill'
import { spentOfMonth } from './budgetFigures'

test.each([
  ['of one of the two', { expense_target: 4000, self_target: 4000 }, 12],
  ['of each', { expense_target: 7000, self_target: 4000, ta_target: 3000 }, 912],
  ['that is shared', { expense_target: 5000, self_target: 4000 }, 4312],
])('a budget %s is compared with what it is for', (_, targets, spent) => {
  const month = { self_expense: 12, ta_expense: 900, total_expense: 4312 }
  expect(spentOfMonth(MonthSummaryModel.fromJson({ ...month, ...targets }))).toBe(spent)
})
