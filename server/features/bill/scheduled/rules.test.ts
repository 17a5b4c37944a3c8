import { expect, test } from 'vitest'
import { addDays } from '../../../../shared/dates'
import { isDueOn } from '../../../../shared/dueDays'
import { isPeriodOf } from './rules'

const days = (from: string, to: string) => {
  const list = []
  for (let day = from; day <= to; day = addDays(day, 1)) list.push(day)
  return list
}

test.each([
  ['daily', 'daily_workday', '2026-12-25', '2026-12-29', ['2026-12-25', '2026-12-28', '2026-12-29']],
  ['daily', 'daily_weekend', '2026-12-25', '2026-12-29', ['2026-12-26', '2026-12-27']],
  ['weekly', '0', '2026-12-21', '2027-01-04', ['2026-12-27', '2027-01-03']],
  ['monthly', '31', '2027-01-15', '2027-04-30', ['2027-01-31', '2027-02-28', '2027-03-31', '2027-04-30']],
  ['monthly', 'monthly_end', '2028-02-01', '2028-03-31', ['2028-02-29', '2028-03-31']],
  ['monthly', '1', '2026-12-30', '2027-01-02', ['2027-01-01']],
])('a %s rule "%s" between %s and %s books on %j', (method, period, from, to, due) => {
  expect(days(from, to).filter((day) => isDueOn({ method, period }, day))).toEqual(due)
})

test.each([
  ['daily', 'daily'],
  ['weekly', '7'],
  ['monthly', '32'],
  ['monthly', '0'],
  ['monthly', '01'],
])('a %s rule can not have the period "%s"', (method, period) => {
  expect(isPeriodOf(method, period)).toBe(false)
})
