import { addDays, dayPattern } from '../../../shared/dates'
import type { BookMarkModel } from '../../../shared/records/billFile'
import { type Book, billsOf, hasRealPartner, isWithin } from '../../core/book'
import type { Database } from '../../core/database'
import { othersFirst } from '../../core/Turns'
import { type AlikeBill, AlikeBills, alikeColumns } from '../bill/AlikeBills'
import { stretchesOf } from '../bill/stretches'
import { keptByThem, type Told, toSelf } from './keptByThem'
import { nicknamesIn } from './nicknamesIn'
import { maybeTakenOff } from './payments'

/** Why a bill that was found may be in the book: people don't type the minute, and enter some a day late. */
const alike = { sameDay: '当天有同额账单', nextDay: '次日有同额账单' }

type Mark = 'there' | keyof typeof alike | null

/** The bills that somebody has in the book already. */
class Booked {
  private readonly sameMinute = new AlikeBills()
  private readonly sameDay = new AlikeBills(dayPattern)
  private readonly typed = new AlikeBills(dayPattern)

  add(bill: AlikeBill, isTyped: boolean): void {
    this.sameMinute.add(bill)
    this.sameDay.add(bill)
    if (isTyped) this.typed.add(bill)
  }

  /** Each bill of the book explains one of those found at most: the one that is most like it. */
  compare(found: AlikeBill[]): Mark[] {
    const there = found.map((bill) => this.sameMinute.find(bill))
    for (const [index, bill] of found.entries()) if (there[index]) this.sameDay.find(bill)
    const marks = found.map((bill, index): Mark => {
      if (there[index]) return 'there'
      return this.sameDay.find(bill) ? 'sameDay' : null
    })
    for (const [index, bill] of found.entries()) if (marks[index]) this.typed.find(bill)
    return marks.map((mark, index) => {
      const bill = found[index]
      return mark ?? (bill && this.typed.find(dayLater(bill)) ? 'nextDay' : null)
    })
  }
}

const dayLater = (bill: AlikeBill): AlikeBill => ({
  ...bill,
  datetime: addDays(bill.datetime.slice(0, 10), 1),
})

interface Found extends Told {
  doubt?: string
  /** Of a purchase that came back whole, and of what came back. */
  returned?: number | null
}

/**
 * Tells of each bill whether its finder has entered it before, by hand or in another import, or may have; so may the
 * partner, for the finder or for both. All others of the partner are marked too where so many of them `countPartners`.
 * Those that the list itself has brought into the book, `made`, don't count. Money between the two is in doubt.
 */
export async function markBooked<Bill extends AlikeBill & Found>(
  db: Database,
  book: Book,
  found: Bill[],
  { countPartners = (_partners: number): boolean => false, made = new Set<number>() } = {},
): Promise<(Bill & BookMarkModel & { doubt: string })[]> {
  const days = found.map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return []
  const booked = { own: new Booked(), all: new Booked() }
  for await (const stretch of stretchesOf(billsOf(db, book), { from: first, until: addDays(last, 2) })) {
    const bills = await billsOf(db, book)
      .where(isWithin(stretch))
      .select(['id', 'author_id', 'owner_id', 'regular', 'in_bulk', ...alikeColumns])
      .execute()
    for (const bill of bills) {
      if (made.has(bill.id)) continue
      const isTyped = !bill.regular && !bill.in_bulk
      booked.all.add(bill, isTyped)
      const isForFinder = isTyped && bill.owner_id !== bill.author_id
      if (bill.author_id === book.userId || isForFinder) booked.own.add(bill, isTyped)
    }
  }
  // A file has thousands of them, and each step takes long.
  await othersFirst()
  // What came back whole was most likely never entered: the others are looked for first. In whatever order they come,
  // a bill of the book stands for the same one of them.
  const inTurn = found
    .toSorted((one, other) => (one.datetime < other.datetime ? -1 : Number(one.datetime > other.datetime)))
    .toSorted((one, other) => Number(!!one.returned) - Number(!!other.returned))
  const own = booked.own.compare(inTurn)
  await othersFirst()
  const all = booked.all.compare(inTurn)
  await othersFirst()
  const partners = all.filter((mark, index) => mark === 'there' && own[index] !== 'there')
  const marked = countPartners(partners.length) ? all : own
  const marks = new Map(inTurn.map((bill, index) => [bill, marked[index] ?? null]))
  const [finder, partner] = await nicknamesIn(db, book)
  const doubtOf = keptByThem(finder, hasRealPartner(book) && book.partner ? partner : null)
  return found.map((bill) => {
    const mark = marks.get(bill) ?? null
    const kept = doubtOf(bill)
    // Whom it came from tells more.
    const told = kept && bill.doubt === maybeTakenOff ? '' : bill.doubt
    return {
      ...bill,
      in_book: mark === 'there',
      maybe_in_book: mark && mark !== 'there' ? alike[mark] : '',
      doubt: (kept !== toSelf && told) || kept,
    }
  })
}
