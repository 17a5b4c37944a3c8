import { addDays } from '../../../../shared/dates'
import { type Around, firstDayOf, spelledOut, toldIn, withMonthDigits } from '../moments'
import type { Columns } from './columns'
import type { Importer } from './filePayment'
import { withoutLunarDay } from './lunarDays'

const midnight = '00:00:00'

export const lastDayBefore = (today: string) => `${Number(today.slice(0, 4)) - 1}-12-31`

const stepsOf = (days: string[]) =>
  days.map((day, index) => Math.sign(day.localeCompare(days[index - 1] ?? day)))

/** The first or the last one stands above. */
const isInTurn = (days: string[]) => [-1, 1].some((other) => !stepsOf(days).includes(other))

/** From the first to the last one. */
function spanOf(days: string[]): number {
  const times = days.map((day) => Date.parse(day))
  return (
    times.reduce((one, other) => Math.max(one, other), 0) -
    times.reduce((one, other) => Math.min(one, other), Infinity)
  )
}

const longestFeast = 31 * 24 * 60 * 60 * 1000

/** So many days ahead somebody may note what they are going to pay. */
const longestPlan = 60

/** "2027年货" may be bought from the July before on. */
const firstBeforeYear = '07-01'

/** When the payments of a list were. */
export class ListDays {
  private around: Around
  private lostZeros = new Set<string[]>()
  /** Where they aren't, a payment without a day needn't be of the one above. */
  readonly areInTurn: boolean

  constructor(
    private readonly columns: Columns,
    title: string,
    rows: string[][],
    importer: Importer,
    rowsAlike: string[][] = [],
  ) {
    const isDayFirst = rows.some((row) =>
      /^(1[3-9]|2\d|3[01])[-/]\d+[-/]\d{4}/.test(columns.cell(row, 'time')),
    )
    this.around = { ...aroundOf(title, importer), isDayFirst }
    this.beforeItsYear(rows)
    // "02/11/2026" above "05/11/2026" is in November: a list has days that are close together.
    if (!isDayFirst && rows.some((row) => /^\d{1,2}[-/]\d{1,2}[-/]\d{2}/.test(columns.cell(row, 'time')))) {
      const monthsFirst = this.daysOf(rows)
      this.around = { ...this.around, isDayFirst: true }
      const daysFirst = this.daysOf(rows)
      const isCloser = daysFirst.length === monthsFirst.length && spanOf(daysFirst) < spanOf(monthsFirst)
      this.around = { ...this.around, isDayFirst: isCloser }
    }
    const written = this.daysOf(rows)
    // "1月5日" of a whole year isn't that of the new one.
    if (isInTurn(written.map((day) => day.slice(5))) && !isInTurn(written))
      this.around = { ...this.around, today: lastDayBefore(importer.today) }
    else if (!isInTurn(written)) this.acrossNewYear(rows)
    const order = stepsOf(this.daysOf(rows)).reduce((sum, step) => sum + step, 0)
    // Of "9.2", "9.1", "9.15" and "9.2" only one way makes sense.
    const isRising = (some: string[][]) => {
      this.lostZeros = new Set(this.rowsWithLostZero(some))
      return this.lostZeros.size > 1 && !stepsOf(this.daysOf(some)).includes(-1)
    }
    const newestLast = rows.toReversed()
    const known = isInTurn(this.daysOf(rows)) ? undefined : [rows, newestLast].find(isRising)
    const rising = known ?? (order > 0 ? rows : order < 0 ? newestLast : [])
    this.lostZeros = new Set(this.rowsWithLostZero(rising))
    const others = rising === newestLast ? rowsAlike.toReversed() : rowsAlike
    for (const row of this.rowsOfSameDay(rising, others)) this.lostZeros.add(row)
    this.areInTurn = isInTurn(this.daysOf(rows))
  }

  /** What is paid for a wedding "2027" in December isn't still to come when that year begins. */
  private beforeItsYear(rows: string[][]): void {
    const { around } = this
    const { year, ...open } = around
    const soon = addDays(around.today, longestPlan)
    if (!year || open.month || this.columns.listsInstalments) return
    const headed = this.daysOf(rows)
    if (!headed.some((day) => day > soon)) return
    this.around = { ...open, today: soon }
    const days = this.daysOf(rows)
    const areLate = days.every((day) => day >= `${year - 1}-${firstBeforeYear}`)
    // A plan for all of it goes on from month to month.
    if (!areLate || (isInTurn(headed) && !isInTurn(days))) this.around = around
  }

