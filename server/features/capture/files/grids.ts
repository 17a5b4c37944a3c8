import { knowsThing } from '../../category/categoryByWords'
import { moneyOf } from '../money'
import { isSum } from '../payments'
import { Columns } from './columns'
import { filled, isNoThing } from './gridSums'
import { thingsIn as thingsOfNote } from './notes'
import { hasCome, hasDays } from './places'
import { holds, isDay as isWrittenDay } from './plainColumns'
import { headOf } from './plainHeads'
import { mostRows } from './plainSums'
import { fewestDays, hasNotes, isDay, isRest, ThingGrid } from './ThingGrid'
import type { Table } from './tables'

/* Sheets by hand whose amounts stand in several columns: one for each day, for each thing, or for each of the two. */

/** A row for each amount: where it stands, its day, what it is for, how much, what became of it, and a note. */
type Amounts = [number: number, day: string, name: string, amount: string, state: string, note?: string][]

const isPrice = /(钱|金额|花费|花了|价格|价钱|多少|费用)$/
/** Whoever has such a column lists a day's work, whatever is paid for it. */
const isProfit = /^([当今每]?[日天])?[净纯](收入?|赚|利)|利润/
/** Above the head are a title and some notes. */
const lastHead = 10

/** Nothing for a sheet with one column of amounts, or one for each kind. Of a known one only what was paid stands beside each thing. */
export function gridOf(name: string, rows: string[][], isKnown: boolean): Table | null {
  for (const [index, head] of rows.slice(0, lastHead).entries()) {
    const below = rows.slice(index + 1)
    const isOfJourneys = [/住宿|酒店/, /交通|[车船路]费|[车机船]票/].every((form) =>
      head.some((cell) => form.test(cell)),
    )
    const above = rows.slice(0, index).flat().join(' ')
    const about = isOfJourneys ? ' 差旅' : head.some((cell) => isProfit.test(cell)) ? ' 生意' : ''
    const title = `${name} ${above} ${head[0] ?? ''}${about}`
    const amounts =
      amountsInWeeks(head, below) ??
      amountsInPairs(head, below) ??
      amountsBeforeThings(head, below) ??
      amountsInCells(head, below) ??
      (isKnown ? null : (amountsByDay(head, below, title) ?? amountsByThing(head, below)))
    // Only what others list has one of each.
    const state = amounts?.some(([, , , , state]) => state) ? '状态' : ''
    const columns = amounts && Columns.of(['日期', '项目', '金额', state, '备注'])
    if (!columns) continue
    const numbers = amounts.map(([number]) => index + 2 + number)
    return {
      columns,
      title,
      sheetTitle: title,
      rows: amounts.map(([, ...row]) => row.map((cell) => cell ?? '')),
      numbers,
    }
  }
  return null
}

const daysOfWeek = 7
/** Below the days of a week what each of them has cost, as in a calendar. */
function amountsInWeeks(head: string[], rows: string[][]): Amounts | null {
  if (head.filter((cell) => /^(周|星期)?[一二三四五六日天]$/.test(cell)).length !== daysOfWeek) return null
  let [days, last]: [string[], number] = [[], 0]
  const amounts = rows.flatMap((row, number): Amounts => {
    const cells = row.filter(Boolean)
    if (cells.length > 0 && cells.every((cell, place) => Number.parseInt(cell, 10) === last + place + 1)) {
      days = row
      last += cells.length
      return []
    }
    return row.flatMap(
      (cell, place): Amounts =>
        cell && days[place] ? [[number, `${Number.parseInt(days[place], 10)}日`, '', cell, '']] : [],
    )
  })
  return amounts.length > 0 ? amounts : null
}

