import { addDays } from '../../../shared/dates'
import type { BookMonth } from '../../../shared/months'
import type { Period } from '../../../shared/periods'
import { planPeriodsWithin } from '../../../shared/planPeriods'
import { type Book, daysOfMonth } from '../../core/book'
import type { Database } from '../../core/database'
import type { Plan } from '../../core/schema'
import { termsOf } from './rules'
import { isFree, plansOf } from './store'

/** The confirmed plans that ask something of a month of the book, with what they ask of both. */
export async function plansOfMonth(db: Database, book: Book, month: BookMonth) {
  const period = daysOfMonth(book, month)
  const plans = await plansOf(db, book)
    .selectAll()
    .where('is_confirmed', '=', 1)
    .where('start_day', '<', period.until)
    .where('end_day', '>=', period.from)
    .orderBy('id')
    .execute()
  return plans.map((plan) => ({ plan, target: askedOfBoth(plan, period) })).filter(({ target }) => target > 0)
}

/** cents. A free plan asks for so much a day, until it is ended. */
function askedOfBoth(plan: Plan, month: Period): number {
  const periods = planPeriodsWithin(termsOf(plan), month)
  if (!isFree(plan)) return 2 * periods.reduce((sum, { amount }) => sum + amount, 0)
  const end = plan.completed_at ? addDays(plan.completed_at.slice(0, 10), 1) : month.until
  return plan.unit * periods.filter(({ day }) => day < end).length
}
