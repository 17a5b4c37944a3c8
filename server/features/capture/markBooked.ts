import { addDays } from '../../../shared/dates'
import { type Book, billsOf, isWithin } from '../../core/book'
import type { Database } from '../../core/database'
import { type AlikeBill, AlikeBills, alikeColumns } from '../bill/AlikeBills'
import { stretchesOf } from '../bill/stretches'

/**
 * Tells of each bill whether its finder has entered it before, by hand or in another import. Those of the partner are
 * marked too where so many of them `countPartners`.
 */
export async function markBooked<Bill extends AlikeBill>(
  db: Database,
  book: Book,
  found: Bill[],
  countPartners = (_partners: number) => false,
): Promise<(Bill & { in_book: boolean })[]> {
  const days = found.map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return []
  const left = { own: new AlikeBills(), all: new AlikeBills() }
  for await (const stretch of stretchesOf(billsOf(db, book), { from: first, until: addDays(last, 1) })) {
    const booked = await billsOf(db, book)
      .where(isWithin(stretch))
      .select(['author_id', ...alikeColumns])
      .execute()
    for (const bill of booked) {
      left.all.add(bill)
      if (bill.author_id === book.userId) left.own.add(bill)
    }
  }
  const marked = found.map((bill) => {
    const [isOwn, isThere] = [left.own.find(bill), left.all.find(bill)]
    return { bill, isOwn, isThere }
  })
  const isOfBoth = countPartners(marked.filter(({ isOwn, isThere }) => isThere && !isOwn).length)
  return marked.map(({ bill, isOwn, isThere }) => ({ ...bill, in_book: isOfBoth ? isThere : isOwn }))
}
