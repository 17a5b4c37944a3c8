import { CutPayments } from './CutPayments'
import { hasName, hasTime, isHalf, type Line, linesIn, nameSize, slack, unread } from './listLines'
import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
import { namesKind } from './names'
import { frame, neverPaid, withoutNotes } from './payments'
import { hasAmount, heightOf, median, type Word } from './screenWords'

export { unread }

/** What stands above a list, each of its payments and of its heads, and what stands below. */
export function rowsIn(all: Word[][], areOrders: boolean): string[][] {
  const lines = linesIn(all, areOrders)
  if (!lines.some(({ isPaid }) => isPaid)) return [lines.map(({ text }) => text)]
  const { begin, end, blocks } = new ListRows(lines, areOrders)
  const [above, whole, below] = [lines.slice(0, begin), lines.slice(begin, end), lines.slice(end)]
  const cut = new CutPayments(whole)
  const [first = [], ...others] = blocks.map(textsOf)
  const rest = textsOf(below)
  // Where the sum of a last order is hidden, the price of one piece isn't that of several.
  const isPriced = areOrders && rest.some((text) => /(^|\s)[x×]\s?([2-9]|\d{2,})$/i.test(text))
  return [
    [...textsOf(above), ...(cut.isAbove(above) ? [unread] : [])],
    [...(isNameHidden(whole) ? [unread] : []), ...first],
    ...others,
    [
      ...(isPriced ? rest.map((text) => moneyAtEnd(text)?.before ?? text) : rest),
      ...(isPriced || cut.isBelow(below) ? [unread] : []),
    ],
  ].filter((block) => block.length > 0)
}

const textsOf = (lines: Line[]) => lines.flatMap(({ text }) => text || [])

/** Of the first payment a bar may hide the name. */
function isNameHidden(whole: Line[]): boolean {
  const own = whole.slice(0, whole.findIndex(({ isPaid }) => isPaid) + 1)
  return own.some(isHalf) && own.every(({ text }) => namesKind(moneyAtEnd(text)?.before ?? text))
}

/** Where a payment begins, and the heads above it. */
interface Beginning {
  head: number
  start: number
}

/** Finds where each payment of a list begins and ends, by its amounts and the gaps between its lines. */
class ListRows {
  /** Of the first payment. */
  readonly begin: number
  /** Below the last one. */
  readonly end: number
  /** Each payment, its name first, and between them their heads. */
  readonly blocks: Line[][]

  /** Where amounts stand. */
  private readonly paid: number[]
  private readonly first: number
  private readonly last: number
  /** Where below each amount its own day stands; none where that isn't so. */
  private readonly ownDays: number[]
  /** Of all payments but the first one. */
  private readonly next: Beginning[]
  /** How wide gaps usually are above payments, and the widest within them. */
  private readonly gaps: { above: number; within: number }
  /** Wider ones part payments from each other. */
  private readonly widestOwn: number

  constructor(
    private readonly lines: Line[],
    private readonly areOrders: boolean,
  ) {
    this.paid = placesOf(lines, ({ isPaid }) => isPaid)
    this.first = this.paid[0] ?? 0
    this.last = this.paid.at(-1) ?? 0
    this.ownDays = this.daysBelow()
    this.next = this.beginnings()
    this.gaps = {
      above: median(this.next.map(({ start }) => lines[start]?.gap ?? 0)),
      within: median(this.next.map((next, index) => this.widestWithin(next, index))),
    }
    this.widestOwn =
      this.next.length > 0
        ? (this.gaps.above + this.gaps.within) / 2
        : median(lines.flatMap(({ words }) => words.map(heightOf)))
    this.begin = this.beginOfFirst()
    this.end = this.endOfLast()
    this.blocks = this.blocksBetween()
  }

  /** Perhaps below a picture. */
  private daysBelow(): number[] {
    const { lines, paid } = this
    const days = paid.map((place, index) => ownEnd(lines, place, paid[index + 1]))
    const areBelow =
      !lines.slice(0, this.first).some(({ isHead }) => isHead) &&
      days.every((day) => day > 0) &&
      (days.length === 1 || days.some((day) => (lines[day]?.gap ?? 0) < (lines[day + 1]?.gap ?? 0) * 0.9))
    return areBelow ? days : []
  }

  private beginnings(): Beginning[] {
    const { lines, paid, areOrders } = this
    const found = paid
      .slice(1)
      .map((end, index) => beginningOf(lines, (this.ownDays[index] ?? paid[index] ?? 0) + 1, end, areOrders))
    return areOrders ? found : withoutOtherHeads(found, lines, paid)
  }

  /** Below the amount before a head, and above the one behind it. */
  private widestWithin({ head, start }: Beginning, index: number): number {
    const own = [
      ...this.lines.slice((this.paid[index] ?? 0) + 1, head),
      ...this.lines.slice(start + 1, (this.paid[index + 1] ?? 0) + 1),
    ]
    return Math.max(0, ...own.map(({ gap }) => gap))
  }

  /** Above it stand titles and filters. */
  private beginOfFirst(): number {
    const above = this.lines.slice(0, this.first)
    const usual = Math.min(
      Math.max(
        this.belowGap(),
        this.asHighAsOthers(),
        this.belowCutOne(),
        above.findLastIndex(({ text }) => frame.test(text)) + 1,
      ),
      this.first,
    )
    return this.isOwnAbove(usual) ? usual - 1 : usual
  }

