import { padTwoDigits } from './dates'

/** A month of the book: it may begin on another day than the 1st, and has the name of the month it begins in. */
export interface BookMonth {
  year: number
  /** 1 to 12 */
  month: number
}

/** Every month has it: none can begin on the 31st. */
export const lastStartDay = 28

/** First day and first day after the month, as "yyyy-MM-dd". */
export function daysOfBookMonth(
  { year, month }: BookMonth,
  startDay: number,
): { from: string; until: string } {
  const next = month === 12 ? { year: year + 1, month: 1 } : { year, month: month + 1 }
  const day = (of: BookMonth) => `${of.year}-${padTwoDigits(of.month)}-${padTwoDigits(startDay)}`
  return { from: day({ year, month }), until: day(next) }
}

export function bookMonthOfDay(day: string, startDay: number): BookMonth {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number)
  return date >= startDay ? { year, month } : bookMonthBefore({ year, month })
}

export function bookMonthBefore({ year, month }: BookMonth): BookMonth {
  return month === 1 ? { year: year - 1, month: 12 } : { year, month: month - 1 }
}
