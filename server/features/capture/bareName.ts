import { knowsThing } from '../category/categoryByWords'
import { withoutCarrier } from './carriers'
import { messageLabel } from './labels'
import { namesKind, tells, withoutCity } from './names'
import { paidFor } from './naming/paidFor'
import { cleaned } from './naming/shortened'
import { isSingle, isTorn } from './naming/Title'
import { ofPart } from './naming/withinSigns'
import { type Word, wordsIn } from './naming/wordsIn'
import { orderState } from './payments'

/* What is left of a name in a screenshot without what an app writes around it, and without what had no room. */

/** Where a name had no room, an app writes dots, which may be read as colons and more. */
const dots = '([.．·•:：]{2,}|…)[.．·•:：…，]*'
export const endsInDots = new RegExp(`${dots}$`)
/** "花呗自动还···" and "零钱提···" tell that own money was moved. */
const cutMove = new RegExp(`(?<=\\S{2})(还|提)\\s?${dots}`, 'g')
export const withWholeMove = (text: string) =>
  text.replace(cutMove, (_, deed) => (deed === '还' ? '还款 ' : '提现 '))
/** "扫二维码付款-给房···": one sign tells nobody's name, the rest how it was paid, at least. */
const oneSign = new RegExp(
  `(?<=\\S{2})\\s?[-－—]\\s?(\\p{Script=Han}|(给|转给|发给|来自)\\p{Script=Han}?)\\s?${dots}$`,
  'u',
)

/** "购物" or "转出" beside the amount may stand on the line of the name. */
function withoutKindBehind(name: string): string {
  // The gap before "消费" may be lost.
  const [, own = '', kind = ''] = /^(.*\S)\s(\S{1,4})$|^(.{4,})(消费)$/.exec(name)?.filter(Boolean) ?? []
  return own && namesKind(kind) && !/[退还]/.test(kind) && tells(own) ? own : name
}

/** "向高翔转账" or "高翔向您转账" */
const betweenTwo =
  /^(?:向\s?(\S{2,12}?)\s?(?:付款|转账|汇款)|收到\s?(\S{2,8}?)\s?的?转账|(\S{2,8}?)\s?向[你您](?:转账|汇款))$/

const numberPlate =
  /\s*[京津沪渝冀豫云辽黑湘皖鲁新苏浙赣鄂桂甘晋蒙陕吉闽贵粤青藏川宁琼][A-Z][·.\-\s]?(?=[A-Z*]*\d)[A-Z\d*]{5,6}$/u

/** "皖A·7K3** 已扣款" tells neither where nor what for. */
export const withoutState = (text: string) => text.replace(orderState, '').replace(numberPlate, '')

/** The gaps of "支付宝 飞猪 三亚大东海酒店" may be lost; "支付宝小荷包" and "支付宝公益" are its own. */
const joinedWay =
  /^支付宝(?=\p{Script=Han}{4})(?!支付|快捷|[消付扣充提转退还收借代自买给里上]|红包|余额|花呗|账[单户]|钱包|会员|理财|基金|公益|医保|社保|芝麻|蚂蚁|小荷包|小程序|网[络商]|中国|官方|积分|立减|优惠|奖励|活动|服务|手续|扫码|刷脸|碰一|亲[情属]|乘车|商[户家]|生活缴|城市|平台|境外)/u

export const bare = (name: string) =>
  withoutKindBehind(
    withoutCarrier(
      withoutCity(
        name
          .replace(joinedWay, '')
          .replace(oneSign, '')
          .replace(messageLabel, '')
          // "快捷支付 · 燃气费"
          .replace(/^\S{0,6}(支付|消费|付款|转账)\s?[·•|｜]\s*(?=[^\s·•]{2})|^[·•|｜]\s*/, '')
          // "外卖|杨国福麻辣烫", but not "机票|上海-成都"
          .replace(/^(\p{Script=Han}{2,4})\s?[|｜]\s?(?=\S{2})/u, (before, kind) =>
            namesKind(kind) && !/[票车]$/.test(kind) ? '' : before,
          )
          .replace(/^(微信|支付宝|实时)(?=转[账帐][-－—\s])|(?<=^微信红包)[(（]\p{Script=Han}{2}[)）]/u, '')
          .replace(
            /^([-－—]\s*|就诊科室[:：\s]*|((交易)?摘要|(缴费|服务)?项目|类别|分类|(交易)?类型|(产品|商品)(名称|说明)?)[:：\s]+|宝贝[:：]\s*|(自提|外送|堂食)\s?(?=\p{Script=Han}{2}))|预计.{1,12}到账$|(^|\s)下单$|(?<=\S{2})\s?[可已]分期$|^(已|待(?!产))\p{Script=Han}{2}\s(?=\S)/u,
            '',
          )
          .replace(orderState, '')
          .replace(numberPlate, '')
          .replace(betweenTwo, '$1$2$3')
          .replace(/^待(\S{1,12}?)(确认)?收款$/, '$1')
          .replace(/^\d+个红包(共.*)?$/, '红包')
          .replace(/^(?:[你您]|\p{Script=Han}{2,3})在(\S{2,20}?)(成功)?(付款|支付|消费)$/u, '$1')
          .replace(/(?<=\S)\s*(转账)?(附言|备注|留言|说明|用途)[:：]\s*(?=\S)/, ' ')
          .replace(/(?<=\S{2})已收款$|\s*[实应]付(款|金额|车费)?$|(?<=工资)\s?尾号\d{4}$/, ''),
      ),
    ),
  )

