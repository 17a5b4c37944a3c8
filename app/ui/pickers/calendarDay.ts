import { daysInMonth, padTwoDigits } from '../../../shared/dates'

export interface CalendarDay {
  year: number
  /** 1 to 12 */
  month: number
  day: number
}

export function calendarDayOf(date: Date): CalendarDay {
  return { year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate() }
}

/** A wheel was turned: a day that the new month doesn't have becomes its last one. */
export function turned(from: CalendarDay, change: Partial<CalendarDay>): CalendarDay {
  const to = { ...from, ...change }
  return { ...to, day: Math.min(to.day, daysInMonth(to.year, to.month)) }
}

export function dayText({ year, month, day }: CalendarDay): string {
  return `${year}-${padTwoDigits(month)}-${padTwoDigits(day)}`
}

/** The numbers of a wheel. */
export function numbers(first: number, last: number): number[] {
  return Array.from({ length: Math.max(1, last - first + 1) }, (_, index) => first + index)
}
