import { simplified } from '../../../core/simplified'
import { withPartsKnown } from './headParts'
import { likeNames, longestHead, names, translation } from './heads'
import { isNetPay } from './places'

/* What stands above the columns of a sheet, in the words that `heads.ts` knows. */

/** Beside what an insurance has paid, or among how many a sum was shared. */
const ownShares = [
  /现金(支付|自?付)/,
  /^(个人|自己|本人|自)(现金)?(支付|自?[付费]|负担|承担|[掏出花])/,
  /^我出$/,
]

/** What a wage is made of, also where it is paid by the parcel. */
const isPartOfPay =
  /^(基本工资|底薪|绩效|提成|佣金|[派配]\S{0,2}费|计件|全勤|加班费?|奖[金励]|补[贴助]|[餐饭车房话]补|津贴)/
const paidOut = [/^到手$/, /^应[发结](工资|金额|合计)?$/]
/** "到手" or "应发" beside them is all that has come of them, where nothing tells how much less that was. */
function withNetPay(heads: string[]): string[] {
  const parts = heads.filter((head) => isPartOfPay.test(head))
  if (
    heads.some((head) => isNetPay.test(head)) ||
    (parts.length < 2 && !/底薪|工资|应发/.test(heads.join(' ')))
  )
    return heads
  const paid = paidOut.map((form) => heads.findIndex((head) => form.test(head))).find((place) => place >= 0)
  return paid === undefined ? heads : heads.with(paid, '实发')
}

function withOwnShare(heads: string[]): string[] {
  // Whoever has paid got it back from the others.
  const isShared = heads.some((head) => /^(谁[付花垫出]|垫付|付款人$|几个?人$|收别人)/.test(head))
  const share = isShared ? heads.findIndex((head) => /^([每一]人|人均|我出)(金额|的)?$/.test(head)) : -1
  if (share >= 0) return heads.with(share, '自费')
  // Beside what everybody's part was.
  const paid = heads.some((head) => /^(每人|人均)$/.test(head)) ? heads.indexOf('我付') : -1
  if (paid >= 0) return heads.with(paid, '自费')
  if (
    !heads.some((head) => /[医社]保|统筹|^报销(金额)?$|险报|^(企业|公司)(支付|承担)|分摊(?=人数)/.test(head))
  )
    return heads
  const own = ownShares.map((form) => heads.findIndex((head) => form.test(head))).find((place) => place >= 0)
  return own === undefined ? heads : heads.with(own, '自费')
}

const isKnown = (head: string) =>
  Object.values(names).some((some) => some.includes(head)) ||
  Object.values(likeNames).some((form) => form.test(head))

const sides = [
  /收入|收方|存入|存款|汇入|入账|进账|来账|流入|增加|加项?|贷[记项]/,
  /支出|付方|支取|取出|取款|汇出|出账|往账|流出|减少|减项?|借[记项]/,
].map(
  (side) =>
    new RegExp(`^(交易|本期|账户|[借贷]方?\\P{L}?)?(${side.source})(金?额)?(\\P{L}?[借贷]方?|[-+])?$`, 'u'),
)

/** "入账金额" beside "出账金额" is what has come. */
function withPairOf(heads: string[]): string[] {
  const [come = -1, gone = -1] = sides.map((side) => heads.findIndex((head) => side.test(head)))
  return come < 0 || gone < 0 ? heads : heads.with(come, '收入').with(gone, '支出')
}

/** "交易渠道/类型" is known by its second part, but "出发/入住日期" tells days alone. */
const partsOf = (head: string) => {
  const [day = ''] = /(日期|时间)$/.exec(head) ?? []
  return head.split(/[/／]/).map((part) => (part.endsWith(day) ? part : part + day))
}
const withPartsOf = (heads: string[]) =>
  heads.map((head) =>
    isKnown(head)
      ? head
      : (partsOf(head).find(
          (part) => part !== head && part !== '转账' && isKnown(part) && !heads.includes(part),
        ) ?? head),
  )

/** What is above a column, as it would be called in a file with few words. */
export const headOf = (cell: string): string =>
  simplified(cell.slice(0, longestHead))
    .toLowerCase()
    .replace(/\s|\p{Extended_Pictographic}|\uFE0F/gu, '')
    // "1、日期", "*日期" or "【日期】"
    .replace(/^(\d{1,2}[、.．]|[*【[])(?=\p{L})|(?<=\p{L})[】\]*:：?？]$/gu, '')
    .replace(/帐/g, '账')
    .replace(/／/g, '/')
    .replace(/(?<=额)[/／:：]元$/, '')
    .replace(/^收[/／(（]付[)）]?(?=方|款[方人](?!式))/, '收付')
    .replace(/^支[出取].{0,5}或(存入|收入).*/, '金额')
    .replace(/^[收支存取](?=.*[收支存取]).*\p{P}.*金?额(?!\p{Script=Han}).*/u, '金额')
    .replace(/（(收入|支出)）/, '($1)')
    .replace(/^((收支|借贷|收付)(标[志记识]|方向|性质|符号|区分|别)|(交易|资金)方向)$/, '收支')
    .replace(/[(（](?!(收入|支出|转[入出]|to)[)）]).*/, '')
    .replace(translation, '')
    .replace(/^我们?(?=送出|收到)/, '')
    // Nobody has taken a taxi.
    .replace(/(?<=^(在哪|[跟和]谁)\S{0,2}打)的$/, '')
    .replace(/(?<=^(交易|[入记]账|结算|清算))货币/, '币种')
    .replace(/^实际?(缴|扣|支付|扣费|缴费|付费|付款)(金额|费用)?$/, '实扣金额')
    .replace(/^已[付支]付?(款|金额|费用)$/, '已付')
    .replace(/^人民币(?=..金额$)/, '')
    .replace(/^(?:账户)?(.*发生)金?额$/, '$1额')

/** Who has given something stands beside how much it was, and what was earned beside what it has cost. */
const withGains = (heads: string[]) =>
  heads.map((head) => {
    // Beside "花在哪" they have paid for it.
    if (head === '谁给的' && heads.some((other) => /^(花[在的了]|买|用[在途])/.test(other))) return '谁付的'
    // Beside "收了多少钱" they have bought it from whoever lists them.
    if (/^谁(买|要|订)的?$/.test(head) && heads.some((other) => /^收.*钱/.test(other))) return '客户'
    if (heads.includes('谁给的') && /^给了?多少钱?$/.test(head)) return '收到'
    // Beside what one has given, but not beside what has come before.
    if (
      /^回礼?(金额?)?$/.test(head) &&
      heads.some((other) => /^[我咱]?们?家?[送随上]/.test(other)) &&
      !heads.some((other) => /收/.test(other))
    )
      return '收到'
    return heads.some((other) => /^(成本|进价)$/.test(other)) && /^赚/.test(head) ? '净赚' : head
  })

export const plainHeads = (row: string[]): string[] =>
  withNetPay(withOwnShare(withPartsOf(withPartsKnown(withPairOf(withGains(row.map(headOf)))))))
