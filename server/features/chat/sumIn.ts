import type { Period } from '../../../shared/periods'
import { type Book, billsOf, isOfSide, isWithin } from '../../core/book'
import type { Database } from '../../core/database'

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
