import { addDays, addMonths, padTwoDigits } from '../../../shared/dates'
import { isMoment } from '../../core/dateQueries'

/* How files and screenshots write days and times of day. */

/** What a text tells of a moment, and what else it says. */
export interface Told {
  /** "2026-12-05", or nothing. */
  day: string
  /** "09:07:30", or nothing. */
  time: string
  rest: string
}

/** What stands around it: the day on which it is read, and the month that a head or a title names. */
export interface Around {
  today: string
  year?: number
  month?: number
  /** "31/12/2026" stands there too, so that "1/12/2026" is in December. */
  isDayFirst?: boolean
}

/** Where only counts whether a text tells one. */
export const anyDay: Around = { today: '2024-12-31', month: 12 }

const monthNames = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')
export const named =
  `(?<![a-z])(?<name>jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|
  oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)(?![a-z])\\.?`.replace(/\s/g, '')
/** Of screenshots the gap before the time may be lost. */
const end = '(?=\\D|$|\\d{1,2}[:：]\\d{2})'
/** Behind "12.29" they tell that it is a day. */
const behindDay = '周|星期|今天|昨天|交易|[记入]账|\\d{1,2}[:：]\\d{2}'
/** The surest first. */
const dayForms = [
  '(?<year>\\d{4})\\s*[年\\-/.]\\s*(?<month>\\d{1,2})\\s*[月\\-/.]\\s*(?<day>\\d{1,2})(?:日|号(?!线)|T(?=\\d)|(?=\\D|$|\\d{1,2}[:：]\\d{2}|\\d{1,2}期))',
  '(?<!\\d)(?<year>20\\d{2})(?<month>\\d{2})(?<day>\\d{2})(?!\\d)',
  // Small dots may be lost.
  '(?<!\\d)(?<year>20\\d{2}) (?<month>\\d{2}) (?<day>\\d{2})(?= \\d{1,2}[:：])',
  '(?<!\\d)(?<short>2\\d)年(?<month>\\d{1,2})月(?<day>\\d{1,2})[日号]?',
  '^(?<short>2\\d)[./-](?<month>\\d{1,2})[./-](?<day>\\d{1,2})(?![\\d.])',
  // "8月 2026" is a month.
  '(?<month>1[0-2]|0?[1-9])\\s*月\\s*(?!20\\d{2}(?![\\d:：]))(?<day>\\d{1,2})(?:日|号(?!线))?',
  // "19" in large digits before "8月 · 周三".
  '^(?<day>\\d{1,2})\\s?(?<month>\\d{1,2})月(?=\\s*[·•・|]?\\s*(?:周|星期))',
  '^(?<day>\\d{1,2})\\s?/\\s?(?<month>\\d{1,2})月',
  '(?<!\\d)(?<first>\\d{1,2})[-/](?<second>\\d{1,2})[-/](?<year>20\\d{2})(?!\\d)',
  '(?<!\\d)(?<first>\\d{1,2})/(?<second>\\d{1,2})/(?<short>\\d{2})(?!\\d)',
  `(?<![\\d-])(?<month>\\d{2})-(?<day>\\d{2})${end}(?!-)`,
  '(?<![\\d-])(?<month>\\d{1,2})-\\s?(?<day>\\d{1,2})(?=\\s?\\d{1,2}[:：]\\d{2})',
  `(?<![\\d/])(?<month>\\d{1,2})/(?<day>\\d{1,2})${end}(?![/期])`,
  // What stood close behind it was read as one digit more.
  '^(?<month>1[0-2]|0\\d)/(?<day>[0-3]\\d)\\d(?=\\s[\u4e00-\u9fff])',
  `(?<![\\d.,])(?<month>\\d{1,2})\\.(?<day>\\d{1,2}?)(?=[\\s·•]*(?:${behindDay}))`,
  '^(?<month>\\d{1,2})\\.(?<day>\\d{2})$',
  '^(?<month>0[1-9]|1[0-2])\\.(?<day>\\d{1,2})(?=\\s*[\u4e00-\u9fff])(?!\\s*[元块斤升度吨公英寸折米万克毫])',
  `${named}\\s*(?<day>\\d{1,2})${end}(?:st|nd|rd|th)?(?:,?\\s*(?<year>20\\d{2})(?![:：\\d]))?(?:\\s+at(?=\\s\\d))?`,
  `(?<!\\d)(?<day>\\d{1,2})(?:st|nd|rd|th)?\\s*${named}(?:,?\\s*(?<year>20\\d{2})(?![:：\\d]))?`,
  '(?<![\\d.,])(?<day>\\d{1,2})日?\\s*(?:周|星期).\\s*(?<year>20\\d{2})[年./-](?<month>\\d{1,2})月?',
  '(?<![\\d.,])(?<day>\\d{1,2})日?\\s*(?:周|星期).\\s*(?<month>\\d{1,2})月$',
  `(?<![\\d.,])(?<day>\\d{1,2})[日号]?\\s*/?\\s*(?=周|星期)`,
  '(?<![\\d月])(?<day>\\d{1,2})日',
].map((form) => new RegExp(form, 'i'))
/** What an arrow or a mark behind it was read as, and a link at the end of the line. */
const arrow = '\\s*[^\\p{L}\\d]{0,3}[v一]?(?:\\s?收支(?:分析|统计))?$'
const monthForms = [
  `^(?<year>20\\d{2})(?:[年\\-/.]\\s?|\\s(?=\\d+月))(?<month>\\d{1,2})月?${arrow}`,
  `^(?<month>\\d{1,2})月(?:[\\s/]{0,3}(?<year>20\\d{2})年?)?${arrow}`,
  '^(?:(?<year>20\\d{2})年)?(?<month>\\d{1,2})月份?(?:消费|交易|收支)?(?:账单|明细|记录)$',
  '^(?<year>20\\d{2})年(?<month>\\d{1,2})月\\s*[·•・|].*$',
  // Behind the name of an account.
  `^[^\\d]{1,12}\\d{0,4}[)）\\s]\\s?(?<year>20\\d{2})年(?<month>\\d{1,2})月${arrow}`,
  `^[^\\d]{1,12}\\d{0,4}[)）][^\\p{L}\\d]{0,3}(?<![-+¥￥])(?<year>20\\d{2})[.\\-/](?<month>\\d{1,2})${arrow}`,
  `^(?:[^\\d]{1,12}\\d{4}[)）]|全部\\p{L}{0,4})[^\\p{L}\\d]{0,3}(?<month>\\d{1,2})月${arrow}`,
  `^${named},?\\s*(?<year>20\\d{2})?${arrow}`,
].map((form) => new RegExp(form, 'iu'))
const daysAgo = [
  /今天|(?<![一-龥])今日(?=$|\s?\d)|刚刚|(?<!\d)\d{1,4}\s*(?:分钟|小时)前|\btoday(?![a-z])/i,
  /昨天|(?<![一-龥])昨日(?=$|\s?\d)|\byesterday(?![a-z])/i,
  /前天/,
]
export const weekday =
  /[(（]?(?:(?:周|星期)(?:[一二三四五六日天]|[-—–](?!\p{L})|(?<=星期|(?<!\p{L}).)(?=\s\d|$))|(?<![a-z])(?:mon|tues?|wed(?:nes)?|thu(?:rs)?|fri|sat(?:ur)?|sun)(?:day)?(?![a-z]))[)）]?,?/iu
