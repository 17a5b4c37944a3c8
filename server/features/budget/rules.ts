import { z } from 'zod'
import type { BookMonth } from '../../../shared/months'
import { monthBody } from '../../core/dateQueries'
import { largestAmount } from '../../core/largestAmount'

const wrongAmount = '预算金额不正确'
/** cents */
export const budgetAmount = z.int(wrongAmount).min(0, '预算不能小于 0 哦~').max(largestAmount, '金额过大')

/** All of them go along into each next match. */
const mostYearsAhead = 2
const isSoon = ({ year }: BookMonth) => year <= new Date().getFullYear() + mostYearsAhead
const tooFar = `最多提前${mostYearsAhead}年设置预算哦~`

/** What a category may cost. */
export interface CategoryTarget {
  category_id: number
  target: number
}

const categoryTarget = z
  .object({ amount_type_id: z.int('类目不正确'), target: budgetAmount })
  .transform(({ amount_type_id, target }): CategoryTarget => ({ category_id: amount_type_id, target }))

/** The app sends sums such as "expense" back as well; they are worked out from the bills. */
export const budgetBody = monthBody
  .extend({
    /** Whose budget it is; the shared one without. */
    user_id: z.int('预算归属不正确').nullish(),
    /** The budget of last month takes the place of this one. */
    use_prev: z.boolean().nullish(),
    total_target: budgetAmount.nullish(),
    type_target_list: z.array(categoryTarget).max(200, '分类预算过多').nullish(),
    /** The categories that were touched. Without it the list takes the place of the old one. */
    changed: z.array(z.int()).max(1000, '分类预算过多').nullish(),
  })
  .refine(isSoon, tooFar)

/** What two people plan for a month. */
export const targetBody = monthBody.extend({ target_amount: budgetAmount }).refine(isSoon, tooFar)

/**
 * Two people may edit one list: a save names what was touched, and the rest stays as the partner has left it. What is
 * new comes first, as the app shows it.
 */
export function mergeTargets(
  old: CategoryTarget[],
  sent: CategoryTarget[],
  changed: number[],
): CategoryTarget[] {
  const find = (list: CategoryTarget[], id: number) => list.find(({ category_id }) => category_id === id)
  const added = sent.filter(({ category_id: id }) => changed.includes(id) && !find(old, id))
  const kept = old.flatMap((entry) => {
    const { category_id: id } = entry
    return changed.includes(id) ? (find(sent, id) ?? []) : entry
  })
  return [...added, ...kept]
}
