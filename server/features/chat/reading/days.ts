import { addDays, addMonths, daysInMonth, padTwoDigits } from '../../../../shared/dates'
import { numberOf } from './figures'

interface Way {
  pattern: string
  /** Gets what stands in the brackets of the pattern. None where there is no such day. */
  dayOf(today: string, ...parts: string[]): string | null
  /** People also name it long before it comes. */
  isFeast?: boolean
}

const number = '(\\d{1,2}|[一二两三四五六七八九十]{1,3})'
const hours = '(?:(?:早上|上午|中午|下午|晚上|夜里)(?![茶餐饭]))?'
const ago = (count: number) => (today: string) => addDays(today, -count)
const thatDay = '(?:那天|当天|那晚|当晚)?'
/** Its eve is told by the feast too. */
const feast = (names: string, month: number, date: number): Way => ({
  pattern: `(?:${names})(?:(的?前(?:一[天晚夜]|[夜夕]))|${thatDay})`,
  dayOf: (today, eve) =>
    eve ? dayBefore(lastDate(addDays(today, 1), month, date)) : lastDate(today, month, date),
  isFeast: true,
})
const lunarFeast = (names: string, month: number, date: number): Way => ({
  pattern: `(?:${names})(?:(的?前(?:一[天晚夜]|[夜夕]))|${thatDay})`,
  dayOf: (today, eve) => (eve ? lastLunarEve(today, month, date) : lastLunarDate(today, month, date)),
  isFeast: true,
})

const lunarDate = '(?:初|十|二十|廿)?[一二三四五六七八九十]'

/** How people name a day, and which one they mean. The first line that fits counts. */
const ways: Way[] = [
  { pattern: `大前[天日]${hours}`, dayOf: ago(3) },
  { pattern: `前(?:儿个?|[天日晚])${hours}`, dayOf: ago(2) },
  { pattern: `(?:昨(?:儿个?|个儿?|[天日晚夜早])|[寻琴]日)${hours}`, dayOf: ago(1) },
  { pattern: `今(?:儿个?|个儿?|[天日晚早朝])${hours}`, dayOf: ago(0) },
  // Behind other days it names today.
  { pattern: '刚[才刚](?!那|的|说|记)', dayOf: ago(0) },
  { pattern: `${number}天(?:之?前|以前)`, dayOf: (today, count) => addDays(today, -whole(count)) },
  { pattern: '((?:上个?)*)(?:这个?|本)?(?<!下个?)(?:周|星期|礼拜)([一二三四五六日天])', dayOf: lastWeekday },
  { pattern: '(上个?|这个?|本)?周末', dayOf: lastWeekend },
  {
    pattern: `(去年|今年|20\\d\\d[年./-])?${number}(?:月|[/-](?=\\d))${number}(?:[日号]|(?![\\d.元块/-]))`,
    dayOf: (today, year, month, date) => lastDate(today, whole(month), whole(date), year),
  },
  {
    // "11.14" may cost that much, unless the line goes on with a price.
    pattern: '(?<=^|[\\n，])(\\d{1,2})\\.(\\d{1,2})(?=[\\n，]|\\s+[^\\d\\s].*\\d)',
    dayOf: (today, month, date) => lastDate(today, Number(month), Number(date)),
  },
  {
    pattern: `(?<![排座\\d])(上个?月|这个?月|本月)?${number}[日号](?![楼线院店门床桌]|[车机](?!票)|房(?![租贷])|电池|[汽柴]油)`,
    dayOf: (today, month = '', date) => dayOfMonth(today, month.startsWith('上'), whole(date)),
  },
  {
    pattern: '(上个?月|这个?月|本月)的?(?:底|末|最后一天)',
    dayOf: (today, month = '') => endOfMonth(today, month.startsWith('上')),
  },
  {
    pattern:
      '(?<![\\d一二三四五六七八九十正腊])(上个?|这个?|本)?月(?:初(?![一二三四五六七八九十])|的?第一天)',
    dayOf: (today, month = '') => dayOfMonth(today, month.startsWith('上'), 1),
  },
  feast('双11|双十一', 11, 11),
  feast('双12|双十二', 12, 12),
  feast('国庆节?', 10, 1),
  feast('元旦节?', 1, 1),
  feast('圣诞节?', 12, 25),
  feast('平安夜', 12, 24),
  feast('跨年夜', 12, 31),
  feast('万圣节?', 10, 31),
  feast('情人节', 2, 14),
  feast('劳动节|五一', 5, 1),
  feast('儿童节|六一', 6, 1),
  lunarFeast('中秋节?', 8, 15),
  lunarFeast('端午节?', 5, 5),
  lunarFeast('七夕节?', 7, 7),
  lunarFeast('元宵节?', 1, 15),
  {
    pattern: `(?:除夕夜?|年三十|大年夜)${thatDay}`,
    dayOf: (today) => lastLunarEve(today, 1, 1),
    isFeast: true,
  },
  {
    pattern: `(?:(大年|正月)?(初[一二三四五六七八九十])|(正|腊)月(${lunarDate}))`,
    dayOf: (today, _year, early, month, date) =>
      lastLunarDate(today, month === '腊' ? 12 : 1, whole((early ?? date)?.replace('初', ''))),
    isFeast: true,
  },
]
const patterns = ways.map(({ pattern, ...way }) => ({ pattern: new RegExp(pattern, 'y'), ...way }))

/** A day that a text names. */
export interface NamedDay {
  from: number
  to: number
  day: string
  /** Said by its name alone, which may also be that of the next one. */
  isFeast: boolean
}

