import { anyDay, monthAndWeekday, monthOf, type Told, toldIn, weekday, weekdayAlone } from './moments'
import { moneyAtEnd } from './money'
import { accountAlone, period, withoutNotes } from './payments'

/** "餐饮(3笔) 188.00" */
const categoryWithSum = /^\p{L}{1,8}\s?[(（]?共?\d{1,3}笔[)）]?(?=\s?[-¥￥]?[\d,，.]+$)/u

/** The heads among all lines of a list, such as "11月28日 周六" of "11月28日 周六 支出 126.80". */
export function headsIn(lines: string[]): string[] {
  const paid = lines.map((line) => moneyAtEnd(withoutNotes(line))?.before ?? '')
  return lines.map((line, index) => {
    const text = withoutNotes(line)
    const [category] = categoryWithSum.exec(text) ?? []
    if (category) return category
    const isHead =
      isDayAlone(line) || period.test(line) || accountAlone.test(text) || monthOf(text, anyDay.today)
    if (isHead) return line
    return isAmongDays(paid, index) ? '' : headOfDay(line, lines[index + 1])
  })
}

/** Between "28 周三 瑞幸咖啡 -12.90" and "9 周五 书店 -79.00" also "12 周一 消费 -260.00" is paid. */
function isAmongDays(paid: string[], index: number): boolean {
  const next = paid.slice(index + 1).find(Boolean) ?? paid.slice(0, index).findLast(Boolean)
  const [own, other] = [paid[index], next].map((text) => toldIn(text ?? '', anyDay))
  // "03/05 周五 -180.00 +0.00" has no name.
  const isNamed = (told?: Told) => told !== undefined && told.day !== '' && /\p{L}/u.test(told.rest)
  return isNamed(own) && isNamed(other) && other?.day !== own?.day
}

function isDayAlone(line: string): boolean {
  const { day, time, rest } = toldIn(line, anyDay)
  return day !== '' && !time && !rest && !/^\d{1,2}\.\d{2}$/.test(line)
}

/** "11月28日 周六" of "11月28日 周六 消费126.80", or of "11月28日 周六 +10.00 -126.80". */
function withoutSums(text: string): string {
  const sum = moneyAtEnd(text)
  return sum ? withoutSums(sum.before.replace(/\s?(消费|花费|花了|用了|付款)$/, '')) : text
}

function headOfDay(line: string, next = ''): string {
  const text = withoutNotes(line)
  const sum = moneyAtEnd(text)
  const head = withoutSums(text)
  if (monthAndWeekday.test(head)) return head
  const { day, time, rest } = toldIn(head, anyDay)
  if (!day || time || rest) return ''
  const below = moneyAtEnd(withoutNotes(next))?.before ?? ''
  // Where each payment has its own day before it, none is the head of another.
  const isOther = ![day, ''].includes(toldIn(below, anyDay).day)
  const isAbove = sum ? !isOther && /[\p{L}\d].*\p{L}|\p{L}.*\d/u.test(below) : text !== line
  return isAbove || (weekday.test(head) && !weekdayAlone.test(head)) ? head : ''
}
