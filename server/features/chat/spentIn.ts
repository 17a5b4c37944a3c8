import type { BookMonth } from '../../../shared/months'
import { type Book, billsOf, daysOfMonth, isWithin } from '../../core/book'
import type { Database } from '../../core/database'

/** cents, of both together */
export async function spentIn(db: Database, book: Book, month: BookMonth): Promise<number> {
  const spent = await billsOf(db, book)
    .where(isWithin(daysOfMonth(book, month)))
    .where('flow_type', '=', 'expense')
    .select(({ fn }) => fn.sum<number | null>('amount').as('amount'))
    .executeTakeFirst()
  return spent?.amount ?? 0
}
