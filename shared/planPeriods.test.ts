import { expect, test } from 'vitest'
import { countPlanPeriods, lastPlanDay, planPeriods } from './planPeriods'
import { SaveType } from './records/plan'

const terms = (method: SaveType, start_time: string, end_time: string, target = 10_000) => ({
  ...{ method, start_time, end_time, target },
})

test.each([
  [SaveType.daily, '2026-01-01', 365, '2026-12-31'],
  [SaveType.daily_free, '2024-02-28', 2, '2024-02-29'],
  [SaveType.weekly, '2026-03-05', 52, '2027-03-03'],
  [SaveType.monthly, '2026-01-01', 12, '2026-12-31'],
  [SaveType.monthly, '2024-01-31', 1, '2024-02-28'],
  [SaveType.monthly, '2026-10-15', 3, '2027-01-14'],
  [SaveType.increment_monthly, '2026-08-31', 12, '2027-08-30'],
  [SaveType.monthly, '2026-08-30', 600, '2076-08-29'],
])('%s from %s for %i periods ends on %s, and has that many', (method, start, count, end) => {
  expect(lastPlanDay(method, start, count)).toBe(end)
  expect(countPlanPeriods(terms(method, start, end))).toBe(count)
  expect(planPeriods(terms(method, start, end))).toHaveLength(count)
})

test('a plan of more than 50 years has no last day, however long it is', () => {
  for (const count of [50 * 366, 99_999_999])
    for (const method of SaveType.members) expect(lastPlanDay(method, '2026-01-01', count)).toBeNull()
})

test.each([
  [10_000, 500, 500],
  [10_001, 500, 501],
  [9_999, 499, 509],
])('each puts aside half of %i in ten days: %i, and %i on the last one', (target, first, last) => {
  const periods = planPeriods(terms(SaveType.daily, '2024-01-01', '2024-01-10', target))
  expect([periods.at(0)?.amount, periods.at(-1)?.amount]).toEqual([first, last])
})

test('a month that lacks the day has its last one; amounts increase by the first of them', () => {
  const days = planPeriods(terms(SaveType.monthly, '2024-01-31', '2024-04-29')).map(({ day }) => day)
  expect(days).toEqual(['2024-01-31', '2024-02-29', '2024-03-31'])
  const weeks = planPeriods(terms(SaveType.increment_weekly, '2024-01-01', '2024-12-29', 275_600))
  expect(weeks.map(({ amount }) => amount)).toEqual(Array.from({ length: 52 }, (_, week) => 100 * (week + 1)))
  expect(
    planPeriods(terms(SaveType.daily_free, '2024-01-01', '2024-01-02')).map(({ amount }) => amount),
  ).toEqual([0, 0])
})
