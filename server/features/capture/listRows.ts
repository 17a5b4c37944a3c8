import { headsIn } from './dayHeads'
import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
import { namesKind, namesNothing, tells } from './names'
import { frame, isSum, neverPaid, orderState, paidInAll, wayOfPaying, withoutNotes } from './payments'
import { hasAmount, heightOf, median, sizeOf, type Word } from './screenWords'

export const textOf = (line: Word[]) => line.flatMap(({ text }) => (text === unread ? [] : [text])).join(' ')

/**
 * Text that the picture's edge or a bar has cut through. It ends the lines of a payment that goes on below, and what stands
 * above the first one where that was cut, and begins the lines of one whose name a bar hides.
 */
export const unread = '…'

/** "11.21 买菜 45" of somebody's own notes, or "2 2026/11/2 房租 3200 小美" of a spreadsheet. */
export const written =
  /^(?:\d{1,3}\s+)?((?:20\d{2}[./-])?\d{1,2}[./-]\d{1,2}|(?:\d{1,2}月)?\d{1,2}[日号](?![线楼院店桌]))\s*(?!(?:周|星期).\s*[-+¥￥]?\d)(\p{L}[^\d]*?)\s*(\d{1,7}(?:\.\d{1,2})?)元?(?:\s+\p{L}{1,9})?$/u

/** What the lower half of "-500.00" or "¥12.20" is read as. */
const halfAmount = /^(?=.*[-+¥￥.])(?!.*\d\.\d\d$)[-+]?\s?[¥￥]?\s?[\dA-Zα][\dA-Zα.,\s]{2,}$/

/** How exactly boxes are found. */
const slack = 6

