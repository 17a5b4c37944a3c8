import type { Kind } from './filePayment'

export const kinds: [Kind, RegExp][] = [
  [
    'income',
    /^([挣赚进]|进项|([资现]金)?流入|已?(收入|存入|入账|进账|收款|报销|收钱?)|(支出|消费|退货|部分|全额)?退款(入账|到账)?|报销(款|入账|到账)|退货|(消费|预授权完成)?撤销|补[贴助]|返现|奖励金?|收益|贷方?|(贷\s*)?cr|贷\s*c|income|deposit|refund|reimburse(d|ments?)?|credit|退|(?!转账)\S{1,2}收入(账单)?|收入账单)$/i,
  ],
  [
    'expense',
    /^(出|.{0,8}手续费|花[销掉钱了]?|开销|付出|出账|([资现]金)?流出|[待可未]报销|已?(支出|消费|花费|开支|付款|[支付])|(二维码|扫码|刷卡|免密|在线|网上|线[上下]|手机|快捷)(支付|消费|付款|闪付)|乘车|(乘车|付款)码|[^退]{0,4}缴费|借方?|(借\s*)?dr|借\s*d|exp\.|expenses?|spending|withdrawal|debit|(?!转账)\S{1,2}支出(账单)?|支出账单)$/i,
  ],
]

/** Lists of presents, or of a purse, tell it so; elsewhere "送礼" is a category. */
const given: [Kind, RegExp][] = [
  ['income', /^([收受]礼金?|收到)$/],
  ['expense', /^([送随上还回]礼金?|送出?|发出?|给[出了]?)$/],
]

/** What banks call whatever somebody pays, or may get. */
export const unsureKind =
  /^((?!已).*(消费|付款|支付|闪付)|.*手续费|乘车|(乘车|付款)码|.*缴费|收款|.{0,2}退款(入账|到账)?|退货?|(消费|预授权完成)?撤销|补[贴助]|返现|奖励金?|报销)$/

/** To somebody, or from them. */
export const isTransferKind = /^转[账帐](汇款)?$/
/** "收款人：刘军" tells which way it went. */
export const isPayee = /^(收款(人|方|户名)|(转账)?给)/
export const isPayer = /^([付汇]款(人|方|户名)|来自)/

export const neither =
  /^(其[他它]|[转还]|应[收付](款项?|账款)?|收回|归还|还[回来]|还信用卡|调整|盘点|往来|(资金)?转移|划[转账])$|不计入?收支|中性|转[账帐]|互转|转[入出]|变[更动]|还款|提现|借[入出款给贷]|[收还]债|别人还|还给|向.{0,2}借|([存取提转]|缴)款$|存钱$|内部往来|债权|负债|余额[调校修]|(修改|调整)余额|资产调整|平账|transfer|balance|repay|^(lend|lent|borrow)/i

const kindIn = (all: [Kind, RegExp][], text: string) => all.find(([, name]) => name.test(text))?.[0] ?? null

/** "收礼" tells what it was, too. */
export const presentIn = (kind: string) => (kindIn(given, kind) && kind.includes('礼') ? '礼金' : '')

export const kindNamed = (text: string) => kindIn(kinds, text) ?? kindIn(given, text)

/** Whether a column tells incomes from expenses. A bank has the way of each payment there, and signs before its amounts. */
export function namesKinds(named: string[], isSigned: boolean, isBank: boolean): boolean {
  const known = named.filter((text) => kindIn(kinds, text))
  // "运费收入" beside "信息费" and "提现" is what it was for.
  const isOther = (text: string) => !kindNamed(text) && !neither.test(text)
  const tellsThing = (text: string) => /..(收入|支出)$/.test(text) || unsureKind.test(text)
  // And "支出" beside "代发", "快捷" and "批扣" is one more way.
  const others = named.filter(isOther)
  if (isSigned && others.length > 0 && (known.every(tellsThing) || (isBank && known.length < others.length)))
    return false
  if (known.some((text) => !unsureKind.test(text))) return true
  if (!isSigned && (known.length > 0 || (named.length > 0 && named.every(kindNamed)))) return true
  return !(isSigned && isBank) && named.length > 0 && named.every((text) => neither.test(text))
}

/** "餐饮-午餐" and "交通 » 打车" name two, "Part-time job" is one. */
export const kindsIn = (cell: string) => cell.split(/\s*(?:-+(?![a-z])|[–—/>＞:：·|→»_\\]+)\s*/)
