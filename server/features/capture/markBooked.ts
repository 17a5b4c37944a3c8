import { addDays, dayPattern } from '../../../shared/dates'
import { type Book, billsOf, isWithin } from '../../core/book'
import type { Database } from '../../core/database'
import { type AlikeBill, AlikeBills, alikeColumns } from '../bill/AlikeBills'
import { stretchesOf } from '../bill/stretches'

/** The bills that somebody has in the book already. */
class Booked {
  private readonly sameMinute = new AlikeBills()
  private readonly sameDay = new AlikeBills(dayPattern)

  add(bill: AlikeBill): void {
    this.sameMinute.add(bill)
    this.sameDay.add(bill)
  }

  /** Which of those found are among them, and which may be, as people don't type the minute. Each explains one at most. */
  compare(found: AlikeBill[]): { isThere: boolean; maybe: boolean }[] {
    const there = found.map((bill) => this.sameMinute.find(bill))
    for (const [index, bill] of found.entries()) if (there[index]) this.sameDay.find(bill)
    return found.map((bill, index) => {
      const isThere = there[index] === true
      return { isThere, maybe: !isThere && this.sameDay.find(bill) }
    })
  }
}

/**
 * Tells of each bill whether its finder has entered it before, by hand or in another import, or may have. Those of the
 * partner are marked too where so many of them `countPartners`.
 */
export async function markBooked<Bill extends AlikeBill & { doubt?: string }>(
  db: Database,
  book: Book,
  found: Bill[],
  countPartners = (_partners: number) => false,
): Promise<(Bill & { in_book: boolean; doubt: string })[]> {
  const days = found.map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return []
  const booked = { own: new Booked(), all: new Booked() }
  for await (const stretch of stretchesOf(billsOf(db, book), { from: first, until: addDays(last, 1) })) {
    const bills = await billsOf(db, book)
      .where(isWithin(stretch))
      .select(['author_id', ...alikeColumns])
      .execute()
    for (const bill of bills) {
      booked.all.add(bill)
      if (bill.author_id === book.userId) booked.own.add(bill)
    }
  }
  const [own, all] = [booked.own.compare(found), booked.all.compare(found)]
  const partners = all.filter(({ isThere }, index) => isThere && !own[index]?.isThere)
  const marks = countPartners(partners.length) ? all : own
  return found.map((bill, index) => ({
    ...bill,
    in_book: marks[index]?.isThere === true,
    doubt: bill.doubt || (marks[index]?.maybe ? '当天有同额账单' : ''),
  }))
}