interface Line {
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

/** What stands above a list, each of its payments and of its heads, and what stands below. */
export function rowsIn(all: Word[][], areOrders: boolean): string[][] {
  const lines = linesIn(all, areOrders)
  const paid = lines.flatMap(({ isPaid }, place) => (isPaid ? [place] : []))
  const [first, last] = [paid[0], paid.at(-1)]
  if (first === undefined || last === undefined) return [lines.map(({ text }) => text)]
  const ends = paid.map((place, index) => ownEnd(lines, place, paid[index + 1]))
  // Below each amount stands its own day, perhaps below a picture.
  const haveDays =
    !lines.slice(0, first).some(({ isHead }) => isHead) &&
    ends.every((end) => end > 0) &&
    (ends.length === 1 || ends.some((end) => (lines[end]?.gap ?? 0) < (lines[end + 1]?.gap ?? 0) * 0.9))
  const found = paid.slice(1).map((end, index) => {
    const from = haveDays ? (ends[index] ?? 0) : (paid[index] ?? 0)
    return beginningOf(lines, from + 1, end, areOrders)
  })
  const between = areOrders ? found : withoutOtherHeads(found, lines, paid)
  const gaps = between.map(({ start }) => lines[start]?.gap ?? 0)
  const inner = between.map(({ head, start }, index) => {
    const own = [
      ...lines.slice((paid[index] ?? 0) + 1, head),
      ...lines.slice(start + 1, (paid[index + 1] ?? 0) + 1),
    ]
    return Math.max(0, ...own.map(({ gap }) => gap))
  })
  const least = gaps.length > 0 ? (median(gaps) + median(inner)) / 2 : median(all.flat().map(heightOf))
  const isApart = ({ gap }: Line) => gap > least
  // Above the first one stand titles and filters: it reaches as high above its amount as others.
  const heights = between.map(
    ({ start }, index) => amountEnd(lines[paid[index + 1] ?? 0]) - (lines[start]?.top ?? 0),
  )
  const highest = amountEnd(lines[first]) - (areOrders ? Math.max(...heights) : median(heights)) - slack
  // Where gaps are alike, they don't tell it.
  const areAlike = median(inner) > median(gaps) * 0.8
  const above = areOrders || areAlike ? 0 : lines.slice(0, first + 1).findLastIndex(isApart)
  // Of two moments around the only payment the nearer one is its own, and the other that of one which is cut.
  const told = lines.slice(0, first).findLastIndex(hasTime)
  const isOfOther =
    paid.length === 1 &&
    told >= 0 &&
    lines
      .slice(first + 1, first + 3)
      .some((line) => hasTime(line) && line.gap < (lines[told + 1]?.gap ?? 0) / 2)
  const usual = Math.min(
    Math.max(
      above,
      heights.length > 0 ? lines.findIndex(({ top }) => top >= highest) : 0,
      isOfOther ? told + 1 : 0,
      lines.slice(0, first).findLastIndex(({ text }) => frame.test(text)) + 1,
    ),
    first,
  )
  // Only the first one may have its name above its day and amount.
  const [named, own] = [lines[usual - 1], lines[usual]]
  // A title begins elsewhere.
  const isAmongNames = lines
    .slice(first + 1)
    .some(({ words }) => words.some(({ left }) => Math.abs(left - (named?.words[0]?.left ?? 0)) < slack))
  const isNamedAbove =
    named &&
    own &&
    isAmongNames &&
    !named.isHead &&
    !isApart(own) &&
    !lines
      .slice(usual, first + 1)
      .some((line) => isHalf(line) || (hasName(line) && nameSize(named) < nameSize(line) * 1.1))
  const isToldAbove =
    named &&
    own &&
    isAmongNames &&
    !isApart(own) &&
    hasTime(named) &&
    !lines.slice(usual, between[0]?.head ?? last + 2).some(hasTime)
  const begin = isNamedAbove || isToldAbove ? usual - 1 : usual
  const lowest = haveDays ? (ends.at(-1) ?? last) : last
  // Below the only payment of a day may stand the next one.
  const haveHeads =
    paid.length === 1 &&
    lines.slice(0, first).some(({ isHead, text }) => isHead && toldIn(withoutNotes(text), anyDay).day)
  const below = lines.findIndex(
    (line, place) => place > lowest && (isApart(line) || (haveHeads && line.isHead)),
  )
  const end = areOrders ? lowest + 1 : below < 0 ? lines.length : below
  const rows = [begin, ...between.map(({ start }) => start)].map((start, index) => ({
    amount: (paid[index] ?? 0) - start,
    lines: lines.slice(start, between[index]?.head ?? end),
  }))
  const title = titleIn(rows)
  const blocks = rows.flatMap(({ lines: own }, index) => {
    const name = own.find((line) => title > 0 && nameSize(line) > title * 0.93)
    const next = between[index]
    return [
      name ? [name, ...own.filter((line) => line !== name)] : own,
      next ? lines.slice(next.head, next.start) : [],
    ]
  })
  const inRows = lines.slice(begin, end).flatMap(({ isHead, words }) => (isHead ? [] : words))
  const isBelow = (edge: 'left' | 'right') => (word: Word) =>
    inRows.filter((other) => Math.abs(other[edge] - word[edge]) < slack).length > paid.length / 2
  const rest = lines.slice(end).flatMap(({ words }) => words)
  // The next day, and what an app has at the bottom of the screen, begin elsewhere. Of a payment only the amount may show.
  const amounts = paid.flatMap((place) => lines[place]?.words.filter(({ text }) => hasAmount(text)) ?? [])
  const widest = Math.max(...amounts.map(({ left, right }) => right - left))
  const endsAsAmounts = (word: Word) => amounts.some(({ right }) => Math.abs(right - word.right) < slack)
  const isAmount = (word: Word) =>
    word.isCut === true && isBelow('right')(word) && word.right - word.left < widest * 1.6
  // Of its name the first letters may show least.
  const isName = (word: Word) =>
    word.isCut === true &&
    inRows.filter(({ left }) => left < word.left + slack && left > word.left - 6 * slack).length >
      paid.length / 2
  // A bar may hide its amount, and show its name as it is.
  const names = median(lines.slice(begin, end).map(nameSize).filter(Boolean))
  // Brackets are as wide as they like.
  const isAsHigh = ({ left, letters }: Word) => {
    const above = inRows.flatMap((word) => (Math.abs(word.left - left) < slack ? (word.letters ?? []) : []))
    return letters !== undefined && Math.abs(letters / median(above) - 1) < 0.07
  }
  const isNext = (line: Line) =>
    paid.length > 1 &&
    !isSum.test(line.text) &&
    line.words.some(
      (word) =>
        (Math.abs(nameSize(line) / names - 1) < 0.07 || (!line.isHead && isAsHigh(word))) &&
        isBelow('left')(word) &&
        tells(word.text) &&
        amounts.every((amount) => amount.left > word.left + slack),
    )
  const goesOn =
    lines.slice(end, end + 1).some(isNext) ||
    rest.some(isAmount) ||
    rest.some(isName) ||
    (rest.some(({ isCut }) => isCut) && rest.some(isBelow('left')))
  const texts = [lines.slice(0, begin), ...blocks, lines.slice(end)].map((block) =>
    block.flatMap(({ text }) => text || []),
  )
  // Where the sum of a last order is hidden, the price of one piece isn't that of several.
  const isPriced = areOrders && texts.at(-1)?.some((text) => /(^|\s)[x×]\s?([2-9]|\d{2,})$/i.test(text))
  if (isPriced) texts.push(texts.pop()?.map((text) => moneyAtEnd(text)?.before ?? text) ?? [])
  if (goesOn || isPriced) texts.at(-1)?.push(unread)
  // The edge or a bar may have left the lower part of one more payment, between which and the first one at most a day stands.
  const before = lines.slice(0, begin)
  const isRest = ({ text, words }: Line) =>
    toldIn(text, { today: '2024-12-31' }).day !== '' ||
    words.every((word) => word.isCut || isBelow('left')(word) || endsAsAmounts(word))
  const half = before.findLastIndex(({ words }) =>
    words.some((word) => halfAmount.test(word.text) && endsAsAmounts(word)),
  )
  const isCutAbove = half >= 0 || before[0]?.words.some(isAmount)
  if (isCutAbove && before.slice(half + 1).every(isRest)) texts[0]?.push(unread)
  const beside = lines.slice(begin, first + 1)
  const isHidden =
    beside.some(isHalf) && beside.every(({ text }) => namesKind(moneyAtEnd(text)?.before ?? text))
  if (isHidden) texts[1]?.unshift(unread)
  return texts.filter((block) => block.length > 0)
}

function linesIn(all: Word[][], areOrders: boolean): Line[] {
  const texts = all.map(textOf)
  const found = headsIn(texts)
  // Where each amount stands behind a day, none is its sum.
  const areSums = texts.some((text, place) => hasAmount(text) && !found[place])
  const heads = areSums ? found : texts.map(() => '')
  let lowest = 0
  return all.map((words, place) => {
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
}

/** Where the only day below an amount stands. */
function ownEnd(lines: Line[], paid: number, next = lines.length): number {
  const days = lines.slice(paid + 1, next).flatMap(({ isHead }, place) => (isHead ? [paid + 1 + place] : []))
  return days.length === 1 ? (days[0] ?? 0) : 0
}

/** Between two amounts the next payment begins below the widest gap, and below the head of its day. */
function beginningOf(lines: Line[], from: number, end: number, areOrders: boolean) {
  const between = lines.slice(from, end + 1)
  const widest = Math.max(...between.map(({ gap }) => gap))
  const head = between.findIndex(({ isHead, gap }) => isHead && gap > widest / 2)
  const moments = placesOf(between, ({ isMoment, gap }) => isMoment && gap > widest * 0.8)
  if (head < 0 && moments[0] !== undefined)
    return { head: from + moments[0], start: from + belowClosed(between, moments) }
  // An order ends with what was paid for it, below the picture of what was bought.
  if (head < 0 && areOrders) {
    // Below a picture may stand what was paid, or would have been.
    const [{ gap: usual = 0, words: [shop] = [] } = {}] = between
    const isShop = ({ gap, words: [name] }: Line) =>
      gap > usual * 0.8 && Math.abs((name?.left ?? 0) - (shop?.left ?? 0)) < slack
    return { head: from, start: from + belowClosed(between, placesOf(between.slice(0, -1), isShop)) }
  }
  const others = between.slice(head + 1)
  const widestOther = Math.max(widest / 2, ...others.map(({ gap }) => gap))
  // Right below a head gaps may tell nothing.
  const [own = 0, ...more] = placesOf(others, ({ gap }) => gap >= widestOther * 0.95)
  const first = from + head + 1
  return { head: first + (head < 0 ? own : -1), start: first + belowClosed(others, [own, ...more]) }
}

const placesOf = (lines: Line[], isOne: (line: Line) => boolean) =>
  lines.flatMap((line, place) => (isOne(line) ? [place] : []))

/** What was cancelled may have no amount: the next payment begins below it. */
function belowClosed(lines: Line[], starts: number[]): number {
  const [first = 0] = starts
  const isClosed = (from: number, to: number) =>
    lines.slice(from, to).some(({ text }) => neverPaid.test(text))
  // Where gaps are alike, they don't tell where that ends.
  const areApart = starts.length * 2 <= lines.length
  return (areApart && starts.findLast((start, index) => isClosed(starts[index - 1] ?? start, start))) || first
}

/** What stands higher above an amount than others have anything is the head of a part, such as "已入账交易". */
function withoutOtherHeads(rows: { head: number; start: number }[], lines: Line[], paid: number[]) {
  // A name of two lines reaches lower.
  const tops = paid.slice(1).map((amount) => lines[amount]?.top ?? 0)
  const usual = median(rows.map(({ start }, index) => (tops[index] ?? 0) - (lines[start]?.top ?? 0)))
  return rows.map(({ head, start }, index) => {
    const highest = (tops[index] ?? 0) - usual - slack
    const own = lines.findIndex(({ bottom }, place) => place >= start && bottom > highest)
    // Above a picture a name stands higher than others.
    const isNamed = lines.slice(own, (paid[index + 1] ?? 0) + 1).some(hasName)
    return { head, start: isNamed ? own : start }
  })
}

/** Where an amount ends. A name that stands a little lower may be on its line, or on the next one. */
function amountEnd(line?: Line): number {
  const amount = line?.words.findLast(({ text }) => hasAmount(text))
  return amount?.bottom ?? line?.bottom ?? 0
}

/** How large the letters of names are, where smaller ones stand above them. */
function titleIn(rows: { amount: number; lines: Line[] }[]): number {
  const sizes = new Map<number, number[]>()
  for (const { amount, lines } of rows)
    for (const [index, line] of lines.entries()) {
      const size = nameSize(line)
      if (size > 0) sizes.set(index - amount, [...(sizes.get(index - amount) ?? []), size])
    }
  // Not all of the smaller ones say something.
  const [above = []] = [...sizes].sort(([one], [other]) => one - other).map(([, some]) => some)
  const usual = [...sizes.values()].filter((some) => some.length * 2 > rows.length).map(median)
  const largest = Math.max(...usual)
  return largest > median(above) * 1.1 ? largest : 0
}

/** A small "消费" in a frame may stand before it. */
const nameSize = ({ words }: Line): number =>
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

const hasTime = ({ text }: Line) => toldIn(text, anyDay).time !== ''
const hasName = ({ text }: Line) => /\p{L}/u.test(moneyAtEnd(text)?.before ?? text)
const isHalf = ({ words }: Line) => words.some(({ text, isCut }) => text === unread && !isCut)
