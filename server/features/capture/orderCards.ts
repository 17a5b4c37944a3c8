import { hasSign } from './besideAmounts'
import { sum, textsOf } from './cardTexts'
import { slack, textOf } from './listLines'
import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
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
/** Half of "【" is a gap. */
const leftOf = ([first]: Word[]) =>
  first ? first.left - (/^[【「《（]/.test(first.text) ? heightOf(first) / 2 : 0) : 0
const rightOf = (line: Word[]) => line.at(-1)?.right ?? 0
const stateOf = (line: Word[]) => line.at(-1)?.left ?? 0
type Edges = [left: number, right: number, state: number]

/** "三亚环岛6日跟团游" and "厦门2日1晚私家团" */
const lengthOfTour = /\d{1,2}日(?=(\d{1,2}晚)?\p{Script=Han}{0,6}[游团])/u
const isShop = ({ text }: Word) =>
  /\p{L}/u.test(text) &&
  text.replace(orderState, '') !== '' &&
  !toldIn(text.replace(lengthOfTour, ''), anyDay).day

/** A name at the left, and at the right what has become of it. */
function isHead(line: Word[]): boolean {
  const [shop, state] = [line[0], line.at(-1)]
  if (!shop || !state || shop === state || line.some(isPaid) || frame.test(textOf(line))) return false
  return isState(state) && isShop(shop)
}

function gapAbove(lines: Word[][], place: number): number {
  const [above, line] = [lines[place - 1] ?? [], lines[place] ?? []]
  return Math.min(...line.map(({ top }) => top)) - Math.max(...above.map(({ bottom }) => bottom))
}
/** Of the usual gap above a card. */
const leastAlike = 0.6

/** Each card, below what stands above all of them; null where a page has none. */
export function cardsIn(lines: Word[][], title: string): string[][] | null {
  const found = lines.filter(isHead)
  const [left, right, state] = [leftOf, rightOf, stateOf].map((edge) => median(found.map(edge))) as Edges
  const isNear = (one: number, other: number) => Math.abs(one - other) < slack * 2
  const endsAsOthers = (line: Word[]) => isNear(rightOf(line), right) || isNear(stateOf(line), state)
  const known = lines.flatMap((line, place) =>
    isHead(line) && isNear(leftOf(line), left) && endsAsOthers(line) ? [place] : [],
  )
  const lastFrame = lines.slice(0, known[0]).findLastIndex((line) => frame.test(textOf(line)))
  const usual = median(known.slice(1).map((place) => gapAbove(lines, place)))
  // Whatever else stands beside a name there, as far below the card above, has become of that order.
  const isAlike = (line: Word[], place: number) =>
    place > lastFrame &&
    line.length > 1 &&
    !line.some(isPaid) &&
    !frame.test(textOf(line)) &&
    line.slice(0, 1).every(isShop) &&
    isNear(leftOf(line), left) &&
    isNear(rightOf(line), right) &&
    gapAbove(lines, place) > usual * leastAlike
  const starts = lines.flatMap((line, place) =>
    known.includes(place) || isAlike(line, place) ? [place] : [],
  )
  const [first = 0] = starts
  const areSold = [title, ...lines.slice(0, first).map(textOf)].some((text) =>
    /^我?(卖|售)出的|^我卖的/.test(text),
  )
  // Whoever has bought it tells less than what that was.
  const heads = withoutKinds(starts.map((start) => (lines[start] ?? []).slice(areSold ? 1 : 0)))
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

const kinds =
  /^(外卖|团购|到店|美食|酒店|民宿|门票|机票|火车票|打车|单车|买药|买菜|闪购|超市|跑腿|电影|演出)\s?(?=\S{2})/

/** Before each shop such a word may stand in a frame, in one with its name or beside it. */
function withoutKinds(heads: Word[][]): Word[][] {
  const found = heads.map((head) => kinds.exec(textOf(head.slice(0, -1)))?.[1] ?? '')
  const known = found.filter(Boolean)
  if (new Set(known).size < 2 || known.length < heads.length * 0.6) return heads
  return heads.map((head, place) => {
    const [first, ...others] = head
    const text = first?.text.slice(found[place]?.length).trim()
    return first && text ? [{ ...first, text }, ...others] : others
  })
}

/** Of the height of a line, from what stands above its card. */
const leastApart = 0.7

/** Below the amounts of payments, too, may stand what has become of them: a card has its amount below its head. */
function areCards(lines: Word[][], starts: number[]): boolean {
  const amounts = lines.flat().filter(isPaid)
  const heights = median(starts.flatMap((place) => (lines[place] ?? []).map(heightOf)))
  const isApart = (place: number) => gapAbove(lines, place) > heights * leastApart
  return (
    amounts.filter(hasSign).length * 2 < amounts.length &&
    starts.slice(1).filter(isApart).length >= (starts.length - 1) / 2
  )
}
