import { anyDay, firstDayOf, toldIn } from '../moments'
import { moneyOf } from '../money'
import { tells } from '../names'
import { isSum } from '../payments'
import { plainHeads } from './plainHeads'

import { trades } from './trades'

/* Columns that are known by what stands in them, whatever they are called. */

/** Most cells of a column. */
export function holds(rows: string[][], place: number, isSuch: (cell: string) => boolean): boolean {
  const cells = rows.flatMap((row) => row[place] || [])
  return cells.length > 0 && cells.filter(isSuch).length >= cells.length * 0.8
}

/** Numbers, days and what fits anybody's bill are none. */
export const thingsIn = (rows: string[][], place: number) =>
  new Set(rows.flatMap((row) => (isThing(row[place] ?? '') ? row[place] : [])))

/** "1.5kg" is how much of one, and "18.50(CN)" what it has cost. */
const isThing = (text: string) =>
  /\p{L}{2}/u.test(text) &&
  !/^-?[\d.,]+\s?[(（]?\p{L}{1,2}[)）]?$/u.test(text) &&
  tells(text) &&
  !moneyOf(text)

export function isDay(text: string): boolean {
  const whole = firstDayOf(text)
    .replace(/^(\d{1,2})[.-](\d{1,2})$/, '$1/$2')
    .replace(/^(\d{1,2})号$/, '$1日')
  const { day, rest } = toldIn(whole, anyDay)
  return day !== '' && rest === ''
}

export const clockAlone = /^([01]?\d|2[0-3])[:：][0-5]\d([:：][0-5]\d)?$/

/** What banks write beside money that has come, and beside what has gone. */
const ways = [
  '贷 借',
  '贷方 借方',
  'c d',
  'cr dr',
  '+ -',
  '收 付',
  '收款 付款',
  '进 出',
  '入 出',
  '来账 往账',
]
  .concat(['加 减', '增加 减少', '进账 出账', '入账 出账', '流入 流出', '贷记 借记'])
  .map((pair) => pair.split(' '))
/** Own money moves so as well, where nobody stands beside it. */
const moves = ['转入 转出', '汇入 汇出', '存入 支取', '存入 取出', '存 取'].map((pair) => pair.split(' '))

/** "借(D)" and "贷 Cr" */
const wayOf = (cell = '') =>
  cell
    .normalize('NFKC')
    .toLowerCase()
    .replace(/(?<=^[借贷])\s?[(（]?[a-z]{1,2}[)）]?$/, '')

/** With what stands below a list. */
const mostWays = 5

/** A column that has nothing but two of them tells incomes from expenses, whatever it is called. */
export function withPlainKinds([head = [], ...rows]: string[][]): string[][] {
  const namesOthers = head.some((cell) => /对[方手]|户名/.test(cell))
  const listed = rows.filter((row) => !row.some((cell) => isSum.test(cell)))
  const pairAt = (place: number) => {
    if (head[place] === trades) return undefined
    const isNamed = /[收借+＋]|[方流]向|标[志识]/.test(head[place] ?? '')
    const pairs = isNamed || namesOthers ? [...ways, ...moves] : ways
    const cells = listed.flatMap((row) => wayOf(row[place]) || [])
    const all = new Set(cells)
    if (all.size > mostWays) return undefined
    // Below the list may stand something else.
    const mostOthers = isNamed ? cells.length / 5 : 0
    const isFilledBy = (pair: string[], most: number) =>
      cells.filter((cell) => !pair.includes(cell)).length <= most
    return (
      pairs.find((pair) => pair.every((way) => all.has(way)) && isFilledBy(pair, mostOthers)) ??
      // A short list may have nothing but expenses.
      pairs.find(
        (pair) =>
          isNamed &&
          namesOthers &&
          pair.some((way) => /\p{L}/u.test(way) && all.has(way)) &&
          isFilledBy(pair, mostOthers),
      )
    )
  }
  const place = head.findIndex((_, place) => pairAt(place))
  const [come, gone] = pairAt(place) ?? []
  if (!come || !gone) return [head, ...rows]
  const plain = new Map([
    [come, '收入'],
    [gone, '支出'],
  ])
  const kindOf = (cell = '') => plain.get(wayOf(cell)) ?? cell
  return [
    head.with(place, '收支'),
    ...rows.map((row) => (row[place] ? row.with(place, kindOf(row[place])) : row)),
  ]
}

/** "支出18.50" or "18.50（支）" below each other get signs. */
export function withPlainSigns([head = [], ...rows]: string[][]): string[][] {
  const signed = (cell: string) =>
    cell
      .replace(
        /^(支出?|借方?|付)[\s:：]*([¥￥]?\d[\d,.]*)元?$|^([¥￥]?\d[\d,.]*)元?[(（][支借][)）]$/,
        '-$2$3',
      )
      .replace(/^(收入?|贷方?)[\s:：]*([¥￥]?\d[\d,.]*)元?$|^([¥￥]?\d[\d,.]*)元?[(（][收贷][)）]$/, '+$2$3')
  const places = head.flatMap((_, place) =>
    holds(rows, place, (cell) => signed(cell) !== cell) ? [place] : [],
  )
  if (places.length === 0) return [head, ...rows]
  return [head, ...rows.map((row) => row.map((cell, at) => (places.includes(at) ? signed(cell) : cell)))]
}

const isDayOfBank = /^(20\d{2})?(0[1-9]|1[0-2])[0-3]\d$/

/** "1102" below "交易时间" is a day, where that of its booking is "1103". */
export function withPaidDays([head = [], ...rows]: string[][]): string[][] {
  const listed = rows.filter((row) => row.filter(Boolean).length > 2)
  const heads = plainHeads(head)
  const placeOf = (form: RegExp) => heads.findIndex((name) => form.test(name))
  const [paid, booked] = [placeOf(/^(交易|消费)时间/), placeOf(/^[记入]账日/)]
  const areDays = [paid, booked].every((place) => holds(listed, place, (cell) => /^[01]\d{3}$/.test(cell)))
  const alike = listed.filter((row) => row[paid] && row[paid]?.slice(0, 2) === row[booked]?.slice(0, 2))
  return areDays && alike.length > listed.length / 2
    ? [head.with(paid, '交易日期'), ...rows]
    : [head, ...rows]
}

/** Of two columns the one that has only days tells them, and the other one the time of day, whatever they are called. */
export function withPlainClocks([head = [], ...rows]: string[][]): string[][] {
  const placesOf = (rows: string[][], isSuch: (cell: string) => boolean) =>
    head.flatMap((cell, place) => (cell && holds(rows, place, isSuch) ? [place] : []))
  const [clock, ...others] = placesOf(rows, (cell) => clockAlone.test(cell))
  if (clock === undefined || others.length > 0) return [head, ...rows]
  const paid = rows.filter((row) => row[clock])
  const [day, ...more] = placesOf(paid, (cell) => isDayOfBank.test(cell) || isDay(cell))
  if (day === undefined || more.length > 0) return [head, ...rows]
  return [head.with(day, '日期').with(clock, '时间'), ...rows]
}
