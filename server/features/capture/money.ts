import { largestAmount } from '../../core/largestAmount'
import { simplified } from '../../core/simplified'
import { figure, numberOf } from '../chat/reading/figures'
import type { Currency } from '../match/currencies'
import { named } from './moments'

/* How files and screenshots write amounts. */

export interface Money {
  cents: number
  /** -1 for a minus, 1 for a plus, 0 where none stands there. */
  sign: -1 | 0 | 1
  /** "$", "HKD" or "人民币", where it stands there. */
  mark: string
  /** How many digits stand behind its dot. */
  decimals: number
}

const signs = '[+＋\\-−–—－]'
/** "KTV" is none, nor is the end of "MALL". */
const codes = `(?<![A-Za-z])(?:${['RMB', ...Intl.supportedValuesOf('currency')].join('|')})`
/** Where others may be words, as "ALL" and "PEN" are. */
export const foreignCodes = 'HKD|MOP|TWD|JPY|KRW|USD|SGD|THB|EUR|GBP|CAD|AUD'
/** As people call them. */
export const foreignNames = '[港日韩泰台葡]币|澳门[币元]|[美日欧港韩]元|英镑|泰铢'
/** "¥" behind "Type-C" is no other currency. */
const marks = `(?:HK|US|NT|[SCA])?[$＄]|(?:JP|CN)?[¥￥]|[€£₩฿¤]|RM(?!B)|${codes}|人民币元?|${foreignNames}`
const amount = `(${signs}?)\\s*(${marks})?\\s*(${signs}?)\\s*(?<![\\d,，]|(?<!\\.)\\.|\\d[-/])(\\d{1,3}(?:[,，]\\d{3})+|\\d+)(\\.\\d+)?(?:/(?=RMB|CNY))?\\s*(万?[元块]|万|(?<=\\.\\d{2}\\s?)人民币元?|${foreignNames}|${codes})?`
const whole = new RegExp(`^${amount}$`)
const last = new RegExp(`${amount}$`)

/** Gaps may be anywhere in an amount: to look for it in a long one would take minutes. */
const withoutGaps = (text: string) => text.replace(/\s{4,}/g, ' ')

/** Nothing for a text that is more than an amount, as most are that it is asked for. */
export function moneyOf(given: string): Money | null {
  if (!/\d/.test(given) && !inWords.test(given.trim())) return null
  const text = withoutGaps(given)
  const parts = sum.test(text) ? text.split(/[+＋]/) : [text]
  const all = parts.map((part) => moneyIn(whole.exec(byHand(part.trim()))))
  const [first = null] = all
  if (!first || all.includes(null)) return null
  const cents = all.reduce((cents, money) => cents + (money?.cents ?? 0), 0)
  return cents <= largestAmount ? { ...first, cents } : null
}

/** "188+66" */
const sum = /^\d[\d.]{0,9}([+＋]\d[\d.]{0,9}){1,9}元?$/

