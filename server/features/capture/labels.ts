import { withoutCarrier } from './carriers'
import { namesNothing } from './names'

/* What pages about one payment, and some lists, tell behind labels. */

/** Behind its label. */
export const partyOf =
  /^(?:(?:[收退]款(?:方(?!式|备注)|人(?!民)|商[户家]|单位)(?:全称|名称|户名|姓名)?|收款户名|商[户家][名全]称|(?:交易|消费)(?:对象|对方|商户)|运营商|扣[费款](?:服务|项目|商户)|对方(?:名称|户名|姓名|账户|信息)|就诊医院|医院名称|[收缴]费单位)[:：·\s]*|(?:商[户家]|对方|发起人|(?:消费)?门店|学校|停车场(?=.+停车场))[:：\s]+)(\S.*)$/

/** "钱** 186******77" */
const numberBehind = /(?<=[\p{L}*])\s?\d{2,4}\*{3,}\d{2,4}$/u

export const toldBy = (form: RegExp, lines: string[]) =>
  lines
    .map((line) => form.exec(line)?.[1]?.replace(numberBehind, ''))
    .find((text) => text && /\p{L}/u.test(text) && !namesNothing(text))

export const payerOf = /^付款(?:方(?!式|备注|留言)|人)(?:名称|户名|姓名)?[:：\s]*(\S.*)$/

/** A page may name both, of which one is whoever has sent it. */
export const whomIn = (lines: string[], hasCome: boolean) => {
  // "缴费单位" may be either of them.
  const sure = lines.filter((line) => line.startsWith('收款'))
  const [payer, payee] = [payerOf, partyOf].map(
    (form) => withoutCarrier(toldBy(form, [...sure, ...lines]) ?? '') || undefined,
  )
  return hasCome ? (payer ?? payee) : (payee ?? payer)
}

/** Where nothing else tells a name. */
export const kindOf = /^(?:交易)?类型[:：\s]*(\S+)$/

export const placeOf = /^(?:\S{0,2}地点|出站|出口)[:：\s]+(\S.*?)(?:\s?\d{1,2}[:：]\d{2})?$/

/** What people write beside money that they send. The gap behind it may be lost. */
export const messageLabel =
  /^(?:(?:转账|付款方?|收款方?)?(?:附言|备注|留言|说明|用途)(?:[:：]\s*|\s+)|(?:附言|转账(?:备注|留言|说明|用途))(?=[\p{Script=Han}\d]))(?!添加|(微信|手机)?转[账帐]$|二维码收款$)(?=\S{2})/u

export const noteOf =
  /^(?:(?:转账|群?收款)(?:说明|附言|备注)|充值类型|(?:退款|充值)?(?:商品|产品)(?:说明|名称|详情)?|(?:交易)?摘要|附言|留言|用途|车次|线路|(?:付款方?|收款方|交易)?备注|付款方留言|(?:缴费|收费)?(?:项目|内容)|费用(?:类型|名称)|违法行为)[:：\s]+(?!添加)(\S.*)$/

export const categoryOf = /^(?:账单)?分类[:：\s]+(\S.*)$/
