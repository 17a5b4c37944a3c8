import { likeNames, names } from './heads'

/* Heads of banks and shops that nobody has listed are known by their parts: what happened, and what of it stands there. */

const used = '(?:本[次笔期]|实际|原始?|持卡人?|商户)?(?:交易|消费|刷卡|签购|业务|发生|外币?|地|\\/)+'
const booked = '(?:银行)?(?:记账|入账|过账|清算|结算|账单|账务|本币|折算|折合|处理|人民币)+(?:交易)?'
const currency = '(?:币种|货币|币别|币)'
const sum = '(?:[总净]?金?额|款额|数额)'
const both = `(?:${currency}[/／、,，|和及与-]?${sum}|${sum}[/／、,，|和及与-]?${currency})`
const yuan = '(?:人民币|rmb|cny|元)'

/** "成交" is one as well. */
const paid = '(?:支付|付款|付费|缴费|扣款|扣费|扣缴|成交|结账|[付扣缴])'
const much = `(?:了|的|掉)?(?:${sum}|款|总额|总?价格?|费用|多少钱?|${yuan})`

const forms: [RegExp, string][] = (
  [
    [`${used}日期?`, '交易日期'],
    [`(?!账单)(?:${booked}|起息)日期?`, '记账日期'],
    [`(?:实际)?(?:${paid}|购[买入]|买入?|下单|续[费订]|[付扣]钱)日`, '付款日'],
    ['(?:哪一?天|几月?几?号|什么时候)[^\\d还到]{1,3}', '哪天'],
    ['(?:账务|记账|入账)摘要', '摘要'],
    ['(?:交易)?对方昵称', '交易对方'],
    [`(?:${used}原?|原始?)${both}`, '交易币种/金额'],
    [`(?:${booked}|应?还款?)${both}`, '入账金额/币种'],
    [`(?:${used}原?|原始?|原币)${currency}|${used}原币`, '交易币种'],
    [`(?:${booked}|账户)${currency}`, '入账币种'],
    [
      '(?:账户|本次|变动后|交易后|当前)*(?:实时|账面|账上|剩余|可用|活期|存款)+(?:余额|结余|结存|金额)',
      '余额',
    ],
    [`折[算合]?后?(?:成|为)?${yuan}${sum}?`, '折合人民币'],
    [`${used}(?:原?${currency})?(?:${sum}|款|${yuan}${sum}?)|原${currency}${sum}`, '交易金额'],
    [`${booked}(?:${currency})?(?:${sum}|${yuan}${sum}?)|本币`, '入账金额'],
    [`(?:订单|买家|合计|总)?(?:实际?|最终|最后|本[次期笔])+${paid}${much}?(?:了|的)?`, '实付金额'],
    [`(?:优惠|折扣?|[用]?券|减免?|活动|补贴|抵扣)后(?:的|实付)?(?:总?价格?|票价|${sum})?`, '实付金额'],
    [`(?:实际|最[终后])消费${sum}?|含税(?:${sum}|总?价格?)|价税合计`, '实付金额'],
    [`(?:最[终后]|实际)(?:总?价格?|${sum})`, '实付金额'],
    ['实际?[花用]了?(?:多少)?', '实付金额'],
    [`(?:实际|本[期月])应[缴付]${sum}?`, '应缴金额'],
    ['款额|数额|(?:账户|资金)?变动(?:金?额|款额)?', '金额'],
    ['(?:rmb|cny)amount', 'rmb'],
    ['(?:bill(?:ed|ing)|charged|settle(?:d|ment)|post(?:ed|ing)|local)amount', '入账金额'],
    ['(?:original|foreign)amount', '交易金额'],
    ['(?:original|foreign|transaction)currency(?:code)?', '交易币种'],
    ['(?:bill(?:ed|ing)|settlement|posting|local|account)currency(?:code)?', '入账币种'],
    ['currencycode', '币种'],
    [`人民币(?:应[付还]|实?付|支付)${sum}?`, '折合人民币'],
    [`实收${much}`, '实收金额'],
    ['(?:订单|购买|所购|交易)?(?:商品|宝贝|货品|产品)(?:标题|名称?|信息|详情|描述|说明|内容)?', '商品名称'],
    ['购买(?:详情|信息|内容|明细)', '商品名称'],
  ] as const
).map(([form, name]) => [new RegExp(`^(?:${form})$`), name])

const listed = new Set(Object.values(names).flat())

/** What it would have cost, or what came off that. */
const isPrice =
  /^(?!.*后)(.*(原|标|定|售|牌|市场|划线|零售|官方?|官网|门市|总)价.*|价[格钱]|.*优惠.*|.*(折扣|立减|满减|抵扣|减免).*|应[付扣缴].*|(商品|订单)(金额|总额|价格))$/
const isPaid = new RegExp(`^(?!.[款费]$)(?:订单|买家|合计|总)?${paid}${much}$`)
const isAmount = (head: string) => names.amount.includes(head) || likeNames.amount?.test(head)

export function withPartsKnown(heads: string[]): string[] {
  const known = [...heads]
  for (const [place, head] of heads.entries()) {
    const name = listed.has(head) ? undefined : forms.find(([form]) => form.test(head))?.[1]
    // "起息日" beside "入账日期" tells nothing more.
    const others = name === '记账日期' ? names.bookedTime : [name]
    if (name && !known.some((other) => others.includes(other))) known[place] = name
  }
  const isAlone = !known.some(isAmount)
  const place = known.findIndex((head) => isPaid.test(head) || (isAlone && /^[付扣]了$/.test(head)))
  const isTold = known.some((head) => /^实[付扣]/.test(head))
  const isBeside = known.some((head, at) => at !== place && isPrice.test(head))
  return place >= 0 && !isTold && (isBeside || isAlone) ? known.with(place, '实付金额') : known
}
