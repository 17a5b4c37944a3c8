import { surnames } from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'

/** Whom people collect money from, as they note it. */
const role = '同[事学]|朋友|[室舍]友|邻居|学[员生]|[队成会]员|[客租]户|[顾房租]客|客人|家长|老板|[姐哥叔姨总]'
const ofSomebody = new RegExp(
  `(?:^|\\s)(?:微信|支付宝|现金)?收到?了?\\s?((?:隔壁|楼[上下])?(?:\\p{Script=Han}{0,3}(?:${role})|[老小阿${surnames}]\\p{Script=Han}{1,2}?))(?=$|[\\s的]|\\S{0,4}[钱费款金租])`,
  'u',
)
const longest = 100

/** "收小马" and "收老王拼车钱", but not "收纳盒" or "收老酒" */
export function isCollected(text: string): boolean {
  const [, whom = ''] = ofSomebody.exec(text.slice(0, longest)) ?? []
  return whom !== '' && !knowsThing(whom)
}