/**
 * Where a name had no room: "麦香园" of "麦香园面包店", "抽纸整箱" of "抽纸整箱40包", and "新婚快乐" of "新婚快乐！没赶上". But "极速" of
 * "极速驾校" is a word that nobody has taught.
 */
function withoutTorn(shown: string): string {
  const told = shown.replace(/(?<=\p{Script=Han}{4})(股份?|有|[\d.]+|[，。！？~～]\p{Script=Han}{1,4})$/u, '')
  const [before, last] = wordsIn(told).slice(-2)
  const isHouse = (word: Word | undefined) => /[店馆院厅园楼]/.test(word?.text ?? '')
  const isWhole = (isTorn(before) && !isHouse(before)) || isHouse(last)
  const from = last?.from ?? 0
  return isSingle(last) && !isWhole && (from > 3 || before?.kind === 'maker') ? told.slice(0, from) : told
}

/** "退款-" or "价保退款-" */
const ofRefund = /^\p{Script=Han}{0,4}退款[-－—:：]\s?(?=\S{2})/u
/** What it leaves of a name, such as "九阳空" of "九阳空气炸锅家用". */
export const cutRefund = new RegExp(`${ofRefund.source}(\\S{2,}?)\\s?${dots}`, 'u')

/** "价保退款-【抢先购】红宝···": two signs alone tell nobody what has come back. */
const shortRefund = new RegExp(
  `^(\\p{Script=Han}{0,4}退款)[-－—:：]\\s?(?:【[^【】]*】)?\\s?(\\p{Script=Han}{1,2})\\s?${dots}$`,
  'u',
)

/** "西安市住房保障" of "西安市住房保障和房屋管···", and "陕西省人力资源" */
const ofTown = /^\p{Script=Han}{2,3}[省市](?![场集])\p{Script=Han}{3}/u
const cutOffice = (shown: string) => withoutTorn(shown).replace(/(?<=.{6})[和及与]\p{Script=Han}+$/u, '')

/**
 * "小象妈妈母婴店-婴儿指甲···": of what was bought there too little shows. And "加绒打底裤女秋冬···" goes on with what nobody
 * has to know.
 */
export function withoutCutThing(whole: string): string {
  const [, refund, sign = ''] = shortRefund.exec(whole) ?? []
  if (refund && !knowsThing(sign)) return `${refund} ${sign}`
  const name = endsInDots.test(whole) ? whole.replace(ofRefund, '') : whole
  const [begin = ''] = endsInDots.test(name) ? (ofPart.exec(name) ?? []) : []
  if (begin) return begin + withoutCutThing(name.slice(begin.length))
  const [, shop = ''] = /^(\S{3,})[-－—](\p{Script=Han}{1,5}|\d+)\s*([.．·•:：]{2,}|…)$/u.exec(name) ?? []
  if (tells(shop) || /订单$/.test(shop)) return shop
  const [, shown = ''] = /^(.{4,}?)\s*([.．·•:：]{2,}|…)$/u.exec(name) ?? []
  return (ofTown.test(shown) ? cutOffice(shown) : paidFor(cleaned(withoutTorn(shown)))) || name
}

/** It is read as a bracket that nothing has opened, behind one as one more or as a colon; and dots stand for what had no room, as in "2026年0···". */
export function withoutArrow(name: string): string {
  const shown = name
    .replace(
      /(?<=\p{Script=Han})[-－—](20\d{2}年\d{1,2}|(20\d{2}年)?\d{0,2}月?\s*[.．·•…]+([:：]\d?)?)$|(?<=公司)[-－—]\d{1,2}$/u,
      '',
    )
    .replace(
      /(?<=[)）])[\s)）:：]+$|(?<=^[^(（]{2,})[)）]$|[、，,]+$|([-－—][-－—\s.．·…]*|\s*[·•]{2,})$|(?<=\p{Script=Han}{2}|[)）])(((股份?)?(有(限(责任)?公?)?)?|(官方)?旗舰?店?)\s*([.．·•…:：]{2,4}|…)\d?|(股份)?有限(责任)?公?|公[.．]|(?<=\p{Script=Han}{2})(官方旗?舰?|(?<![桌国彩红锦])旗舰?))$/u,
      '',
    )
  return /[.．·•…]\d?$/.test(name) ? withoutTorn(shown) : shown
}