  /**
   * Nobody goes back by a year in the midst of a list: below "2026年12月" and "12.28" stands "1.2" of the next year,
   * and "1.16" may be still to come.
   */
  private acrossNewYear(rows: string[][]): void {
    const { around } = this
    const { year, ...open } = around
    const lastDay = `${(year ?? 0) + 1}-06-30`
    const others = [
      ...(year && open.month ? [{ ...open, today: lastDay < open.today ? lastDay : open.today }] : []),
      { ...around, today: addDays(around.today, longestPlan) },
    ]
    const isSuch = (other: Around) => {
      this.around = other
      return isInTurn(this.daysOf(rows))
    }
    this.around = others.find(isSuch) ?? around
  }

  /** What stands in the column of days is one. */
  isDay(text: string): boolean {
    return toldIn(text, this.around).day !== '' || this.momentOf(text) !== null
  }

  /** Such as that of a wedding. */
  areOneDay(rows: string[][]): boolean {
    const days = this.daysOf(rows)
    return days.length > 2 && new Set(days).size === 1
  }

  /** Some guests bring theirs before it, or later. */
  areOfOneFeast(rows: string[][]): boolean {
    return spanOf(this.daysOf(rows)) <= longestFeast
  }

  private daysOf(rows: string[][]): string[] {
    const timeOf = (row: string[]) => this.withLostZero(row, this.columns.cell(row, 'time'))
    return rows.flatMap((row) => this.momentOf(timeOf(row))?.slice(0, 10) ?? [])
  }

  withLostZero(row: string[], time: string): string {
    return this.lostZeros.has(row) ? `${time}0` : time
  }

  /** "2026-12-05 09:07:30". The day may have its time of day in another cell, which may tell both. */
  momentOf(written: string, clock = ''): string | null {
    const day = withoutLunarDay(written, this.around)
    const read = (text: string) =>
      toldIn(
        spelledOut(firstDayOf(text))
          // "2026-12-05-09.07.30.000000" of a mainframe, and "0605" of a credit card.
          .replace(/^(\d{4}-\d{2}-\d{2})-(\d{2})\.(\d{2})\.(\d{2})(\.\d+)?$/, '$1 $2:$3:$4')
          // "02-Jul-2026"
          .replace(/^(\d{1,2})-([a-z]{3})-(20)?(\d{2})(?!\d)/i, '$1 $2 20$4')
          .replace(/(\d{1,2})[时点](\d{1,2})分(\d{1,2})秒$/, ' $1:$2:$3')
          .replace(/(\d{1,2})[时点](\d{1,2})分?$/, ' $1:$2')
          .replace(/^(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])(?=$|\s+\d{1,2}[:：])/, '$1/$2')
          .replace(/(?<=^|\d{8}\s?)(\d{1,2})(\d{2})(\d{2})$/, ' $1:$2:$3')
          .replace(/^(\d{1,2})[.-](\d{1,2})$/, '$1/$2')
          .replace(/^(\d{1,2})号?$/, '$1日')
          // Of what is long ago only the month may be known.
          .replace(/^(20\d{2})[年\-/.](\d{1,2})月?$/, '$1-$2-1')
          .replace(/^(\d{1,2})月份?$/, '$1/1')
          .replace(/(早上|上午|中午|下午|傍晚|晚上)$/, ''),
        this.around,
      )
    // "0812", "08.12.33" and "08123300"
    const beside = read(
      clock
        // "周六 09:50" beside a day is no other one.
        .replace(/^(周|星期|礼拜)[一二三四五六日天]\s*/, '')
        .replace(/^(\d{2})(\d{2})$/, '$1:$2')
        .replace(/^(?!20\d{2}[01]\d[0-3]\d$)(\d{2})\.?(\d{2})\.?(\d{2})(\d{2,3})?$/, '$1:$2:$3'),
    )
    const other = beside.rest ? read('') : beside
    // "260105" of a credit card.
    const own = read(day.replace(/^(2[1-9])(\d{2})(\d{2})$/, '20$1-$2-$3'))
    // Somebody has written it down some days later.
    const isLate = own.day !== '' && other.day > own.day
    const told = other.day && !isLate ? other : own
    // "昨天" tells nothing in a file that may be old.
    const hasDate = /\d/.test(`${day} ${clock}`.replace(/\d{1,2}[:：][\d:：]+/g, ''))
    if (!hasDate || !told.day || told.rest) return null
    // A spreadsheet's days begin at midnight.
    const time = [told.time, isLate ? '' : other.time].find((time) => time && time !== midnight)
    return `${told.day} ${time ?? midnight}`
  }

  /** Spreadsheets take "11.10" for a number, and show "11.1" between "11.9" and "11.11". */
  private *rowsWithLostZero(rows: string[][]): Generator<string[]> {
    let last = ''
    for (const row of rows) {
      const time = this.columns.cell(row, 'time')
      const told = this.momentOf(time)?.slice(0, 10)
      if (!told) continue
      const whole = /^\d{1,2}\.[123]$/.test(time) && this.momentOf(`${time}0`)?.slice(0, 10)
      const isLost = whole && told < last && told.slice(0, 7) === last.slice(0, 7) && whole >= last
      if (isLost) yield row
      last = isLost ? whole : told
    }
  }

  /** The first "11.1" of a month is its tenth day where the same rent was paid on "10.10". */
  private *rowsOfSameDay(rows: string[][], others: string[][]): Generator<string[]> {
    const paidIn = (row: string[]) => {
      const time = this.columns.cell(row, 'time')
      return [...row.filter((cell) => cell && cell !== time), time.split('.')[1]].join('\n')
    }
    const known = new Set([...this.lostZeros, ...this.rowsWithLostZero(others)].map(paidIn))
    for (const [index, row] of rows.entries()) {
      const time = this.columns.cell(row, 'time')
      if (!/^\d{1,2}\.[123]$/.test(time) || !known.has(paidIn(row))) continue
      const [next] = this.daysOf(rows.slice(index + 1, index + 5))
      const whole = this.momentOf(`${time}0`)?.slice(0, 10)
      if (whole && (!next || next >= whole)) yield row
    }
  }
}

