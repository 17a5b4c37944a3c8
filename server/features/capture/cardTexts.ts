import { trip } from './blockLines'
import { slack, textOf, unread } from './listLines'
import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
import { journey, paidAt } from './paymentLines'
import { neverPaid, orderState, paidInAll } from './payments'
import type { Word } from './screenWords'

/* What the card of one order tells. */

/** "共2张 合计：¥960.00", and perhaps more behind. */
export const sum =
  /(?:实[付收]|收入|[应需]付|[合总共]计|总[价额]|(?:订单|支付|付款)(?:总?金额|总[价额])|成交价|共\s?\d+\s?[件张份间晚])[^\d¥￥]{0,10}[¥￥]?\s?\d[\d,，]*(?:\.\d+)?/g
const isOfAll = /实[付收]|收入|成交/
/** Between them it tells why less was paid. */
const discount = /[，,、\s]*(已?(优惠|立减|满减|折扣|抵扣|补贴)[^\d¥￥]{0,4}-?[¥￥]?\s?[\d.]+元?)?[，,、\s]*$/
/** "已退 ¥1080" and "退款金额：20.00元" */
const hasComeBack =
  /(?:已|全额|部分)?退[款还]?(?:成功|金额)?[:：\s]*(?:[¥￥]\s?(\d[\d,，]*(?:\.\d+)?)|(\d[\d,，]*(?:\.\d+)?)元)/

const leftOf = ([first]: Word[]) => first?.left ?? 0

/** "2026-10-01 至 10-05 4晚" of a hotel. */
const stay =
  /^(?:入住\S*\s?)?(20\d\d\D\d{1,2}\D\d{1,2}日?|\d{1,2}(?:月|-)\d{1,2}日?)\s?(?:[至到~～]|[-–—](?=\s?\d{1,4}\D))\s?\d.*$/
/** Behind when a play begins: a gymnasium tells of no sports there. */
const venue = /(?<=\d:\d\d)\s*\p{Script=Han}{2,}(馆|中心|剧[院场]|广场|公园|[厅院])$/u
/** Seats of a play, which may be given anywhere. */
const isSeat = /^(看台|内场|池座|站席|(普通|预售|早鸟|VIP|站)票)(\s|[x×]|$)/
const anyVenue = /(?<=\d:\d\d)\s*\p{L}.*$/u
/** When a voucher ends. */
const isDeadline = /有效期|[到过]期|截止|前(使用|有效)/
const withoutPrice = (line: string) => moneyAtEnd(line)?.before ?? line
/** "预订于 2026-12-13": other days are those of the journey. */
const tellsPayment = (line: string) => paidAt.test(line) && toldIn(line, anyDay).day !== ''
const withoutDay = (line: string) => {
  const { day, rest } = toldIn(line.replace(stay, '$1'), anyDay)
  return day ? rest : line
}
const isDayAlone = (line: string) => {
  const { day, time, rest } = toldIn(line, anyDay)
  return day !== '' && !time && !rest
}
/** "MU5801" and "G7001次" */
const isFlight = /(?<![A-Z\d])([A-Z]{2}|[A-Z]\d|\d[A-Z])\d{4}(?![A-Z\d](?!位))|起飞|机票/
const isTrip = /(?<![A-Z\d])[GDCZTKYS]\d{1,4}次?(?![A-Z\d])|\d\s?(发车|出发)/
const between = /^(\p{Script=Han}{2,8})\s?[-–—－]\s?(?=\p{Script=Han}{2,8}(\s|$))/u

/** "演出订单" and "国内机票" are called by what was booked, and "退款成功" tells that it was paid for. */
const headOf = (text: string) =>
  text
    .replace(/^\S{2,4}订单(?=\s)|^(国内|国际|景点)(?=[机门车]票\s|酒店\s)|→(?=\s)/g, '')
    // The arrow behind a shop may be read as half a bracket.
    .replace(/(?<=^[^(（]+)[)）](?=\s|$)/, '')
    .replace(/退[款货](成功|完成)$/, '已退款')
    .trim()

const stateIn = (head: string) => /\S+$/.exec(head)?.[0] ?? ''

/** Of how many pieces it is names nothing. */
const sumOf = (text: string) => {
  const label = text.replace(/^共\s?\d+\s?\p{Script=Han}{1,3}\s*/u, '')
  return paidInAll.test(label) ? label : `实付¥${/\d[\d,，.]*$/.exec(text)?.[0]}`
}

/** Of an order whose head is hidden, which sort it was and what the shop promises would pass for what was bought. */
const withoutSorts = (lines: string[]) =>
  lines.map((line, place) =>
    place === 0 || toldIn(line, anyDay).day ? line : (line.match(sum)?.join(' ') ?? ''),
  )

/** Whatever else stands beside a shop would pass for a part of its name. */
const isKnown = ({ text }: Pick<Word, 'text'> = { text: '' }) =>
  text.replace(orderState, '') === '' || neverPaid.test(text) || /[退改关]|[收付]款|结算|托管/.test(text)

