import { z } from 'zod'
import { bookMonthOfDay } from '../../../shared/months'
import type { Period } from '../../../shared/periods'
import { FlowType } from '../../../shared/records/bill'
import type { Api } from '../../core/Api'
import {
  assetEntryKinds,
  type Book,
  billsOf,
  bookOf,
  daysOfMonth,
  enteredKinds,
  isOwnAssetEntry,
  listedKinds,
  newestFirst,
  sidesOf,
  startDayOf,
} from '../../core/book'
import type { Database } from '../../core/database'
import { dayQuery, daysQuery, monthQuery, periodOf } from '../../core/dateQueries'
import type { Bill } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { targetsOf } from '../budget/targets'
import { daysOf, figuresOf, shownBills } from './shownBill'
import { type Bills, listed } from './stretches'

const monthOrDays = z.union([daysQuery, monthQuery], '日期不正确')

export function summaryRoutes(api: Api): void {
  const { db } = api.services

  /** The month of the newest bill up to today: one that is entered ahead would hide what is booked now. */
  api.on('GET', '/api/flows/latest', {}, async ({ caller, phoneTime }) => {
    const book = await bookOf(db, caller.id)
    const today = phoneTime.slice(0, 10)
    const newest = await billsOf(db, book)
      .where('flow_type', 'in', listedKinds)
      .where('day', '<=', today)
      .select(({ fn }) => fn.max('day').as('day'))
      .executeTakeFirst()
    return bookMonthOfDay(newest?.day ?? today, startDayOf(book))
  })

  api.on('GET', '/api/flows/count', {}, async ({ caller }) => {
    const book = await bookOf(db, caller.id)
    if (!book.pair) return { count: 0 }
    return billsOf(db, book)
      .where('flow_type', 'in', enteredKinds)
      .select(({ fn }) => fn.countAll<number>().as('count'))
      .executeTakeFirstOrThrow()
  })

  api.on('GET', '/api/flows', { query: monthQuery }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    return summaryOf(db, book, daysOfMonth(book, query), listedKinds, origin)
  })

  api.on(
    'GET',
    '/api/flows/date',
    { query: z.object({ date: dayQuery }) },
    async ({ caller, query, origin }) => {
      const book = await bookOf(db, caller.id)
      const ofDay = billsOf(db, book).where('day', '=', query.date).where('flow_type', 'in', listedKinds)
      const bills = book.pair ? await ofDay.selectAll().$call(newestFirst).execute() : []
      return { list: await shownBills(db, bills, origin) }
    },
  )

  for (const kind of FlowType.members) {
    api.on('GET', `/api/flows/${kind.value}`, { query: monthOrDays }, async ({ caller, query, origin }) => {
      const book = await bookOf(db, caller.id)
      const period = 'begin' in query ? periodOf(query) : daysOfMonth(book, query)
      return summaryOf(db, book, period, [kind.value], origin)
    })
  }
}

/** Those of the book, or with the kinds that only accounts have, the caller's own. */
function billsOfKinds(db: Database, book: Book, kinds: string[]): Bills {
  const isOfAssets = kinds.some((kind) => assetEntryKinds.includes(kind))
  const bills = isOfAssets ? db.selectFrom('bill').where(isOwnAssetEntry(book)) : billsOf(db, book)
  return bills.where('flow_type', 'in', kinds)
}

const writtenAtOnce = 1000

/** The bills of a period by day, with what each owner earned, spent and saved. */
async function summaryOf(db: Database, book: Book, period: Period, kinds: string[], origin: string) {
  const bills: Bill[] = []
  const list = []
  for await (const some of listed(billsOfKinds(db, book, kinds), period)) {
    bills.push(...some)
    list.push(...daysOf(await shownBills(db, some, origin)))
  }
  // To write thousands of them takes as long as to read some.
  if (bills.length > writtenAtOnce) await othersFirst()
  const sides = sidesOf(bills, book.userId)
  const all = figuresOf(bills)
  const self = figuresOf(sides.self)
  const ta = figuresOf(sides.ta)
  return {
    ...(await targetsOf(db, book, bookMonthOfDay(period.from, startDayOf(book)))),
    total_income: all.income,
    total_expense: all.expense,
    total_store: all.store,
    remain: all.income - all.expense,
    self_income: self.income,
    self_expense: self.expense,
    self_remain: self.income - self.expense,
    ta_income: ta.income,
    ta_expense: ta.expense,
    ta_remain: ta.income - ta.expense,
    list,
  }
}
