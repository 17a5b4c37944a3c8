import { daysBetween } from '../../../shared/dates'
import { groupBy } from '../../../shared/groupBy'
import { billsOf, isOwnAssetEntry, type NamedBook } from '../../core/book'
import type { Database } from '../../core/database'
import { Latest } from '../../core/Latest'
import { today } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import type { Bills } from './stretches'

/** Two busy people enter some 20 bills a day. Whatever lists a day or a month, or sums a book up, relies on these. */
const most = {
  ofDay: 500,
  ofMonth: 3000,
  ofBook: 200_000,
  // Of somebody without a partner: they all join the first one's book at once.
  ofOne: 30_000,
}

/** Of a day and month this part is always there for each of the two, whatever the other one brings. */
const ownPart = 1 / 4
/** So many times as much comes along from an earlier match: a former partner may have filled it on purpose. */
export const ofEarlierMatch = 1.5
/** Whose the bills of a month are takes long to find out. */
const mostOwnMonths = 6
/** Days before today and after it whose part is there in a full book, too: somebody may have filled years with such parts. */
const daysOfNow = 31

const monthOf = (day: string) => day.slice(0, 7)

/** Whether bills on these days fit in beside the others, when those on the days that are left go. */
async function fitIntoDays(bills: Bills, days: string[], leftDays: string[], part = 1): Promise<boolean> {
  const months = days.map(monthOf).sort()
  const booked = await bills
    .where('day', '>=', months[0] ?? '')
    .where('day', '<', `${months.at(-1)}-99`)
    .select(({ fn }) => ['day', fn.countAll<number>().as('count')])
    .groupBy('day')
    .execute()
  const counts = new Map<string, number>()
  const add = (day: string, count: number) => {
    for (const key of [day, monthOf(day)]) counts.set(key, (counts.get(key) ?? 0) + count)
  }
  for (const { day, count } of booked) add(day, count)
  for (const day of days) add(day, 1)
  for (const day of leftDays) add(day, -1)
  const countOf = (key: string) => counts.get(key) ?? 0
  return days.every(
    (day) => countOf(day) <= most.ofDay * part && countOf(monthOf(day)) <= most.ofMonth * part,
  )
}

const countAll = async (bills: Bills) =>
  (await bills.select(({ fn }) => fn.countAll<number>().as('count')).executeTakeFirstOrThrow()).count

/** Bills that are counted within a ms, and ms for which the count of more of them holds. */
const [soonCounted, holdsFor] = [20_000, 60_000]
const counted = new Latest<{ count: number; at: number }>()

/**
 * How many there are at most, with so many `more`. To count 200,000 for each bill that is saved takes longer than all else, and
 * would make everybody's saves count as long work: what was counted lately holds, with what has come since, while it leaves room.
 */
export async function countWith(
  name: string,
  more: number,
  most: number,
  countNow: () => Promise<number>,
): Promise<number> {
  const known = counted.get(name)
  if (known && known.count + more <= most && Date.now() < known.at + holdsFor) {
    known.count += more
    return known.count
  }
  const count = (await countNow()) + more
  if (known || count > soonCounted) counted.set(name, { count, at: count > soonCounted ? Date.now() : 0 })
  return count
}

const mostOf = ({ pair }: NamedBook) => (pair ? most.ofBook : most.ofOne)

const tooMany = (mostOfAll: number) =>
  new Refusal(`账单太多了：一天最多${most.ofDay}笔，一个月${most.ofMonth}笔，一共${mostOfAll / 10_000}万笔`)

/**
 * `leftDays` are those that the bills leave; none for copies, which may take `times` as much. Only what somebody enters
 * anew has a part of its own.
 */
export async function hasRoomForBills(
  db: Database,
  book: NamedBook,
  days: string[],
  leftDays?: string[],
  times = 1,
): Promise<boolean> {
  if (days.length === 0) return true
  const bills = billsOf(db, book)
  const mostOfAll = mostOf(book)
  const name = book.pair ? `book ${book.pair.id}` : `bills of ${book.userId}`
  const more = days.length - (leftDays?.length ?? 0)
  const count = await countWith(name, more, mostOfAll, () => countAll(bills))
  const mostWith = mostOfAll * Math.min(times, 1 + ownPart)
  if (count <= mostWith && (await fitIntoDays(bills, days, leftDays ?? [], times))) return true
  const areFewNew = book.pair !== null && !leftDays && days.length <= most.ofDay * ownPart
  const areOfNow = () => days.every((day) => Math.abs(daysBetween(today(), day)) <= daysOfNow)
  if (!areFewNew || (count > mostOfAll * (1 + ownPart) && !areOfNow())) return false
  const months = groupBy(days, monthOf)
  if (months.size > mostOwnMonths) return false
  // Copies of what a former partner of the other one has entered have the present one as author.
  const own = bills.where('author_id', '=', book.userId).where('entered_by', 'is', null)
  for (const some of months.values()) if (!(await fitIntoDays(own, some, [], ownPart))) return false
  return true
}

export async function requireRoomForBills(...room: Parameters<typeof hasRoomForBills>): Promise<void> {
  if (!(await hasRoomForBills(...room))) throw tooMany(mostOf(room[1]))
}

/** As many as bills: they lie in no book, but stand beside them in the history of an account. */
export async function requireRoomForEntries(db: Database, userId: number, days: string[]): Promise<void> {
  const entries = db.selectFrom('bill').where(isOwnAssetEntry({ userId }))
  const hasRoom = (await countAll(entries)) + days.length <= most.ofBook
  if (!hasRoom || !(await fitIntoDays(entries, days, []))) throw tooMany(most.ofBook)
}
