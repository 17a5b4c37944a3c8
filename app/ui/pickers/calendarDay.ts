import { daysInMonth, padTwoDigits } from '../../../shared/dates'
import { enumeration } from '../../../shared/enumeration'

/** The kinds of wheels: how many numbers one has at most, and what is written after each. */
export const DateType = enumeration('DateType', {
  year: { most: 100, unit: '' },
  month: { most: 12, unit: '月' },
  day: { most: 31, unit: '日' },
  hour: { most: 24, unit: '' },
  minute: { most: 60, unit: '' },
  second: { most: 60, unit: '' },
})

export interface CalendarDay {
  year: number
  /** 1 to 12 */
  month: number
  day: number
}

export function calendarDayOf(date: Date): CalendarDay {
  return { year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate() }
}

/** A wheel was turned: a day that the new month doesn't have becomes its last one, 29 February always the 28th. */
export function turned(from: CalendarDay, change: Partial<CalendarDay>): CalendarDay {
  const isLeapDay = from.month === 2 && from.day === 29
  return withinMonth({ ...from, ...(isLeapDay && change.year && { day: 28 }), ...change })
}

const withinMonth = (to: CalendarDay): CalendarDay => ({
  ...to,
  day: Math.min(to.day, daysInMonth(to.year, to.month)),
})

/** The same where only `first` and later days are offered. */
export function turnedAfter(
  first: CalendarDay,
  from: CalendarDay,
  change: Partial<CalendarDay>,
): CalendarDay {
  const to = withinMonth({ ...from, ...change })
  const month = Math.max(to.month, leastMonth(first, to.year))
  return withinMonth({ ...to, month, day: Math.max(to.day, leastDay(first, to.year, month)) })
}

export function leastMonth(first: CalendarDay, year: number): number {
  return year === first.year ? first.month : 1
}

export function leastDay(first: CalendarDay, year: number, month: number): number {
  return year === first.year && month === first.month ? first.day : 1
}

/** The day itself, or the nearest one that is offered. */
export function nearestDay(day: CalendarDay, first: CalendarDay, last: CalendarDay): CalendarDay {
  if (dayText(day) < dayText(first)) return first
  return dayText(day) > dayText(last) ? last : day
}

export const newYear = (year: number): CalendarDay => ({ year, month: 1, day: 1 })
export const newYearsEve = (year: number): CalendarDay => ({ year, month: 12, day: 31 })

export function dayText({ year, month, day }: CalendarDay): string {
  return `${year}-${padTwoDigits(month)}-${padTwoDigits(day)}`
}

/** The numbers of a wheel. */
export function numbers(first: number, last: number): number[] {
  return Array.from({ length: Math.max(1, last - first + 1) }, (_, index) => first + index)
}
