import { moneyOf } from '../money'
import { namesNothing as isAnybodys, namesKind } from '../names'
import { isSomebody } from '../naming/sellers'
import { isSum } from '../payments'
import { isOfPeople } from './customers'
import { kindsIn } from './kinds'
import { isOwnKind, type Places } from './places'
import { holds, thingsIn } from './plainColumns'

/* Which column names each payment, by what stands in it, where no head that is known does. */

/** One of them tells what each payment was for. */
export const naming = ['goods', 'party', 'holder', 'from', 'to'] as const

export const namesNothing =
  /图标|图片|是否|报销|机主|^(户名|用户(姓名|名称?))$|状态|发票|收据|附件|设备|收[银款]员|款台|天气|必要|序号|^房间$|门牌|(?<!人民)币|编号|标[签记]|余|剩|结存|单价|量$|(?<!钱)数(?!目|额)|账单?[户本期月周年]|资[产金](?!流)|成员|归属|所属|使用人|钱包|account|wallet|^paid|^payer|记账[者人]|谁[付花买出掏充交]|^[怎咋]么?样?[付给收结转]|[付掏]钱的|时长|多久|体[重温]|身高|里程|读数|[小工]时|方式|渠道|年月|地址|电话|^no|(^|uu|[^a-z])id$|(?<one>[一-龥])不\k<one>|(?<!型)号$|卡$|号码$|(吗|没有?)$/i

const fewestThings = 3

/** No list of one's own has them. */
const ofOthers = ['category', 'kind', 'balance', 'holder', 'state', 'order', 'from'] as const

/** "谁" may also have paid, but not beside them. */
const isPresent =
  /^([送随回来去][礼出了]*去?(金额?|多少钱?)?|给|礼金|上礼|份子钱?|事由|由头|场合|缘由|原因|[什啥]么?事|为[什啥何]么?)$/

const isAnybody = /^((给了?)?谁家?|哪家|人名?|对方|亲[友戚朋]|主家|名字|关系人)$/

/** "送给谁" and "随礼对象" */
const isGiven =
  /^[送随回](礼|了|给)*(谁家?|的?人|对象)$|^送给$|^给谁家$|^人情对象$|^[送帮替]谁\S{0,2}的$|^谁家?(过[事寿]|办[事酒]|借的|结婚|出嫁|生日|满月|搬家|乔迁)$/

/** Whom a present was for, or who has made it. */
export const isPerson = (heads: string[], head = '') =>
  head === '姓名' ||
  isGiven.test(head) ||
  (isAnybody.test(head) && heads.some((other) => isPresent.test(other)))

const isOfPerson = /^(关系|称呼|单位|部门|班级|住址|地址|村)$/

/** Beside others of a family: nobody is paid there. */
const isOneself = /^(我|自己|本人)$/

export const isProject = /^项目(名称)?$/

/** Who else was there, how it was paid, what for and which one it was, and how somebody liked it: all of that stands beside a name. */
const isAsideHead =
  /^(都|还)?(跟|和|同|陪|带|与|有)谁|一起|同[伴行]|^(怎么|咋|[用拿]的?(啥|什么))[付给寄转汇]|[啥么嘛]用(的|场|处)?$|^[拿用]来|^放哪|颜色|尺[码寸]|感[想觉受]|评[价分语]|^体验$|牌子|品牌|^(咋|怎么)样|^\S{0,3}(?<liked>.)不\k<liked>.?$/
const isAsideCell =
  /^((微信|支付宝|现金|花呗|白条|云闪付|刷卡|转账|(微信|支付宝)?(零钱通?|余额宝?)|\S{0,4}([工农中建交招]行|银行|信用|储蓄|工资|交通|公交|饭)卡|\S{2,6}银行[(（]\d{4}[)）])(支付|付款?|转账)?|[早晚]上|[上中下]午|不?[值贵会能行好是要够]|[有无否]|没有?|划算|便宜|还行|一般|需要|想要)$/

/** "全家", "同事4个", "小李和阿辉" */
const isCompany =
  /^(我|自己|一个人|独自|全家|大家|孩子|儿子|女儿|[大二]宝|(我|他|她|老)?[爸妈婆公]{1,2})$|同[事学桌]|[室朋校战舍牌队]友|闺蜜|[们人组]$|一行$|^[小老阿]\S[和、]/
const isWhose = new RegExp(`${isOfPeople.source}|[谁人家店]|客户|公司|平台|老板|单位|哪`)
const isWhom = (cell: string) => isCompany.test(cell) || isSomebody(cell)

/** "食堂" and "药店", which tell little alone. */
const areMany = (rows: string[][], place: number) =>
  new Set(rows.flatMap((row) => (/\p{L}{2}/u.test(row[place] ?? '') ? row[place] : []))).size > 1

/** "开心" and "还行" below "心情", where others write a note. */
const isMood = /心情|情绪/
const isShort = (cell: string) => cell.length <= 3

