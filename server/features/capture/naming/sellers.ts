import { surnames } from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'
import { isPerson, namesNothing, tells } from '../names'
import type { Told, ToldRow } from './clues'
import { paidFor } from './paidFor'
import { isRegistered, shortened } from './shortened'
import { isServing } from './thoughts'
import { fits } from './width'
import { isBought, isThing, isTitle, thingSold, type Word, wordsIn } from './wordsIn'

/* Whom money went to: who sells something, and who is known by name. */

export const isSeller = (column: string) => column === 'party' || column === 'holder'

/** What anybody sells: "4人餐 堂食", "月卡 固定座", "海景大床房1晚" and "分期付款 3/12" */
const anybodysGoods =
  /^\p{Script=Han}{1,6}店(?=.)|(会员?|年|学|房|住宿|场地|报名|参赛|登记|工本|考试)费|[半全]程|(预售|早鸟)票?|住宿|骑行|分期(付款)?|[年季月周次]卡|(代金|抵[用扣]|优惠|团购|兑换|体验)券|个人|会员|年度|(固定|自由)?座位?|包[间厢]|[卡雅]座|[大双]床房|标准?间\d?|房间|[大中小]包(?!子)|[上下]午场|[早晚夜]场|讲解|(成人|儿童|老[人年]|长者|军人|学生|优待|[全半特]价|家庭|亲子|夜场|[联通套成童])票|\d[大小]|(门|电瓶车|观光车|区间车)票?|[含带]\S{0,3}[早晚]餐?|转?正课|体验课|[海江湖山]景|豪华|舒适|标准|庭院|亲子|家庭|套餐|餐费?|堂食|外带|打包|体验|场地|号?场|账单|订阅|[数电][字子]刊|[年月季]付|(vip|adults?|child(ren)?|tickets?|nights?|plus|pro|premium|plan|monthly|yearly|annual|subscription|membership)\b|充值|续[费订]|点券|钻石|金币|GB|小时|分钟|[元个张份位人次节天晚期月年卡全]|[一二两三四五六七八九十单双半]|[-－—\d\s.,/×x*+()（）]/giu
export const isOfAnySeller = (text: string) => text.replace(anybodysGoods, '') === ''

/** They tell more than whoever gets them. */
const isOwnFee = /学费|会费|住宿费/

/** Who sells what anybody may sell. */
export const sellerOf = (one: Told, { writer, texts }: ToldRow) =>
  writer !== 'book' &&
  ((one.column === 'goods' && isOfAnySeller(one.text)) ||
    (one.column === 'message' && isServing.test(one.text)))
    ? texts.find(
        (told) =>
          told.column === (writer === 'bank' ? 'holder' : 'party') &&
          tells(told.text) &&
          !/[银支]行$/.test(told.text) &&
          !isNobody(told) &&
          (!isOwnFee.test(one.text) || fits(`${told.text} ${one.text}`)),
      )
    : undefined

/** No note is as long, and goods that are known by themselves need no shop. */
const isLongTitle = (text: string) =>
  text.length > (/[\s-]/.test(text) ? longestNote : longestWord) &&
  paidFor(text, text) !== '' &&
  !/[租票券险费]|体验|保养/.test(text)
const longestNote = 16
const longestWord = 12

/** Of a publisher or a stall only what was bought there tells anything. */
const isAnyGoods = /^(图书|书籍|文具|销售|预订|\s)+/
export const sellsMany =
  /出版社|书[店城局网]$|市场.*摊|[A-Z\d][档号铺]$|楼[A-Z]*\d+$|种子站|演出$|票务$|群$|网[上络]|^(京东|阿里健康)大药房|^App ?Store|eShop$/i

/** "婴儿米粉" tells more than "贝贝乐母婴生活馆". */
const sellsAll =
  /五金|母婴|农资|日杂|供销社|百货|市场|超市|批发|[小杂]货?铺子?$|(数码|家纺|电器|厨具|文具|服装|箱包)店$/

const isChain = ({ kind }: Word) => kind === 'shop'

/** "懒人手机支架" may be sold by anybody, "热干面" tells less than where it was. */
const isWare = (text: string) =>
  !/费$/.test(text) &&
  /^(服饰|美容|日用|居家|数码|学习|书籍|孩子|宠物|运动|办公|汽车)$/.test(thingSold(text).category)

/** "挂锁 铜芯 等12件" */
const isOrder = /等(多|\d+)件(商品|宝贝)?$/
const isDue = /..(缴费|[费税险]|医保|社保)$/

/** "瓜哥严选" tells less than "大牛肉辣酱下饭菜", unlike a shop that has a name, or one of "萧记三鲜烩面". */
export function titleOfGoods({ writer, isIncome, texts }: ToldRow): Told | undefined {
  const party = writer === 'app' && !isIncome && texts.find(({ column }) => column === 'party')
  if (!party) return undefined
  // "医保缴费" tells more than the bank or office that takes it.
  const due =
    /(银行|信用社|农商行|考试院|社保所|医疗保障局)$/.test(party.text) &&
    texts.find(({ column, text }) => column === 'goods' && isDue.test(text))
  if (due) return due
  const hasMany = sellsMany.test(party.text)
  const hasAll = sellsAll.test(party.text)
  const title = texts.find(
    ({ column, text }) =>
      (column === 'goods' || (hasAll && column === 'message')) &&
      !namesNothing(text) &&
      (isTitle(text) ||
        isLongTitle(text) ||
        ((isOrder.test(text) ||
          isWare(text) ||
          isWare(shortened(text)) ||
          (hasAll && wordsIn(text).some(isBought))) &&
          !fits(`${party.text} ${shortened(text)}`)) ||
        (hasMany && tells(text) && !isAnyGoods.test(text) && !isOfAnySeller(text))),
  )
  if (!title) return undefined
  const short = shortened(title.text)
  // "步步高点读笔" tells all that "步步高教育电子" does.
  const isKnown = ({ kind, text }: Word) =>
    kind === 'maker'
      ? !(short.includes(text) && wordsIn(short).some(isBought))
      : kind === 'shop' ||
        (kind === 'house' && (!isTitle(title.text) || title.text.endsWith('餐'))) ||
        (isThing({ kind }) && title.text.includes(text))
  return hasMany || !wordsIn(party.text).some(hasAll ? isChain : isKnown) ? title : undefined
}

/** "椰子姐姐" may sell anything. */
export const isCalledKin = /[姐妹哥弟叔姨嫂婆伯妈]$/
/** "和师傅" */
export const isTitled = /^\p{Script=Han}(师傅|老师|医生|教练|经理|老板)$/u
/** "表姐小芸", "轩轩妈妈", "钢琴陈老师" */
const isCalledSo = new RegExp(
  `(${isCalledKin.source}|爸|老师|师傅|家长|先生|女士|教练|房东|[小老阿][${surnames}])$|^([表堂][哥姐弟妹]|阿姨|保姆|月嫂|房东)`,
  'u',
)
export const isSomebody = (text: string) =>
  tells(text) &&
  (isPerson(text) || isCalledSo.test(text)) &&
  !wordsIn(text).some(({ kind }) => kind === 'shop')

/** Nobody knows a registered company by its name, but "味多美" is known. */
export const isNobody = ({ column, text }: Told) =>
  column === 'party' &&
  isRegistered(text) &&
  !knowsThing(text) &&
  !wordsIn(text).some(({ kind }) => kind === 'shop')