/** "早饭", "价格", "午饭" and "价格", or "上午" and "上午花费": each thing has its price beside it. */
function amountsInPairs(head: string[], rows: string[][]): Amounts | null {
  const days = head.flatMap((cell, place) => (hasDays.test(cell) ? [place] : []))
  const [day = -1] = days
  const prices = head.flatMap((cell, place) => (isPrice.test(cell) && place - 1 > day ? [place] : []))
  const ownName = (place: number) =>
    (head[place] ?? '').replace(head[place - 1] || ' ', '').replace(/^[早午中晚夜].{1,2}(?=钱$)/, '')
  const areAlike = new Set(prices.map(ownName)).size === 1
  const listed = rows.filter((row) => !isSum.test(row[day] ?? ''))
  const areNamed = prices.every((place) => !listed.some((row) => moneyOf(row[place - 1] ?? '')))
  if (days.length !== 1 || prices.length < 2 || !areAlike || !areNamed) return null
  const isGain = (place: number) => /^(收入|进账|收[到了]?(谁|$)|谁[给送]的?)/.test(head[place - 1] ?? '')
  const signOf = (place: number) => (isGain(place) ? '+' : prices.some(isGain) ? '-' : '')
  return rows.flatMap((row, number) =>
    filled(row, prices, row[day] ?? '').map((place): Amounts[number] => [
      number,
      row[day] ?? '',
      row[place - 1] || (head[place - 1] ?? ''),
      `${signOf(place)}${row[place]}`,
      '',
    ]),
  )
}

/** "收入", "来源", "支出" and "用途", or "我花的", "用途", "她花的" and "用途": behind each amount stands what it was for. */
function amountsBeforeThings(head: string[], rows: string[][]): Amounts | null {
  const day = head.findIndex((cell) => hasDays.test(cell))
  const listed = rows.filter((row) => isWrittenDay(row[day] ?? ''))
  const areSuch = (place: number, isAmount: boolean) =>
    listed.some((row) => row[place]) &&
    listed.every((row) => !row[place] || (moneyOf(row[place]) !== null) === isAmount)
  const heads = head.flatMap((cell, place) => (cell && place !== day ? [place] : []))
  const prices = heads.filter((_, index) => index % 2 === 0)
  const isPair = (place: number) =>
    !knowsThing(head[place] ?? '') &&
    areSuch(place, true) &&
    areSuch(place + 1, false) &&
    listed.every((row) => Boolean(row[place]) === Boolean(row[place + 1]))
  const areApart = listed.some((row) => prices.some((place) => !row[place]))
  const arePairs = heads.length === prices.length * 2 && heads[0] === day + 1 && prices.every(isPair)
  if (day < 0 || prices.length < 2 || !areApart || !arePairs) return null
  const isGain = (place: number) => hasCome.test(headOf(head[place] ?? ''))
  const signOf = (place: number) => (isGain(place) ? '+' : prices.some(isGain) ? '-' : '')
  return rows.flatMap((row, number) =>
    filled(row, prices, row[day] ?? '').map((place): Amounts[number] => [
      number,
      row[day] ?? '',
      row[place + 1] ?? '',
      `${signOf(place)}${row[place]}`,
      '',
    ]),
  )
}

