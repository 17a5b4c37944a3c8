import { addDays, formatDate, padTwoDigits, parseDate } from '../../../shared/dates'
import { neverPaid, ownMoney } from './payments'

/** A bill as a list of payments shows it. */
export interface ReadBill {
  name: string
  /** cents; an income is above 0 */
  amount: number
  /** "2026-12-08 09:12:00" */
  datetime: string
  /** The edge of the picture has cut off its time, and its day where no head line tells that. */
  cut?: 'time' | 'day'
}

interface Payment {
  name: string
  /** Whatever else stands about it, such as its kind. */
  words: string
  sign: string
  cents: number
  /** Of the head line above it. */
  head: string
  day: string
  time: string
}

const amount = /([+＋\-−–—]?)\s*[¥￥]?\s*([+＋\-−–—]?)(?<![\d.,])(\d{1,3}(?:[,，]\d{3})+|\d+)\.(\d{2})\s*元?$/
/** The month's sums, and what is left in an account. */
const sums = /^(本月|当月|月|总)?(支出|收入|结余|合计|共计)[:：\s]*[¥￥]?\s*\d|(支出|收入)[:：\s]*[¥￥]/
const balance = /(账户|可用|当前)?余额[:：\s]*[¥￥]?\s*[\d,，]+\.\d{2}/
const month = /^(\d{4})[年\-/.](\d{1,2})月?\D*$/
const date =
  /(?:(\d{4})[年\-/.])?(?<!\d)(\d{1,2})[月\-/](\d{1,2})日?|(\d{4})\.(\d{1,2})\.(\d{1,2})|()(?<![\d.])(\d{1,2})\.(\d{1,2})(?=\s*(?:周|星期))/
const daysAgo = /今天|昨天|前天/
const weekday = /(周|星期)[一二三四五六日天]/
const clock = /(\d{1,2})[:：](\d{2})([:：]\d{2})?/
const isIncome = /收入|退款|来自|收款|收益|工资|到账|转入/
/** Below a purchase, whose refund has a row of its own. */
const refundNote = /已(全额)?退款[\s:：]*[(（]?[¥￥]?\s*[\d,，]*\.?\d*[)）]?/
/** What a round picture before the name was read as. */
const pictureLetter = /^\S (?=\S{2})/

/** Knows which line of a list tells what. `today` is the day on which the picture was sent. */
export function readBills(lines: string[], today: string): ReadBill[] {
  const payments: Payment[] = []
  /** The one whose lines aren't over yet. */
  let open: Payment | undefined
  let texts: string[] = []
  let isRowOver = false
  let year = 0
  let head = ''

  for (const line of lines) {
    const text = line.replace(balance, '').replace(refundNote, '').trim()
    const monthHead = month.exec(text)
    if (!text || sums.test(text)) continue
    if (monthHead) {
      year = Number(monthHead[1])
      ;[open, texts] = [undefined, []]
      continue
    }
    const found = amount.exec(text)
    const before = found ? text.slice(0, found.index).trim() : text
    const day = dayIn(before, year, today)
    const time = clock.exec(before)
    const rest = before.replace(date, '').replace(daysAgo, '').replace(clock, '').replace(weekday, '').trim()

    if (found) {
      const ownName = rest.replace(pictureLetter, '')
      // The first line of a row is the name, unless it stands beside the amount.
      const name = [...ownName].length > 1 ? ownName : ((isRowOver ? texts[0] : texts.at(-1)) ?? ownName)
      const [, first, second, whole = '', cents] = found
      open = {
        name,
        words: texts.join(' '),
        sign: first || second || '',
        cents: Number(whole.replace(/[,，]/g, '')) * 100 + Number(cents),
        head,
        day,
        time: timeOf(time),
      }
      payments.push(open)
      ;[texts, isRowOver] = [[], false]
    } else if (day && !time && (weekday.test(text) || !open || open.time || open.day)) {
      head = day
      ;[open, texts, isRowOver] = [undefined, [], false]
    } else if (day || time) {
      if (open) {
        open.day ||= day
        open.time ||= timeOf(time)
        open.words += ` ${texts.join(' ')} ${rest}`
      }
      ;[texts, isRowOver] = [[], true]
    } else texts.push(text)
  }
  return payments
    .map((payment, index) => ({ ...payment, cut: index === payments.length - 1 && isCut(payments) }))
    .filter(({ name, words, sign }) => {
      const text = `${name} ${words}`
      return !neverPaid.test(text) && (sign || !ownMoney.test(text))
    })
    .map(({ name, words, sign, cents, head, day, time, cut }) => {
      const isGain = sign ? /[+＋]/.test(sign) : isIncome.test(`${name} ${words}`)
      return {
        name,
        amount: isGain ? cents : -cents,
        datetime: `${day || head || today} ${time || '00:00'}:00`,
        ...(cut && { cut: head ? ('time' as const) : ('day' as const) }),
      }
    })
}

/** The time of the last one stands below it, as that of the others does. */
function isCut(payments: Payment[]): boolean {
  const [before, last] = payments.slice(-2)
  return Boolean(before?.time && last && !last.time && !last.day)
}

const timeOf = (found: RegExpExecArray | null) =>
  found && Number(found[1]) < 24 && Number(found[2]) < 60
    ? `${padTwoDigits(Number(found[1]))}:${found[2]}`
    : ''

/** The day that a line names, or nothing. Without a year it is the last such day. */
function dayIn(text: string, headYear: number, today: string): string {
  const word = daysAgo.exec(text)?.[0]
  if (word) return addDays(today, -['今天', '昨天', '前天'].indexOf(word))
  const found = date.exec(text)
  if (!found) return ''
  const [year, month, day] = found.slice(found[4] ? 4 : found[8] ? 7 : 1).map(Number)
  const inYear = (year: number) => `${year}-${padTwoDigits(month ?? 0)}-${padTwoDigits(day ?? 0)}`
  const thisYear = Number(today.slice(0, 4))
  const named = inYear(year || headYear || (inYear(thisYear) > today ? thisYear - 1 : thisYear))
  const parsed = parseDate(named)
  return parsed && formatDate(parsed) === named ? named : ''
}

/** Whoever scrolls and captures once more has some bills twice; two alike in one picture are two. */
export function mergePictures(pictures: ReadBill[][]): ReadBill[] {
  const merged: ReadBill[] = []
  const isSame = (one: ReadBill) => (other: ReadBill) =>
    one.name === other.name && one.amount === other.amount && one.datetime === other.datetime
  for (const [place, all] of pictures.entries()) {
    const isWholeInNext = ({ name, amount }: ReadBill) =>
      pictures[place + 1]?.some((bill) => !bill.cut && bill.name === name && bill.amount === amount)
    const bills = all.filter((bill) => !bill.cut || !isWholeInNext(bill))
    for (const [index, bill] of bills.entries()) {
      const number = bills.slice(0, index + 1).filter(isSame(bill)).length
      if (merged.filter(isSame(bill)).length < number) merged.push(bill)
    }
  }
  return merged
}
