import { isCustomer } from './places'
import { holds } from './plainColumns'

/* Whoever keeps a list of people who have paid, or are still to pay, gets that money. */

/** "谁付的" has paid for something else. */
const isOfPeople =
  /^(谁(?!先?[付出花垫掏交给借欠])|哪[家位个]|姓名|名字|昵称|人$|孩子|宝宝|小朋友|学[生员]|家长|住户|房间|[门房][号牌]|邻居|同[事学]|朋友|[室舍]友|乘客|业主|[宠猫狗]|会员|[团队成]员|[下订预接]\S?[单订货]人|参加|报名)/
/** Who gets it, or whom a present was for. */
const isReceiver =
  /老师|教练|师傅|阿姨|店|商家?$|供货|[付送买交]给|给谁|找|团长|房东|卖家|关系|课程|学校|机构|医院|工[钱资种]|事由|[随送回]礼|礼金|份子/
/** Nobody collects money from their own family. */
const isOfFamily =
  /^(我们?|自己|本人|老[公婆]|[大小二]?(?<one>[爸妈爷奶哥姐弟妹宝])\k<one>?|[儿妻][子女]|女儿|[公婆]{2}|外[公婆]|姥[姥爷])$/

/** "给了", "微信已付", "还没转" and "√" */
const tellsPaid =
  /^((微信|支付宝|现金)?(已|都|还|没|未|待|有)*(付|[交缴给转收结]|到账?)?[清过到钱款账费了没]*|[是否√✓×✗])$/
const asksPaid = /[付交缴给转收结清款钱账]/

const fewestPeople = 3

/** Beside each of many people stands whether they have paid. */
export function withCustomers(head: string[], listed: string[][]): string[] {
  const isAsked = head.some(
    (cell, place) => asksPaid.test(cell) && holds(listed, place, (text) => tellsPaid.test(text)),
  )
  if (!isAsked || head.some((cell) => isCustomer.test(cell) || isReceiver.test(cell))) return head
  const place = head.findIndex((cell) => isOfPeople.test(cell))
  const people = new Set(listed.flatMap((row) => row[place] || []))
  const areOthers = people.size >= fewestPeople && ![...people].some((one) => isOfFamily.test(one))
  return areOthers ? head.with(place, '客户') : head
}
