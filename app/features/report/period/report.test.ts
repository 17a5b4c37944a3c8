import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FlowType } from '../../../../shared/records/bill'
import { CalenderType, FormBillEnum } from '../../../../shared/records/billChoices'
import { appEventBus } from '../../../core/AppEventBus'
import { commonStore } from '../../../core/stores'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { MatchStateEvent } from '../../account/events'
import { leaveBook } from '../../account/profileSync'
import { userStore } from '../../account/UserStore'
import { BillChangeEvent } from '../../bill/events'
import { takeStartDay } from '../../book/events'
import { RefreshChartDataEvent } from '../../home/events'
import { ReportDateController } from '../ReportDateController'
import { ReportFormHomeViewModel } from './ReportFormHomeViewModel'
import { changeText, reportFigures } from './reportFigures'

const { week, month, year } = CalenderType
const settle = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

beforeEach(() => {
  vi.useFakeTimers()
  vi.setSystemTime(new Date(2026, 11, 30, 12))
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  userStore().saveMatchInfo({ id: 5 })
})
afterEach(() => vi.useRealTimers())

test.each([
  [week, '2024-01-01', '2023-12-25', '2024-01-08', '2024.01.01-2024.01.07'],
  [month, '2024-01-25', '2023-12-25', '2024-02-25', '2024年01月'],
  [year, '2022-01-01', '2022-01-01', '2023-01-01', '2022年'],
  [year, '2027-01-01', '2026-01-01', '2027-01-01', '2027年'],
])('a $label that begins on %s lies between %s and %s', (kind, start, before, after, label) => {
  commonStore().startDay = 25
  const dates = new ReportDateController(kind, start)
  expect(dates.periodLabel).toBe(label)
  dates.showPreviousPeriod()
  expect(dates.periodStart).toBe(before)
  dates.setPeriodStart(start)
  dates.showNextPeriod()
  expect(dates.periodStart).toBe(after)
})

test('a month follows the day on which months begin, and one that is named by an earlier day too', async () => {
  const [shown, other, ofWeek] = [
    new ReportDateController(month),
    new ReportDateController(month, '2026-03-01'),
    new ReportDateController(week, '2026-03-02'),
  ]
  const all = [shown, other, ofWeek]
  const ends = all.map((dates) => dates.subscribeReportDateEvents())
  // It was the 30th: by the new day this month began in November.
  vi.setSystemTime(new Date(2026, 11, 10))
  takeStartDay(15)
  await settle()
  expect(all.map((dates) => dates.periodStart)).toEqual(['2026-11-15', '2026-03-15', '2026-03-02'])
  expect([shown.periodEnd, shown.isThisMonth, other.isThisMonth]).toEqual(['2026-12-14', true, false])
  other.setPeriodStart('2026-05-01')
  expect([other.periodStart, other.periodEnd]).toEqual(['2026-05-15', '2026-06-14'])
  // The next partnership has a book of its own.
  leaveBook(0)
  await settle()
  expect([shown, other].map((dates) => dates.periodStart)).toEqual(['2026-12-01', '2026-05-01'])
  for (const end of ends) end()
})

test('who follows a line about a week gets to that week, whatever was shown', async () => {
  const { report } = aReport(() => trendsOf(1))
  appEventBus().fireEvent(new RefreshChartDataEvent(FlowType.income, week, '2026-11-02'))
  await settle()
  const { periodKind, periodStart } = report.dateController
  expect([report.flowType.value, periodKind, periodStart]).toEqual([FlowType.income, week, '2026-11-02'])
  report.disposeViewModel()
})

const trendsOf = (cents: number) => ({ all: { total_monthly_expense: cents } })
const totalOf = ({ period }: ReportFormHomeViewModel) => period.statistics.all.total_monthly_expense

function aReport(trends: (request: HttpRequest) => unknown) {
  const calls = answerCalls({
    'GET /api/flows/trends': trends,
    'GET /api/forms': { trend: [] },
    'GET /api/flows/interval': { list: [], total: 0 },
  })
  const report = new ReportFormHomeViewModel()
  report.initViewModel()
  return { report, calls }
}

