import { addDays } from '../../../../shared/dates'
import type { Around } from '../moments'

const lunar = new Intl.DateTimeFormat('zh-u-ca-chinese', { month: 'long', day: 'numeric', timeZone: 'UTC' })

/** "八月二十" may be one of either calendar. */
const written =
  /^(?:农历)?(?:大年(?=初|三十)|([正冬腊]月|[二三四五六七八九十]{1,2}月(?=[初廿]|十五$)))(初|二十|三十|[十廿])([一二三四五六七八九十])?$/
const tens: Record<string, number> = { 初: 0, 十: 10, 二十: 20, 廿: 20, 三十: 30 }
const digits = ' 一二三四五六七八九十'

/** Lunar months have 29 days or 30, and some years 13 of them. */
const longestYear = 385

let known = { last: '', days: new Map<string, string>() }

/** By their names: "正月2日". */
function daysUntil(last: string): Map<string, string> {
  if (known.last === last) return known.days
  const days = new Map<string, string>()
  for (let ago = longestYear; ago >= 0; ago -= 1) {
    const day = addDays(last, -ago)
    days.set(lunar.format(new Date(`${day}T00:00Z`)), day)
  }
  known = { last, days }
  return days
}

/** People write down in whose house a feast was "正月初二": the last such day, or that of the list's year. */
export function withoutLunarDay(text: string, { today, year }: Around): string {
  const [, month, ten = '', digit = ' '] = written.exec(text) ?? []
  if (!ten) return text
  const isEve = !month && ten === '三十'
  const number = (tens[ten] ?? 0) + digits.indexOf(digit)
  const last = year && `${year}-12-31` < today ? `${year}-12-31` : today
  const days = daysUntil(last)
  const name = `${month ?? (isEve ? '腊月' : '正月')}${number}日`.replace('冬月', '十一月')
  // Some years have no thirtieth of their last month.
  return days.get(name) ?? (isEve ? days.get('腊月29日') : undefined) ?? text
}
