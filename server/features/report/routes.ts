import { z } from 'zod'
import { daysOfYear } from '../../../shared/periods'
import { CalenderType } from '../../../shared/records/billChoices'
import type { Api } from '../../core/Api'
import { bookOf } from '../../core/book'
import { monthQuery, periodOf, reportQuery } from '../../core/dateQueries'
import { trendsOf } from './figures'
import { formsOf } from './forms'
import { rankingOf } from './ranking'

const yearQuery = monthQuery.pick({ year: true }).extend({ date_type: z.literal('year') })
const trendsQuery = z.union([yearQuery, reportQuery.safeExtend({ date_type: z.enum(['week', 'month']) })])
const formsQuery = reportQuery.safeExtend({ group_by: z.enum(['date', 'month']).default('date') })
const wrongPage = '页码不正确'
const rankingQuery = reportQuery.safeExtend({
  page: z.coerce.number(wrongPage).int(wrongPage).min(1, wrongPage).default(1),
  page_size: z.coerce.number(wrongPage).int(wrongPage).min(1, wrongPage).max(200, wrongPage).default(50),
  flow_type: z.enum(['expense', 'income'], '账单类型不正确').optional(),
  amount_user: z.coerce.number('账单归属不正确').int('账单归属不正确').optional(),
})

/** The figures of a report. The bills below its calendars come from `bill/summaryRoutes.ts`. */
export function reportRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flows/trends', { query: trendsQuery }, async ({ caller, query, today }) => {
    const book = await bookOf(db, caller.id)
    const period = 'year' in query ? daysOfYear(query.year) : periodOf(query)
    return trendsOf(db, book, CalenderType[query.date_type], period, today)
  })

  api.on('GET', '/api/forms', { query: formsQuery }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    const period = periodOf(query)
    return { trend: book.pair ? await formsOf(db, book, period, query.group_by === 'month', origin) : [] }
  })

  api.on('GET', '/api/flows/interval', { query: rankingQuery }, async ({ caller, query, origin }) => {
    const period = periodOf(query)
    return rankingOf(db, caller, await bookOf(db, caller.id), period, query, origin)
  })
}
