import { moneyOf } from '../money'
import { isSum } from '../payments'
import { type Columns, currencyIn } from './columns'
import type { Column } from './heads'
import { kindNamed, neither } from './kinds'
import type { ListDays } from './ListDays'

/** Whose sums stand below a list, and that of all. */
const mostPeople = 5
/** Of fewer, a payment may be as much as all others by chance. */
const fewestSummed = 3

const monthAlone = /^(20\d{2}[年\-/.])?\d{1,2}月份?$|^20\d{2}[-/.]\d{1,2}$/

/** One of them tells what a payment was for. */
export const tellingColumns = [
  ...(['goods', 'expenseGoods', 'incomeGoods', 'remark', 'party'] as const),
  ...(['holder', 'summary', 'way', 'kind', 'category', 'subcategory'] as const),
]
/** A sum has nothing there. */
const sortingColumns = ['category', 'subcategory', 'party', 'holder', 'kind'] as const

/** "今年净投入", "平均每月" and "还剩", which name nothing that was bought. */
const tellsOfAll = /^([今本当这]?个?[年月周次趟])?(净|平均|[一总]共|合起来|还[剩差])|[年月日天人]均$/

/** Among the payments of a list stand sums of them. */
export class ListSums {
  /** What stands behind the last payment. */
  readonly below: string[][]
  /** Months have sums where other rows tell days. */
  private readonly tellsDays: boolean
  private readonly known: Set<string[]>
  /** Who of those who share the costs gives whom how much stands below their sums. */
  private readonly settling: Set<string[]>

  constructor(
    private readonly columns: Columns,
    private readonly days: ListDays,
    rows: string[][],
  ) {
    const times = rows.map((row) => columns.cell(row, 'time')).filter(Boolean)
    this.tellsDays = times.filter((time) => monthAlone.test(time)).length < times.length / 2
    const last = rows.findLastIndex((row) => days.momentOf(columns.cell(row, 'time')))
    this.below = last < 0 ? [] : rows.slice(last + 1)
    const end = this.below.findIndex((row) =>
      row.some((cell) => isSum.test(cell) && !cell.startsWith('小计')),
    )
    this.settling = new Set(end < 0 ? [] : this.below.slice(end + 1))
    this.known = new Set([...this.footOf(rows.slice(0, last + 1)), ...this.sumsBelow(rows)])
  }

  /** Below a list that tells each day, what has neither a day nor a name: "支出笔数：6", and "支出金额：320.50元" beside it. */
  private footOf(listed: string[][]): string[][] {
    const { columns } = this
    // The number of a page has a line for itself.
    const isWhole = (isSuch: (row: string[]) => boolean) =>
      listed.every(
        (row) => isSuch(row) || row.filter(Boolean).length < 2 || row.some((cell) => isSum.test(cell)),
      )
    const isNamed = (row: string[]) =>
      tellingColumns.some((column) => /^(?!\D{0,4}\d+笔$).*\p{L}/u.test(columns.cell(row, column)))
    if (!isWhole((row) => columns.cell(row, 'time') !== '') && !isWhole(isNamed)) return []
    const isOfAll = (row: string[]) => {
      const [name = '', amount = '', ...others] = row.filter(Boolean)
      return others.length === 0 && tellsOfAll.test(name) && moneyOf(amount) !== null
    }
    return this.below.filter(
      (row) => isOfAll(row) || (/^\D*$|笔|[收支]|合计/.test(columns.cell(row, 'time')) && !isNamed(row)),
    )
  }

  /** What all of it makes, as "赚了", and what each of the two has paid beside no more than their name. */
  private sumsBelow(rows: string[][]): string[][] {
    const { columns } = this
    const signedIn = (row: string[], column: Column) => {
      const money = moneyOf(columns.cell(row, column))
      return money ? money.cents * (money.sign || 1) : 0
    }
    const centsOf = (row: string[]) =>
      columns.hasSides ? signedIn(row, 'income') - signedIn(row, 'expense') : signedIn(row, 'amount')
    const sumOf = (some: string[][]) => Math.abs(some.reduce((sum, row) => sum + centsOf(row), 0))
    const goodsOrNote = (row: string[]) => columns.cell(row, 'goods') || columns.cell(row, 'remark')
    const end = rows.findLastIndex((row) => columns.cell(row, 'time')) + 1
    const listed = rows.slice(0, end)
    const isDated = listed.every((row) => columns.cell(row, 'time'))
    const sums = [listed, listed.filter((row) => centsOf(row) > 0), listed.filter((row) => centsOf(row) < 0)]
      .filter((some) => isDated && some.length >= fewestSummed)
      .map(sumOf)
    return rows
      .slice(end)
      .slice(-mostPeople)
      .filter((row) => {
        const sum = sumOf([row])
        if (sum > 0 && sums.includes(sum)) return true
        if (!columns.has('goods') || goodsOrNote(row)) return false
        const names = row.filter((cell) => cell && !moneyOf(cell))
        const own = listed.filter((other) => names.every((name) => other.includes(name)))
        return own.length > 0 && sumOf(own) === sum
      })
  }

  isSettling(row: string[]): boolean {
    return this.settling.has(row) && !this.isTotal(row)
  }

  /** Also "本月工资" or "剩余" below the list, with nothing but an amount, or "汇总收入金额：98.00". */
  isTotal(row: string[]): boolean {
    if (this.known.has(row)) return true
    const time = this.columns.cell(row, 'time')
    const isOfMonth =
      this.tellsDays && monthAlone.test(time) && row.every((cell) => !cell || cell === time || moneyOf(cell))
    if (isOfMonth) return true
    const isLabel =
      /^(#|\p{L}+[:：])/u.test(time) ||
      (/(^|\p{L})[\p{L}Σ]$|\d[笔条]$/u.test(time) &&
        row.filter((cell) => cell && !currencyIn(cell)).length === 2)
    const isNote =
      (isLabel && !this.days.isDay(time)) || row.every((cell) => !cell || /^\p{L}+[:：]/u.test(cell))
    const isSummed = row.some((cell) => isSum.test(cell))
    if (!this.days.momentOf(time)) return isSummed || isNote
    return isSummed && !this.isSorted(row) && !this.columns.isOwnFile
  }

  /** "亲戚随礼合计" among somebody's "礼金", or beside who has brought it, was given at once, as "12月出车合计" was earned. */
  private isSorted(row: string[]): boolean {
    const { columns } = this
    const kind = columns.cell(row, 'kind')
    // What an app has a category for is a record of its own, whatever somebody notes there.
    const isRecord = (['category', 'subcategory'] as const).some((column) => {
      const text = columns.cell(row, column)
      return text !== '' && text !== kind && !isSum.test(text) && !/^(收入|支出)$/.test(text)
    })
    if (kindNamed(kind) && isRecord) return true
    const isOther = (text: string) =>
      !isSum.test(text) && !kindNamed(text) && !neither.test(text) && !/\d[笔条]$/.test(text)
    return sortingColumns.some((column) => {
      const text = this.columns.cell(row, column)
      return text !== '' && text !== this.columns.cell(row, 'remark') && isOther(text)
    })
  }
}
