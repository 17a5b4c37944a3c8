import { addDays } from '../../../shared/dates'
import { type Book, billsOf, isWithin } from '../../core/book'
import type { Change } from '../../core/database'
import type { Bill } from '../../core/schema'

/** Days before and after, in which somebody tells of a rent that has booked itself. */
const daysAround = 3

/** Nobody has as many in these days, and a message may tell of dozens of bills: all are looked at for each. */
const mostNear = 100

/** "给儿子" and "儿子生活费" may well be the same, whatever category each has. */
const isCalledAlike = (one: string, other: string) =>
  Array.from(one, (_, place) => one.slice(place, place + 2)).some(
    (part) => part.length === 2 && other.includes(part),
  )

/**
 * The scheduled bill that is probably the one of which somebody has told: as much for the same on that day, or nearby where
 * it doesn't come daily. Wages differ from month to month.
 */
export async function bookedByRule(change: Change, book: Book, id: number): Promise<Bill | undefined> {
  const told = await change.selectFrom('bill').selectAll().where('id', '=', id).executeTakeFirst()
  if (!told) return
  const near = await billsOf(change, book)
    .where('regular', '=', 1)
    .where('id', '!=', id)
    .where(isWithin({ from: addDays(told.day, -daysAround), until: addDays(told.day, daysAround + 1) }))
    .where('flow_type', '=', told.flow_type)
    .$if(told.flow_type === 'expense', (bills) => bills.where('amount', '=', told.amount))
    .selectAll()
    .limit(mostNear)
    .execute()
  const alike = near.filter(
    ({ category_name, remark }) => category_name === told.category_name || isCalledAlike(told.remark, remark),
  )
  return alike.find(({ day }) => day === told.day) ?? (alike.length === 1 ? alike[0] : undefined)
}
