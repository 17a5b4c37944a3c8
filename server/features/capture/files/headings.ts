import { daysFrom } from '../../../../shared/dates'
import { spelledOut, toldIn, withMonthDigits } from '../moments'
import { moneyOf } from '../money'
import { isSum } from '../payments'
import { hasDays, mayBeHead } from './places'
import { holds, isDay } from './plainColumns'
import { isMonth } from './ThingGrid'

/* What stands once above several payments, and belongs to each of them. */

const kindAlone =
  /^[【[（(]?(?:[一二三]、|\d[.、])?(收入|进账|支出|花销|开支|开销)(?:部分|明细|项目)?[】\])）]?[:：]?$/
const kindOf = (cell = '') => {
  const [, kind = ''] = kindAlone.exec(cell) ?? []
  return /^[收进]/.test(kind) ? '收入' : kind && '支出'
}

/** Alone in its row, or beside its sum. */
const headingIn = (row: string[]) => {
  const [first = '', ...others] = row.filter(Boolean)
  return others.every((cell) => moneyOf(cell)) ? first : ''
}

/** Where the names of columns stand, and that of the days among them. */
function headOf(rows: string[][]) {
  const head = rows.findIndex(mayBeHead)
  return { head, day: (rows[head] ?? []).findIndex((cell) => hasDays.test(cell)) }
}

/** "10月" above "8日" */
export function withMonthsAbove(rows: string[][]): string[][] {
  const { day } = headOf(rows)
  if (day < 0) return rows
  let month = ''
  return rows.map((row) => {
    const heading = withMonthDigits(headingIn(row))
    if (isMonth.test(heading)) month = heading.replace('份', '')
    const [, number] = /^(\d{1,2})[日号]?$/.exec(row[day] ?? '') ?? []
    return month && number && row.length > 1 ? row.with(day, `${month}${number}日`) : row
  })
}

/** "46357", "261201" and "1201" below "日期" */
export function withDaysOfDigits(rows: string[][]): string[][] {
  const { head, day } = headOf(rows)
  const spelled = (cell = '') =>
    spelledOut(cell)
      .replace(/^(2[1-9])([01]\d)([0-3]\d)$/, '20$1-$2-$3')
      .replace(/^([01]\d)([0-3]\d)$/, '$1月$2日')
  const isOfDigits = (cell: string) => spelled(cell) !== cell
  if (day < 0 || !holds(rows.slice(head + 1), day, isOfDigits)) return rows
  return rows.map((row) => (row[day] ? row.with(day, spelled(row[day])) : row))
}

/** "收入" above some payments, and "支出" above the others, or beside the first of them. */
export function withKindsAbove(rows: string[][]): string[][] {
  const head = rows.findIndex(mayBeHead)
  if (head < 0 || rows.filter(mayBeHead).length > 1) return rows
  const isPaid = (row: string[]) => row.some(isDay) && !row.some((cell) => isSum.test(cell))
  const listed = rows.slice(head + 1)
  const places = (rows[head] ?? []).map((_, place) => place)
  const merged = places.findIndex((place) => {
    const kinds = listed.filter(isPaid).map((row) => row[place] ?? '')
    const told = kinds.filter(Boolean)
    return (
      kinds[0] &&
      told.length < kinds.length &&
      told.every((cell, index) => kindOf(cell) && kindOf(cell) !== kindOf(told[index - 1]))
    )
  })
  const tellIn = (row: string[]) => kindOf(merged < 0 ? headingIn(row) : row[merged])
  const tell = new Set(
    rows
      .filter((_, index) => merged < 0 || index > head)
      .map(tellIn)
      .filter(Boolean),
  )
  if (tell.size < 2) return rows
  const width = Math.max(...rows.map((row) => row.length))
  let kind = ''
  return rows.map((row, index) => {
    kind = tellIn(row) || kind
    const own = index === head ? '收支类型' : isPaid(row) ? kind : ''
    if (merged >= 0)
      return index < head || row.length <= merged ? row : row.with(merged, own || (row[merged] ?? ''))
    return own ? [...row, ...Array<string>(width - row.length).fill(''), own] : row
  })
}

const weekdayAlone = /^(?:周|星期|礼拜)([一二三四五六日天])$/
const daysOfWeek = 7

/** "周一" below "12.1-12.7", or in a file that is called so, is one of these days. */
export function withWeekdays(rows: string[][], title: string, today: string): string[][] {
  const first = rows.findIndex((row) => row.some((cell) => weekdayAlone.test(cell)))
  const place = rows[first]?.findIndex((cell) => weekdayAlone.test(cell)) ?? -1
  const listed = rows.slice(first).filter((row) => row[place])
  const isTold = listed.some((row) =>
    row.some((cell) => !moneyOf(cell) && !weekdayAlone.test(cell) && isDay(cell)),
  )
  if (place < 0 || isTold || !holds(listed, place, (cell) => weekdayAlone.test(cell))) return rows
  const above = rows.slice(0, first).flat().join(' ')
  const week = /(?:20\d{2}[年./-])?\d{1,2}[月./-]\d{1,2}[日号]?(?=\s*[-~—–至到]+\s*\d)/.exec(
    `${above} ${title}`,
  )
  const { day } = toldIn(week?.[0].replace(/^(\d{1,2})[.-](\d{1,2})$/, '$1/$2') ?? '', { today })
  if (!day) return rows
  const days = daysFrom(day, 1, daysOfWeek)
  const dayOf = (cell: string) => {
    const weekday = '日一二三四五六'.indexOf(weekdayAlone.exec(cell)?.[1]?.replace('天', '日') ?? '?')
    return days.find((one) => new Date(`${one}T00:00Z`).getUTCDay() === weekday) ?? cell
  }
  const head = rows.slice(0, first).findLastIndex((row) => row.filter(Boolean).length > 1)
  return rows.map((row, index) => {
    if (index === head) return row.with(place, '日期')
    return index < first || row.length <= place ? row : row.with(place, dayOf(row[place] ?? ''))
  })
}
