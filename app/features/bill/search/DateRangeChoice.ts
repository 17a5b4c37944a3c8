import { addDays, parseLocalDateTime } from '../../../../shared/dates'
import { daysOfBookMonth } from '../../../../shared/months'
import { commonStore } from '../../../core/stores'

/** The days that are searched: a year, one of its months, or from one day to another. All when nothing is set. */
export interface DateRangeChoice {
  year?: number
  /** 1 to 12 */
  month?: number
  start?: string | undefined
  end?: string | undefined
}

const monthsAgo = (count: number): DateRangeChoice => {
  const now = new Date()
  const first = new Date(now.getFullYear(), now.getMonth() - count)
  return { year: first.getFullYear(), month: first.getMonth() + 1 }
}
const yearsAgo = (count: number): DateRangeChoice => ({ year: new Date().getFullYear() - count })

export const quickChoices = () => [{}, monthsAgo(0), monthsAgo(1), yearsAgo(0), yearsAgo(1)]

const isCustomRange = ({ start, end }: DateRangeChoice) => Boolean(start || end)

export function isSameChoice(one: DateRangeChoice, other: DateRangeChoice): boolean {
  return one.year === other.year && one.month === other.month && !isCustomRange(one) && !isCustomRange(other)
}

/** "本月", "3月", "去年" */
export function shortLabelOf(choice: DateRangeChoice): string {
  if (isCustomRange(choice)) return '自定义时间范围'
  const known = ['全部', '本月', '上月', '今年', '去年']
  const place = quickChoices().findIndex((quick) => isSameChoice(quick, choice))
  return known[place] ?? plainLabelOf(choice)
}

/** "本月（3月）", "去年（2025年）"; plain for those further back. */
export function longLabelOf(choice: DateRangeChoice): string {
  if (isCustomRange(choice)) return '自定义日期'
  const short = shortLabelOf(choice)
  const plain = choice.year ? plainLabelOf(choice) : short
  return short === plain ? plain : `${short}（${plain}）`
}

const plainLabelOf = ({ year, month }: DateRangeChoice) => (month ? `${month}月` : `${year}年`)

/**
 * The month that a day names. Its days are shown where the name alone wouldn't tell them: it is an older one, or the
 * book's months don't begin on the 1st.
 */
export function monthChoiceOf(day: string): DateRangeChoice {
  const { startDay } = commonStore()
  const date = parseLocalDateTime(day) ?? new Date()
  const choice = { year: date.getFullYear(), month: date.getMonth() + 1 }
  const isRecent = [monthsAgo(0), monthsAgo(1)].some((recent) => isSameChoice(recent, choice))
  if (isRecent && startDay === 1) return choice
  const { from, until } = daysOfBookMonth(choice, startDay)
  return { start: from, end: addDays(until, -1) }
}
