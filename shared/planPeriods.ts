import { addDays, addMonths, daysBetween, daysFrom, monthsAfter } from './dates'
import type { Period } from './periods'
import { fixedSaveTypes, increasingSaveTypes, SaveType } from './records/plan'

// The one rule by which the phones and the server know what a savings plan asks for, and when.

const longestPlanYears = 50

export const isPlanTooLong = (start: string, end: string) => end > addMonths(start, 12 * longestPlanYears)

/** What both put aside from this day on: the amount, in cents, is for each of them. */
interface PlanPeriod {
  day: string
  amount: number
}

/** A savings plan as far as its periods go. The last day belongs to it. */
export interface PlanTerms {
  method: SaveType
  start_time: string
  end_time: string
  target: number
}

type PlanDays = Omit<PlanTerms, 'target'>

const isWeekly = (method: SaveType) => method.unitLabel === '周'
const isMonthly = (method: SaveType) => method.unitLabel === '月'

const daysOfPeriod = (method: SaveType) => (isWeekly(method) ? 7 : 1)

/** The first days of so many periods, beginning with that one. */
function firstDays({ method, start_time: start }: PlanDays, first: number, count: number): string[] {
  if (isMonthly(method)) return Array.from({ length: count }, (_, index) => monthsAfter(start, first + index))
  const step = daysOfPeriod(method)
  return daysFrom(addDays(start, first * step), step, count)
}

/** The last day of a plan with so many periods; none when it would run longer than a plan can. */
export function lastPlanDay(method: SaveType, start: string, count: number): string | null {
  // First by the count: a year with more than four digits can't be written.
  if (count > (longestPlanYears + 1) * method.periodsPerYear) return null
  const next = isMonthly(method) ? monthsAfter(start, count) : addDays(start, count * daysOfPeriod(method))
  const day = addDays(next, -1)
  return isPlanTooLong(start, day) ? null : day
}

/** Rounded up, one at least. */
export function weeksBetween(from: string, until: string): number {
  return Math.max(1, Math.ceil(Math.abs(daysBetween(from, until)) / 7))
}

/** With the months of both days. */
export function monthsBetween(from: string, until: string): number {
  const monthsOf = (day: string) => Number(day.slice(0, 4)) * 12 + Number(day.slice(5, 7))
  return monthsOf(until) - monthsOf(from) + 1
}

export function countPlanPeriods(plan: PlanDays): number {
  const { method, start_time: start, end_time: end } = plan
  if (isWeekly(method)) return weeksBetween(start, end)
  if (!isMonthly(method)) return Math.abs(daysBetween(start, end) + 1)
  return monthsBetween(start, end) - (end.slice(8, 10) < start.slice(8, 10) ? 1 : 0)
}

/** How many of them have begun by the end of that day. */
function countBegunPeriods(plan: PlanDays, day: string): number {
  const { method, start_time: start } = plan
  const months = monthsBetween(start, day)
  const begun = isMonthly(method)
    ? months - (day < monthsAfter(start, months - 1) ? 1 : 0)
    : Math.floor(daysBetween(start, day) / daysOfPeriod(method)) + 1
  return Math.min(Math.max(0, begun), countPlanPeriods(plan))
}

// A daily plan of 50 years has 18,000 periods. Whoever needs a few asks for these alone.

export const planPeriods = (plan: PlanTerms): PlanPeriod[] => listPeriods(plan, 0, countPlanPeriods(plan))

/** Those that begin on one of these days. */
export function planPeriodsWithin(plan: PlanTerms, { from, until }: Period): PlanPeriod[] {
  const begunBefore = (day: string) => countBegunPeriods(plan, addDays(day, -1))
  return listPeriods(plan, begunBefore(from), begunBefore(until))
}

/** The newest one that has begun by that day. */
export function latestPlanPeriod(plan: PlanTerms, day: string): PlanPeriod | undefined {
  const begun = countBegunPeriods(plan, day)
  return listPeriods(plan, Math.max(0, begun - 1), begun)[0]
}

export function planPeriodOn(plan: PlanTerms, day: string): PlanPeriod | undefined {
  const period = latestPlanPeriod(plan, day)
  return period?.day === day ? period : undefined
}

/** The last period takes what the division leaves; a free plan asks for nothing. */
function listPeriods(plan: PlanTerms, first: number, end: number): PlanPeriod[] {
  const { method, target } = plan
  const count = countPlanPeriods(plan)
  const increases = increasingSaveTypes.includes(method)
  const step = increases
    ? Math.floor(target / (method.periodsPerYear * (method.periodsPerYear + 1)))
    : fixedSaveTypes.includes(method)
      ? Math.floor(Math.floor(target / 2) / count)
      : 0
  const amountOf = (index: number) => {
    if (increases) return (index + 1) * step
    return index < count - 1 || method === SaveType.daily_free ? step : Math.ceil(target / 2 - index * step)
  }
  return firstDays(plan, first, end - first).map((day, index) => ({ day, amount: amountOf(first + index) }))
}
