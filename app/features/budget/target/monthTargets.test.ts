import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FlowType } from '../../../../shared/records/bill'
import { Observable } from '../../../core/Observable'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { MonthOverviewViewModel } from './MonthOverviewViewModel'
import { PlanningSettingsViewModel } from './PlanningSettingsViewModel'
import { savePlanTarget, targetPercentText } from './planTargets'

beforeEach(() => vi.useFakeTimers({ now: new Date(2026, 11, 10, 12) }))
afterEach(() => vi.useRealTimers())
const settle = () => vi.advanceTimersByTimeAsync(0)

type Answer = (request: HttpRequest) => unknown

async function anOverview(expense: Answer, extra?: object) {
  const calls = answerCalls({
    'GET /api/flows/expense': expense,
    'GET /api/flows/income': { total_income: 800_000 },
    'PATCH /api/targets/expense': {},
  })
  const page = new MonthOverviewViewModel(extra)
  page.initViewModel()
  await settle()
  return { page, calls }
}

test.each([
  [15_300, 10_000, '153'],
  [4550, 10_000, '45.50'],
  [10_000, 10_000, '100'],
  [500, 0, '0'],
])('%i of %i cents are %s percent', (counted, target, percent) => {
  expect(targetPercentText({ counted, target })).toBe(percent)
})

test('a month counts up to today, its target over all its days', async () => {
  const { page } = await anOverview(() => ({ total_expense: 31_000, expense_target: 62_000 }))
  const figures = { total: 31_000, dailyTotal: 3100, target: 62_000, counted: 31_000, dailyTarget: 2000 }
  expect(page.figures).toEqual(figures)
  await page.showMonth({ year: 2025, month: 12 })
  expect(page.figures).toEqual({ ...figures, dailyTotal: 1000 })
})

test('the budget of one of the two is compared with what that one spends', async () => {
  const { page } = await anOverview(() => ({
    ...{ total_expense: 431_200, self_expense: 1200, ta_expense: 90_000 },
    ...{ expense_target: 400_000, self_target: 400_000 },
  }))
  expect(page.figures).toMatchObject({ total: 431_200, target: 400_000, counted: 1200 })
  expect(page.targetOwner).toBe('我的')
})

test('another kind never shows the sums of the last one', async () => {
  let answerLate = (_: unknown) => {}
  const { page } = await anOverview(() => new Promise((done) => (answerLate = done)), { flowType: 'expense' })
  page.selectMonthOverviewType(FlowType.income)
  expect(page.figures).toBeNull()
  await settle()
  answerLate({ total_expense: 500 })
  await settle()
  expect(page.figures?.total).toBe(800_000)
})

test('a month that does not come leaves the old one, for which a new target then counts', async () => {
  const november = { year: 2026, month: 11 }
  const { page, calls } = await anOverview(
    ({ query }) => (query.month === 11 ? { total_expense: 500 } : { code: 500 }),
    { date: '2026年11月' },
  )
  await page.showMonth({ year: 2026, month: 10 })
  expect([page.month.value, page.figures?.total]).toEqual([november, 500])

  page.saveMonthTarget(FlowType.expense, -1)
  page.saveMonthTarget(FlowType.expense, 19.99)
  await settle()
  const saved = calls.filter(({ method }) => method === 'PATCH').map(({ body }) => body)
  expect(saved).toEqual([{ target_amount: 1999, ...november }])
})

test('the planning page follows a target that is set above it, and has its own at once', async () => {
  let income_target = 0
  let hasAnswers = true
  answerCalls({
    'GET /api/targets': () => (hasAnswers ? { income_target } : undefined),
    'PATCH /api/targets/income': ({ body }: HttpRequest) => {
      income_target = (body as { target_amount: number }).target_amount
      return {}
    },
  })
  const page = new PlanningSettingsViewModel({ year: 2025, month: 5 })
  page.initViewModel()
  await settle()
  expect([page.planningMonthLabel, page.targetOf(FlowType.income)]).toEqual(['2025年5月', 0])
  await savePlanTarget(FlowType.income, 12, { year: 2025, month: 5 }, new Observable(null))
  await settle()
  expect(page.targetOf(FlowType.income)).toBe(1200)

  hasAnswers = false
  await savePlanTarget(FlowType.income, 13, { year: 2025, month: 5 }, page.monthTargets)
  expect(page.targetOf(FlowType.income)).toBe(1300)
})
