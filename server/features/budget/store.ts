import type { BookMonth } from '../../../shared/months'
import { anyOf } from '../../core/anyOf'
import { type Book, billsOf, daysOfMonth, isWithin, presentMonthOf, requirePair } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import { requireRoom } from '../../core/requireRoom'
import { categoriesOf } from '../category/store'
import type { CategoryTarget } from './rules'

/** Whose bills count: a user's, or with none the shared ones. */
export type BudgetOwner = number | null

function budgetRow(db: Database, { pair }: Book, owner: BudgetOwner, { year, month }: BookMonth) {
  return db
    .selectFrom('month_budget')
    .where('pair_id', '=', pair?.id ?? 0)
    .where('owner_id', 'is', owner)
    .where('year', '=', year)
    .where('month', '=', month)
}

/** What a month may cost, in all and for single categories. */
export async function budgetOf(db: Database, book: Book, owner: BudgetOwner, month: BookMonth) {
  const budget = await budgetRow(db, book, owner, month).select(['id', 'total']).executeTakeFirst()
  if (!budget) return { total: 0, categories: [] }
  const categories = await db
    .selectFrom('category_budget')
    .innerJoin('category', 'category.id', 'category_id')
    .select(['category_id', 'target', 'name', 'picture'])
    .where('budget_id', '=', budget.id)
    .orderBy('position')
    .execute()
  return { total: budget.total, categories }
}

export const isEmpty = ({ total, categories }: { total: number; categories: unknown[] }) =>
  total === 0 && categories.length === 0

/** Of a book. They go with their category, all at once. Whoever has filled it keeps nobody from planning this year. */
const mostCategoryBudgets = 50_000

/** In place of the one that was there. */
export async function saveBudget(
  change: Change,
  book: Book,
  owner: BudgetOwner,
  month: BookMonth,
  { total, categories }: { total: number; categories: CategoryTarget[] },
): Promise<void> {
  const pair = requirePair(book, '设置预算')
  const old = budgetRow(change, book, owner, month).select('id')
  await change.deleteFrom('month_budget').where('id', 'in', old).execute()
  const { id } = await change
    .insertInto('month_budget')
    .values({ pair_id: pair.id, owner_id: owner, ...month, total })
    .returning('id')
    .executeTakeFirstOrThrow()
  if (categories.length === 0) return
  const ofBook = change.selectFrom('month_budget').select('id').where('pair_id', '=', pair.id)
  const booked = change.selectFrom('category_budget').where('budget_id', 'in', ofBook)
  if (month.year < new Date().getFullYear()) await requireRoom(booked, mostCategoryBudgets, '个分类预算')
  const rows = categories.map(({ category_id, target }, position) => ({
    budget_id: id,
    category_id,
    target,
    position,
  }))
  await change
    .insertInto('category_budget')
    .values(rows)
    .onConflict((twice) => twice.doNothing())
    .execute()
}

/** What the month that runs may cost stays that also where months begin on another day, and another one runs. */
export async function keepPresentBudget(
  change: Change,
  owner: BudgetOwner,
  before: Book,
  book: Book,
): Promise<void> {
  const [old, present] = [presentMonthOf(before), presentMonthOf(book)]
  if (old.month === present.month) return
  const budget = await budgetOf(change, before, owner, old)
  if (isEmpty(budget) || !isEmpty(await budgetOf(change, book, owner, present))) return
  await saveBudget(change, book, owner, present, budget)
}

/** What was spent in a month, by category. */
export async function spentOn(
  db: Database,
  book: Book,
  owner: BudgetOwner,
  month: BookMonth,
): Promise<Map<number, number>> {
  const rows = await billsOf(db, book)
    .where(isWithin(daysOfMonth(book, month)))
    .where('flow_type', '=', 'expense')
    .where('owner_id', 'is', owner)
    .select('category_id')
    .select(({ fn }) => fn.sum<number>('amount').as('spent'))
    .groupBy('category_id')
    .execute()
  return new Map(rows.map(({ category_id, spent }) => [category_id, spent]))
}

/** Entries of deleted categories are left out; those of an income or of another book are refused. */
export async function withoutDeleted(
  db: Database,
  book: Book,
  categories: CategoryTarget[],
): Promise<CategoryTarget[]> {
  const offered = (await categoriesOf(db, book)).filter(({ flow_type }) => flow_type === 'expense')
  const isOffered = ({ category_id }: CategoryTarget) => offered.some(({ id }) => id === category_id)
  const others = categories.filter((entry) => !isOffered(entry)).map(({ category_id }) => category_id)
  const wrong = await db
    .selectFrom('category')
    .select('id')
    .where('id', 'in', anyOf(others))
    .executeTakeFirst()
  if (wrong) throw new Refusal('这个类目不能设置预算')
  return categories.filter(isOffered)
}