/** What a card tells, who sells it first. */
function linesOfCard(card: Word[][], isHeadless: boolean): string[] {
  const [top = [], ...below] = withoutButtons(withoutPicture(card))
  const texts = [isHeadless || isKnown(top.at(-1)) ? top : top.slice(0, -1), ...below].map(textOf)
  const isBooked = texts.some(tellsPayment)
  const where = texts.some((line) => isSeat.test(line)) ? anyVenue : venue
  const lines = (isHeadless ? withoutSorts(texts) : texts)
    .filter((line, place) => line && (place === 0 || moneyAtEnd(line) || !isDeadline.test(line)))
    .map((line) => (isBooked && !tellsPayment(line) ? withoutDay(line) : line))
    .map((line) => line.replace(stay, '入住 $1').replace(where, ''))
  const [byAir, isJourney] = [isFlight, isTrip].map((form) => lines.some((line) => form.test(line)))
  const [head = '', ...others] =
    byAir || isJourney ? lines.map((line) => line.replace(between, '$1→')) : lines
  const [first = '', ...more] = others
  const booked = withoutPrice(first)
  const hasWay = [head.split(' ')[0] ?? '', booked].some((text) => journey.test(text))
  const told = [...(/^(\S{2,4})订单(?=\s)/.exec(head)?.slice(1) ?? []), ...(hasWay && byAir ? ['机票'] : [])]
  // "火车票" tells less than where it goes.
  return journey.test(booked) && trip.test(head)
    ? [`${booked} ${stateIn(head)}${first.slice(booked.length)}`, ...more, ...told]
    : [headOf(head), ...others, ...told]
}

const severalPieces = /(^|\s)[x×]\s?([2-9]|\d{2,})$/i

interface Place {
  isHeadless: boolean
  isLast: boolean
  /** Below the others stands what was paid for all. */
  areSummed: boolean
}

/** One order is one bill: of its amounts only what was paid for all is left, and what has come back of that. */
export function textsOf(card: Word[][], { isHeadless, isLast, areSummed }: Place): string[] {
  const all = linesOfCard(card, isHeadless)
  const back = all.flatMap((line) => hasComeBack.exec(line)?.slice(1).find(Boolean) ?? [])[0]
  const told = back ? all.map((line) => line.replace(hasComeBack, '').replace(/部分退[款票]$/, '')) : all
  // A day alone, above an amount, would be that of all below.
  const days = told.filter(isDayAlone)
  const lines = told.filter((line) => !isDayAlone(line))
  const sums = lines.flatMap((line, place) => (line.match(sum) ?? []).map((text) => ({ text, place })))
  const paid = sums.findLast(({ text }) => isOfAll.test(text)) ?? sums.at(-1)
  const refund = back ? [`已退款¥${back}`] : []
  if (paid) {
    const beside = lines[paid.place]?.split(paid.text)[0]?.replace(sum, '').replace(discount, '').trim() ?? ''
    const own = toldIn(beside, anyDay).day ? [`${beside} ${sumOf(paid.text)}`] : [beside, sumOf(paid.text)]
    return [...lines.slice(0, paid.place), ...own, ...lines.slice(paid.place + 1), ...days, ...refund]
  }
  const prices = lines.filter(moneyAtEnd)
  // The price of one piece isn't that of several.
  const isSumHidden =
    isLast && areSummed && (prices.length > 1 || lines.some((line) => severalPieces.test(line)))
  if (prices.length === 0 || isSumHidden) {
    // Nobody has to know of what was cancelled before it had a price.
    const isNothing = !isLast && lines.some((line) => neverPaid.test(line))
    return isNothing ? [] : [...lines.map(withoutPrice), ...days, unread]
  }
  return [...lines.map((line) => (line === prices.at(-1) ? line : withoutPrice(line))), ...days, ...refund]
}

/** At the lower end, where whatever can be tapped ends. */
function withoutButtons(card: Word[][]): Word[][] {
  const [left, right] = [leftOf(card[0] ?? []), card[0]?.at(-1)?.right ?? 0]
  const isButton = ({ text, left: begin }: Word) =>
    /^\p{Script=Han}[\p{Script=Han}\s/]{1,11}$/u.test(text) && begin > left + (right - left) / 4
  const last = card.findLastIndex((line) => !line.every(isButton))
  return card.slice(0, last + 1)
}

/** Its letters stand in the middle of it, left of what was bought. */
function withoutPicture([head = [], ...others]: Word[][]): Word[][] {
  const begin = leftOf(head)
  const things = others.flat().filter(({ text, left }) => left > begin + slack && text.length > 3)
  const end = Math.min(...things.map(({ left }) => left))
  const isPicture = ({ text, left, right }: Word) =>
    left > begin + slack / 2 && right < end && /^\P{N}{1,3}$/u.test(text)
  return [head, ...others.map((line) => line.filter((word) => !isPicture(word)))]
}
