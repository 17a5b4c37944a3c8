import { addDays, addMonths, daysBetween, formatDate } from './dates'
import { type BookMonth, bookMonthOfDay, daysOfBookMonth } from './months'
import { CalenderType } from './records/billChoices'

/** From the first day to the day before `until`. */
export interface Period {
  from: string
  until: string
}

/** Of 年账单, 报表 and 日历, on whatever day the months of the book begin. */
export const daysOfYear = (year: number): Period => ({ from: `${year}-01-01`, until: `${year + 1}-01-01` })

const today = () => formatDate(new Date())
const daysSinceMonday = (day: string) => (new Date(day).getUTCDay() + 6) % 7
export const mondayOf = (day: string) => addDays(day, -daysSinceMonday(day))

/** The day itself when it is a Monday, else the Monday of this week. */
export function weekStartText(day: string): string {
  return daysSinceMonday(day) === 0 ? day : mondayOf(today())
}

/** The first day of the week, month or year that a day belongs to. */
export function periodStartText(kind: CalenderType, startDay: number, day = today()): string {
  if (kind === CalenderType.week) return mondayOf(day)
  if (kind === CalenderType.year) return `${day.slice(0, 4)}-01-01`
  return daysOfBookMonth(bookMonthOfDay(day, startDay), startDay).from
}

/** The last day of the period that begins on this one. */
export function periodEndDate(start: string, kind: CalenderType, startDay: number): string {
  if (kind === CalenderType.week) return addDays(start, 6)
  if (kind === CalenderType.year) return `${start.slice(0, 4)}-12-31`
  const [year = 0, month = 1] = start.split('-').map(Number)
  return addDays(daysOfBookMonth({ year, month }, startDay).until, -1)
}

/** Whose budget a week or month shows: today's month in the present week, though another one may have begun it. */
export function budgetMonthOf(start: string, kind: CalenderType, startDay: number, day = today()): BookMonth {
  const isPresent = start <= day && day <= periodEndDate(start, kind, startDay)
  return bookMonthOfDay(isPresent ? day : start, startDay)
}

/** The first day of the period so many later, or earlier. */
export function movePeriodStart(start: string, kind: CalenderType, count: number): string {
  if (kind === CalenderType.week) return addDays(start, 7 * count)
  return addMonths(start, kind === CalenderType.year ? 12 * count : count)
}

/** Over the days of the period that have come; 0 before it begins. */
export function averagePerDay({ from, until }: Period, total: number, day = today()): number {
  const days = Math.min(daysBetween(from, day) + 1, daysBetween(from, until))
  return days < 1 ? 0 : total / days
}

export function averagePerMonth(monthsWithBills: number, total: number): number {
  return total / Math.max(monthsWithBills, 1)
}
