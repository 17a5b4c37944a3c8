import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BelongType, FlowType } from '../../../../shared/records/bill'
import { CalenderType } from '../../../../shared/records/billChoices'
import { appEventBus } from '../../../core/AppEventBus'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { BillChangeEvent } from '../../bill/events'
import { takeStartDay } from '../../book/events'
import { imService } from '../../chat/IMService'
import { CalendarReportViewModel } from './CalendarReportViewModel'

let page: CalendarReportViewModel
beforeEach(() => {
  // A Wednesday.
  vi.useFakeTimers({ now: new Date(2026, 11, 30, 12) })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
})

const entry = (amount: number, amount_user: number | null, when: object, flow_type = 'expense') => ({
  amount,
  amount_user,
  flow_type,
  ...when,
})
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

async function aCalendar(kind: CalenderType, answers: Record<string, unknown>) {
  const calls = answerCalls(answers)
  page = new CalendarReportViewModel(kind, FlowType.expense)
  page.initViewModel()
  await wait()
  return () => calls.splice(0).map(({ path, query }) => [path, query.begin ?? query.date])
}
const listed = () => page.shownGroups.map(({ date, list }) => [date, list?.map(({ id }) => id) ?? []])

test('a week has its sums by day and its average over the days gone by, for each owner', async () => {
  const trend = [
    entry(1000, 11, { date: '2026-12-28' }),
    entry(2000, null, { date: '2026-12-30' }),
    entry(500, 22, { date: '2026-12-30' }, 'income'),
  ]
  const bill = (id: number, amount_user: number | null, flow_type: string) => ({ id, amount_user, flow_type })
  const list = [bill(1, 11, 'expense'), bill(2, null, 'expense'), bill(3, 22, 'income')]
  const answers = { 'GET /api/forms': { trend }, 'GET /api/flows/date': { list } }
  const asked = await aCalendar(CalenderType.week, answers)
  asked()
  expect(page.calendarPeriodLabel).toBe('2026.12.28-2027.01.03')
  expect(page.figures).toMatchObject({ total: 3000, average: 1000 })
  expect(listed()).toEqual([['2026-12-30', [1, 2]]])
  page.selectCalendarScope(BelongType.match.position)
  expect([page.figures.total, [...page.figures.amounts]]).toEqual([2000, [['2026-12-30', 2000]]])
  expect(listed()).toEqual([['2026-12-30', [2]]])
  page.selectCalendarFlowType(FlowType.income)
  expect([page.belongScope.value, page.figures.total, listed()]).toEqual([
    BelongType.all,
    500,
    [['2026-12-30', [3]]],
  ])
  await wait()
  expect(asked()).toEqual([['/api/flows/date', '2026-12-30']])
})

test('a year averages over the months with bills, and lists those of the selected month', async () => {
  const trend = [entry(1000, 11, { month: 3 }), entry(200, 22, { month: 3 }), entry(2000, null, { month: 5 })]
  const asked = await aCalendar(CalenderType.year, {
    'GET /api/forms': { trend },
    'GET /api/flows/expense': { list: [] },
  })
  expect(page.figures).toMatchObject({ total: 3200, average: 1600 })
  expect([...page.figures.amounts.keys()]).toEqual(['2026-03-01', '2026-05-01'])
  page.selectCalendarDay('2026-01-01')
  await wait(200)
  page.selectCalendarDay('2026-02-01')
  await wait(300)
  expect(asked()).toEqual([
    ['/api/forms', '2026-01-01'],
    ['/api/flows/expense', '2026-12-01'],
    ['/api/flows/expense', '2026-02-01'],
  ])
  expect(listed()).toEqual([['2026-02-01', []]])
})

test("a year's bills of one kind stay until those of the next kind have come", async () => {
  const bill = (id: number, flow_type: string) => ({
    list: [{ date: '2026-12-30', list: [{ id, flow_type }] }],
  })
  await aCalendar(CalenderType.year, {
    'GET /api/forms': { trend: [] },
    'GET /api/flows/expense': bill(1, 'expense'),
    'GET /api/flows/income': new Promise((done) => setTimeout(() => done(bill(2, 'income')), 100)),
  })
  page.selectCalendarFlowType(FlowType.income)
  await wait(200)
  expect(listed()).toEqual([['2026-12-30', [1]]])
  await wait(200)
  expect(listed()).toEqual([['2026-12-30', [2]]])
})

test('the selected day stays, whatever the two change and when the day turns', async () => {
  const asked = await aCalendar(CalenderType.month, {
    'GET /api/forms': { trend: [] },
    'GET /api/flows/date': { list: [] },
  })
  page.selectCalendarDay('2026-12-24')
  await wait()
  asked()
  appEventBus().fireEvent(new BillChangeEvent())
  await wait()
  expect([page.selectedDate.value, asked().length]).toEqual(['2026-12-24', 2])
  await imService().onCmdMessage('{"type": 4, "data": {"flow_id": 1}}')
  await wait()
  expect([page.selectedDate.value, asked().length]).toEqual(['2026-12-24', 2])
  takeStartDay(15)
  await wait()
  expect([page.periodStart.value, asked()[0]]).toEqual(['2026-12-15', ['/api/forms', '2026-12-15']])
  await wait(48 * 3_600_000)
  expect(page.selectedDate.value).toBe('2026-12-24')
})

test.each([
  [CalenderType.week, '2026-12-28'],
  [CalenderType.month, '2027-01-01'],
  [CalenderType.year, '2027-01-01'],
])(
  'left open on today, the %s goes on to the next day, and to the period that it begins',
  async (kind, start) => {
    await aCalendar(kind, { 'GET /api/forms': { trend: [] }, 'GET /api/flows/date': { list: [] } })
    await wait(48 * 3_600_000)
    expect([page.periodStart.value, page.selectedDate.value]).toEqual([start, '2027-01-01'])
  },
)

test('bills that come late for another day are not listed, and those that do not come are not called none', async () => {
  const late = new Promise((done) =>
    setTimeout(() => done({ list: [{ id: 1, flow_type: 'expense' }] }), 1000),
  )
  await aCalendar(CalenderType.month, {
    'GET /api/forms': { trend: [] },
    'GET /api/flows/date': ({ query }: HttpRequest) => {
      if (query.date === '2026-12-30') return { list: [] }
      return query.date === '2026-12-01' ? late : { code: 500 }
    },
  })
  page.selectCalendarDay('2026-12-01')
  await wait(300)
  expect([page.billsState, listed()]).toEqual(['loading', []])
  page.selectCalendarDay('2026-12-02')
  await wait(1000)
  expect([page.billsState, listed()]).toEqual(['error', []])
})

test('the period that shows stays when the picked one does not come', async () => {
  await aCalendar(CalenderType.month, {
    'GET /api/forms': ({ query }: HttpRequest) =>
      query.begin === '2026-12-01' ? { trend: [entry(100, 11, { date: '2026-12-01' })] } : { code: 500 },
    'GET /api/flows/date': { list: [] },
  })
  page.selectCalendarDay('2026-12-24')
  await page.onCalendarPeriodPicked({ start: '2026-11-01' })
  appEventBus().fireEvent(new BillChangeEvent())
  await wait()
  const shown = [page.calendarPeriodLabel, page.figures.total, page.selectedDate.value]
  expect(shown).toEqual(['2026年12月', 100, '2026-12-24'])
})
