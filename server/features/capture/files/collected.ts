import { surnames } from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'
import { isLent } from '../loans'
import { isSomebody } from '../naming/sellers'
import { ownMoney } from '../payments'

/** Whom people collect money from, as they note it. */
const role = '同[事学]|朋友|[室舍]友|邻居|学[员生]|[队成会]员|[客租]户|[顾房租]客|客人|家长|老板|[姐哥叔姨总]'
const ofSomebody = new RegExp(
  `(?:^|\\s)(?:微信|支付宝|现金)?收到?了?\\s?((?:隔壁|楼[上下])?(?:\\p{Script=Han}{0,3}(?:${role})|[老小阿${surnames}]\\p{Script=Han}{1,2}?))(?=$|[\\s的]|\\S{0,4}[钱费款金租])`,
  'u',
)
const longest = 100

const paidBack = /^(?!全部|刚刚?|已经?)(\p{Script=Han}{2,3})(?<!行)还(了|的|了?钱)$/u

/** "收小马", "收老王拼车钱" and "小马还了", but not "收纳盒", "收老酒" or "花呗还了" */
export function isCollected(text: string): boolean {
  const [, borrower = ''] = paidBack.exec(text) ?? []
  if (borrower) return isSomebody(borrower) && isLent(text) && !ownMoney.test(text)
  const [, whom = ''] = ofSomebody.exec(text.slice(0, longest)) ?? []
  return whom !== '' && !knowsThing(whom)
}

const gave = /^(?!给|全部|刚刚?|已经?)(?:隔壁|楼[上下])?(\p{Script=Han}{2,3})给了?(一半|\S{0,3}[钱费款])?$/u
const isRole = new RegExp(`^(${role})$`)

/** "老李给运费", but not "给老李运费". Beside what was bought it tells of a part. */
export function isGiven(text: string): boolean {
  const [, whom = ''] = gave.exec(text) ?? []
  return whom !== '' && (isSomebody(whom) || isRole.test(whom))
}
