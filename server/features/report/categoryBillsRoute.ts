import { z } from 'zod'
import { addDays, daysBetween } from '../../../shared/dates'
import { groupBy } from '../../../shared/groupBy'
import { daysOfYear, type Period } from '../../../shared/periods'
import type { Api } from '../../core/Api'
import { type Book, billsOf, bookOf, daysOfMonth, isWithin, ownerIn } from '../../core/book'
import { dayQuery, monthQuery } from '../../core/dateQueries'
import { Refusal } from '../../core/Refusal'
import { ownerNames, shownBills } from '../bill/shownBill'
import { listed, lookedThrough, stretchesOf } from '../bill/stretches'

const { year, month } = monthQuery.shape
const query = z.object({
  type_name: z.string('类目不正确'),
  flow_type: z.enum(['expense', 'income'], '账单类型不正确'),
  amount_user: z.coerce.number('账单归属不正确').int('账单归属不正确').optional(),
  year: year.optional(),
  month: month.optional(),
  week_start: dayQuery.optional(),
  week_end: dayQuery.optional(),
  /** Only these days of the period. */
  start_date: dayQuery.optional(),
  end_date: dayQuery.optional(),
})
type Query = z.infer<typeof query>

/** A year comes in pages: the first one ends with the day that brings it to so many bills. */
const firstPageOfYear = 100

/** The bills behind one figure: those of a category in a period, of all or of one owner. */
export function categoryBillsRoute(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flows/type', { query }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    const period = periodOf(query, book)
    const all = billsOf(db, book)
    let found = all
      .where(isWithin(period))
      .where('flow_type', '=', query.flow_type)
      .where('category_name', '=', query.type_name)
    if (query.amount_user !== undefined)
      found = found.where('owner_id', 'is', ownerIn(book, query.amount_user))
    const byDay = found
      .select('day')
      .select(({ fn }) => [fn.countAll<number>().as('count'), fn.sum<number>('amount').as('total')])
      .groupBy('day')
      .orderBy('day', 'desc')
    const days = []
    if (book.pair)
      for await (const stretch of stretchesOf(all, period, lookedThrough))
        days.push(...(await byDay.where(isWithin(stretch)).execute()))
    const page = pageOf(days, query)
    const first = query.start_date ?? page.at(-1)?.day ?? period.from
    const bills = []
    const shown = page[0] && { from: first, until: addDays(page[0].day, 1) }
    if (shown)
      for await (const some of listed(found, shown, all)) bills.push(...(await shownBills(db, some, origin)))
    const nameOf = ownerNames(caller, book.partner)
    const billsByDay = groupBy(bills, ({ datetime }) => datetime)
    return {
      next_date: days.find(({ day }) => day < first)?.day ?? '',
      total_amount: days.reduce((sum, { total }) => sum + total, 0),
      total_count: days.reduce((sum, { count }) => sum + count, 0),
      list: page.map(({ day, total }) => ({
        date: day,
        total,
        list: (billsByDay.get(day) ?? []).map((bill) => ({
          ...bill,
          user_name: nameOf(bill.amount_user),
        })),
      })),
    }
  })
}

function periodOf({ year, month, week_start, week_end }: Query, book: Book): Period {
  if (week_start && week_end && week_start <= week_end && daysBetween(week_start, week_end) < 7)
    return { from: week_start, until: addDays(week_end, 1) }
  if (!year) throw new Refusal('日期不正确')
  return month ? daysOfMonth(book, { year, month }) : daysOfYear(year)
}

function pageOf<Day extends { day: string; count: number }>(days: Day[], query: Query): Day[] {
  const { start_date = '', end_date = '9999', year, month } = query
  if (end_date < start_date) throw new Refusal('结束日期不能早于开始日期')
  const asked = days.filter(({ day }) => day >= start_date && day <= end_date)
  if (!year || month || query.start_date) return asked
  let count = 0
  return asked.filter((day) => {
    const isOnPage = count < firstPageOfYear
    count += day.count
    return isOnPage
  })
}