/** "奶茶15+18", as people note it; but "尾号8821+45.00" and "3楼12+45.00" have only lost a gap. */
const noted = /(?<=^|\s|\p{Script=Han})\d{1,3}(\.\d)?([+＋]\d{1,3}(\.\d)?)+(?=\s|元|块|[,，、；;(（]|$)/gu

/** "12块5" and "12元5毛", but not "10块3斤" */
const withTenths = (text: string) =>
  text.replace(/(?<=\d)[块元](\d)([毛角]钱?)?(?=$|[\s,，、；;(（])/g, '.$1元')

/** With what several things have cost together in place of each. */
export const addedUp = (text: string) =>
  withTenths(text).replace(noted, (amounts) => String((moneyOf(amounts)?.cents ?? 0) / 100))

/** "三百二" and "两千块" */
const inWords = /^[一二两三四五六七八九][百千万][零一二两三四五六七八九十百千]{0,6}(?=[元块]?钱?$)/
const withDigits = (text: string) => text.replace(inWords, (numeral) => String(numberOf(numeral) ?? numeral))

/** "1 380", "(35.50)" for a minus, "480.", "189！", "50元整", "6块5", "168￥", "约500" and "1299-200=1099"; "12.00-" and "12.00 DR" of a bank; on the list of a card "39.00/RMB(支出)" or "CNY/39.00". */
const byHand = (text: string) =>
  withTenths(withDigits(text))
    .replace(/(?<=^\D{0,3}\d)\s(?=\d{3}(\D|$))/, '')
    .replace(/[.。!！]$/, '')
    .replace(/(?<=[\d万]\s?)(块钱|[元圆块][整正]|圆)$/, '元')
    .replace(/^[(（]([¥￥]?[\d.,]+)[)）]$/, '-$1')
    .replace(/^([\d.,]+)\s?([¥￥])$/, '$2$1')
    .replace(/^约|左右$|^\d[\d.+*×x/-]{1,30}=(?=\d)/g, '')
    .replace(/^([\d.,]+)(-|\s?DR)$/, '-$1')
    .replace(/^([\d.,]+)\s?CR$|^([\d.,]+\.\d{2})\+$/, '+$1$2')
    .replace(/(?<=\d)\/?人民币元?(?=$|[(（])/, '/CNY')
    .replace(/(?<=^[-+]?[\d,]+\.\d{2})\s?[(（]([A-Z]{3}|人民币|[港日韩泰台葡]币|[美日欧港韩]元)[)）]$/, ' $1')
    .replace(/^([A-Z]{3}|\p{Script=Han}{2,3})[/:：](?=-?[\d.,]+$)/u, '$1 ')
    .replace(/^([-+]?[\d.,]+)(?:\/([A-Z]{3}))?([(（]支出[)）])?$/, '$1$2')
    .replace(/^([\d.,]+)(?:\/([A-Z]{3}))?[(（]存入[)）]$/, '-$1$2')

const within = new RegExp(amount, 'g')
const ofSeveral = /^([¥￥]?)(\d[\d.]*)[元块]?\s?[*×x]\s?(\d{1,2}|0\.\d{1,2})(?![\d.])\D{0,3}$/i
/** "45/2", but not "12/5", a day. */
const sharedAmong = /^((?:1[3-9]|[2-9]\d|\d{3,})(?:\.\d+)?)[/÷]([2-9])$/
/** "299-50", but neither "12-1", a day, nor "50-60", which may be either. */
const lessSome = /^(?=3[2-9]|[4-9]\d|\d{3})(\d+(?:\.\d+)?)((?:-\d+(?:\.\d+)?)+)元?$/
const inNumerals = new RegExp(`^(${figure})(?=[元块]?钱?[多左右]*$)`)
/** "两" of "32两杯" counts, and "杯" of "2杯" tells what was counted. */
const isCounted =
  /^\s?([a-z%]|[/／](?![年月季周次]))|^(?![一二两三四五六七八九十半共多左的整])\p{Script=Han}/iu
const isOfAll = /([共总]计?|合计|实[付收]|=)\D{0,2}$/
const isOfEach = /每\D{0,3}$|一([天晚次个位人斤月]|小时)$/
/** It may have been a part, or none was paid. */
const isNoSum =
  /[欠差剩退免赠折押减省抵?？:：]|原价|[没未][给付收]|\d\s?[-~—–至到]\s?\d|\d[块元]\d[一二两三四五六七八九]/

/** In a column of sums somebody may write more: "两杯 32", "32元两杯", "每辆600 共1800" or "5*3". */
export function sumIn(given: string): string {
  const text = withoutGaps(given)
  if (moneyOf(text)) return text
  const [, whole, parts = ''] = lessSome.exec(text) ?? []
  const left = parts.split('-').reduce((left, part) => left - Number(part), Number(whole))
  if (left > 0) return left.toFixed(2)
  const [, shared, among] = sharedAmong.exec(text) ?? []
  if (shared) return (Number(shared) / Number(among)).toFixed(2)
  if (isNoSum.test(text)) return text
  const [, mark, price, count] = ofSeveral.exec(text) ?? []
  if (price) return `${mark}${(Number(price) * Number(count)).toFixed(2)}`
  const numeral = inNumerals.exec(text)?.[1]
  if (numeral) return String(numberOf(numeral) ?? text)
  const plain = addedUp(text.replace(/([+＋])\p{Script=Han}{1,4}(?=\d)/gu, '$1'))
  const sums = [...plain.matchAll(within)].flatMap((found) => {
    const [whole, , mark, , , , unit] = found
    const [before, behind] = [plain.slice(0, found.index), plain.slice(found.index + whole.trimEnd().length)]
    if (isCounted.test(behind)) return []
    const isEach = (isOfEach.test(before) && /\d/.test(behind)) || /^\s?一\S(?=.*\d)/u.test(behind)
    return { sum: whole.trim(), isOne: !isEach, isMarked: Boolean(mark || unit), isAll: isOfAll.test(before) }
  })
  // What was paid for all of them tells more than what each has cost.
  const [one, ...others] = (['isOne', 'isMarked', 'isAll'] as const).reduce((left, isSuch) => {
    const some = left.filter((sum) => sum[isSuch])
    return some.length > 0 ? some : left
  }, sums)
  if (!one || others.length > 0) return text
  return /^[收赚]/.test(plain) ? `+${one.sum}` : one.sum
}

/** "2026.06" and "Dec 2026" are months, and "06.17" is a day. */
const moment = new RegExp(
  `(^|[^\\d¥￥+-])(20\\d{2}\\.(0[1-9]|1[0-2])|0\\d\\.\\d{2})$|${named}\\s?(\\d{1,2}|(\\d{1,2},?\\s?)?20\\d{2})$`,
  'i',
)

/** The amount at the end of a line, and what stands before it. */
export function moneyAtEnd(given: string): { before: string; money: Money } | null {
  const line = withoutGaps(given)
  const found = moment.test(line) ? null : last.exec(line)
  const money = moneyIn(found)
  // Any line may end in a number, and what was bought in "WH-1000".
  const isNumber =
    found && (/^\s*(\d{7,}|-12306)$/.test(found[0]) || /[A-Z]-\d+$/.test(line.slice(found.index - 1)))
  const isMoney = found && !isNumber && (/^\D/.test(found[0]) || found[5]?.length === 3 || found[6])
  return found && money && isMoney ? { before: line.slice(0, found.index).trim(), money } : null
}

function moneyIn(found: RegExpExecArray | null): Money | null {
  if (!found) return null
  const [, first = '', before = '', second = '', digits = '', part = '', after = ''] = found
  const unit = after.startsWith('万') ? 1_000_000 : 100
  const cents = Math.round(Number(digits.replace(/[,，]/g, '') + part) * unit)
  const sign = second || first
  const mark = before || after.replace(/[万块]+元?/, '元')
  const decimals = Math.max(part.length - 1, 0)
  return cents <= largestAmount
    ? { cents, sign: !sign ? 0 : /[+＋]/.test(sign) ? 1 : -1, mark, decimals }
    : null
}

const nameOfOne = new RegExp(`(?<![A-Z])(RMB|CNY|${foreignCodes})(?![A-Z])|人民币|${foreignNames}`)
/** "澳门币支出" or "金额(MOP)" above a column. */
export const currencyOfHead = (head = '') => nameOfOne.exec(head)?.[0] ?? ''

const inTitle = new RegExp(
  `(?<!\\p{L})(${foreignCodes}|${foreignNames})(?=$|[\\s)）A-Z]|\\S{0,2}([账户卡蓄]|[花消]费|开[销支]|支出|明细|流水|记录))`,
  'u',
)
/** "澳门币账户", "储蓄账户 MOP" or "东京(日元)" above amounts that have no sign; an account in yuan may stand beside it. */
export function currencyOfTitle(title: string): string {
  const text = simplified(title)
  return /人民币|RMB|CNY|[¥￥]/.test(text) ? '' : (inTitle.exec(text)?.[0] ?? '')
}

/** Whether a sign, a code or a name means another currency than the book's. "元" may be any. */
export function isForeign(mark: string, { code, symbol }: Currency): boolean {
  if (!mark || mark === '元') return false
  // "人民币(CNY)" and "RMB 人民币"
  if (/RMB|CNY|CN[¥￥]|人民币|^(本币|156)$/i.test(mark)) return !code.includes('CNY')
  const sign = mark.replace('￥', '¥').replace('＄', '$')
  return !code.includes(mark.toUpperCase()) && !symbol.endsWith(sign) && sign !== `US${symbol}`
}
