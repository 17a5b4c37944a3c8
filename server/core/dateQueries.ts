import { z } from 'zod'
import { addDays, daysBetween, parseDate, parseLocalDateTime } from '../../shared/dates'
import type { Period } from '../../shared/periods'

const bookYears = { first: 2000, last: 2100 }

/** Characters: to the microsecond, with a zone. More digits would lie in each list of bills. */
const longestMoment = 32

/** A text that names a real moment in one of the book's years; a day alone is one too. */
export function isMoment(text: string): boolean {
  if (text.length > longestMoment) return false
  const year = parseLocalDateTime(text)?.getFullYear() ?? 0
  return text === text.trim() && year >= bookYears.first && year <= bookYears.last
}

const wrongMonth = '月份不正确'
const whole = (first: number, last: number) => z.int(wrongMonth).min(first, wrongMonth).max(last, wrongMonth)
/** A month of the book, as it stands in the body of a call. */
export const monthBody = z.object({ year: whole(bookYears.first, bookYears.last), month: whole(1, 12) })
const { year, month } = monthBody.shape
/** The same in its query, where all are texts. */
export const monthQuery = z.object({
  year: z.coerce.number(wrongMonth).pipe(year),
  month: z.coerce.number(wrongMonth).pipe(month),
})

const wrongDay = '日期不正确'
/** Nothing else is worked out from what is no day. */
export const dayQuery = z
  .string(wrongDay)
  .refine((text) => parseDate(text) !== null, { error: wrongDay, abort: true })
/** From the first day to the last. */
export const daysQuery = z
  .object({ begin: dayQuery, end: dayQuery })
  .refine(({ begin, end }) => begin <= end, '结束日期不能早于开始日期')

/** No report is longer than a year. */
export const reportQuery = daysQuery.refine(
  ({ begin, end }) => daysBetween(begin, end) < 366,
  '一次最多查看一年的数据',
)

/** The same for calls that name them otherwise. */
export const datesQuery = z
  .object({ start_date: dayQuery, end_date: dayQuery })
  .transform(({ start_date, end_date }) => ({ begin: start_date, end: end_date }))
  .pipe(daysQuery)

export const periodOf = ({ begin, end }: z.infer<typeof daysQuery>): Period => ({
  from: begin,
  until: addDays(end, 1),
})