/** "买菜32，打车18" below "花销", or "包子4" below "早饭": each cell tells what was bought and how much it was. */
function amountsInCells(head: string[], rows: string[][]): Amounts | null {
  const day = head.findIndex((cell) => hasDays.test(cell))
  const first = day < 0 ? [] : rows.slice(0, mostRows).filter((row) => isWrittenDay(row[day] ?? ''))
  if (first.length < 2) return null
  const listed = rows.filter((row) => row[day] && !isSum.test(row[day]))
  const cellsAt = (place: number) =>
    listed.flatMap((row) => (/\d/.test(row[place] ?? '') ? row[place] : []) ?? [])
  const isTold = (place: number) => cellsAt(place).every((cell) => thingsOfNote(cell).length > 0)
  const isNoted = (place: number) => place !== day && cellsAt(place).length > 0 && isTold(place)
  const all = head.flatMap((_, place) => (isNoted(place) ? [place] : []))
  const named = all.filter((place) => !hasNotes.test(head[place] ?? ''))
  const places = named.length > 0 ? named : all
  const notedIn = (row: string[]) =>
    places
      .flatMap((place) => thingsOfNote(row[place] ?? ''))
      .reduce((sum, { amount }) => sum + (moneyOf(amount)?.cents ?? 0), 0)
  // "合计" may be the sum of what is noted, or what was paid for "拿铁2".
  const isSumOfNotes = (place: number) =>
    listed.every((row) => !row[place] || moneyOf(row[place])?.cents === notedIn(row))
  const hasAmounts = head.some(
    (cell, place) =>
      place !== day &&
      cellsAt(place).some((text) => moneyOf(text)) &&
      !isSumOfNotes(place) &&
      (headOf(cell) === '金额' || !isNoThing.test(cell)),
  )
  const things = places.flatMap((place) => cellsAt(place).flatMap(thingsOfNote))
  const known = things.filter(({ name, hasUnit }) => hasUnit || knowsThing(name))
  if (hasAmounts || things.length < listed.length || known.length <= things.length / 2) return null
  return rows.flatMap((row, number) =>
    places.flatMap((place) =>
      thingsOfNote(row[place] ?? '').map(({ name, amount, note }): Amounts[number] => [
        number,
        row[day] ?? '',
        name,
        amount,
        '',
        note,
      ]),
    ),
  )
}

/** What things cost on each day. "3日" needs a month above. */
function amountsByDay(written: string[], rows: string[][], title: string): Amounts | null {
  // "周一14日"
  const head = written.map((cell) => cell.replace(/\s*[(（]?(周|星期)[一二三四五六日天][)）]?\s*/, ''))
  // Below the first payment of a list stand other days.
  const days = head.flatMap((cell, place) =>
    place > 0 && isDay.test(cell) && !holds(rows, place, isWrittenDay) ? [place] : [],
  )
  const numbers = days.map((place) => Number.parseInt(head[place] ?? '', 10))
  const needsMonth = days.some((place) => /^\d+\D?$/.test(head[place] ?? ''))
  const areInTurn = numbers.every((number, place) => place === 0 || number === Number(numbers[place - 1]) + 1)
  if (days.length < fewestDays || (needsMonth && !(areInTurn && /\d月/.test(title)))) return null
  return rows.flatMap((row, number) => {
    const before = row.slice(0, days[0]).filter(Boolean)
    // "18号" beside what is paid then each month.
    const own = before.find((cell) => /^\d{1,2}[日号]$/.test(cell)) ?? ''
    const name = before.findLast((cell) => cell !== own) ?? ''
    return filled(row, days, name).map((place): Amounts[number] => {
      const day = (head[place] ?? '').replace(/^(\d+)号?$/, '$1日').replace(/(?<=月)1日$/, own || '1日')
      return [number, isSum.test(name) ? '' : day, name, row[place] ?? '', '']
    })
  })
}

/** What has been paid for each thing, or by each of the two, on the days in the first column. */
function amountsByThing(head: string[], rows: string[][]): Amounts | null {
  const grid = ThingGrid.of(head, rows)
  if (!grid) return null
  // "打车18 水果12" below "其他"
  const notes = head.flatMap((cell, place) => (isRest.test(cell) && !grid.holdsAmounts(place) ? [place] : []))
  const restOf = (row: string[]) =>
    notes.flatMap((place): Amounts => {
      const [text = '', day = ''] = [row[place], row[grid.day]]
      const things = moneyOf(text) ? [{ name: head[place] ?? '', amount: text }] : thingsOfNote(text)
      return isWrittenDay(day) ? things.map(({ name, amount }) => [0, day, name, amount, '']) : []
    })
  return rows.flatMap((row, number) => [
    ...grid.amountsOf(row).map((amount): Amounts[number] => [number, ...amount]),
    ...restOf(row).map((amount): Amounts[number] => amount.with(0, number) as Amounts[number]),
  ])
}
