import { hasSign } from './besideAmounts'
import { sum, textsOf } from './cardTexts'
import { slack, textOf } from './listLines'
import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
import { namesKind } from './names'
import { frame, isRefund, neverPaid, orderState } from './payments'
import { hasAmount, heightOf, median, type Word } from './screenWords'

/*
 * Shops, kitchens and travel agencies show orders on cards. Each begins with who sells it and what has become of it, and ends
 * with what was paid for all and what can be tapped. What is between may have prices of its own.
 */

const otherStates =
  /^(已|待|未|等待|正在|部分|交易|订单|支付|退[款货票]|售后|拼[单团]|出票|预[订定]|改签)\p{Script=Han}{1,6}$|^\p{Script=Han}{2,3}中$/u
const isState = ({ text }: Word) =>
  /^\p{Script=Han}[\p{Script=Han}，,、·\s]{1,11}$/u.test(text) &&
  (text.replace(orderState, '') === '' || [neverPaid, isRefund, otherStates].some((form) => form.test(text)))

const isPaid = ({ text }: Word) => hasAmount(text)
const leftOf = ([first]: Word[]) => first?.left ?? 0
const rightOf = (line: Word[]) => line.at(-1)?.right ?? 0
const stateOf = (line: Word[]) => line.at(-1)?.left ?? 0
type Edges = [left: number, right: number, state: number]

/** A name at the left, and at the right what has become of it. */
function isHead(line: Word[]): boolean {
  const [shop, state] = [line[0], line.at(-1)]
  if (!shop || !state || shop === state || line.some(isPaid) || frame.test(textOf(line))) return false
  return isState(state) && !isState(shop) && /\p{L}/u.test(shop.text) && !toldIn(shop.text, anyDay).day
}

/** Each card, below what stands above all of them; null where a page has none. */
export function cardsIn(lines: Word[][]): string[][] | null {
  const found = lines.filter(isHead)
  const [left, right, state] = [leftOf, rightOf, stateOf].map((edge) => median(found.map(edge))) as Edges
  const isNear = (one: number, other: number) => Math.abs(one - other) < slack * 2
  const endsAsOthers = (line: Word[]) => isNear(rightOf(line), right) || isNear(stateOf(line), state)
  const starts = lines.flatMap((line, place) =>
    isHead(line) && isNear(leftOf(line), left) && endsAsOthers(line) ? [place] : [],
  )
  const [first = 0] = starts
  const heads = withoutKinds(starts.map((start) => lines[start] ?? []))
  const cards = starts.map((start, index) => [
    heads[index] ?? [],
    ...lines.slice(start + 1, starts[index + 1]),
  ])
  if (cards.length < 2 || !areCards(lines, starts)) return null
  const above = lines.slice(0, first)
  const begin = above.findLastIndex((line) => frame.test(textOf(line))) + 1
  // Of the first one a bar may hide the head.
  const isCutAbove = above.slice(begin).some((line) => line.some(isPaid) && isNear(rightOf(line), right))
  const titles = isCutAbove ? above.slice(0, begin) : above
  const whole = isCutAbove ? [above.slice(begin), ...cards] : cards
  const areSummed = cards.slice(0, -1).some((card) => card.some((line) => textOf(line).match(sum)))
  return [
    titles.map(textOf).map((line) => moneyAtEnd(line)?.before ?? line),
    ...whole.map((card, place) =>
      textsOf(card, {
        isHeadless: isCutAbove && place === 0,
        isLast: place === whole.length - 1,
        areSummed,
      }),
    ),
  ]
    .map((block) => block.filter(Boolean))
    .filter((block) => block.length > 0)
}

/** Before each shop a small "外卖" or "团购" may stand, in one with its name or beside it. */
function withoutKinds(heads: Word[][]): Word[][] {
  const kindIn = ([{ text = '' } = {}, next]: Partial<Word>[], count: number) =>
    namesKind(text.slice(0, 2)) && (text.length > 3 || (text.length === 2 && count > 2 && next))
      ? text.slice(0, 2)
      : ''
  const kinds = heads.map((head) => kindIn(head, head.length))
  const known = kinds.filter(Boolean)
  if (new Set(known).size < 2 || known.length < heads.length * 0.6) return heads
  return heads.map((head, place) => {
    const [first, ...others] = head
    if (!first || !kinds[place]) return head
    const text = first.text.slice(2).trim()
    return text ? [{ ...first, text }, ...others] : others
  })
}

/** Of the height of a line, from what stands above its card. */
const leastApart = 0.7

/** Below the amounts of payments, too, may stand what has become of them: a card has its amount below its head. */
function areCards(lines: Word[][], starts: number[]): boolean {
  const gapAbove = (place: number) => {
    const [above, line] = [lines[place - 1] ?? [], lines[place] ?? []]
    return Math.min(...line.map(({ top }) => top)) - Math.max(...above.map(({ bottom }) => bottom))
  }
  const amounts = lines.flat().filter(isPaid)
  const heights = median(starts.flatMap((place) => (lines[place] ?? []).map(heightOf)))
  const isApart = (place: number) => gapAbove(place) > heights * leastApart
  return (
    amounts.filter(hasSign).length * 2 < amounts.length &&
    starts.slice(1).filter(isApart).length >= (starts.length - 1) / 2
  )
}