export const weekdayAlone = /^(周|星期)[一二三四五六日天]$/
/** Its number, in large digits, wasn't found. */
export const monthAndWeekday = /^\D?\d{1,2}月\s?(周|星期)[一二三四五六日天]$/
/** A thin "一" is read as a dash. */
const weekdayNames = [/[日天]|sun/i, /[一—–-]|mon/i, /二|tue/i, /三|wed/i, /四|thu/i, /五|fri/i, /六|sat/i]
const clock =
  /(上午|凌晨|早上|中午|下午|晚上)?\s*(?<!\d[:：])(\d{1,2})[:：](\d{1,2})(?:[:：](\d{1,2})(?:\.\d+)?(?:[+-]\d{2}:\d{2})?)?(?!\d(?!\d?月))\s*([AP]\.?M\b\.?)?/i

/** Nobody tells of a moment in a longer text, and to look for one there takes long. */
const longestTold = 200

/** The days of spreadsheets from 2017 to 2032, and their times of day, where only the number is left. */
const momentNumber = /^(4[3-8]\d{3})?(?:0?(\.\d+))?$/
const firstDay = '1899-12-30'
const secondsOfDay = 24 * 60 * 60

/** Apps that keep no local time: whoever writes such a book lives by China's. */
const inUtc = /^20\d{2}-\d{2}-\d{2}[T ]\d{2}:\d{2}:\d{2}(\.\d{1,6})?\s?(Z|\+00:?00)$/
/** "2026-12-05 09:07:30 +0900" is when somebody has paid there. */
const elsewhere = /(?<=:\d{2}) [+-]\d{4}$/
const sinceEpoch = /^1[5-9]\d{8}(\d{3})?$/
const aheadOfUtc = 8 * 60 * 60 * 1000

