import { headsIn } from './dayHeads'
import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
import { namesNothing } from './names'
import { orderState, paidInAll, wayOfPaying, withoutNotes } from './payments'
import { hasAmount, sizeOf, type Word } from './screenWords'

export const textOf = (line: Word[]) => line.flatMap(({ text }) => (text === unread ? [] : [text])).join(' ')

/**
 * Text that the picture's edge or a bar has cut through. It ends the lines of a payment that goes on below, and what stands
 * above the first one where that was cut, and begins the lines of one whose name a bar hides.
 */
export const unread = '…'

/** How exactly boxes are found. */
export const slack = 6

/** A line of a list, and what it tells by itself. */
export interface Line {
  words: Word[]
  text: string
  top: number
  bottom: number
  /** Above it, to whatever stands higher. */
  gap: number
  isPaid: boolean
  /** Below it stand the payments of a day or a month. */
  isHead: boolean
  /** In a conversation it stands above. */
  isMoment: boolean
}

export function linesIn(all: Word[][], areOrders: boolean): Line[] {
  const texts = all.map(textOf)
  const found = headsIn(texts)
  // Where each amount stands behind a day, none is its sum.
  const areSums = texts.some((text, place) => hasAmount(text) && !found[place])
  const heads = areSums ? found : texts.map(() => '')
  let lowest = 0
  const lines = all.map((words, place) => {
    const whole = texts[place] ?? ''
    const isNamed = words.some(({ text }) => text === unread)
    const head = isNamed ? '' : (heads[place] ?? '')
    // The sum of a day isn't paid once more.
    const text = head && moneyAtEnd(withoutNotes(whole)) ? head : whole
    const top = Math.min(...words.map((word) => word.top))
    const bottom = Math.max(...words.map((word) => word.bottom))
    const gap = place === 0 ? 0 : top - lowest
    lowest = Math.max(lowest, bottom)
    const isPaid = areOrders ? paidInAll.test(text) : hasAmount(text)
    const { day, time, rest } = toldIn(whole.replace(orderState, ''), { today: '2024-12-31' })
    const isMoment = day !== '' && time !== '' && !rest
    return { words, text, top, bottom, gap, isPaid: isPaid && !head, isHead: head !== '', isMoment }
  })
  return withBookingDays(lines)
}

const bookedOn = /^((下单|[订购出]票|预[订定]|购买|创建|支付|付款|交易|消费)(日期|时间)|日期)[:：\s]*(?=\d)/

/** Below "订票日期：2026-12-31" may stand all that was booked then; elsewhere it belongs to the payment above or around it. */
function withBookingDays(lines: Line[]): Line[] {
  const dayIn = ({ text }: Line) => {
    const { day, time, rest } = toldIn(text.replace(bookedOn, ''), anyDay)
    return bookedOn.test(text) && day && !time && !rest ? text.replace(bookedOn, '') : ''
  }
  const isPaid = lines.map((line) => line.isPaid)
  /** It stands as far from what is above it as anything around it does. */
  const isApart = (place: number) => {
    const [before, next] = [isPaid.lastIndexOf(true, place), isPaid.indexOf(true, place)]
    const around = lines.slice(before < 0 ? place + 1 : before + 1, next + 1)
    return next > 0 && around.every(({ gap }) => gap < (lines[place]?.gap ?? 0) * 1.25)
  }
  const days = lines.flatMap((line, place) => (dayIn(line) ? [place] : []))
  return days.length > 0 && days.every(isApart)
    ? lines.map((line, place) => (days.includes(place) ? { ...line, text: dayIn(line), isHead: true } : line))
    : lines
}

/** A small "消费" in a frame may stand before it. */
export const nameSize = ({ words }: Line): number =>
  Math.max(
    0,
    ...words
      .filter(
        ({ text }) =>
          /^(\P{N}*|\d{1,2}\P{N}?)\p{L}{2}/u.test(text) && !moneyAtEnd(text) && !wayOfPaying.test(text),
      )
      .filter(({ text }) => !namesNothing(toldIn(text, { today: '2024-12-31' }).rest))
      .map(sizeOf),
  )

export const hasTime = ({ text }: Line) => toldIn(text, anyDay).time !== ''
export const hasName = ({ text }: Line) => /\p{L}/u.test(moneyAtEnd(text)?.before ?? text)
export const isHalf = ({ words }: Line) => words.some(({ text, isCut }) => text === unread && !isCut)

/** "11.21 买菜 45" or "11.22 橙子5斤28" of somebody's own notes, or "2 2026/11/2 房租 3200 小美" of a spreadsheet. */
export const written =
  /^(?:\d{1,3}\s+)?((?:20\d{2}[./-])?\d{1,2}[./-]\d{1,2}|(?:\d{1,2}月)?\d{1,2}[日号](?![线楼院店桌]))\s*(?!(?:周|星期).\s*[-+¥￥]?\d)(\p{L}\D*?(?:\d{1,3}(?![元块点折])\p{Script=Han}\D*?){0,2})\s*(\d{1,7}(?:\.\d{1,2})?)元?(?:\s+\p{L}{1,9})?$/u
