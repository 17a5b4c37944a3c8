import { z } from 'zod'
import { addDays, formatDate } from '../../../shared/dates'
import { groupBy } from '../../../shared/groupBy'
import { bookMonthOfDay, daysOfBookMonth } from '../../../shared/months'
import { FlowType } from '../../../shared/records/bill'
import type { Api } from '../../core/Api'
import { type Book, billsOf, bookOf } from '../../core/book'
import type { Database } from '../../core/database'
import { bookYears, isDay } from './rules'
import { shownBills } from './shownBill'

const wrongMonth = '月份不正确'
const whole = (first: number, last: number) =>
  z.coerce.number(wrongMonth).int(wrongMonth).min(first, wrongMonth).max(last, wrongMonth)
const month = z.object({ year: whole(bookYears.first, bookYears.last), month: whole(1, 12) })
const day = z.string('日期不正确').refine(isDay, '日期不正确')
const monthOrDays = z.union([z.object({ begin: day, end: day }), month], '日期不正确')

/** What a book's lists show. Adjustments and transfers only belong to their accounts. */
const listedKinds = [FlowType.expense, FlowType.income, FlowType.store]

const valuesOf = (kinds: FlowType[]) => kinds.map(({ value }) => value)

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
      .where('flow_type', 'in', valuesOf(listedKinds))
      .select(({ fn }) => fn.max('day').as('day'))
      .executeTakeFirst()
    return bookMonthOfDay(newest?.day ?? formatDate(new Date()), startDayOf(book))
  })

  api.on('GET', '/api/flows', { query: month }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    return summaryOf(db, book, daysOfBookMonth(query, startDayOf(book)), listedKinds, origin)
  })

  for (const kind of FlowType.members) {
    api.on('GET', `/api/flows/${kind.value}`, { query: monthOrDays }, async ({ caller, query, origin }) => {
      const book = await bookOf(db, caller.id)
      const period =
        'begin' in query
          ? { from: query.begin, until: addDays(query.end, 1) }
          : daysOfBookMonth(query, startDayOf(book))
      return summaryOf(db, book, period, [kind], origin)
    })
  }
}

/** The bills of a period by day, newest first, with what each owner earned, spent and saved. */
async function summaryOf(
  db: Database,
  book: Book,
  { from, until }: Period,
  kinds: FlowType[],
  origin: string,
) {
  const inPeriod = billsOf(db, book)
    .where('day', '>=', from)
    .where('day', '<', until)
    .where('flow_type', 'in', valuesOf(kinds))
  const bills = await inPeriod
    .selectAll()
    .orderBy('day', 'desc')
    .orderBy('flow_time', 'desc')
    .orderBy('id', 'desc')
    .execute()
  const sums = await inPeriod
    .select(['day', 'owner_id', 'flow_type'])
    .select(({ fn }) => fn.sum<number>('amount').as('amount'))
    .groupBy(['day', 'owner_id', 'flow_type'])
    .execute()

  const figures = (of: Partial<(typeof sums)[number]>) => {
    const rows = sums.filter(
      (row) => (of.day ?? row.day) === row.day && (of.owner_id ?? row.owner_id) === row.owner_id,
    )
    const sum = (kind: FlowType) =>
      rows.reduce((total, row) => (row.flow_type === kind.value ? total + row.amount : total), 0)
    return { income: sum(FlowType.income), expense: sum(FlowType.expense), store: sum(FlowType.store) }
  }
  const all = figures({})
  const self = figures({ owner_id: book.userId })
  // Nobody has the id 0: without a partner these figures are 0.
  const ta = figures({ owner_id: book.partner?.id ?? 0 })
  const shown = await shownBills(db, bills, origin)
  const days = groupBy(shown, (bill) => bill.datetime)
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
    list: [...days].map(([date, list]) => ({ date, ...figures({ day: date }), list })),
  }
}
