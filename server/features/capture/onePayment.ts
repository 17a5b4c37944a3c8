import { knowsThing } from '../category/categoryByWords'
import { whomIn } from './labels'
import { textOf } from './listLines'
import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
import { tells } from './names'
import { frame, isFee, orderState, paidInAll } from './payments'
import { isSold, ride } from './screenPayment'
import { hasAmount, linesOf, sizeOf, type Word, widthOf } from './screenWords'

/* Pages about one payment, and cards that tell of one each: what was paid, and a value behind each label. */

/** What is left stands below what was paid, and "7719" behind "卡片尾号": each behind its label. */
const numbered = /^((账户|可用|当前|剩余)(余额|额度)|\S{0,4}(尾号|[户卡账]号))$/
/** "入账金额" of a card, where it is the same as what was paid. */
const booked = /^[入记]账金额$/
export function withoutNumbers(words: Word[]): Word[] {
  const lines = linesOf(words)
  const isTwice = (text = '') => lines.filter((line) => line.length > 1 && line[1]?.text === text).length > 1
  return lines.flatMap((line) => {
    const [label, ...others] = line
    const isNumber =
      (numbered.test(label?.text ?? '') && others.every(({ text }) => /^[¥￥\d\s*,，.]+元?$/.test(text))) ||
      (booked.test(label?.text ?? '') && isTwice(others[0]?.text))
    return isNumber ? [] : line
  })
}

const paidAt =
  /^((创建|下单|支付|付款|交易|缴费|转账|扣款|申请|提现|到账|预[订定]|开始|结束|完成|购买|销售|买单|收款|还款|寄件|[缴消]?费)?时间)/
/** Of what a hospital asks for, others may pay a part. */
const ofPatient = /^(个人|自费)(支付|自付|缴费|现金)|^自[费付](金额)?(?=[:：\s]*[¥￥\d])/
const inAll = [
  new RegExp(`^实[收付]|${ofPatient.source}`),
  /^(订单(总[额价计]|金额)|(已?优惠[¥￥\d.]+元?\s*)?(总[额价计]|合计))|^(缴费|支付|付款)金额/,
  /^(票价|运费)/,
]
const phoneNumber = /^\S{2,4}号码\s*[\d*]+\s*|^(\S{0,2}项目|产品|险种)\s+/
/** Above what somebody has bought may stand where it goes. */
const receiver =
  /^感谢|^钱款已|快件|^([收寄]件|收货|就诊|出行|联系|缴费|投保|乘机)(人|地址)|^乘客|\d{3}\*{4}\d{4}(?=$|[,，\s]*\S*[省市区县])|^\p{Script=Han}{2,3}(省|自治区)?\p{Script=Han}{2,4}市\p{Script=Han}{1,4}[区县市]/u
/** "01月16日 周六", or "07:35 2小时45分 10:20", but not "07:35 成都天府 10:20 上海虹桥" */
const isMoment = (line: string) =>
  (/^\d{1,2}[:：]\d{2}\s/.test(line) && !/^(\d{1,2}[:：]\d{2}\s?\p{Script=Han}{2,8}\s?){2}$/u.test(line)) ||
  (toldIn(line, anyDay).day !== '' && !toldIn(line, anyDay).rest)
/** "2026年12月29日 G1234" */
const train = /(^|日|\s)[GDCZTKY]\d{1,4}(次|$)/
const orderNumber = /^(订单|(商户|交易)单|流水)(编?号|号码)/

/** What a page about one payment tells of when it was paid. */
function momentOfOne(lines: string[]): string {
  const moments = lines.filter((line) => paidAt.test(line) && /:\d\d/.test(line))
  const labels = new Set(moments.map((line) => paidAt.exec(line)?.[0]))
  return labels.size === moments.length ? (moments[0] ?? '') : ''
}

function tellsMoment(line: string): boolean {
  const { day, time } = toldIn(line, { today: '2024-12-31' })
  return day !== '' && time !== ''
}

/** Where it has no time. */
const dayOfOne = /^((?:交易|消费|付款|支付|缴费|[还扣]款|[记入]账)?(?:日期|时间)|交易日(?!期))[:：\s]*20\d{2}/

/** Each label stands there once. */
function isAboutOne(lines: string[]): boolean {
  const days = lines.flatMap((line) => dayOfOne.exec(line)?.[1] ?? [])
  return (
    momentOfOne(lines) !== '' ||
    lines.filter(tellsMoment).length === 1 ||
    // "第3/12期 已还"
    (lines.some((line) => /^第?\d+\/\d+期/.test(line)) &&
      lines.filter((line) => /^还款日/.test(line)).length === 1) ||
    (days.length > 0 && new Set(days).size === days.length)
  )
}

