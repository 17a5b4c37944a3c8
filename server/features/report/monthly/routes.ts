import { z } from 'zod'
import type { BookMonth } from '../../../../shared/months'
import type { Api, Call } from '../../../core/Api'
import { shownAddress } from '../../../core/addresses'
import { countAttempt } from '../../../core/attempts'
import { type Book, billsOf, bookOf, daysOfMonth } from '../../../core/book'
import type { Change, Database } from '../../../core/database'
import { dayQuery, monthBody, monthQuery, periodOf, reportQuery } from '../../../core/dateQueries'
import { Refusal } from '../../../core/Refusal'
import type { MonthlyReport, User } from '../../../core/schema'
import { readAhead, stretchesOf } from '../../bill/stretches'
import { budgetTotals } from '../../budget/targets'
import { type ReportContent, reportContent } from './reportContent'
import { billCounts, billGroupsOf, isInWork, isReadable, monthGroupsOf, reportsOf, statusOf } from './store'
import { countOf, weighWords, wordCloudOf } from './words'

/** The app has a dialog for it. */
const tooFewBills = 10001
const fewestBills = 10
const madeOften = new Refusal('今天更新报告的次数太多啦，明天再来吧~')

const cloudQuery = z
  .object({ start: dayQuery, end: dayQuery })
  .transform(({ start, end }) => ({ begin: start, end }))
  .pipe(reportQuery)
const yearQuery = monthQuery.pick({ year: true })

export function monthlyReportRoutes(api: Api): void {
  const { db, settingsFile } = api.services

  api.on('GET', '/api/form/word-cloud', { query: cloudQuery }, async ({ caller, query }) => {
    const book = await bookOf(db, caller.id)
    if (!book.pair) return { list: [], count: 0 }
    const weights = new Map<string, number>()
    let count = 0
    for await (const stretch of stretchesOf(billsOf(db, book), periodOf(query))) {
      const groups = await billGroupsOf(db, book, stretch)
      weighWords(groups, weights)
      count += countOf(groups)
    }
    return wordCloudOf(weights, count)
  })

  /** The year's months that have bills, the newest first, from the side of the caller. */
  api.on('GET', '/api/report/list', { query: yearQuery }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    const reports = await reportsOf(db, book).where('year', '=', query.year).execute()
    const avatars = {
      self_avatar: shownAddress(caller.avatar, origin),
      other_avatar: shownAddress(book.partner?.avatar ?? '', origin),
    }
    const list = (await billCounts(db, book, query.year)).map(({ month, count }) => {
      const report = reports.find((one) => one.month === month)
      const missing = fewestBills - count
      return {
        year: query.year,
        month,
        can_unlock: missing <= 0,
        unlock_tips: missing > 0 ? `再记${missing}笔账单就能生成报告` : '',
        state: statusOf(report).value,
        ...(report && isReadable(report)
          ? { is_open: true, ...titlesFor(caller, report) }
          : { is_open: false, self_title: '', other_title: '', word_cloud: null }),
        ...avatars,
      }
    })
    return { list }
  })

  api.on('GET', '/api/report/month', { query: monthQuery }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    const report = await reportOf(db, book, query)
    if (!report) throw new Refusal('这个月还没有报告哦~', 404)
    if (!isReadable(report)) throw new Refusal('报告还没有准备好，请稍后再来~')
    await readAhead(billsOf(db, book), daysOfMonth(book, query))
    const now = JSON.stringify(await contentOf(db, book, report.owner_id, query))
    return { ...shownReport(report, caller, book, origin), can_update: report.content !== now }
  })

  /** It is summed up while nobody else can save anything. */
  async function readMonth({ caller, body }: Pick<Call<BookMonth, unknown>, 'caller' | 'body'>) {
    const book = await bookOf(db, caller.id)
    await readAhead(billsOf(db, book), daysOfMonth(book, body))
  }

  api.on('POST', '/api/report/month', { body: monthBody }, async (call) => {
    await readMonth(call)
    await api.once(call, async (change) => {
      const { caller, body } = call
      const book = await bookOf(change, caller.id)
      const earlier = await reportOf(change, book, body)
      refuseWhileInWork(earlier)
      if (earlier?.content) throw new Refusal('这个月的报告已经有了哦~')
      const made = await makeReport(change, book, caller.id, body, tooFewBills)
      const values = { pair_id: book.pair?.id ?? 0, owner_id: caller.id, ...body, ...made }
      await change.replaceInto('monthly_report').values(values).execute()
    })
  })

  api.on('PUT', '/api/report/month/:id', { body: monthBody }, async (call) => {
    await readMonth(call)
    await api.once(call, async (change) => {
      const { caller, body, param } = call
      const book = await bookOf(change, caller.id)
      const report = await reportOf(change, book, body)
      if (!report || report.id !== Number(param('id'))) throw new Refusal('这份报告不存在', 404)
      refuseWhileInWork(report)
      await countAttempt(change, 'report-anew', String(caller.id), madeOften)
      const made = await makeReport(change, book, report.owner_id, body)
      await change
        .updateTable('monthly_report')
        .set({ ...made, is_update: 1, content: made.content || report.content })
        .where('id', '=', report.id)
        .execute()
    })
  })

  /** It is written at once and can be read some seconds later. */
  async function makeReport(change: Change, book: Book, owner: number, month: BookMonth, refusal?: number) {
    const content = await contentOf(change, book, owner, month)
    if (content.part_1.flow_count < fewestBills) throw new Refusal('本月账单不足10条', refusal)
    const { seconds, fails } = settingsFile.read().monthlyReport
    return {
      content: fails ? '' : JSON.stringify(content),
      has_failed: Number(fails),
      ready_at: Date.now() + seconds * 1000,
    }
  }
}

function shownReport(
  { id, owner_id, year, month, content }: MonthlyReport,
  caller: User,
  { partner }: Book,
  origin: string,
) {
  const { part_1, part_2, ...rest }: ReportContent = JSON.parse(content)
  const [owner, other] = owner_id === caller.id ? [caller, partner] : [partner, caller]
  const shown = (picture = '') => shownAddress(picture, origin)
  return {
    id,
    year,
    month,
    user_id: owner_id,
    ...rest,
    part_1: { ...part_1, self_avatar: shown(owner?.avatar), other_avatar: shown(other?.avatar) },
    part_2: {
      desc: part_2.desc,
      detail: part_2.detail.map((category) => ({
        ...category,
        amount_type_icon: shown(category.amount_type_icon),
      })),
    },
  }
}

const reportOf = (db: Database, book: Book, { year, month }: BookMonth) =>
  reportsOf(db, book).where('year', '=', year).where('month', '=', month).executeTakeFirst()

function refuseWhileInWork(report: MonthlyReport | undefined): void {
  if (report && isInWork(report)) throw new Refusal('报告正在生成中，请稍后再来~')
}

async function contentOf(db: Database, book: Book, owner: number, month: BookMonth) {
  const partner = book.partner?.id ?? 0
  const other = owner === book.userId ? partner : book.userId
  const budgets = await budgetTotals(db, book, month)
  return reportContent(await monthGroupsOf(db, book, month), owner, other, {
    firstDay: daysOfMonth(book, month).from,
    hasBudget: budgets.self + budgets.ta + budgets.both > 0,
  })
}

function titlesFor(caller: User, { owner_id, content }: MonthlyReport) {
  const { self_title, other_title, word_cloud } = (JSON.parse(content) as ReportContent).part_1
  return owner_id === caller.id
    ? { self_title, other_title, word_cloud }
    : { self_title: other_title, other_title: self_title, word_cloud }
}
