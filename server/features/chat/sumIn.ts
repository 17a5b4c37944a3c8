import type { Period } from '../../../shared/periods'
import { spentOfBudgets } from '../../../shared/spentOfBudgets'
import { type Book, billsOf, isOfSide, isWithin } from '../../core/book'
import type { Database } from '../../core/database'
import type { budgetTotals } from '../budget/targets'

interface Asked {
  flowType?: 'expense' | 'income'
  category?: string
  /** Of both together unless somebody is named. */
  ownerId?: number
}

/** cents */
export async function sumIn(
  db: Database,
  book: Book,
  period: Period,
  { flowType = 'expense', category, ownerId }: Asked = {},
): Promise<number> {
  const bills = billsOf(db, book).where(isWithin(period)).where('flow_type', '=', flowType)
  const sum = await bills
    .where(isOfSide(book, ownerId))
    .$if(category !== undefined, (bills) => bills.where('category_name', '=', category ?? ''))
    .select(({ fn }) => fn.sum<number | null>('amount').as('amount'))
    .executeTakeFirst()
  return sum?.amount ?? 0
}

export type Side = 'self' | 'ta' | 'both'

/** The id by which bills are asked for: nobody's are those of both. */
export const ownerOfSide = (book: Book, side: Side | undefined) =>
  side && { self: book.userId, ta: book.partner?.id, both: -1 }[side]

/** What the budgets of a month still have, or the one of a side; below 0 what is spent beyond them. */
export async function leftOfBudgets(
  db: Database,
  book: Book,
  period: Period,
  budgets: Awaited<ReturnType<typeof budgetTotals>>,
  { category, side }: { category?: string; side?: Side } = {},
): Promise<number> {
  if (side)
    return budgets[side] - (await sumIn(db, book, period, { category, ownerId: ownerOfSide(book, side) }))
  const sumOf = (ownerId?: number) => sumIn(db, book, period, { category, ownerId })
  const self = await sumOf(book.userId)
  const ta = book.partner ? await sumOf(book.partner.id) : 0
  const spent = spentOfBudgets(budgets, { self, ta, all: await sumOf() })
  return budgets.self + budgets.ta + budgets.both - spent
}
