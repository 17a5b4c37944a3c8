import { padTwoDigits } from '../../../../shared/dates'
import { isMoment } from '../../../core/dateQueries'
import { largestAmount } from '../../../core/largestAmount'

const day = /^(\d{4})[-/.年](\d{1,2})[-/.月](\d{1,2})日?/
const weekday = /^\s*(星期|周)[一二三四五六日天]/
const clock = /^[\sT]*(上午|下午)?\s*(\d{1,2}):(\d{1,2})(?::(\d{1,2})(?:\.\d+)?)?\s*([AP]M)?$/i

/** "2026-12-05 09:07:30" of a day, which may have its time of day in another cell. */
export function momentOf(text: string, time = ''): string | null {
  const date = day.exec(text)
  if (!date) return null
  const rest = text.slice(date[0].length).replace(weekday, '').trim() || time
  const found = clock.exec(rest)
  if (rest && !found) return null
  const [, before, hour = '0', minute = '0', second = '0', after] = found ?? []
  const half = (before ?? after ?? '').toUpperCase()
  const isLate = half === '下午' || half === 'PM'
  const hours = half ? (Number(hour) % 12) + (isLate ? 12 : 0) : Number(hour)
  const two = (part: string | number | undefined) => padTwoDigits(Number(part))
  const moment = `${date[1]}-${two(date[2])}-${two(date[3])} ${two(hours)}:${two(minute)}:${two(second)}`
  return isMoment(moment) ? moment : null
}

interface Money {
  cents: number
  isNegative: boolean
  /** "$" or "¥", where it stands there. */
  sign: string
}

export function moneyOf(text: string): Money | null {
  const match = /^([+\-−]?)([^\d\s.,+\-−]{0,3})([+\-−]?)(\d+|\d{1,3}(?:,\d{3})+)(\.\d+)?元?$/.exec(
    text.replace(/\s/g, ''),
  )
  if (!match) return null
  const [, first, sign = '', second, whole = '', part = ''] = match
  const cents = Math.round(Number(whole.replaceAll(',', '') + part) * 100)
  return cents <= largestAmount ? { cents, isNegative: /[-−]/.test(`${first}${second}`), sign } : null
}
