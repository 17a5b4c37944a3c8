import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BelongType, FlowType, MonthSummaryModel } from '../../../../shared/records/bill'
import { appEventBus } from '../../../core/AppEventBus'
import { commonStore } from '../../../core/stores'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { dailyAverage } from '../../book/bookMonths'
import { imService } from '../../chat/IMService'
import { BillChangeEvent } from '../events'
import { MonthTransactionsViewModel } from './MonthTransactionsViewModel'

const bill = (id: number, amount: number, amount_user: number | null) => ({
  id,
  amount,
  amount_user,
  flow_type: 'expense',
})
const december = {
  list: [
    { date: '2026-12-05', expense: 700, list: [bill(1, 500, 11), bill(2, 200, null)] },
    { date: '2026-12-02', expense: 300, list: [bill(3, 300, 22)] },
  ],
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 10, 12) })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
})
afterEach(() => vi.useRealTimers())

async function aMonth(extra: object, answer: (request: HttpRequest) => unknown = () => december) {
  const calls = answerCalls({ 'GET /api/flows/expense': answer, 'GET /api/flows/income': { list: [] } })
  const page = new MonthTransactionsViewModel(extra)
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  const loads = () =>
    calls
      .splice(0)
      .flatMap(({ path, query }) => (path.startsWith('/api/flows/') ? [[path, query.month]] : []))
  return { page, expenses: () => page.tabs.value[0], loads }
}

test('the bills that the home page has show at once, each in its tab', () => {
  const income = { id: 4, amount: 900, flow_type: 'income' }
  const list = [{ date: '2026-12-05', expense: 200, income: 900, list: [bill(2, 200, null), income] }]
  const page = new MonthTransactionsViewModel({
    date: '2026-12-01',
    summary: MonthSummaryModel.fromJson({ list }),
  })
  expect(page.tabs.value.map(({ figures }) => [figures.total, figures.days[0]?.list?.length])).toEqual([
    [200, 1],
    [900, 1],
  ])
})

test('sums, average and days follow the owner and the chosen day', async () => {
  const { expenses } = await aMonth({ date: '2026-12-01' })
  const shown = () => {
    const { total, dailyAverage, days } = expenses().figures
    return [total, dailyAverage, days.map(({ date, list }) => [date.slice(8), list?.length ?? 0])]
  }
  expect(shown()).toEqual([
    1000,
    100,
    [
      ['05', 2],
      ['02', 1],
    ],
  ])
  expenses().selectFlowPageDay('2026-12-02')
  expect(shown()).toEqual([1000, 100, [['02', 1]]])
  expenses().belongFilter.value = BelongType.match
  expect(shown()).toEqual([200, 20, [['02', 0]]])
  expenses().selectFlowPageDay('2026-12-02')
  expect(shown()).toEqual([200, 20, [['05', 1]]])
})

test.each([
  ['2026-12-10', 1, 2026, 12, 10],
  ['2026-03-03', 15, 2026, 2, 17],
  ['2024-03-03', 15, 2024, 2, 18],
  ['2026-12-10', 1, 2026, 11, 30],
  ['2026-12-10', 15, 2026, 12, Number.POSITIVE_INFINITY],
])('on %s, start day %i, the days of %i-%i that count are %i', (today, startDay, year, month, days) => {
  vi.setSystemTime(new Date(`${today}T12:00`))
  commonStore().startDay = startDay
  expect(dailyAverage({ year, month }, 5100)).toBe(5100 / days)
})

test("the tabs that were shown follow one's own and the partner's changes, and a closed page none", async () => {
  const { page, loads } = await aMonth({ date: '2026-12-01', flowType: 'income' })
  expect(page.chosenType.value).toBe(FlowType.income)
  const income = (month: number) => ['/api/flows/income', month]
  const both = (month: number) => [income(month), ['/api/flows/expense', month]]
  const changes = async () => {
    appEventBus().fireEvent(new BillChangeEvent())
    await vi.advanceTimersByTimeAsync(0)
    const own = loads()
    await imService().onCmdMessage('{"type": 4, "data": {"flow_id": 1}}')
    await vi.advanceTimersByTimeAsync(0)
    return [own, loads()]
  }
  page.chooseType(FlowType.expense)
  page.chooseType(FlowType.income)
  expect(loads()).toEqual(both(12))
  expect(await changes()).toEqual([both(12), both(12)])
  page.showMonth({ year: 2026, month: 12 })
  expect(loads()).toEqual([])
  page.showMonth({ year: 2026, month: 11 })
  await vi.advanceTimersByTimeAsync(0)
  expect(loads()).toEqual([income(11)])
  expect(await changes()).toEqual([[income(11)], [income(11)]])
  page.disposeViewModel()
  expect(await changes()).toEqual([[], []])
})

test('a late answer changes nothing, and a failed load keeps the month', async () => {
  let answerLate = (_month: unknown) => {}
  let answer: unknown = new Promise((done) => (answerLate = done))
  const { expenses } = await aMonth({ date: '2026-12-01' }, () => answer)
  answer = december
  await expenses().loadMonthFlowSummary()
  answerLate({ list: [] })
  answer = { code: 500 }
  await expenses().loadMonthFlowSummary()
  expect([expenses().figures.total, expenses().busy]).toEqual([1000, false])
})
