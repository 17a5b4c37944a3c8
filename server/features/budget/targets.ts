import { sql } from 'kysely'
import type { BookMonth } from '../../../shared/months'
import { type Book, presentMonthOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { plansOfMonth } from '../plan/plansOfMonth'
import { keepPresentBudget } from './store'

/** What the pair wants of a month; 0 where it has set nothing. What it wants to save follows from its plans. */
export async function targetsOf(db: Database, book: Book, { year, month }: BookMonth) {
  const target = await db
    .selectFrom('month_target')
    .selectAll()
    .where('pair_id', '=', book.pair?.id ?? 0)
    .where('year', '=', year)
    .where('month', '=', month)
    .executeTakeFirst()
  const { self, ta, both } = await budgetTotals(db, book, { year, month })
  const plans = await plansOfMonth(db, book, { year, month })
  return {
    income_target: target?.income ?? 0,
    expense_target: self + ta + both,
    self_target: self,
    ta_target: ta,
    store_target: plans.reduce((sum, { target }) => sum + target, 0),
    plan_info: plans.map(({ plan, target }) => ({ name: plan.name, target })),
  }
}

/** What a month may cost each of the two, and what they may spend together. */
export async function budgetTotals(db: Database, book: Book, { year, month }: BookMonth) {
  const budgets = await db
    .selectFrom('month_budget')
    .select(['owner_id', 'total'])
    .where('pair_id', '=', book.pair?.id ?? 0)
    .where('year', '=', year)
    .where('month', '=', month)
    .execute()
  return bySide(book, budgets)
}

/** The same for a category. */
export async function budgetsOfCategory(
  db: Database,
  book: Book,
  { year, month }: BookMonth,
  categoryId: number,
) {
  const budgets = await db
    .selectFrom('category_budget')
    .innerJoin('month_budget', 'month_budget.id', 'budget_id')
    .select(['owner_id', 'target as total'])
    .where('pair_id', '=', book.pair?.id ?? 0)
    .where('year', '=', year)
    .where('month', '=', month)
    .where('category_id', '=', categoryId)
    .execute()
  return bySide(book, budgets)
}

function bySide({ userId, partner }: Book, budgets: { owner_id: number | null; total: number }[]) {
  const totalOf = (owner: number | null) => budgets.find(({ owner_id }) => owner_id === owner)?.total ?? 0
  return { self: totalOf(userId), ta: totalOf(partner?.id ?? 0), both: totalOf(null) }
}

/** When the months of a book begin on another day: what the two want of the one that runs. */
export async function keepPresentTargets(change: Change, before: Book, book: Book): Promise<void> {
  for (const owner of [book.userId, book.partner?.id ?? null, null])
    await keepPresentBudget(change, owner, before, book)
  const [old, { year, month }] = [presentMonthOf(before), presentMonthOf(book)]
  await sql`insert into month_target (pair_id, year, month, income) select pair_id, ${year}, ${month}, income
    from month_target where pair_id = ${book.pair?.id ?? 0} and (year, month) = (${old.year}, ${old.month})
    on conflict do nothing`.execute(change)
}
