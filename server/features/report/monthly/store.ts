import { sql } from 'kysely'
import type { BookMonth } from '../../../../shared/months'
import type { Period } from '../../../../shared/periods'
import { ReportAnalysisStatus } from '../../../../shared/records/reportAnalysisStatus'
import { type Book, billsOf, daysOfMonth, isWithin, listedKinds, startDayOf } from '../../../core/book'
import type { Database } from '../../../core/database'
import type { MonthlyReport } from '../../../core/schema'

/** The bills of one owner and category that have the same remark. */
export interface BillGroup {
  owner_id: number | null
  flow_type: string
  category_name: string
  category_icon: string
  /** Without long numbers. */
  remark: string
  count: number
  amount: number
}

/** Always in the same order. Somebody without a partner has bills, but no report. */
export async function billGroupsOf(db: Database, book: Book, period: Period): Promise<BillGroup[]> {
  if (!book.pair) return []
  const groups = await billsOf(db, book)
    .where(isWithin(period))
    .where('flow_type', 'in', listedKinds)
    .select(['owner_id', 'flow_type', 'category_name', 'remark'])
    .select(({ fn }) => [
      fn.max('category_icon').as('category_icon'),
      fn.countAll<number>().as('count'),
      fn.sum<number>('amount').as('amount'),
    ])
    // In the order of the list, or they would be sorted twice.
    .groupBy(['flow_type', 'category_name', 'remark', 'owner_id'])
    .orderBy('flow_type')
    .orderBy('category_name')
    .orderBy('remark')
    .orderBy('owner_id')
    .execute()
  return groups.map((group) => ({ ...group, remark: withoutNumbers(group.remark) }))
}

/** What people share shows no numbers of cards and phones, also not within a word. */
const withoutNumbers = (text: string) =>
  text.replaceAll(/\p{Nd}(?:[\s\p{Pd}]?\p{Nd}){4,}|\p{Nd}{3,}(?:[.·•]\p{Nd}{3,}){2,}/gu, '').trim()

export const monthGroupsOf = (db: Database, book: Book, month: BookMonth) =>
  billGroupsOf(db, book, daysOfMonth(book, month))

/** How many bills each month of the book has, the last one first. */
export async function billCounts(db: Database, book: Book, year: number) {
  if (!book.pair) return []
  const { from } = daysOfMonth(book, { year, month: 1 })
  const { until } = daysOfMonth(book, { year, month: 12 })
  // So many days earlier, a bill's day lies in the calendar month whose name its month of the book has.
  const daysLate = startDayOf(book) - 1
  return billsOf(db, book)
    .where(isWithin({ from, until }))
    .where('flow_type', 'in', listedKinds)
    .select(sql<number>`cast(strftime('%m', day, ${`-${daysLate} days`}) as integer)`.as('month'))
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .groupBy('month')
    .orderBy('month', 'desc')
    .execute()
}

export const reportsOf = (db: Database, { pair }: Book) =>
  db
    .selectFrom('monthly_report')
    .selectAll()
    .where('pair_id', '=', pair?.id ?? 0)

export const isInWork = ({ ready_at }: MonthlyReport) => ready_at > Date.now()
export const isReadable = (report: MonthlyReport) => !isInWork(report) && report.content !== ''

export function statusOf(report: MonthlyReport | undefined): ReportAnalysisStatus {
  if (!report) return ReportAnalysisStatus.uknown
  if (isInWork(report)) return ReportAnalysisStatus[report.is_update ? 'updating' : 'creating']
  return ReportAnalysisStatus[report.has_failed ? 'failed' : 'success']
}