/** What a page about one order tells of that. */
function paidOnce(lines: string[]): string | undefined {
  const paid = lines.filter((line) => paidInAll.test(line))
  return paid.length === 1 && lines.some((line) => orderNumber.test(line)) ? paid[0] : undefined
}

/** What has made it more or less, and what it has cost to pay it. */
const isPart = /(红包|优惠|立减|满减|折扣|抵扣|[券价])$/

const worth = /(?<=^\p{Script=Han}{4,})\d+元$/u

/** In letters of the same size. */
const withText = (word: Word, text: string): Word => ({
  ...{ ...word, text },
  right: word.left + ((word.right - word.left) * widthOf(text)) / widthOf(word.text),
})

/** Such a page has its amount in large letters, and below what it is made of. */
export function withoutParts(words: Word[]): Word[] {
  const amounts = words.filter(({ text }) => hasAmount(text))
  const [paid, other] = amounts.toSorted((one, two) => sizeOf(two) - sizeOf(one))
  if (!paid || (other && sizeOf(paid) < sizeOf(other) * 1.5)) return words
  const lines = linesOf(words)
  const texts = lines.map(textOf)
  if (paidOnce(texts) || !isAboutOne(texts)) return words
  // The picture of whoever was paid may be read as "4".
  const isPicture = ({ text, bottom }: Word) => /^\d$/.test(text) && bottom <= paid.top
  if (!other) return words.filter((word) => !isPicture(word))
  const refund = lines.find((line) => /^已退款/.test(textOf(line))) ?? []
  // Of what a hospital asks for in large letters somebody may have paid a part.
  const own = lines.find((line) => ofPatient.test(textOf(line)) && line.some(({ text }) => hasAmount(text)))
  const ownAmount = own?.find(({ text }) => hasAmount(text))
  // "话费充值100元" above "99.80"
  const isBought = ({ text, bottom }: Word) => bottom <= paid.top && knowsThing(text) && worth.test(text)
  const labels = lines.flatMap(([label, ...others]) =>
    label && (isFee.test(label.text) || isPart.test(label.text)) && others.some((word) => word !== paid)
      ? label
      : [],
  )
  return words
    .filter(
      (word) =>
        word === paid ||
        refund.includes(word) ||
        isBought(word) ||
        !(amounts.includes(word) || labels.includes(word) || own?.includes(word) || isPicture(word)),
    )
    .map((word) =>
      word === paid && ownAmount
        ? withText(paid, ownAmount.text)
        : isBought(word)
          ? withText(word, word.text.replace(worth, ''))
          : word,
    )
}

/** Or it is an order, with the sum of its parts below them. */
export function orderIn(words: Word[], title = ''): string[] | null {
  const lines = linesOf(words).map(textOf)
  const paid = paidOnce(lines)
  const sums = inAll.map((form) => lines.findLast((line) => form.test(line) && moneyAtEnd(line)))
  const sum = paid ?? sums.find(Boolean)
  // When a train leaves and comes may stand above its stations, how long it takes between them.
  const isReceipt = sum?.startsWith('实收') === true
  const told = [...(isReceipt ? [title] : []), ...lines]
    .filter((line) => ![frame, receiver, orderNumber, paidAt].some((form) => form.test(line)))
    .map((line) => (moneyAtEnd(line)?.before ?? line).replace(orderState, '').replace(phoneNumber, ''))
    .filter((line) => tells(line) && !train.test(line) && !isMoment(line))
  const [shop = ''] = told
  const goods = (
    lines.find((line) => ride.test(line)) ??
    told.find((line) => line !== shop && isSold(line, shop)) ??
    told[0]
  )
    ?.replace(/\s*(?<!\d)\d{1,2}[:：]\d{2}\s*/g, ' ')
    ?.trim()
    ?.replace(/\s*(\d+小?时)?\d+分钟?\s*/, '-')
  const flight = toldIn(goods ?? '', anyDay)
  const hasCome = lines.some(
    (line) => moneyAtEnd(line)?.money.sign === 1 && !/^(运|配送|打包|包装|税)费/.test(line),
  )
  const name = whomIn(lines, hasCome) ?? ((flight.day && flight.rest) || goods)
  // On a receipt it has no label.
  const moment = momentOfOne(lines) || (isReceipt ? lines.filter(tellsMoment).join() : '')
  if (!sum || !name || !moment || (!paid && lines.some((line) => paidInAll.test(line)))) return null
  // Of what somebody has sold it tells who has bought it.
  const sign = hasCome || lines.some((line) => /^买家昵称|钱款已/.test(line)) ? '+' : ''
  return [`${name} ${sign}${sum.replace(/^.*?(?=[¥￥]?\s?[\d,，.]+\D*$)/, '')}`, moment]
}
