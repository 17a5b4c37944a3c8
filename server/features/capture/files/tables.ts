import { knowsThing } from '../../category/categoryByWords'
import { withMonthDigits } from '../moments'
import { moneyOf } from '../money'
import { isSum, sumsAlone } from '../payments'
import { Columns } from './columns'
import { earnedIn, haveMore } from './gridSums'
import { gridOf } from './grids'
import { withDaysOfDigits, withKindsAbove, withMonthsAbove } from './headings'
import { namesNothing } from './namingColumns'
import { withOwnSums } from './ownSums'
import { withoutPageHeads } from './pages'
import { hasCome, hasDays, isCustomer, isPaidAt } from './places'
import {
  clockAlone,
  holds,
  isDay,
  withPaidDays,
  withPlainClocks,
  withPlainKinds,
  withPlainSigns,
} from './plainColumns'
import { paidAmong, withPaidPrice, withPlainSides } from './plainSums'
import type { Sheet } from './sheets'
import { withNotesFirst } from './statementNotes'
import { isMonth } from './ThingGrid'

/** A list of payments in a sheet, which may have several of them. */
export interface Table {
  columns: Columns
  /** What stands above it, or the last title before that. */
  title: string
  /** The sheet's name, and what stands above all. */
  sheetTitle: string
  rows: string[][]
  /** Of each row in the sheet. */
  numbers: number[]
  /** Of other sheets with the same head, such as one for each month: they tell more of its signs than a few rows do. */
  rowsAlike?: string[][]
  /** By what stands below its head, as nobody knows the words there. */
  isGuessed?: boolean
}

/** "日期：" or "花了多少？", where all heads end so. */
function withoutMarks(row: string[]): string[] {
  const filled = row.filter(Boolean)
  return filled.length > 2 && filled.every((cell) => /\p{L}\s?[:：?？]$/u.test(cell))
    ? row.map((cell) => cell.slice(0, -1).trim())
    : row
}

export function tablesOf({ name: sheetName, rows: written }: Sheet): Table[] {
  // A year may have a sheet for each month.
  const name = sheetName.replace(/^(0?[1-9]|1[0-2])$/, '$1月')
  const plain = withoutPageHeads(written.map(withoutMarks))
  const listed = withParts(withWholeDays(withDaysAbove(withKindsAbove(withMonthsAbove(plain)))))
  const all = withPaidPrice(withPlainSides(withOwnSums(listed)))
  const rows = withWholeHead(all)
  const head = rows.findIndex((row) => Columns.of(row))
  const found = Columns.of(rows[head] ?? [])?.withKinds(rows.slice(head + 1))
  const sums = (rows[head] ?? []).flatMap((_, place) =>
    holds(rows.slice(head + 1), place, (cell) => moneyOf(cell) !== null) ? [place] : [],
  )
  const day = (rows[head] ?? []).findIndex((cell) => hasDays.test(cell))
  const tellsProfit = earnedIn(rows[head] ?? [], rows.slice(head + 1), day).length > 0
  const hasAside = haveMore(rows[head] ?? [], rows.slice(head + 1), sums)
  const isKnown =
    found?.has('kind', 'amount') ||
    found?.isPayslip ||
    // Nobody numbers their own days.
    found?.has('order', 'state') ||
    (found &&
      !found.guessesAmount &&
      !hasAside &&
      !tellsProfit &&
      !found.hasMoreSides(rows.slice(head + 1)) &&
      !found.hasOneSide)
  const grid = gridOf(name, all, isKnown === true)
  if (grid) return [grid]
  if (head < 0) return []
  const titleOf = (all: string[][]) => `${name} ${withLabels(all.slice(0, head)).flat().join(' ')}`
  const starts = startsOf(rows[head] ?? [])
  return starts.flatMap((start, place) => {
    const side = starts.length > 1 ? rows.map((row) => row.slice(start, starts[place + 1])) : rows
    return tablesIn(side, titleOf(side), titleOf(rows))
  })
}

/** "账号", "户名" and "币种" may stand above what they are. */
const withLabels = (rows: string[][]) =>
  rows.map((row, index) => {
    const [above = [], labels] = [rows[index - 1], rows[index - 1]?.filter(Boolean) ?? []]
    const areLabels = labels.length > 1 && labels.every((label) => /^[^\d:：]{2,8}$/.test(label))
    return areLabels ? row.map((cell, place) => `${above[place] ?? ''} ${cell}`) : row
  })

const tellsPrice =
  /^(?!.*(单价|原价|定价|押金|每|几|[一/][斤个件次])).*([钱价付花费款元块共实金]|多少|人民币)/