  private belowGap(): number {
    // Where gaps are alike, they don't tell it.
    const areAlike = this.gaps.within > this.gaps.above * 0.8
    if (this.areOrders || areAlike) return 0
    return this.lines.slice(0, this.first + 1).findLastIndex(({ gap }) => gap > this.widestOwn)
  }

  /** It reaches as high above its amount as others. */
  private asHighAsOthers(): number {
    const { lines, paid, next } = this
    if (next.length === 0) return 0
    const heights = next.map(
      ({ start }, index) => amountEnd(lines[paid[index + 1] ?? 0]) - (lines[start]?.top ?? 0),
    )
    const height = this.areOrders ? Math.max(...heights) : median(heights)
    return lines.findIndex(({ top }) => top >= amountEnd(lines[this.first]) - height - slack)
  }

  /** Of two moments around the only payment the nearer one is its own, and the other that of one which is cut. */
  private belowCutOne(): number {
    const { lines, first } = this
    const told = lines.slice(0, first).findLastIndex(hasTime)
    const isOfOther =
      this.paid.length === 1 &&
      told >= 0 &&
      lines
        .slice(first + 1, first + 3)
        .some((line) => hasTime(line) && line.gap < (lines[told + 1]?.gap ?? 0) / 2)
    return isOfOther ? told + 1 : 0
  }

  /** Only the first payment may have its name, or its moment, above its day and amount. */
  private isOwnAbove(begin: number): boolean {
    const { lines, first } = this
    const [above, own] = [lines[begin - 1], lines[begin]]
    if (!above || !own || own.gap > this.widestOwn || frame.test(above.text)) return false
    // A title begins elsewhere.
    const isAmongNames = lines
      .slice(first + 1)
      .some(({ words }) => words.some(({ left }) => Math.abs(left - (above.words[0]?.left ?? 0)) < slack))
    const isName =
      !above.isHead &&
      !lines
        .slice(begin, first + 1)
        .some((line) => isHalf(line) || (hasName(line) && nameSize(above) < nameSize(line) * 1.1))
    const isMoment = hasTime(above) && !lines.slice(begin, this.next[0]?.head ?? this.last + 2).some(hasTime)
    return isAmongNames && (isName || isMoment)
  }

  private endOfLast(): number {
    const { lines, first } = this
    const lowest = this.ownDays.at(-1) ?? this.last
    if (this.areOrders) return lowest + 1
    // Below the only payment of a day may stand the next one.
    const haveHeads =
      this.paid.length === 1 &&
      lines.slice(0, first).some(({ isHead, text }) => isHead && toldIn(withoutNotes(text), anyDay).day)
    const below = lines.findIndex(
      (line, place) => place > lowest && (line.gap > this.widestOwn || (haveHeads && line.isHead)),
    )
    return below < 0 ? lines.length : below
  }

  private blocksBetween(): Line[][] {
    const starts = [this.begin, ...this.next.map(({ start }) => start)]
    const rows = starts.map((start, index) => this.lines.slice(start, this.next[index]?.head ?? this.end))
    const title = titleIn(rows)
    return rows.flatMap((own, index) => {
      const name = own.find((line) => title > 0 && nameSize(line) > title * 0.93)
      const next = this.next[index]
      return [
        name ? [name, ...own.filter((line) => line !== name)] : own,
        next ? this.lines.slice(next.head, next.start) : [],
      ]
    })
  }
}

/** Where the only day below an amount stands. */
function ownEnd(lines: Line[], paid: number, next = lines.length): number {
  const days = lines.slice(paid + 1, next).flatMap(({ isHead }, place) => (isHead ? [paid + 1 + place] : []))
  return days.length === 1 ? (days[0] ?? 0) : 0
}

/** Between two amounts the next payment begins below the widest gap, and below the head of its day. */
function beginningOf(lines: Line[], from: number, end: number, areOrders: boolean): Beginning {
  const between = lines.slice(from, end + 1)
  const widest = Math.max(...between.map(({ gap }) => gap))
  const head = between.findIndex(({ isHead, gap }) => isHead && gap > widest / 2)
  // Below a wider gap it belongs to what stands above it.
  const isBegin = ({ isMoment, gap }: Line, place: number) =>
    isMoment && gap > widest * 0.8 && between.slice(0, place).every((above) => above.gap < gap * 1.1)
  const moments = placesOf(between, isBegin)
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

const placesOf = (lines: Line[], isOne: (line: Line, place: number) => boolean) =>
  lines.flatMap((line, place) => (isOne(line, place) ? [place] : []))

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
function withoutOtherHeads(rows: Beginning[], lines: Line[], paid: number[]) {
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
function titleIn(rows: Line[][]): number {
  const sizes = new Map<number, number[]>()
  for (const lines of rows) {
    const amount = lines.findIndex(({ isPaid }) => isPaid)
    for (const [index, line] of lines.entries()) {
      const size = nameSize(line)
      if (size > 0) sizes.set(index - amount, [...(sizes.get(index - amount) ?? []), size])
    }
  }
  // Not all of the smaller ones say something.
  const [above = []] = [...sizes].sort(([one], [other]) => one - other).map(([, some]) => some)
  const usual = [...sizes.values()].filter((some) => some.length * 2 > rows.length).map(median)
  const largest = Math.max(...usual)
  return largest > median(above) * 1.1 ? largest : 0
}
