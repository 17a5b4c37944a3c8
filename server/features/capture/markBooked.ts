import { sql } from 'kysely'
import { addDays } from '../../../shared/dates'
import { type Book, billsOf, isWithin } from '../../core/book'
import type { Database } from '../../core/database'
import { stretchesOf } from '../bill/stretches'

interface FoundBill {
  flow_type: string
  /** cents, whatever their sign */
  amount: number
  datetime: string
}

/**
 * Tells of each bill whether its finder has entered it before, by hand or in another import: kind, amount and minute
 * are the same. Of several alike as many are marked as the book has. What `ofBoth` was found may be the partner's.
 */
export async function markBooked<Bill extends FoundBill>(
  db: Database,
  book: Book,
  found: Bill[],
  ofBoth = false,
): Promise<(Bill & { in_book: boolean })[]> {
  const days = found.map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return []
  const left = new Map<string, number>()
  for await (const stretch of stretchesOf(billsOf(db, book), { from: first, until: addDays(last, 1) })) {
    const booked = await billsOf(db, book)
      .where(isWithin(stretch))
      .$if(!ofBoth, (bills) => bills.where('author_id', '=', book.userId))
      .select(['flow_type', 'amount', sql<string>`day || substr(flow_time, 11, 6)`.as('datetime')])
      .execute()
    for (const bill of booked) left.set(keyOf(bill), (left.get(keyOf(bill)) ?? 0) + 1)
  }
  return found.map((bill) => {
    const count = left.get(keyOf(bill)) ?? 0
    left.set(keyOf(bill), count - 1)
    return { ...bill, in_book: count > 0 }
  })
}

const keyOf = ({ flow_type, amount, datetime }: FoundBill) =>
  `${flow_type} ${Math.abs(amount)} ${datetime.slice(0, 16)}`
