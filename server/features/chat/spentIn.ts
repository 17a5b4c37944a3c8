import type { Period } from '../../../shared/periods'
import { type Book, billsOf, isWithin } from '../../core/book'
import type { Database } from '../../core/database'

/** cents, of both together */
export async function spentIn(db: Database, book: Book, period: Period): Promise<number> {
  const spent = await billsOf(db, book)
    .where(isWithin(period))
    .where('flow_type', '=', 'expense')
    .select(({ fn }) => fn.sum<number | null>('amount').as('amount'))
    .executeTakeFirst()
  return spent?.amount ?? 0
}