const isCount = /^(#|几[个次斤份件]|.{0,2}[个件次]数)$/
const mostGuessed = 200
const longestTitle = 10
const fewestKnown = 3

/** Where the head of a list stands that has no column for its days. */
const headWithoutDays = (rows: string[][]) =>
  rows.slice(0, longestTitle).findIndex((row) => Columns.of(['日期', ...row]) && !row.some(moneyOf))

function tablesWithDay({ name, rows }: Sheet, index: number, day: string): Table[] {
  // Between lists side by side is a gap.
  const head = rows[index] ?? []
  const isFirst = head.map((cell, place) => cell !== '' && !head[place - 1])
  const dated = rows.map((row, number) => {
    const date = ['日期', day][number - index] ?? ''
    return head.flatMap((_, place) => [...(isFirst[place] ? [date] : []), row[place] ?? ''])
  })
  return tablesOf({ name, rows: dated })
}

/** Lists of one day may have it only in their title, such as "2026年8月19日 七夕摆摊". */
function tablesOfTitledDay(sheet: Sheet, fileName: string): Table[] {
  const index = headWithoutDays(sheet.rows)
  const title = [sheet.name, ...sheet.rows.slice(0, Math.max(index, 0)).flat()].join(' ')
  const [day] =
    /20\d{2}[年.\-/]\d{1,2}[月.\-/]\d{1,2}/.exec(title) ??
    /20\d{2}年\d{1,2}月\d{1,2}日(?!\s?[-~—至到])/.exec(fileName) ??
    []
  const isGuessed = !/[账收支花钱费买购]|礼金|流水|明细/.test(`${title} ${fileName}`)
  return day ? tablesWithDay(sheet, index, day).map((table) => ({ ...table, isGuessed })) : []
}

/** Lists of a journey or a party may tell no day at all. */
export function undatedTablesOf(written: Sheet): Table[] {
  const sheet = { ...written, rows: written.rows.map(withoutMarks) }
  const index = headWithoutDays(sheet.rows)
  return index < 0 ? [] : tablesWithDay(sheet, index, '')
}

/** Where no head is known, or none stands there: one column has days, and only one has amounts, or is known for them. */
export function guessedTablesOf(written: Sheet, fileName: string): Table[] {
  const sheet = { ...written, rows: withDaysBeside(withDaysOfDigits(written.rows.map(withoutMarks))) }
  const byDay = tablesOf(sheet)
  if (byDay.length > 0) return byDay
  const byMonth = tablesOf({ ...sheet, rows: withFirstDays(withMonthsBeside(sheet.rows)) })
  if (byMonth.length > 0) return byMonth
  const titled = tablesOfTitledDay(sheet, fileName)
  if (titled.length > 0) return titled
  const first = sheet.rows.findIndex((row) => row.some(isDay))
  if (first < 0) return []
  const hasHead = (sheet.rows[first - 1] ?? []).filter(Boolean).length > 1
  const unnamed = (sheet.rows[first] ?? []).map(() => '?')
  const rows = hasHead ? sheet.rows : sheet.rows.toSpliced(first, 0, unnamed)
  for (const [index, head] of rows.slice(0, longestTitle).entries()) {
    const below = rows
      .slice(index + 1, index + mostGuessed)
      .filter((row) => row.filter(Boolean).length > 1 && !row.some((cell) => isSum.test(cell)))
    if (index < first - 1 || head.filter(Boolean).length < 2 || below.length < 2 || head.some(moneyOf))
      continue
    const days = head.flatMap((_, place) => (holds(below, place, isDay) ? [place] : []))
    // "12周" may stand before the day, and "入住日期" before "下单时间".
    const day =
      [isPaidAt, /日期|时间/]
        .map((form) => days.find((place) => form.test(head[place] ?? '')))
        .find((place) => place !== undefined) ??
      days[0] ??
      -1
    const numbers = head.flatMap((cell, place) =>
      place !== day &&
      cell &&
      !namesNothing.test(cell) &&
      !isCount.test(cell) &&
      holds(below, place, (text) => moneyOf(text) !== null)
        ? [place]
        : [],
    )
    // "抽了几个" and "年份" stand beside what was paid.
    const prices = numbers.filter((place) => tellsPrice.test(head[place] ?? ''))
    const amounts = prices.length === 1 ? prices : numbers
    const dated = head.with(day, '日期')
    const isNamed = Columns.of(withOwnSums([dated, ...below])[0] ?? []) !== null
    const amount = isNamed ? amounts[0] : paidAmong(head, below, amounts)
    if (day < 0 || amounts.length === 0) continue
    if (amount === undefined) {
      const byThing = gridOf(sheet.name, rows.with(index, dated), false)
      if (byThing) return [byThing]
      continue
    }
    // "运费" tells what all of them were for.
    const told = /^(?:应[缴付收交扣还])?(\p{L}{2,4})(?=$|[(（])/u.exec(head[amount] ?? '')?.[1] ?? ''
    const thing = knowsThing(told) ? told : ''
    const called = hasCome.test(head[amount] ?? '') ? '收入' : `${thing}金额`
    const known = rows.with(index, isNamed ? dated : dated.with(amount, called))
    // A few may be called so by chance.
    const things = below.filter((row) => row.some(knowsThing))
    // What a present may be worth was paid by others.
    const isWorth = /(?<![充面])值$/.test(head[amount] ?? '')
    const isUntold =
      !isNamed &&
      called !== '收入' &&
      !head.some((cell) => isCustomer.test(cell)) &&
      !/[花付掏充交缴]|开[销支]/.test(head[amount] ?? '') &&
      things.length < Math.max(fewestKnown, below.length / 2)
    const isGuessed = isWorth || isUntold
    return tablesOf({ ...sheet, rows: known }).map((table) => {
      const numbers = table.numbers.map((number) => (hasHead ? number : number - 1))
      return { ...table, numbers, isGuessed }
    })
  }
  return []
}

const fewestHeadings = 2

/** Some write each day in a row for itself, above all that has happened on it, and nothing above the days. */
function withDaysBeside(rows: string[][]): string[][] {
  const headingOf = (row: string[]) => {
    const [written = '', ...others] = row.filter(Boolean)
    const only = written.replace(/^(日期|时间)[:：]\s*/, '')
    return others.length === 0 && isDay(only) ? only : ''
  }
  if (rows.filter(headingOf).length < fewestHeadings) return rows
  const above = rows.slice(0, rows.findIndex(headingOf))
  const isHead = (row: string[]) => !row.some(moneyOf) && Columns.of(['日期', ...row]) !== null
  const known = rows.findIndex(isHead)
  const head = known < 0 ? above.findLastIndex((row) => row.filter(Boolean).length > 1) : known
  let day = ''
  return rows.map((row, index) => {
    day = headingOf(row) || day
    if (headingOf(row)) return []
    return [index === head ? '日期' : row.some(Boolean) ? day : '', ...row]
  })
}

const firstDay = (month: string) =>
  month.replace(
    /^(?:(20\d{2})[年\-/.]?)?(\d{1,2})(月份?)?$/,
    (_, year, month) => `${year ? `${year}年` : ''}${month}月1日`,
  )
const fewestMonths = 3
/** "9月支出" */
const spentInMonth = /(?<=^(20\d{2}年)?\d{1,2}月份?)(支出|花[费销]|开[支销]|费用|金额|[花付]了?)$/

/** "12月" above things, beside "他" and "她": all of them were paid in that month. */
function withMonthsBeside(rows: string[][]): string[][] {
  const isHead = ([first = '', ...others]: string[]) =>
    isMonth.test(first) && others.filter(Boolean).length > 1 && !others.some((cell) => /\d/.test(cell))
  if (!rows.some(isHead) || rows.some(([first = '']) => !isMonth.test(first) && isDay(first))) return rows
  let month = ''
  return rows.map((row) => {
    const [first = '', ...others] = row
    if (isHead(row)) month = firstDay(first)
    return isHead(row) ? ['日期', '项目', ...others] : [first && month, ...row]
  })
}

/** Each month may have a row or a column, and tell no days. Beside other lists it sums them up. */
function withFirstDays(written: string[][]): string[][] {
  const plain = written.map((row) => row.map((cell) => withMonthDigits(cell).replace(spentInMonth, '')))
  // "2026年" or nothing may stand above them.
  const first = plain.findIndex(([cell = '']) => isMonth.test(cell))
  const [year = '', ...others] = plain[first - 1] ?? []
  const isAbove = /^(20\d{2}年?)?$/.test(year) && others.filter(Boolean).length > 1
  const rows = isAbove ? plain.with(first - 1, ['月份', ...others]) : plain
  const namesMonths = (cell: string) => /^\D{0,4}月份?$|^账期$/.test(cell)
  // "满月" is a feast.
  const head = rows.findIndex((row) => row.some(namesMonths) && !row.some(isDay))
  const place = rows[head]?.findIndex(namesMonths) ?? -1
  return rows.map((row, index) => {
    if (row.filter((cell) => isMonth.test(cell)).length >= fewestMonths)
      return row.map((cell) => (isMonth.test(cell) ? firstDay(cell) : cell))
    if (place < 0 || index < head || row.length <= place) return row
    return row.with(place, index === head ? '日期' : firstDay(row[place] ?? ''))
  })
}

const longestHeading = 30
const weekdayAlone = /^[(（]?(周|星期|礼拜)[一二三四五六日天][)）]?$/

/** Above all that has happened on a day may stand its sums, and beside each only what time it was. */
function withDaysAbove(rows: string[][]): string[][] {
  const headingOf = (row: string[]) => {
    const [first = '', ...others] = row.filter(Boolean)
    const isHeading =
      first.length < longestHeading && others.every((cell) => sumsAlone.test(cell) || weekdayAlone.test(cell))
    return isHeading && !moneyOf(first) && !weekdayAlone.test(first) && isDay(first) ? first : ''
  }
  let day = ''
  return rows.map((row) => {
    const heading = headingOf(row)
    day = heading || day
    if (heading) return row.map((cell) => (cell === heading ? cell : ''))
    const place = day ? row.findIndex((cell) => clockAlone.test(cell)) : -1
    return place < 0 || row.some((cell) => !moneyOf(cell) && isDay(cell))
      ? row
      : row.with(place, `${day} ${row[place]}`)
  })
}

/** "扣款日", "几号扣" and "每月几号" */
const isDayOfMonth =
  /^([日号]|日期|(每个?月)?(哪天|几[日号]|[日号])\S{0,2}|(自动|每月)?(扣[款费]?|还款?|[付交缴结][款费租]?|发放|到账)日期?)$/
const longestMonths = [31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31]

/** As in ledgers of paper, month and day may have a column each, the month only once. */
function withWholeDays(rows: string[][]): string[][] {
  const placesIn = (row: string[]) =>
    [/^年[份度]?$/, /^月份?$/, isDayOfMonth].map((form) => row.findIndex((cell) => form.test(cell)))
  const head = rows.findIndex((row) =>
    placesIn(row)
      .slice(1)
      .every((place) => place >= 0),
  )
  const [year = -1, month = -1, day = -1] = placesIn(rows[head] ?? [])
  const numberOf = (cell = '') => /(?<=^(每个?月)?)\d{1,4}(?=([年日号]|月份?)?$)/.exec(cell)?.[0] ?? ''
  const dayOf = (cell = '', month: string) =>
    /^月[底末]$/.test(cell) ? String(longestMonths[Number(month) - 1] ?? '') : numberOf(cell)
  const below = rows.slice(head + 1).flatMap((row) => row[day] || [])
  // "日期" may tell all of it.
  if (head < 0 || below.filter(numberOf).length < below.length / 2) return rows
  const last = { year: '', month: '' }
  return rows.map((row, index) => {
    if (index < head || row.length <= Math.max(month, day)) return row
    if (index === head) return row.with(day, '日期').with(month, '')
    const [, ofYear = '', ofMonth = row[month]] =
      /^(20\d{2})[年./-]?(\d{1,2}月?)份?$/.exec(row[month] ?? '') ?? []
    last.year = numberOf(row[year]) || ofYear || last.year
    last.month = numberOf(ofMonth) || last.month
    const date = row[day] && `${last.year && `${last.year}年`}${last.month}月${dayOf(row[day], last.month)}日`
    return row.with(month, '').with(day, date ?? '')
  })
}

const isSide = /^(支出|支取|付出|收入|存入|借方?|贷方?|转[入出])(金额)?$/
/** "对方信息" above them. */
const isOfHolder = /^(户名|姓名|名称|[账卡]号|开户行|银行)$/
const isNoSide = new RegExp(`^(?!${isSide.source}).*`)
const isPart = /^(项目|内容|摘要|用途|来源|事项|明细|说明|金额)$/
/** "项目" and "金额" may stand below "收入" and once more below "支出", or what money comes from and goes for. */
function withParts(rows: string[][]): string[][] {
  const upper = rows.findIndex((row, index) => {
    const hasSides = row.filter((cell) => isSide.test(cell)).length > 1
    if (
      !hasSides &&
      !(/日期|时间/.test(row[0] ?? '') && row.filter(Boolean).length > 2 && !rows[index + 1]?.[0])
    )
      return false
    const below = (rows[index + 1] ?? []).filter(Boolean)
    const areParts =
      below.filter((cell) => cell === '金额').length > 1 && below.every((cell) => isPart.test(cell))
    const areThings = below.filter(knowsThing).length > 2 && !rows[index + 1]?.[0]
    return (areParts || (hasSides && areThings)) && !below.some(moneyOf)
  })
  if (upper < 0) return rows
  const [above = [], parts = []] = rows.slice(upper, upper + 2)
  // Names of the two tell nothing of what they have paid for.
  const sideAt = (place: number) =>
    above
      .slice(0, place + 1)
      .findLast(Boolean)
      ?.replace(isNoSide, '') ?? ''
  const head = Array.from({ length: Math.max(above.length, parts.length) }, (_, place) =>
    parts[place] ? `${sideAt(place)}${parts[place]}` : (above[place] ?? ''),
  )
  return rows.with(upper, []).with(upper + 1, head)
}

/** "收支" may stand above "收入" and "支出": both rows are the head. */
function withWholeHead(rows: string[][]): string[][] {
  const known = rows.findIndex((row) => Columns.of(row))
  const sides = (rows[known + 1] ?? []).filter(Boolean)
  const areSides =
    sides.filter((cell) => isSide.test(cell)).length > 1 &&
    sides.every((cell) => isSide.test(cell) || isOfHolder.test(cell))
  if (known >= 0 && !areSides) return rows
  const heads = rows.map((row, index) => {
    const below = (rows[index + 1] ?? []).map((cell) => cell.replace(isOfHolder, '对方$&'))
    return [...row.map((cell, place) => below[place] || cell), ...below.slice(row.length)]
  })
  const upper = known >= 0 ? known : heads.findIndex((head) => Columns.of(head))
  return upper < 0 ? rows : rows.with(upper, []).with(upper + 1, heads[upper] ?? [])
}

/** Where lists begin that stand side by side: each has a day and an amount, and mostly the same head as the first one. */
function startsOf(head: string[]): number[] {
  // "她的日期" and "他的日期"
  const kindOf = (cell = '') => cell.replace(/^.{1,4}的/, '')
  const firsts = [head.findIndex(Boolean), head.findIndex((cell) => /日|时间|date/i.test(cell))]
  const areLists = (starts: number[]) =>
    starts.length > 1 && starts.every((start, place) => Columns.of(head.slice(start, starts[place + 1])))
  return (
    firsts
      .map((first) => [
        0,
        ...head.flatMap((cell, place) =>
          place > first && cell && kindOf(cell) === kindOf(head[first]) ? [place] : [],
        ),
      ])
      .find(areLists) ?? [0]
  )
}

/** Below a Chinese head may stand the same in English. */
const isTranslation = (row: string[]) =>
  row.some((cell) => /\bdate\b/i.test(cell)) && row.every((cell) => /^[a-z\s/.()]*$/i.test(cell))

/** Of several such columns some banks fill only one. */
const isNote = /^(交易|客户)?(附言|用途|摘要|说明|描述|备注)$/

function tablesIn(rows: string[][], firstTitle: string, sheetTitle: string): Table[] {
  const heads = rows.flatMap((row, index) => {
    const isKnown = isTranslation(row) && Columns.of(rows[index - 1] ?? []) !== null
    const columns = isKnown ? null : Columns.of(row)
    return columns ? [{ columns, index }] : []
  })
  let title = firstTitle
  return heads.map(({ columns: named, index }, place) => {
    const above = rows.slice(place > 0 ? (heads[place - 1]?.index ?? 0) + 1 : 0, index)
    // A title has a row for itself; below a list only the last ones are no payments.
    const last = place > 0 ? above.findLastIndex((row) => row.filter(Boolean).length > 1) : -1
    const own = above
      .slice(last + 1)
      .flat()
      .join(' ')
      .trim()
    // The first one's tells the sheet's name, too.
    if (own && place > 0) title = own
    const below = rows.slice(index + 1, heads[place + 1]?.index)
    const list = isTranslation(below[0] ?? []) ? below.with(0, []) : below
    const isEmpty = (head: string, column: number) => isNote.test(head) && !list.some((row) => row[column])
    const written = [rows[index] ?? [], ...list]
    const hasSums = written.some(
      (row, place) =>
        (place === 0 || isDay(named.cell(row, 'time'))) &&
        row.slice(named.width).some((cell) => isSum.test(cell)),
    )
    const [known = [], ...paid] = hasSums ? written.map((row) => row.slice(0, named.width)) : written
    const filled = known.map((head, column) => (isEmpty(head, column) ? '' : head))
    const [head = [], ...plain] = withNotesFirst(
      withPlainKinds(withPlainSigns(withPlainClocks(withPaidDays([filled, ...paid])))),
    )
    const columns = Columns.of(head) ?? named
    return {
      columns: columns.withKinds(plain).withPaid(plain).withSides(plain).withNames(plain),
      title,
      sheetTitle,
      rows: plain,
      numbers: list.map((_, below) => index + 2 + below),
    }
  })
}
