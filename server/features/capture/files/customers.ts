import { surnames } from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'
import { isCustomer } from './places'
import { holds } from './plainColumns'

/* Whoever keeps a list of people who have paid, or are still to pay, gets that money. */

/** "谁付的" has paid for something else. */
export const isOfPeople =
  /^(谁(?!先?[付出花垫掏交给借欠])|哪[家位个]|姓名|名字|昵称|人$|孩子|宝宝|小朋友|学[生员]|家长|住户|房间|[门房][号牌]|邻居|同[事学]|朋友|[室舍]友|乘客|业主|[宠猫狗]|会员|[团队成]员|新[娘郎人]|车[主牌]|患者|病人|产妇|考生|徒弟|[下订预接]\S?[单订货]人|参加|报名)/
/** Who gets it, or whom a present was for. */
const isReceiver =
  /老师|教练|师傅|阿姨|店|商家?$|供货|[付送买交]给|给谁|找|团长|房东|卖家|关系|学校|机构|^买|医院|工[钱资种]|事由|[随送回]礼|礼金|份子/
/** Nobody collects money from their own family alone. */
const isOfFamily =
  /^(我们?|自己|本人|老[公婆]|[大小二]?(?<one>[爸妈爷奶哥姐弟妹宝])\k<one>?|[儿妻][子女]|女儿|[公婆]{2}|外[公婆]|姥[姥爷])$/

/** "李小满 李大满 李满满" */
const isOneFamily = (names: string) => new RegExp(`^([${surnames}])\\S+( \\1\\S+)+$`).test(names)

/** "生活费" and "压岁钱" are given, and pay for nothing. */
const isGift = /红包|礼金|奖金|(生活|学|抚养|赡养)费|钱$/

/** "谁给的" beside "电饭煲" and "窗帘" has paid for them. */
export function withPayers(head: string[], listed: string[][]): string[] {
  const place = head.findIndex((cell) => /^(钱是?)?谁给的?钱?$/.test(cell))
  const isBought = (text = '') => knowsThing(text) && !isGift.test(text)
  const areBought = head.some(
    (_, other) => other !== place && listed.filter((row) => isBought(row[other])).length >= listed.length / 2,
  )
  return place >= 0 && areBought ? head.with(place, '谁付的') : head
}

/** "给了", "微信已付", "还没转" and "√" */
const tellsPaid =
  /^((微信|支付宝|现金)?(已|都|还|没|未|待|有)*(付|[交缴给转收结]|到账?)?[清过到钱款账费了没]*|[是否√✓×✗])$/
const asksPaid = /[付交缴给转收结清款钱账]/

/** What somebody gets for a job. */
const isWage = /^(套餐|套系|[定订]金|尾款|报价|上门费|工费|收入|已收)$/

const fewestPeople = 3

/** "谁订的" beside what each of them costs. */
const isOrder = /^谁(买走|拿走?|要|[订定]|下单)[的了]?$/
/** Nobody has several children in as many classes, or needs the numbers of their parents. */
const isOfPupils = /^(家长|监护人|年级|班级|课程)/
/** What whoever teaches or looks after others asks for. */
const isFee = /^(学|托管?|[午晚日]托|课时?|补课|辅导|培训|[班团会]|报名)费(用|金额)?$|^收费/

/** Whoever goes to "王姐家" for some hours is paid there. */
const areHomes = (head: string[], listed: string[][], place: number) =>
  /^[哪谁]家/.test(head[place] ?? '') &&
  head.some((cell) => /小时|时长|课时/.test(cell)) &&
  listed.every((row) => /.家$/.test(row[place] ?? ''))

const isShop = /店|卖家|商[家户](?!备注|编码)|供货|供应/

/** Beside each order stands whom it goes to: nobody orders for so many others, and only whoever sells reads what buyers ask for. */
function withBuyers(head: string[], listed: string[][]): string[] {
  const place = head.findIndex((cell) => /^收[货件]人(姓名)?(\/|$)/.test(cell))
  const people = new Set(listed.flatMap((row) => row[place] || []))
  const areBuyers =
    head.some((cell) => /^(买家(留言|备注)|商家备注)$/.test(cell)) ||
    (people.size >= fewestPeople && people.size > listed.length / 2)
  const isOfOrders = head.some((cell) => /商品|宝贝/.test(cell)) && !head.some((cell) => isShop.test(cell))
  return place >= 0 && areBuyers && isOfOrders ? head.with(place, '客户') : head
}

/** Beside each of many people stands whether they have paid, what they have ordered or learn, what a fee is for, or what was done for them. */
export function withCustomers(written: string[], listed: string[][]): string[] {
  const head = withBuyers(written, listed)
  const home = head.findIndex((_, place) => areHomes(head, listed, place))
  if (home >= 0) return head.with(home, '客户')
  const isAsked = head.some(
    (cell, place) =>
      isOrder.test(cell) ||
      isOfPupils.test(cell) ||
      isFee.test(cell) ||
      (asksPaid.test(cell) && holds(listed, place, (text) => tellsPaid.test(text))),
  )
  const areJobs = head.some((cell) => isWage.test(cell))
  if (!isAsked && !areJobs) return head
  if (head.some((cell) => isCustomer.test(cell) || isReceiver.test(cell))) return head
  const place = head.findIndex((cell) => isOfPeople.test(cell))
  const people = new Set(listed.flatMap((row) => row[place] || []))
  // Of their own cats or children nobody has so many.
  const fewest = isAsked ? fewestPeople : Math.max(fewestPeople, listed.length * 0.7)
  const family = [...people].filter((one) => isOfFamily.test(one))
  const areOthers =
    people.size >= fewest && family.length <= people.size / 4 && !isOneFamily([...people].join(' '))
  // What was ordered tells more than by whom.
  return areOthers ? head.with(place, isOrder.test(head[place] ?? '') ? '客户' : '顾客') : head
}
