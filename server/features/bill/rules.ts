import { z } from 'zod'
import { parseDate, parseLocalDateTime } from '../../../shared/dates'

export const bookYears = { first: 2000, last: 2100 }

/** A text that names a real moment in one of the book's years; a day alone is one too. */
export function isMoment(text: string): boolean {
  const year = parseLocalDateTime(text)?.getFullYear() ?? 0
  return year >= bookYears.first && year <= bookYears.last
}

const wrongMonth = '月份不正确'
const whole = (first: number, last: number) =>
  z.coerce.number(wrongMonth).int(wrongMonth).min(first, wrongMonth).max(last, wrongMonth)
/** A month of the book in a call's query. */
export const monthQuery = z.object({ year: whole(bookYears.first, bookYears.last), month: whole(1, 12) })

export const isDay = (text: string) => parseDate(text) !== null

export const isHttpAddress = (value: unknown): value is string =>
  typeof value === 'string' && /^https?:\/\//.test(value) && URL.canParse(value)

/** Pictures of this server are kept without its address, because each phone may reach it under another. */
export function storedAddress(address: string, origin: string): string {
  if (!isHttpAddress(address)) return ''
  const { pathname, port } = new URL(address)
  return /^\/(icons|files)\//.test(pathname) && port === new URL(origin).port ? pathname : address
}

export function shownAddress(stored: string, origin: string): string {
  return stored.startsWith('/') ? origin + stored : stored
}
