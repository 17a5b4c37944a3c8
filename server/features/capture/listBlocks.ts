import { amountsLast } from './amountColumn'
import { toldIn, weekday } from './moments'
import { button, paidInAll } from './payments'
import { hasAmount, linesOf, type Word } from './screenWords'

/** What stands together in a list, such as the lines of one payment: from top to bottom, column after column. */
export const blocksOf = (words: Word[]): string[][] =>
  columnsOf(withoutCalendar(words.map(plain).filter(({ text }) => text && !button.test(text)))).flatMap(
    columnBlocks,
  )

/** What no letters were found in, or a long gap, tells nothing and takes long. A small "¥" may be read as "?" or "*". */
const plain = (word: Word): Word => ({
  ...word,
  text: word.text
    .replace(/\s+/g, ' ')
    .trim()
    .replace(/^([-+−–]?)(?:[?？]|(?<=[-+−–])\*)(?=\d[\d,]*(\.\d+)?$)/, '$1¥'),
})

const fewestWeeks = 3
const fewestDays = 5

/** The days of a month, each above what it has cost: the payments of one of them stand below. */
function withoutCalendar(words: Word[]): Word[] {
  const lines = linesOf(words)
  const isWeek = (line: Word[]) =>
    line.length >= fewestDays && line.every(({ text }) => /^\d{1,2}$/.test(text))
  if (lines.filter(isWeek).length < fewestWeeks) return words
  const below = lines.slice(lines.findLastIndex(isWeek) + 1)
  const list = below.findIndex((line) => line.some(({ text }) => !/^[-+]?[\d.]+$/.test(text)))
  return [...lines.slice(0, lines.findIndex(isWeek)), ...(list < 0 ? [] : below.slice(list))].flat()
}

/** A wide screen shows two lists side by side, each with its amounts at the right. */
function columnsOf(words: Word[]): Word[][] {
  const amounts = words.filter(({ text }) => hasAmount(text))
  const edge = Math.min(...amounts.map(({ right }) => right))
  const behind = amounts.filter(({ left }) => left > edge)
  const before = amounts.filter(({ left }) => left <= edge)
  if (behind.length < 2 || before.length < 2) return [words]
  const end = Math.max(...before.map(({ right }) => right))
  const isBefore = ({ left, right }: Word) => (left + right) / 2 < end
  const [first, others] = [words.filter(isBefore), words.filter((word) => !isBefore(word))]
  // Each with its name before it: elsewhere they are what was left in the account each time.
  const start = Math.min(...behind.map(({ left }) => left))
  const names = others.filter(({ text, right }) => /\p{L}{2}/u.test(text) && right <= start)
  return names.length >= behind.length ? [first, ...columnsOf(others)] : [words]
}

/** Below each payment is a gap, wider than those between its lines. */
function columnBlocks(words: Word[]): string[][] {
  const own = linesOf(words).map(withoutLogo)
  const areOrders = own.flat().some(({ text }) => paidInAll.test(text))
  const lines = (areOrders ? own : amountsLast(own)).map(joined)
  const gaps = lines.map(({ top, text }, index) =>
    // The picture of what was bought leaves a gap above it.
    paidInAll.test(text) ? 0 : top - Math.max(0, ...lines.slice(0, index).map(({ bottom }) => bottom)),
  )
  const isPaid = (text: string) => (areOrders ? paidInAll.test(text) : hasAmount(text))
  const paid = lines.flatMap(({ text }, index) => (isPaid(text) ? [index] : []))
  const widest = paid.slice(1).map((end, place) => Math.max(...gaps.slice((paid[place] ?? 0) + 1, end + 1)))
  const usual = widest.toSorted((one, other) => one - other)[Math.floor(widest.length / 2)] ?? 0
  const least = Math.max(usual * 0.7, 1)
  const blocks: string[][] = []
  for (const [index, { text }] of lines.entries()) {
    if (blocks.length === 0 || (gaps[index] ?? 0) >= least) blocks.push([])
    blocks.at(-1)?.push(text)
  }
  return blocks
}

/** "29" may be a day; "49" and "中9" are what a picture was read as. */
const noDay = /^(\D*|\p{Script=Han}\d|3[2-9]|[4-9]\d)$/u

/** The picture of a shop may have letters: it stands left of the name, and of what is below or above that. */
function withoutLogo(line: Word[], place: number, lines: Word[][]): Word[] {
  const [logo, name] = line
  if (!logo || !name || !noDay.test(logo.text) || hasAmount(name.text)) return line
  // The amount may stand on a line between them.
  const isBesideName = lines
    .slice(Math.max(place - 2, 0), place + 3)
    .some(
      (other) => other !== line && Math.abs((other[0]?.left ?? 0) - name.left) < (name.bottom - name.top) / 4,
    )
  const isDay = weekday.test(logo.text) || toldIn(logo.text, { today: '2024-12-31' }).day !== ''
  return isBesideName && !isDay ? line.slice(1) : line
}

const joined = (line: Word[]): Word => ({
  text: line.map(({ text }) => text).join(' '),
  left: Math.min(...line.map(({ left }) => left)),
  right: Math.max(...line.map(({ right }) => right)),
  top: Math.min(...line.map(({ top }) => top)),
  bottom: Math.max(...line.map(({ bottom }) => bottom)),
})