export function spelledOut(text: string): string {
  const utc = inUtc.test(text) ? Date.parse(text) : sinceEpoch.test(text) ? Number(text.padEnd(13, '0')) : 0
  if (utc) return new Date(utc + aheadOfUtc).toISOString().slice(0, 19).replace('T', ' ')
  const [, day, part] = momentNumber.exec(text) ?? []
  if (!day && !part) return text.replace(elsewhere, '')
  const seconds = Math.min(Math.round(Number(part ?? 0) * secondsOfDay), secondsOfDay - 1)
  const time = part && new Date(seconds * 1000).toISOString().slice(11, 19)
  return [day && addDays(firstDay, Number(day)), time].filter(Boolean).join(' ')
}

const numbers = '一二三四五六七八九十'
/** "十二月" and "2026年九月" */
export const withMonthDigits = (text: string) =>
  text.replace(
    /(?<=^|年|[^\p{Script=Han}])(十?)([一二三四五六七八九十])(?=月份?(?!饼))/gu,
    (_, ten, number) => `${numbers.indexOf(number) + (ten ? 11 : 1)}`,
  )

export function toldIn(text: string, around: Around): Told {
  if (text.length > longestTold) return { day: '', time: '', rest: text }
  const { day, rest } = dayIn(text, around)
  const found = clock.exec(rest)
  const time = found ? timeOf(found) : ''
  const others = time && found ? rest.replace(found[0], ' ') : rest
  const named = (day || time || weekdayAlone.test(text)) && weekday.exec(others)?.[0]
  const last = !day && named ? dayOfWeekday(named, around) : ''
  return {
    day: day || (isBehindMonth(last, around) ? '' : last),
    time,
    rest: (named ? others.replace(weekday, ' ') : others)
      .replace(/\s+/g, ' ')
      // "余额宝-收益发放" of "余额宝-2026.12.31-收益发放"
      .replace(/(?<=\S[-－—]) [-－—](?=\p{L})/u, '')
      .replace(/^[\s,，、·•|｜丨]+(的(?=\p{Script=Han}{3}))?|[\s,，、·•]+$/gu, ''),
  }
}

/** "预计12月31日送达" and "已签收 12月24日 14:22" */
const ofParcel = /预计|预约送|签收|揽[收件]|快件|转运/

/** When somebody has paid: a later day is when a play begins or a car leaves. */
export function paidIn(text: string, around: Around): Told {
  const told = toldIn(text, around)
  return told.day > addDays(around.today, 1) || ofParcel.test(text) ? { ...told, day: '', time: '' } : told
}

/** The last day that has the weekday which a text names: of the last week, or with this number in its month. */
export function dayOfWeekday(text: string, { today, month }: Around, date?: number): string {
  const named = weekday.exec(text)?.[0] ?? ''
  const number = weekdayNames.findIndex((names) => names.test(named))
  const days = date
    ? Array.from({ length: 13 }, (_, ago) => addMonths(`${today.slice(0, 8)}01`, -ago).slice(0, 8))
        .map((first) => first + padTwoDigits(date))
        .filter((day) => isMoment(day) && day <= today && day > addDays(today, -366))
    : Array.from({ length: 7 }, (_, ago) => addDays(today, -ago))
  const isSuch = (day: string) => !date || !month || Number(day.slice(5, 7)) === month
  // Of "周二" the thin "二" may be lost.
  const isNamed = (day: string) => weekdayOf(day) === number || (number < 0 && named !== '' && Boolean(date))
  return days.find((day) => isNamed(day) && isSuch(day)) ?? ''
}

const weekdayOf = (day: string) => new Date(`${day}T00:00Z`).getUTCDay()
const hasWeekday = (day: string, name: string) => weekdayNames[weekdayOf(day)]?.test(name) === true

/** Of a line that is cut the day may be misread: it has another weekday than the one beside it. */
export function hasOtherWeekday(day: string, text: string): boolean {
  const [named] = /(周|星期)[一二三四五六日天]/.exec(text) ?? []
  return day !== '' && named !== undefined && !hasWeekday(day, named)
}