export function namedDays(text: string, today: string): NamedDay[] {
  const days: NamedDay[] = []
  for (let place = 0; place < text.length; ) {
    const found = dayAt(text, place, today)
    if (found) days.push({ from: place, to: place + found.length, day: found.day, isFeast: found.isFeast })
    place += found?.length || 1
  }
  return days
}

const halfYear = 182

/** What is bought for a feast that is nearer than the last one is paid today, as "中秋月饼" a week before. */
export const paidOn = ({ day, isFeast }: Pick<NamedDay, 'day' | 'isFeast'>, today: string): string =>
  isFeast && day < addDays(today, -halfYear) ? today : day

/** The day that is named at this place of a text. */
export function dayAt(
  text: string,
  place: number,
  today: string,
): (Pick<NamedDay, 'day' | 'isFeast'> & { length: number }) | null {
  for (const { pattern, dayOf, isFeast = false } of patterns) {
    pattern.lastIndex = place
    const [said, ...parts] = pattern.exec(text) ?? []
    const day = said && dayOf(today, ...parts)
    if (day) return { length: said.length, day, isFeast: isFeast && !/[天晚]$/.test(said) }
  }
  return null
}

const whole = (numeral = '') => numberOf(numeral) ?? 0

/** "上周二" is that of the last week, "周二" the last one up to today. */
function lastWeekday(today: string, weeksAgo: string, weekday = ''): string {
  const wanted = '一二三四五六日'.indexOf(weekday.replace('天', '日'))
  const now = (new Date(today).getUTCDay() + 6) % 7
  const weeks = weeksAgo.replaceAll('个', '').length || (wanted > now ? 1 : 0)
  return addDays(today, wanted - now - 7 * weeks)
}

/** Its Saturday, or today if that is Sunday. */
function lastWeekend(today: string, which = ''): string {
  const now = (new Date(today).getUTCDay() + 6) % 7
  if (which.startsWith('上')) return addDays(today, -now - 2)
  return now > 4 ? today : addDays(today, -now - 2)
}

const lunarCalendar = new Intl.DateTimeFormat('en-u-ca-chinese', {
  timeZone: 'UTC',
  month: 'numeric',
  day: 'numeric',
})
/** The new moon of this New Year comes minutes before midnight: some calendars have both on the next day. */
const lateNewYears = ['2027-02-06'].filter(
  (first) => lunarCalendar.format(new Date(first)) !== lunarCalendar.format(new Date('2026-02-17')),
)
/** By today and the date there. To look all of them up takes no longer than one. */
const lunarDays = new Map<string, Map<string, string>>()
const mostTodays = 10

function lunarDaysUpTo(today: string): Map<string, string> {
  const days = lunarDays.get(today) ?? lastLunarDays(today)
  if (lunarDays.size > mostTodays) lunarDays.clear()
  lunarDays.set(today, days)
  return days
}

/** The last such day of the traditional calendar up to today. */
const lastLunarDate = (today: string, month: number, date: number) =>
  lunarDaysUpTo(today).get(`${month}-${date}`) ?? null

/** Of the day before such a one, which may be today. */
const lastLunarEve = (today: string, month: number, date: number) =>
  lunarDaysUpTo(today).get(tomorrow) === `${month}-${date}`
    ? today
    : dayBefore(lastLunarDate(today, month, date))

/** Under it stands the date of the next day there, and no day. */
const tomorrow = 'tomorrow'

/** After 385 days each of them has come again. */
function lastLunarDays(today: string): Map<string, string> {
  const days = new Map([[tomorrow, lunarDateOf(addDays(today, 1))]])
  for (let ago = 384; ago >= 0; ago -= 1) {
    const day = addDays(today, -ago)
    days.set(lunarDateOf(day), day)
  }
  return days
}

/** As "8-15". */
function lunarDateOf(day: string): string {
  const late = lateNewYears.some((first) => first <= day && day < addDays(first, 29))
  const parts = lunarCalendar.formatToParts(new Date(late ? addDays(day, 1) : day))
  const partOf = (type: string) => parts.find((part) => part.type === type)?.value
  return `${partOf('month')}-${partOf('day')}`
}

const dayBefore = (day: string | null) => day && addDays(day, -1)

function lastDate(today: string, month: number, date: number, year = ''): string | null {
  const thisYear = Number(today.slice(0, 4))
  const asked = year.startsWith('20') ? Number.parseInt(year, 10) : thisYear - Number(year === '去年')
  if (date < 1 || month < 1 || month > 12 || date > daysInMonth(asked, month)) return null
  const rest = `-${padTwoDigits(month)}-${padTwoDigits(date)}`
  return !year && `${asked}${rest}` > today ? `${asked - 1}${rest}` : `${asked}${rest}`
}

/** Of this month it is today at the latest. */
const endOfMonth = (today: string, isLastMonth: boolean) =>
  isLastMonth ? addDays(`${today.slice(0, 8)}01`, -1) : today

/** "25号" is the last one up to today. */
function dayOfMonth(today: string, isLastMonth: boolean, date: number): string | null {
  const first = `${today.slice(0, 8)}01`
  for (let ago = Number(isLastMonth || date > Number(today.slice(8))); ago < 3; ago += 1) {
    const month = addMonths(first, -ago)
    if (date <= daysInMonth(Number(month.slice(0, 4)), Number(month.slice(5, 7))))
      return date > 0 ? addDays(month, date - 1) : null
  }
  return null
}