/** "餐饮-买菜", but not "打车-先享后付" */
function isWithinKind(cell: string): boolean {
  const [kind = '', own = ''] = kindsIn(cell)
  return /^\p{Script=Han}{1,8}(?<!付)$/u.test(own) && namesKind(kind) && !isAnybodys(kind)
}

/** Beside what was done there, as apps list rides, a town tells nothing. */
const isTown = /城市$|^(省份?|地区|区域)$/

/** "2.1公里" and "12分钟" */
const isMeasure = /^[\d.]+\s?(公里|千?米|k?m|[分秒]钟?|小时|min|h|[千公]?[克斤]|kg|度|kwh|升|l)$/i

/** Where somebody has been, beside what they paid for there. */
const isTrip = /^去了?哪[里儿]?[玩了]?$|^目的地$/

interface Named {
  heads: string[]
  places: Places
}

const without = ({ heads, places }: Named, others: number[]): Named => ({
  heads: heads.map((head, place) => (others.includes(place) ? '' : head)),
  places: Object.fromEntries(
    Object.entries(places).map(([column, place]) => [column, others.includes(place) ? -1 : place]),
  ) as Places,
})

/** What stands beside the names of payments, where another column has those. */
function asidesIn({ heads, places }: Named, rows: string[][]): number[] {
  const told = [places.goods, places.summary, places.party]
  const open = heads.flatMap((head, place) =>
    head && !namesNothing.test(head) && (told.includes(place) || !Object.values(places).includes(place))
      ? [place]
      : [],
  )
  // "织围巾" below "用途" is what wool was bought for.
  const namesThings = heads.some((head) => /^(?!.*[哪谁家店地]).*(买|东西|物[品件])/.test(head))
  const asides = open.filter((place) => {
    const head = heads[place] ?? ''
    return (
      isAsideHead.test(head) ||
      (namesThings && head === '用途') ||
      // Of a bank "转账" is what has happened.
      (!head.endsWith('摘要') && holds(rows, place, (cell) => isAsideCell.test(cell)))
    )
  })
  const isNaming = (place: number) =>
    !asides.includes(place) &&
    !holds(rows, place, isWhom) &&
    thingsIn(rows, place).size > 1 &&
    rows.filter((row) => row[place]).length > rows.length / 2
  return [...open, places.remark].some(isNaming) ? asides : []
}

/**
 * Where no head that is known names each payment, the column does that tells most different things: "学生" may be all
 * that names an income, and "装配二部" stand beside all that somebody has eaten.
 */
