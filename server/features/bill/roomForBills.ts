import type { SelectQueryBuilder } from 'kysely'
import { Refusal } from '../../core/Refusal'
import type { Schema } from '../../core/schema'

/** Two busy people enter some 20 bills a day. Whatever lists a day or a month, or sums a book up, relies on these. */
const most = { ofDay: 500, ofMonth: 3000, ofBook: 200_000 }

const monthOf = (day: string) => day.slice(0, 7)

/** Whether one more bill on each of these days fits in beside those that are there. */
export async function hasRoomForBills(
  bills: SelectQueryBuilder<Schema, 'bill', object>,
  days: string[],
): Promise<boolean> {
  if (days.length === 0) return true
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
  const countOf = (key: string) => counts.get(key) ?? 0
  if (days.some((day) => countOf(day) > most.ofDay || countOf(monthOf(day)) > most.ofMonth)) return false
  const all = await bills.select(({ fn }) => fn.countAll<number>().as('count')).executeTakeFirstOrThrow()
  return all.count + days.length <= most.ofBook
}

export async function requireRoomForBills(...room: Parameters<typeof hasRoomForBills>): Promise<void> {
  if (!(await hasRoomForBills(...room)))
    throw new Refusal(
      `账单太多了：一天最多${most.ofDay}笔，一个月${most.ofMonth}笔，一个账本${most.ofBook / 10_000}万笔`,
    )
}
