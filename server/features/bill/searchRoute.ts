import { sql } from 'kysely'
import { z } from 'zod'
import { padTwoDigits } from '../../../shared/dates'
import type { Period } from '../../../shared/periods'
import type { Api } from '../../core/Api'
import { billsOf, bookOf, isWithin, listedKinds, newestFirst, ownerIn } from '../../core/book'
import { dayQuery } from '../../core/dateQueries'
import type { Bill } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { daysOf, figuresOf, shownBills } from './shownBill'
import { allDays, type Bills, lookedThrough, memoryForList, memoryOf, stretchesOf } from './stretches'

const cents = z.number('金额不正确').int('金额不正确').nullish()
const wrongPage = '页码不正确'
/** Each may have twenty pictures. */
const shownAtOnce = 1000

const search = z.object({
  keyword: z.string('关键字不正确').max(200, '文字过长').nullish(),
  page: z.number(wrongPage).int(wrongPage).min(1, wrongPage).max(1e6, wrongPage),
  page_size: z.number(wrongPage).int(wrongPage).min(1, wrongPage).max(3000, wrongPage),
  start_date: dayQuery.nullish(),
  end_date: dayQuery.nullish(),
  year: z.number('月份不正确').int('月份不正确').min(1970, '月份不正确').max(9999, '月份不正确').nullish(),
  month: z.number('月份不正确').int('月份不正确').min(1, '月份不正确').max(12, '月份不正确').nullish(),
  amount_type: z.array(z.string('类别不正确'), '类别不正确').max(1000, '类别过多').nullish(),
  amount_user: z.number('账单归属不正确').int('账单归属不正确').nullish(),
  flow_type: z.enum(['expense', 'income'], '账单类型不正确').nullish(),
  max_amount: cents,
  min_amount: cents,
})
type Search = z.infer<typeof search>

/** Days as texts sort like their dates, so a month may end on a 31st that it doesn't have. */
function periodOf({ start_date, end_date, year, month }: Search): Period {
  const from = year ? `${year}-${padTwoDigits(month ?? 1)}-01` : start_date
  const last = year ? `${year}-${padTwoDigits(month ?? 12)}-31` : end_date
  return { from: from ?? allDays.from, until: last ? `${last}~` : allDays.until }
}

/** Words have no index. Goes back through the book only until the page is full. */
async function pageOf(found: Bills, all: Bills, search: Search): Promise<Bill[]> {
  const { keyword, page, page_size } = search
  // Each text is written anew to be compared.
  const atOnce = keyword ? undefined : lookedThrough
  const bills: Bill[] = []
  let before = (page - 1) * page_size
  const room = memoryForList()
  try {
    for await (const stretch of stretchesOf(all, periodOf(search), atOnce)) {
      const missing = page_size - bills.length
      const some = found.where(isWithin(stretch))
      const newest = await some.selectAll().$call(newestFirst).limit(missing).offset(before).execute()
      room.take(memoryOf(newest))
      bills.push(...newest)
      if (bills.length === page_size) break
      if (before > 0) {
        const { count } = await some
          .select(({ fn }) => fn.countAll<number>().as('count'))
          .executeTakeFirstOrThrow()
        before = Math.max(0, before - count)
      }
    }
    return bills
  } finally {
    room.end()
  }
}

export function searchRoute(api: Api): void {
  const { db } = api.services

  api.on('POST', '/api/flows/search', { body: search }, async ({ caller, body, origin }) => {
    const book = await bookOf(db, caller.id)
    const { keyword, amount_type, amount_user, flow_type, min_amount, max_amount } = body

    let found = billsOf(db, book).where('flow_type', 'in', flow_type ? [flow_type] : listedKinds)
    if (keyword) {
      // One text for all three columns; nobody types the character between them.
      const words = sql<string>`lower_case(remark || char(0) || category_name || char(0) || asset_name)`
      found = found.where(sql<boolean>`instr(${words}, ${keyword.toLowerCase()}) > 0`)
    }
    if (amount_type?.length) found = found.where('category_name', 'in', amount_type)
    if (amount_user) found = found.where('owner_id', 'is', ownerIn(book, amount_user))
    if (typeof min_amount === 'number') found = found.where('amount', '>=', min_amount)
    if (typeof max_amount === 'number') found = found.where('amount', '<=', max_amount)

    const bills = await pageOf(found, billsOf(db, book), body)
    const page: Awaited<ReturnType<typeof shownBills>> = []
    for (let first = 0; first < bills.length; first += shownAtOnce) {
      if (first > 0) await othersFirst()
      page.push(...(await shownBills(db, bills.slice(first, first + shownAtOnce), origin)))
    }
    const count = (kind: string) => page.filter(({ flow_type }) => flow_type === kind).length
    const { expense, income } = figuresOf(page)
    return {
      expense_count: count('expense'),
      income_count: count('income'),
      total_expense: expense,
      total_income: income,
      list: daysOf(page),
    }
  })
}