/** The month that stands above its days, such as "2026年12月" or "Dec 2026". */
export function monthOf(text: string, today: string): { year: number; month: number } | null {
  const found = monthForms.map((form) => form.exec(text.trim())?.groups).find(Boolean)
  if (!found) return null
  const month = found.name
    ? monthNames.indexOf(found.name.slice(0, 3).toLowerCase()) + 1
    : Number(found.month)
  const [thisYear = 0, thisMonth = 0] = today.split('-').map(Number)
  // In August the payments of "9月账单" go on.
  const isComing = month === (thisMonth % 12) + 1 && text.includes('账单')
  const latest = month > thisMonth ? thisYear - 1 : thisYear
  const year = Number(found.year) || (isComing ? latest + 1 : latest)
  return month >= 1 && month <= 12 ? { year, month } : null
}

function dayIn(text: string, around: Around): { day: string; rest: string } {
  const ago = daysAgo.findIndex((word) => word.test(text))
  for (const form of dayForms) {
    const found = form.exec(text)
    const day = found?.groups ? dayOf(found.groups, around, text.slice(found.index + found[0].length)) : ''
    if (found && day) return { day, rest: withoutWords(text.replace(found[0], ' ')) }
  }
  const day = ago < 0 ? '' : addDays(around.today, -ago)
  return { day: isBehindMonth(day, around) ? '' : day, rest: withoutWords(text) }
}

/** An older picture's "昨天" was another day: below "2026年11月" it is none of December. */
const isBehindMonth = (day: string, { year, month }: Around) =>
  year !== undefined && month !== undefined && day.slice(0, 7) > `${year}-${padTwoDigits(month)}`

const withoutWords = (text: string) => daysAgo.reduce((rest, word) => rest.replace(word, ' '), text)

/** Without a year it is the last such day, or the one before with the weekday behind it. */
function dayOf(parts: Record<string, string | undefined>, around: Around, behind: string): string {
  const [first, second] = around.isDayFirst ? [parts.second, parts.first] : [parts.first, parts.second]
  const named = parts.name && monthNames.indexOf(parts.name.slice(0, 3).toLowerCase()) + 1
  const month = Number(named || parts.month || first || around.month)
  if (!month) return ''
  const inYear = (year: number) =>
    `${year}-${padTwoDigits(month)}-${padTwoDigits(Number(parts.day || second))}`
  const thisYear = Number(around.today.slice(0, 4))
  const latest = inYear(thisYear) > around.today ? thisYear - 1 : thisYear
  const told = /^[\s(（,，]{0,2}((周|星期)[一二三四五六日天])/.exec(behind)?.[1] ?? ''
  const isBefore = told && !hasWeekday(inYear(latest), told) && hasWeekday(inYear(latest - 1), told)
  const last = isBefore ? latest - 1 : latest
  // Below "2027年1月" a list may go on into December.
  const isAhead = `${around.year}-${padTwoDigits(around.month ?? 0)}` > around.today.slice(0, 7)
  const isOfYearBefore =
    (isAhead || month - (around.month ?? month) > 6) && inYear(around.year ?? 0) > around.today
  const headed = around.year && (isOfYearBefore ? around.year - 1 : around.year)
  const day = inYear(Number(parts.year || (parts.short && `20${parts.short}`) || headed || last))
  return isMoment(day) ? day : ''
}

function timeOf([, before = '', hour, minute, second = '0', after = '']: RegExpExecArray): string {
  const isLate = /下午|晚上/.test(before) || /^p/i.test(after) || (before === '中午' && Number(hour) < 11)
  const isEarly = /上午|凌晨|早上/.test(before) || /^a/i.test(after)
  const hours = isLate || isEarly ? (Number(hour) % 12) + (isLate ? 12 : 0) : Number(hour)
  const parts = [hours, Number(minute), Number(second)]
  return parts.every((part, place) => part < (place ? 60 : 24)) ? parts.map(padTwoDigits).join(':') : ''
}

/** "7月10日-12日" of a hotel begins on the first of them, as "10-12号" does. */
export const firstDayOf = (text: string) =>
  text
    .replace(
      /^((?:20\d{2}[年./])?\d{1,2}[月./]\d{1,2}[日号]?)\s*[-~—–至到]+\s*(?:(?:20\d{2}[年./])?\d{1,2}[月./])?\d{1,2}[日号]?$/,
      '$1',
    )
    .replace(/^(\d{1,2})\s*[-~—–至到]+\s*\d{1,2}([日号])$/, '$1$2')
