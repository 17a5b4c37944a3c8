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
 * are the same. Of several alike as many are marked as the book has. Those of the partner are marked too where so many
 * of them `countPartners`.
 */
export async function markBooked<Bill extends FoundBill>(
  db: Database,
  book: Book,
  found: Bill[],
  countPartners = (_partners: number) => false,
): Promise<(Bill & { in_book: boolean })[]> {
  const days = found.map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return []
  const left = { own: new Map<string, number>(), all: new Map<string, number>() }
  for await (const stretch of stretchesOf(billsOf(db, book), { from: first, until: addDays(last, 1) })) {
    const booked = await billsOf(db, book)
      .where(isWithin(stretch))
      .select([
        'author_id',
        'flow_type',
        'amount',
        sql<string>`day || substr(flow_time, 11, 6)`.as('datetime'),
      ])
      .execute()
    for (const bill of booked) {
      count(left.all, bill, 1)
      if (bill.author_id === book.userId) count(left.own, bill, 1)
    }
  }
  const marked = found.map((bill) => {
    const [isOwn, isThere] = [count(left.own, bill, -1) >= 0, count(left.all, bill, -1) >= 0]
    return { bill, isOwn, isThere }
  })
  const isOfBoth = countPartners(marked.filter(({ isOwn, isThere }) => isThere && !isOwn).length)
  return marked.map(({ bill, isOwn, isThere }) => ({ ...bill, in_book: isOfBoth ? isThere : isOwn }))
}

function count(counts: Map<string, number>, bill: FoundBill, more: number): number {
  const sum = (counts.get(keyOf(bill)) ?? 0) + more
  counts.set(keyOf(bill), sum)
  return sum
}

const keyOf = ({ flow_type, amount, datetime }: FoundBill) =>
  `${flow_type} ${Math.abs(amount)} ${datetime.slice(0, 16)}`
