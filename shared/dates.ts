export function padTwoDigits(value: number): string {
  return value > 9 ? String(value) : `0${value}`
}

/** 31 for a month outside 1 to 12. */
export function daysInMonth(year: number, month: number): number {
  return month >= 1 && month <= 12 ? new Date(Date.UTC(year, month, 0)).getUTCDate() : 31
}

export function addDays(day: string, count: number): string {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number)
  return new Date(Date.UTC(year, month - 1, date + count)).toISOString().slice(0, 10)
}

/** The same day of another month; one that it lacks counts on into the next. */
export function addMonths(day: string, count: number): string {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number)
  return new Date(Date.UTC(year, month - 1 + count, date)).toISOString().slice(0, 10)
}

/** The same day of another month, or the last one of a month that lacks it. */
export function monthsAfter(day: string, count: number): string {
  const first = addMonths(`${day.slice(0, 8)}01`, count)
  const [year = 0, month = 1] = first.split('-').map(Number)
  const date = Math.min(Number(day.slice(8)), daysInMonth(year, month))
  return `${first.slice(0, 8)}${padTwoDigits(date)}`
}

/** So many days, each `step` after the last. Month by month, because a `Date` for each one takes long. */
export function daysFrom(first: string, step: number, count: number): string[] {
  const days: string[] = []
  let date = Number(first.slice(8))
  for (let month = first.slice(0, 8); days.length < count; month = addMonths(`${month}01`, 1).slice(0, 8)) {
    const length = daysInMonth(Number(month.slice(0, 4)), Number(month.slice(5, 7)))
    for (; date <= length && days.length < count; date += step) days.push(month + padTwoDigits(date))
    date -= length
  }
  return days
}

/** Whole days from one day to another, negative when that is earlier. */
export function daysBetween(from: string, until: string): number {
  return (Date.parse(until) - Date.parse(from)) / 86_400_000
}

const parts = {
  yyyy: (date: Date) => String(date.getFullYear()).padStart(4, '0'),
  MM: (date: Date) => padTwoDigits(date.getMonth() + 1),
  M: (date: Date) => String(date.getMonth() + 1),
  dd: (date: Date) => padTwoDigits(date.getDate()),
  d: (date: Date) => String(date.getDate()),
  HH: (date: Date) => padTwoDigits(date.getHours()),
  mm: (date: Date) => padTwoDigits(date.getMinutes()),
  ss: (date: Date) => padTwoDigits(date.getSeconds()),
}
type Part = keyof typeof parts

const partPattern = /yyyy|MM|M|dd|d|HH|mm|ss/g

export const dayPattern = 'yyyy-MM-dd'
export const minutePattern = 'yyyy-MM-dd HH:mm'
export const secondPattern = 'yyyy-MM-dd HH:mm:ss'
export const monthLabelPattern = 'yyyy年MM月'

export function formatDate(date: Date, pattern: string = dayPattern): string {
  return pattern.replace(partPattern, (part) => parts[part as Part](date))
}

/** Local time. Nothing for a text that doesn't fit the pattern or names no real moment, such as 31 February. */
export function parseDate(text: string, pattern: string = dayPattern): Date | null {
  const names: Part[] = []
  const shape = pattern.replace(partPattern, (part) => {
    names.push(part as Part)
    return part === 'yyyy' ? '(\\d{4})' : part.length === 2 ? '(\\d{2})' : '(\\d{1,2})'
  })
  const match = new RegExp(`^${shape}$`).exec(text)
  if (!match) return null
  const read = (...wanted: Part[]) => {
    const index = names.findIndex((name) => wanted.includes(name))
    return index < 0 ? null : Number(match[index + 1])
  }
  return realMoment(
    read('yyyy') ?? 1970,
    read('MM', 'M') ?? 1,
    read('dd', 'd') ?? 1,
    read('HH') ?? 0,
    read('mm') ?? 0,
    read('ss') ?? 0,
  )
}

function realMoment(year: number, month: number, day: number, hour: number, minute: number, second: number) {
  const real = month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year, month)
  return real && hour < 24 && minute < 60 && second < 60
    ? new Date(year, month - 1, day, hour, minute, second)
    : null
}

/**
 * An ISO 8601 text as the server and links write it, with "T" or a blank before the time. A text without a
 * zone is local time, also when it is only a day: `new Date('2024-03-05')` would read that as UTC.
 */
export function parseLocalDateTime(text: string): Date | null {
  const match =
    /^(\d{4})-(\d{2})-(\d{2})(?:[T ](\d{2}):(\d{2})(?::(\d{2})(?:\.\d+)?)?(Z|[+-]\d{2}:?\d{2})?)?$/.exec(
      text.trim(),
    )
  if (!match) return null
  const [, year, month, day, hour = '0', minute = '0', second = '0', zone] = match
  const local = realMoment(+(year ?? 0), +(month ?? 0), +(day ?? 0), +hour, +minute, +second)
  if (!local || !zone) return local
  const offset = zone === 'Z' ? 0 : (zone[0] === '-' ? -1 : 1) * (+zone.slice(1, 3) * 60 + +zone.slice(-2))
  // Not by way of the local time, which skips an hour each spring.
  const utc = Date.UTC(+(year ?? 0), +(month ?? 0) - 1, +(day ?? 0), +hour, +minute, +second)
  return new Date(utc - offset * 60_000)
}

/** "2026.12.30"; nothing for a text that is no date. */
export function dottedDay(text: string | null): string {
  const date = parseLocalDateTime(text ?? '')
  return date ? formatDate(date, 'yyyy.MM.dd') : ''
}

interface DateParts {
  year?: number
  /** 1 to 12 */
  month?: number
  day?: number
  hour?: number
  minute?: number
  second?: number
  millisecond?: number
}

/** The local moment with other parts. They count on like a calendar: day 0 is the last one of the month before. */
export function copyDateTime(
  date: Date,
  {
    year = date.getFullYear(),
    month = date.getMonth() + 1,
    day = date.getDate(),
    hour = date.getHours(),
    minute = date.getMinutes(),
    second = date.getSeconds(),
    millisecond = date.getMilliseconds(),
  }: DateParts,
): Date {
  return new Date(year, month - 1, day, hour, minute, second, millisecond)
}

export function isSameDay(one: Date, other: Date): boolean {
  return formatDate(one) === formatDate(other)
}

export const isToday = (date: Date) => isSameDay(date, new Date())

export function weekdayLabel(date: Date): string {
  return `周${'日一二三四五六'[date.getDay()]}`
}

/** Such as 2026-12-30 09:05:00.120. */
export function dateTimeText(time: Date): string {
  return `${formatDate(time, 'yyyy-MM-dd HH:mm:ss')}.${String(time.getMilliseconds()).padStart(3, '0')}`
}