export function withNaming(found: Named, listed: string[][], isPaymentApp: boolean): Named {
  const rows = listed.filter((row) => row.some(Boolean))
  const asides = isPaymentApp ? [] : asidesIn(found, rows)
  if (asides.length > 0) return withNaming(without(found, asides), rows, isPaymentApp)
  const places = { ...found.places }
  const thingsAt = (place: number) => thingsIn(rows, place).size
  // "出差" stands beside many payments whose notes differ.
  const project = found.heads.findIndex((head) => isProject.test(head))
  const isLabel =
    places.category >= 0 &&
    found.heads.some((_, place) => place !== places.party && thingsAt(place) > 2 * thingsAt(project))
  const isOfFamily =
    !isPaymentApp && places.balance < 0 && rows.some((row) => isOneself.test(row[places.party] ?? ''))
  const aside = project >= 0 && isLabel ? project : isOfFamily ? places.party : -1
  if (aside >= 0) return withNaming(without(found, [aside]), rows, isPaymentApp)
  // "对方账户" may have its owner beside the number.
  const account = found.heads.findIndex((head) => /^(交易)?对[方手](账[户号]|卡号)$/.test(head))
  const named = rows.filter((row) => /\p{L}{2}/u.test(row[account] ?? ''))
  if (places.holder < 0 && places.party < 0 && named.length > rows.length / 4) places.holder = account
  // "油费" is one, where few notes stand beside it.
  const filledAt = (place: number) => rows.filter((row) => row[place]).length / rows.length
  const kinds = rows.map((row) => row[places.category] ?? '')
  // "鸡苗60只" and "修鸡窝" are none.
  const areKinds = new Set(kinds).size < rows.length * 0.8 || kinds.filter(namesKind).length > rows.length / 4
  const isNoted = filledAt(places.remark) > filledAt(places.category) * (areKinds ? 0.5 : 0.9)
  if (isOwnKind.test(found.heads[places.category] ?? '') && !isNoted)
    Object.assign(places, { goods: places.category, category: -1 })
  // "收支项目" may have them, whatever somebody's own labels are.
  const hasKinds = places.category >= 0 && found.heads[places.category] !== '标签'
  const isOfBank = isPaymentApp || places.holder >= 0 || places.balance >= 0
  const sorted =
    hasKinds || isOfBank
      ? -1
      : found.heads.findIndex(
          (_, place) => rows.filter((row) => isWithinKind(row[place] ?? '')).length > rows.length / 2,
        )
  if (sorted >= 0) {
    for (const column of ['goods', 'party', 'summary', 'remark'] as const)
      if (places[column] === sorted) places[column] = -1
    places.category = sorted
  }
  const others = found.heads.flatMap((head, place) =>
    head &&
    !namesNothing.test(head) &&
    !(isTown.test(head) && Math.max(places.summary, places.way) >= 0) &&
    !(isMood.test(head) && (places.remark >= 0 || holds(rows, place, isShort))) &&
    !Object.values(places).includes(place) &&
    // "o9x***2f" is any customer.
    rows.some(
      ({ [place]: cell = '' }) =>
        /\p{L}/u.test(cell) &&
        !isMeasure.test(cell) &&
        !cell.includes('**') &&
        !isSum.test(cell) &&
        !moneyOf(cell),
    )
      ? [place]
      : [],
  )
  // "送" and "收" may stand below "类型".
  const listsPresents = rows.some((row) => /^([送随回]礼?金?|给)$/.test(row[places.kind] ?? ''))
  // Of a family the same few stand beside all payments.
  const areOthers = (place: number) => thingsAt(place) > Math.max(fewestThings, rows.length / 2)
  const heads = found.heads.map((head, place) =>
    isAnybody.test(head) && (listsPresents || areOthers(place)) ? '姓名' : head,
  )
  const person = heads.findIndex(
    (head, place) =>
      isPerson(heads, head) &&
      (place === places.party || !Object.values(places).includes(place)) &&
      thingsAt(place) > 1,
  )
  if (person >= 0 && places.holder < 0)
    Object.assign(places, { holder: person, party: person === places.party ? -1 : places.party })
  // Somebody's name tells less than where they were.
  const tellingAt = (place: number) => thingsAt(place) * (holds(rows, place, isWhom) ? 0.4 : 1)
  const ranked = others
    .filter((place) => place !== person)
    .toSorted((one, other) => tellingAt(other) - tellingAt(one))
  const trip = places.from < 0 && places.party < 0 ? heads.findIndex((head) => isTrip.test(head)) : -1
  const spent = places.goods >= 0 ? places.goods : ranked.find((place) => place !== trip)
  if (trip >= 0 && trip !== spent && spent !== undefined)
    return {
      heads,
      places: { ...places, party: trip, goods: spent, to: places.to === trip ? -1 : places.to },
    }
  const [most] = ranked
  // Whatever names each payment stands in each row: "说明" may be no more than a note.
  const isWhole = most !== undefined && filledAt(most) > 0.9 && thingsAt(most) > rows.length / 2
  // Whatever somebody calls it, "床垫" stands beside where it was bought.
  const isByHand = ofOthers.every((column) => places[column] < 0)
  if (
    isByHand &&
    isWhole &&
    places.party >= 0 &&
    thingsAt(most) > 2 * thingsAt(places.goods) &&
    !holds(rows, most, isWhom)
  )
    places.goods = most
  // "篮球" and "书法" may stand before "第一期" and "续费", whatever is above them.
  const label = ranked.find(
    (place) =>
      place < places.goods && filledAt(place) > 0.9 && areMany(rows, place) && !holds(rows, place, isWhom),
  )
  if (isByHand && places.label < 0 && label !== undefined) places.label = label
  const isNamed = naming.some(
    (column) =>
      places[column] >= 0 &&
      // Whom a present was for doesn't tell what it was, unless nothing else does.
      (places[column] !== person || places.remark >= 0 || isOfPerson.test(heads[most ?? -1] ?? '')) &&
      (rows.length < fewestThings || thingsAt(places[column]) > 1) &&
      !(isWhole && filledAt(places[column]) < 0.9),
  )
  if (isNamed || most === undefined) return { heads, places }
  const isUnnamed = [...naming, 'category' as const, 'subcategory' as const].every(
    (column) => places[column] < 0 || places[column] === person,
  )
  // Of a month somebody may have noted no more than two.
  const filled = rows.filter((row) => row[most]).length
  const fewest = filled > 2 ? fewestThings : 2
  const isTelling = (isByHand && isWhole) || thingsAt(most) >= Math.max(fewest, filled / 2)
  if (!isUnnamed && !isTelling) return person >= 0 ? { heads, places } : found
  if (places.goods >= 0) [places.summary, places.goods] = [places.goods, -1]
  // Beside notes, which some payments have, it tells whom each was for, or what.
  const areWhose = isWhose.test(heads[most] ?? '') || holds(rows, most, isWhom)
  places[places.remark >= 0 ? (areWhose ? 'party' : 'goods') : places.category >= 0 ? 'remark' : 'goods'] =
    most
  return { heads: found.heads, places }
}
