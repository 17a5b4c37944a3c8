import { z } from 'zod'
import { addDays, formatDate } from '../../../shared/dates'
import { bookMonthOfDay, daysOfBookMonth } from '../../../shared/months'
import { FlowType } from '../../../shared/records/bill'
import type { Api } from '../../core/Api'
import { type Book, billsOf, bookOf } from '../../core/book'
import type { Database } from '../../core/database'
import { targetsOf } from '../budget/targets'
import { isDay, monthQuery } from './rules'
import { daysOf, figuresOf, listedKinds, shownBills } from './shownBill'

const day = z.string('日期不正确').refine(isDay, '日期不正确')
const monthOrDays = z.union([z.object({ begin: day, end: day }), monthQuery], '日期不正确')

/** From the first day to the day before `until`. */
interface Period {
  from: string
  until: string
}

const startDayOf = ({ pair }: Book) => pair?.start_day ?? 1

export function summaryRoutes(api: Api): void {
  const { db } = api.services

  /** The month of the newest bill. */
  api.on('GET', '/api/flows/latest', {}, async ({ caller }) => {
    const book = await bookOf(db, caller.id)
    const newest = await billsOf(db, book)
      .where('flow_type', 'in', listedKinds)
      .select(({ fn }) => fn.max('day').as('day'))
      .executeTakeFirst()
    return bookMonthOfDay(newest?.day ?? formatDate(new Date()), startDayOf(book))
  })

  api.on('GET', '/api/flows', { query: monthQuery }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    const summary = await summaryOf(db, book, daysOfBookMonth(query, startDayOf(book)), listedKinds, origin)
    return { ...summary, ...(await targetsOf(db, book, query)) }
  })

  for (const kind of FlowType.members) {
    api.on('GET', `/api/flows/${kind.value}`, { query: monthOrDays }, async ({ caller, query, origin }) => {
      const book = await bookOf(db, caller.id)
      const period =
        'begin' in query
          ? { from: query.begin, until: addDays(query.end, 1) }
          : daysOfBookMonth(query, startDayOf(book))
      return summaryOf(db, book, period, [kind.value], origin)
    })
  }
}

/** The bills of a period by day, newest first, with what each owner earned, spent and saved. */
async function summaryOf(db: Database, book: Book, { from, until }: Period, kinds: string[], origin: string) {
  const inPeriod = billsOf(db, book)
    .where('day', '>=', from)
    .where('day', '<', until)
    .where('flow_type', 'in', kinds)
  const bills = await inPeriod
    .selectAll()
    .orderBy('day', 'desc')
    .orderBy('flow_time', 'desc')
    .orderBy('id', 'desc')
    .execute()
  const all = figuresOf(bills)
  const self = figuresOf(bills.filter((bill) => bill.owner_id === book.userId))
  const ta = figuresOf(bills.filter((bill) => bill.owner_id !== null && bill.owner_id !== book.userId))
  return {
    income_target: 0,
    expense_target: 0,
    store_target: 0,
    total_income: all.income,
    total_expense: all.expense,
    total_store: all.store,
    remain: all.income - all.expense,
    self_income: self.income,
    self_expense: self.expense,
    self_remain: self.income - self.expense,
    self_target: 0,
    ta_income: ta.income,
    ta_expense: ta.expense,
    ta_remain: ta.income - ta.expense,
    ta_target: 0,
    list: daysOf(await shownBills(db, bills, origin)),
  }
}
