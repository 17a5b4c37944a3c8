import { knowsThing } from '../category/categoryByWords'
import { withoutState } from './bareName'
import { withoutCarrier } from './carriers'
import { noteOf, partyOf, payerOf, placeOf, toldBy, whomIn } from './labels'
import { appOf, isPerson, namesNothing, tells } from './names'
import { nameOf } from './naming/nameOf'
import { hasRoom } from './naming/width'
import { ofPart } from './naming/withinSigns'
import { frame } from './payments'
import { ride, withWhy } from './screenPayment'

/* What a page about one payment calls it. */

/** Of "叮咚订单" it is the shop, of "我的订单" nobody's name. */
export const ofList =
  /^(我买到的|我的|全部|历史|当前|往来|[本上]月)+|(订单|账单|收支|交易|记录|明细|详情|流水|统计|分析|查询|筛选|搜索|户号|零钱|缴[费纳](?=记录|明细))+$/g

/** What a page about one payment says of it. */
export const wayOf =
  /^(待(缴费|支付|付款)$|还款(成功$|账单)|退款成功$|钱款已转入|(交易)?类型[:：\s]|收入(金额|[(（]元)|交易(关闭|失败)$|当前状态\s*对方已退|(当前|交易|支付|订单)状态\s*\S*(失败|关闭|取消|撤销))/

/** "(*小红)" behind how somebody is called. */
const ownName = /[(（]\*{1,2}\p{Script=Han}{1,2}[)）]$/u

/** What was bought in a shop names it as in a file of the same app. */
function goodsOf(party: string, goods: string, isIncome: boolean): string {
  const [begin = ''] = ofPart.exec(goods) ?? []
  const sold = goods.slice(begin.length)
  const texts = Object.entries({ party, goods: sold }).map(([column, text]) => ({ column, text }))
  const name = nameOf({ writer: 'app', isIncome, texts })
  return hasRoom(name) || !tells(party) ? (sold.includes(name) ? begin : '') + name : party
}

/** "李琴 护理费" says what somebody was paid for. */
export function withNote(whole: string, lines: string[], hasCome = false): string {
  const name = whole.replace(ownName, '')
  const note = withoutCarrier(toldBy(noteOf, lines) ?? '')
  const whom = name.replace(/^(群收款[-－—])?(转给|来自)\s?/, '')
  if (!tells(note)) return name
  if (!isPerson(whom) && whom === name) return goodsOf(name, note, hasCome)
  const both = `${name} ${note}`
  return hasRoom(both) ? both : withWhy(whom, note)
}

/** Below "美团", which tells neither. */
export function soldOrSeller(lines: string[]): string | undefined {
  const seller = toldBy(partyOf, lines) ?? ''
  return toldBy(noteOf, lines) ?? (appOf(seller) ? undefined : seller)
}

export const taken = /^(到账$|你已收款|已收款[，,]\s?到账)/

/** By what stands above a page's amount, or behind a label below. */
export function payeeAbout(above: string[], below: string[], hasCome: boolean): string | undefined {
  // Both may stand above the amount.
  const isParty = (title: string) => [partyOf, payerOf].some((form) => form.test(title))
  const lines = [...above.filter(isParty), ...below]
  const parties = lines.map((line) => partyOf.exec(line)?.[1] ?? '')
  const whole = whomIn(lines, hasCome) ?? parties.find(appOf) ?? ''
  // "永辉超市" may stand above its registered name, which may be quite another one.
  const isRegistered = lines.some((line) => /^(商户|收款方)全称/.test(line))
  const titles = above
    .filter((title) => ![taken, wayOf, frame].some((form) => form.test(title)) && !isParty(title))
    .map(withoutState)
  const present = titles.find((title) => /\S的红包$/.test(title))
  if (present) return present
  const sign = titles.findLast(
    (title) =>
      /\p{L}[\p{L}*]/u.test(title) &&
      tells(title.replace(ofList, '')) &&
      (!whole || isRegistered || whole.includes('*') || whole.includes(title)),
  )
  const kind = titles.findLast((title) => !namesNothing(title.replace(ofList, '')))
  const note = withoutCarrier(toldBy(noteOf, lines) ?? '')
  const name =
    (sign && withoutCarrier(sign.replace(/^待(?=.+收款$)|(?<=\S{2})(已|确认)?收款$/g, ''))) ??
    (appOf(whole) || whole)
  const where = toldBy(placeOf, lines) ?? lines.find((line) => /^停车场[:：\s]+\S/.test(line))
  const car = lines.map((line) => ride.exec(line)?.[0]).find(Boolean)
  const thing =
    lines.find((line) => /^\p{Script=Han}{2,8}$/u.test(line) && !namesNothing(line) && knowsThing(line)) ??
    lines.map((line) => noteOf.exec(line)?.[1]).find(Boolean)
  const told = [withNote(name, lines, hasCome), note, where, car, thing, withoutCarrier(kind ?? '')].filter(
    Boolean,
  )
  const best = told.find((text) => text && !namesNothing(text)) ?? told[0]
  // "美团单车" above its amount tells more than "美团" below.
  return best && kind?.startsWith(best) ? kind : best
}
