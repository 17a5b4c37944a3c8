import { addDays } from '../../../../shared/dates'
import { daysOfBookMonth } from '../../../../shared/months'
import { mondayOf } from '../../../../shared/periods'
import { BelongType } from '../../../../shared/records/bill'

export interface CalendarCell {
  /** The first one, where the cell is a month. */
  day: string
  /** Only there to fill the first and last week of a month. */
  isOutside: boolean
}

/** All days of the weeks that these two and those between them belong to. */
function daysOfWeeks(first: string, last: string): string[] {
  const end = addDays(mondayOf(last), 7)
  const days = []
  for (let day = mondayOf(first); day < end; day = addDays(day, 1)) days.push(day)
  return days
}

export function weekCells(day: string): CalendarCell[] {
  return daysOfWeeks(day, day).map((one) => ({ day: one, isOutside: false }))
}

/** The book's month that begins in the calendar month of the day. */
export function monthCells(day: string, startDay: number): CalendarCell[] {
  const [year = 0, month = 0] = day.split('-').map(Number)
  const { from, until } = daysOfBookMonth({ year, month }, startDay)
  return daysOfWeeks(from, addDays(until, -1)).map((one) => ({
    day: one,
    isOutside: one < from || one >= until,
  }))
}

export function yearCells(day: string): CalendarCell[] {
  const year = day.slice(0, 4)
  const months = ['01', '02', '03', '04', '05', '06', '07', '08', '09', '10', '11', '12']
  return months.map((month) => ({ day: `${year}-${month}-01`, isOutside: false }))
}

/** 0 for the strongest of three colours. Two people spend more than one, and a month is thirty days. */
export function heatLevel(cents: number, scope: BelongType, isMonth: boolean): 0 | 1 | 2 {
  const strong = (scope === BelongType.all ? 300_00 : 200_00) * (isMonth ? 30 : 1)
  if (cents > strong) return 0
  return cents >= strong / 2 ? 1 : 2
}

/** As much of the amount as a cell has room for. */
export function cellAmountText(cents: number, isMonth: boolean): string {
  const yuan = cents / 100
  if (isMonth) return yuan > 1_000_000 ? String(Math.round(yuan)) : yuan.toFixed(2)
  return yuan < 10_000 ? yuan.toFixed(2) : String(Math.trunc(yuan))
}
