import { textOf } from './listLines'
import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
import { tells } from './names'
import { frame } from './payments'
import { hasAmount, linesOf, type Word } from './screenWords'

/* Pages that list what one payment is made of, or when its parts are due. */

/** "第3期 2026-12-10 458.25 已还" */
const instalment = /^(第\s?\d{1,2}(\/\d{1,2})?|\d{1,2}\/\d{1,2})\s?期/
const lent = /(分期|消费|商品|订单|交易)(本金|总?金额|总[额价])/
const boughtAt = /^(消费|交易|下单|支付|购买|分期|申请)(时间|日期)/

/** What a month with a phone is made of. */
const ofPhone = /^(套餐|月租|语音|通话|通信|流量|上网|短信|彩信|增值业务|代收|漫游)\S{0,10}\s/
/** "电费账单" */
const billOf = /^(\p{Script=Han}{1,4}费)(月?账单|清单|明细|详情|缴费单|缴费详情)$/u

const fewest = 2

/** The only payment that such a page tells of. */
export function inParts(words: Word[]): string[] | null {
  const lines = linesOf(words).map(textOf)
  return purchaseIn(lines) ?? wagesIn(lines) ?? billIn(lines)
}

/** What was bought by instalments was paid for once: only its credit goes on. */
function purchaseIn(lines: string[]): string[] | null {
  const first = lines.findIndex((line) => instalment.test(line))
  if (lines.filter((line) => instalment.test(line)).length < fewest) return null
  const above = lines.slice(0, first)
  const [amount] = above.flatMap((line) => {
    const sum = line.replace(/\s*[(（/]?\s?共?(分为?)?\d{1,2}期[)）]?$/, '')
    return lent.test(sum) && hasAmount(sum) ? (/[¥￥]?\s?[\d,，]+(\.\d+)?元?$/.exec(sum)?.[0] ?? []) : []
  })
  const name = above.find(
    (line) => !hasAmount(line) && !frame.test(line) && !toldIn(line, anyDay).day && tells(line),
  )
  const moment = above.find((line) => boughtAt.test(line))
  return amount && name && moment ? [`${name} ${amount}`, moment] : null
}

/** Of a pay slip only what has come counts. */
function wagesIn(lines: string[]): string[] | null {
  const [paid] = lines.flatMap((line) => (/^(实发|到手|税后)/.test(line) ? (moneyAtEnd(line) ?? []) : []))
  const moment = lines.find((line) => /^(发放|发薪|到账)(日期|时间)?/.test(line))
  return paid && lines.some((line) => /^(个人所得税|个税|基本工资|(养老|医疗)保险|公积金)/.test(line))
    ? [`工资 +${paid.money.cents / 100}元`, ...(moment ? [moment] : [])]
    : null
}

/** A month's bill is one payment, where nothing beside its parts tells days of their own. */
function billIn(lines: string[]): string[] | null {
  const paid = lines.flatMap((line) => moneyAtEnd(line) ?? [])
  const parts = paid.filter(({ before }) => ofPhone.test(`${before} `))
  const name = lines.flatMap((line) => billOf.exec(line)?.[1] ?? [])[0] ?? (parts.length > 0 ? '话费' : '')
  const most = Math.max(...paid.map(({ money }) => money.cents))
  const isWhole = (some: typeof paid) =>
    some.length >= fewest &&
    some.reduce((cents, { money }) => cents + (money.sign || 1) * money.cents, 0) === most
  const areDated = lines.some((line) => hasAmount(line) && toldIn(line, anyDay).day)
  const moment = lines.find((line) => /^(缴费|支付|扣款)(时间|日期)/.test(line))
  return name && !areDated && (isWhole(parts) || isWhole(paid.filter(({ money }) => money.cents < most)))
    ? [`${name} ¥${most / 100}`, ...(moment ? [moment] : [])]
    : null
}