/** The year may stand only in the name of a file, or the day on which it was written. */
function aroundOf(written: string, { today, fileName: writtenName }: Importer): Around {
  const [told = '', fileName = ''] = [written, writtenName].map(withMonthDigits)
  // "总支出 2083" tells no year.
  const isSum = (digits: string) =>
    digits.length > 2 && !(/^20(?!00)\d{2}(\d{2})*$/.test(digits) && digits.slice(0, 4) <= today)
  const title = told.replace(/\d+/g, (digits) => (isSum(digits) ? '' : digits))
  if (/20\d{2}/.test(title)) return toldByTitle(title, today)
  const period = fileName.replace(/(?<!\d)(20\d{2})(\d{4}\D)(?=\d{4}(?!\d))/, '$1$2$1')
  const days = [...period.matchAll(/(?<!\d)20\d{2}\D?\d{2}\D?\d{2}(?!\d)/g)]
  const day = toldIn(days.at(-1)?.[0] ?? '', { today }).day
  const name = fileName.replace(/\d{5,}/g, '').replace(/(?<!\d)2\d年/, '20$&')
  if (day) return toldByTitle(title, day < today ? day : today)
  // A sheet knows its month better than a file that has several.
  return { ...toldByTitle(`${title} ${name}`, today), ...monthIn(title) }
}

/** The month that a title names, or the days: those of a credit card may go on into the next year. */
function toldByTitle(title: string, today: string): Around {
  const days = [...title.matchAll(/20\d{2}\D\d{1,2}\D\d{1,2}/g)]
    .flatMap(([day]) => toldIn(day, { today }).day || [])
    .sort()
  const [first = '', last = ''] = [days[0], days.at(-1)]
  if (first.slice(0, 4) !== last.slice(0, 4) || /(账单|还款)日/.test(title)) return { today: last || today }
  const year = /20\d{2}/.exec(title)?.[0]
  return { today, ...(year && { year: Number(year) }), ...monthIn(title) }
}

function monthIn(title: string): Pick<Around, 'month'> {
  const month = (/20\d{2}(?:年|[.-](?=\d{1,2}(?![\d.-])))(\d{1,2})月?/.exec(title) ??
    /(?<!\d)(\d{1,2})月/.exec(title))?.[1]
  return month ? { month: Number(month) } : {}
}
