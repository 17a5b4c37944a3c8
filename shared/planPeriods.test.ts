import { expect, test } from 'vitest'
import { addDays, daysBetween, daysFrom } from './dates'
import {
  countPlanPeriods,
  lastPlanDay,
  latestPlanPeriod,
  planPeriodOn,
  planPeriods,
  planPeriodsWithin,
} from './planPeriods'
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

test.each([
  ['2024-01-31', '2024-04-29'],
  ['2025-12-01', '2026-02-01'],
  ['2026-02-28', '2026-02-28'],
])('from %s to %s one period alone, or those of a month, are what is among all', (start, end) => {
  const days = daysFrom(addDays(start, -32), 1, daysBetween(start, end) + 64)
  const monthFrom = (day: string) => ({ from: day, until: addDays(day, 30) })
  for (const method of SaveType.members) {
    const plan = terms(method, start, end, 9_999)
    const all = planPeriods(plan)
    expect(days.map((day) => latestPlanPeriod(plan, day))).toEqual(
      days.map((day) => all.findLast((period) => period.day <= day)),
    )
    expect(days.map((day) => planPeriodOn(plan, day))).toEqual(
      days.map((day) => all.find((period) => period.day === day)),
    )
    expect(days.map((day) => planPeriodsWithin(plan, monthFrom(day)))).toEqual(
      days.map(monthFrom).map(({ from, until }) => all.filter(({ day }) => day >= from && day < until)),
    )
  }
})

test('of a plan for 50 years a period is found without the 18,000 others', () => {
  const plan = terms(SaveType.daily, '2026-01-01', '2075-12-31', 1e9)
  const begin = process.cpuUsage()
  for (let times = 0; times < 2000; times++) latestPlanPeriod(plan, '2050-06-01')
  // Listed each time, they take some ten seconds.
  expect(process.cpuUsage(begin).user / 1000).toBeLessThan(1000)
})
