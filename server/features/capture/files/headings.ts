import { spelledOut, withMonthDigits } from '../moments'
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

/** "10月" above "8日" */
export function withMonthsAbove(rows: string[][]): string[][] {
  const head = rows.findIndex(mayBeHead)
  const day = (rows[head] ?? []).findIndex((cell) => hasDays.test(cell))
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
  const head = rows.findIndex(mayBeHead)
  const day = (rows[head] ?? []).findIndex((cell) => hasDays.test(cell))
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