test('only the last of many periods shows, in whatever order the answers come', async () => {
  const delays = [0, 900, 100, 500]
  const { report } = aReport(async ({ query }) => {
    await new Promise((done) => setTimeout(done, delays.shift()))
    return trendsOf(Number(String(query?.begin).slice(5, 7)))
  })
  await settle()
  expect([report.loadState, totalOf(report)]).toEqual(['done', 12])
  for (let count = 0; count < 3; count += 1) report.dateController.showPreviousPeriod()
  await settle(499)
  expect([report.loadState, totalOf(report)]).toEqual(['loading', 12])
  await settle(1000)
  expect([report.loadState, totalOf(report)]).toEqual(['done', 9])
  report.disposeViewModel()
})

test('a period that does not come says so, and another try brings it', async () => {
  let isThere = true
  const { report } = aReport(() => (isThere ? trendsOf(1) : { code: -1, data: null, msg: '' }))
  await settle()
  isThere = false
  report.dateController.showNextPeriod()
  await settle()
  expect(report.loadState).toBe('error')
  report.dateController.showPreviousPeriod()
  report.dateController.showNextPeriod()
  expect(report.loadState).toBe('loading')
  await settle()
  isThere = true
  const load = report.reload()
  expect(report.loadState).toBe('loading')
  await load
  expect(report.loadState).toBe('done')
  report.disposeViewModel()
})

test('a period that was seen is there at once, and only its figures are asked for again, until a bill changes', async () => {
  const { report, calls } = aReport(({ query }) => trendsOf(Number(String(query?.begin).slice(5, 7))))
  await settle()
  const { dateController } = report
  const asked = async () => {
    await settle()
    return [totalOf(report), calls.splice(0).length]
  }
  expect(await asked()).toEqual([12, 3])
  dateController.showPreviousPeriod()
  expect(await asked()).toEqual([11, 3])
  dateController.showNextPeriod()
  expect([report.loadState, totalOf(report)]).toEqual(['done', 12])
  expect(await asked()).toEqual([12, 2])
  appEventBus().fireEvent(new BillChangeEvent())
  expect(await asked()).toEqual([12, 3])
  dateController.showPreviousPeriod()
  expect(await asked()).toEqual([11, 3])
  report.disposeViewModel()
})

test('nothing of a book outlives it, and without a partner nothing is asked for', async () => {
  const { report, calls } = aReport(() => trendsOf(700))
  await settle()
  expect(totalOf(report)).toBe(700)
  calls.length = 0
  userStore().clearPartnerData()
  appEventBus().fireEvent(new MatchStateEvent(false))
  await settle()
  report.dateController.showNextPeriod()
  await settle()
  expect([report.loadState, totalOf(report), calls.length]).toEqual(['done', undefined, 0])
  report.disposeViewModel()
})

test('entries count for their owner', async () => {
  const trend = [11, 22, null].map((amount_user, amount) => ({ amount, amount_user, flow_type: 'expense' }))
  answerCalls({
    'GET /api/flows/trends': {},
    'GET /api/flows/interval': { list: [], total: 0 },
    'GET /api/forms': { trend: [...trend, { amount: 3 }] },
  })
  const report = new ReportFormHomeViewModel()
  report.initViewModel()
  await settle()
  const amounts = FormBillEnum.members.map((scope) =>
    report.entriesForScope(FlowType.expense, scope).map(({ amount }) => amount),
  )
  expect(amounts).toEqual([[0, 1, 2], [0], [1], [2]])
  report.disposeViewModel()
})

test('any number is a change; an amount is whole', () => {
  const statistics = { total_weekly_income: 12.5, total_weekly_income_change: 5, today_income_change: '7' }
  const { periodTotal, today, remainingBudget } = reportFigures(statistics, week, FlowType.income)
  expect([periodTotal, today.change, remainingBudget]).toEqual([{ amount: 0, change: 5 }, 0, null])
  expect([12.34, -5, 0].map(changeText)).toEqual(['+12.3%', '-5.0%', '+0.0%'])
})
