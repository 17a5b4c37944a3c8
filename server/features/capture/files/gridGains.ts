import { isBack, isLeft, isWay } from './gridSums'
import { isCustomer, isTakings } from './places'

/* Which of several columns of amounts hold what has come: some are called so, others only beside what they are paid for. */

/** "301" or "2栋502室", above the rents of each month, but no year. */
export const isFlat = /^(?!20\d\d$)([\dA-Z]{1,2}号?[楼栋幢座]?[-\s]?)?\d{3,4}(室|房)?$/i
/** "微信收入", "收钱" and "卖货" */
export const hasCome =
  /^分红$|^股息$|^\S{1,5}收[入款]$|^(工程|服务)款$|^收(到|的)?钱$|^收(?![据件货条入]|.*价$)\p{Script=Han}{1,3}$|^(家里|父母|[爸妈]+)给的?$|^(进账|入账|营业|收租|卖(?!.*[什啥价])\p{Script=Han}{1,3})$/u
/** Beside what the goods have cost. */
const isSalePrice = /^([卖售]|出货)价$/
const isCostPrice = /^(成本|[进拿]货?价)$/
const isWage = /^\S{0,3}(工资|薪[水资]|退休金|养老金|补[贴助]|[饭餐车房话]补|津贴)$/
/** Whoever has them pays wages. */
const isOfBusiness = /材料|进货|食材|成本|货款|营业|人工/
/** Also where another column tells whether the customer has paid. */
export const isCost = /^(材料|食材|耗材|进货|成本)/
/** Whoever drives a truck gets it, and pays for the road. */
const isFreight = /^运费(收入)?$/
const isOfRoad = /油费|加油|柴油|过路|过桥|高速/

export const isEarned = (head: string) =>
  isTakings.test(head) ||
  hasCome.test(head) ||
  isSalePrice.test(head) ||
  (head.includes('收入') && !isLeft.test(head))

/** "租客已转" beside most of them. */
function areOfTenants(rows: string[][]): boolean {
  const listed = rows.filter((row) => row.some(Boolean))
  const paid = listed.filter((row) => row.some((cell) => /^([房租]客|租户)\S{0,3}[转付交给]/.test(cell)))
  return paid.length > listed.length / 2
}

/** How such columns are called in this sheet. Where all was spent one of them may be what the others make. */
export function gainsIn(head: string[], rows: string[][], areSpent: boolean): RegExp[] {
  const has = (...forms: RegExp[]) => head.some((cell) => forms.some((form) => form.test(cell)))
  const paysWages = has(isOfBusiness, hasCome, isTakings)
  const gains: [RegExp, isGain: boolean][] = [
    [isBack, true],
    [isTakings, true],
    [isFlat, true],
    [/^收([入到]|$)/, true],
    [hasCome, true],
    [/^([定订]金|首付款?|[中尾]款|货款)$/, has(isCustomer, /成本$/)],
    [/租|押金|水|电|气|物业|网|金额|费用/, has(/^([房租]客|租户)(姓名)?$/) || areOfTenants(rows)],
    [/^(小费|打赏|奖励|冲单奖)$/, head.some(isEarned)],
    [isSalePrice, has(isCostPrice)],
    [isWage, !paysWages],
    [/^(提成|奖金|小费|加班费)$/, !paysWages && has(isWage)],
    [isFreight, has(isOfRoad)],
    // "现金" and "微信" beside "进货"
    [isWay, has(/..收款$/) || (!areSpent && has(/^(总?支出|进货|食材|成本|货款|摊位费?)(金额)?$/))],
  ]
  return gains.flatMap(([form, isGain]) => (isGain ? form : []))
}
