import { knowsThing } from '../../category/categoryByWords'
import { withoutCarrier } from '../carriers'
import {
  appBeside,
  appOf,
  isCity,
  isPerson,
  namesKind,
  namesMarket,
  namesNothing,
  soldAtMarket,
  tells,
} from '../names'
import { besideOf, fee, isBack, isBroad, isOwnThing, isWritten, regular } from './beside'
import type { Told, ToldRow } from './clues'
import { lastPart } from './lastPart'
import { namesAmong } from './namesAmong'
import { isRemark } from './remarks'
import {
  isCalledKin,
  isNobody,
  isOfAnySeller,
  isSeller,
  isSomebody,
  isTitled,
  sellerOf,
  sellsMany,
  titleOfGoods,
} from './sellers'
import { cleaned, isRegistered, shortened } from './shortened'
import { isFee } from './thingsIn'
import { isMending, isOccasion, isPartOfPrice, isPurchase, isServing, isThought, isWish } from './thoughts'
import { toldOnce } from './toldOnce'
import { fits, forPictures } from './width'
import { withoutWhere } from './withoutWhere'
import { isBought, isThing, type Word, wordsIn } from './wordsIn'

/** What a sheet has at its foot, and where a card was used. */
const isOfAll =
  /^(合计|非商家(消费)?|\p{Script=Han}[A-Z][·A-Z\d]*\*+[A-Z\d]*|CN|CHN|HKG?|MO|TW|JPN?|USA?|SGP?|THA?|KOR?|GBR?|IE|FR|DE|AU)$/u

/** "外卖订单" of "亲情卡-许宁-外卖订单" */
const cardOfFamily = /^亲[情属友]卡[-－—]\p{Script=Han}{2,4}(消费\s|[-－—])(?=.{2})/u

/** That money has come back shows beside the name. */
export const ofRefund = /^退款[-－—:：]\s*(?=\S{2})/

/** "为138****5521充值100.00元，谨防诈骗" */
const ofPhone = /^为[\d*]+(充值|[交缴]费)[\d.]*元?([，,].*)?$/

/** "乘车码立减1元" and "代金券抵扣5元" tell what it would have cost. */
const isDiscount =
  /^(?!.*买)\S{0,5}([立直][减降]|满\d+元?[减送]|抵扣|返.{0,2}红包|返现|优惠|国补|返\d|(?<!\d)\d分钱)(乘\p{Script=Han}{2}|[¥￥\d.元%购补贴]*)$|^国补|^以旧换新(补贴)?$/u

/** "支付宝-消费" names at least who has carried it. */
function toldIn(text: string): string {
  const told = withoutCarrier(
    text
      .replace(cardOfFamily, '')
      .replace(ofRefund, '')
      .replace(ofPhone, '充值')
      // It has paid for the room.
      .replace(/押金预授权完成$/, '')
      // Another company is called 中国石油.
      .replace('中国石油化工', '中国石化'),
  )
  if (/^先骑后付$/.test(told)) return '单车骑行'
  return appOf(told) || (/^(消费|支付|付款|平台商户)$/.test(told) ? text : told)
}

/** "中秋月饼/周杰" and "房租（何静）" */
function withoutWhom(text: string, whom = ''): string {
  const bare = text.replace(/[)）]$/, '')
  const why = whom && bare.endsWith(whom) ? bare.slice(0, -whom.length) : ''
  return /..[-/|(（]$/.test(why) ? why.slice(0, -1) : text
}

/** Some people are called "。" in a payment app. */
const isNoName = /^[\p{P}\p{Sm}\p{Sk}\s]+$/u

export const textsIn = (columns: Record<string, string>): Told[] =>
  Object.entries(columns)
    .map(([column, text]) => {
      const app = column === 'party' ? appBeside(text, columns.goods ?? '') : ''
      return { column, text: withoutWhom(app || toldIn(text), columns.holder) }
    })
    .filter(
      ({ text }, place, all) =>
        /[^\d*]/.test(text) &&
        !isNoName.test(text) &&
        !isOfAll.test(text) &&
        all.findIndex((other) => other.text === text) === place,
    )

/** They tell what many payments have in common. */
const general = ['way', 'subcategory']
/** "薛**", "t_1538****" */
const isMasked = /\*{2}/

const isWash = /(干洗|洗衣|裁缝|改衣)\S{0,2}$/
const isEatery = /(饭店|酒楼|餐厅|食府|大排档|小厨|[菜面饭粥]馆)$/

/** "豆花绝育" beside "瑞派宠物医院": what people have written themselves tells them more than where it was. */
const ownName = (party: Told, { texts }: ToldRow) =>
  isEatery.test(party.text) || isWash.test(party.text) || wordsIn(party.text).some(isThing)
    ? undefined
    : texts.find(
        ({ column, text }) =>
          ['goods', 'summary', 'remark'].includes(column) &&
          !party.text.includes(text) &&
          !namesKind(text) &&
          !isOfAnySeller(text) &&
          wordsIn(text).some(isThing) &&
          !isThought(text),
      )

/** "中秋购物卡" */
const isGift = /^(中秋|端午|春节|元旦|国庆|生日|\p{Script=Han}{2}节)的?\p{Script=Han}{2,}/u

/** In a book what somebody has written tells more than its lists do. */
function ownWords(one: Told, row: ToldRow): Told | undefined {
  if (row.writer !== 'book') return undefined
  const among = (...columns: string[]) =>
    row.texts.find(({ column, text }) => columns.includes(column) && tells(text) && !namesKind(text))
  // "院子里打井的定金" beside "老房子", and "妇女节红包" beside "福利"
  if (/category$/.test(one.column))
    return (
      among('remark', 'goods', 'summary') ??
      row.texts.find(({ column, text }) => column === 'remark' && isGift.test(text) && one.text !== '红包')
    )
  if (one.column === 'party') return ownName(one, row)
  // "石家庄到西安运费" before "百货 21吨", and "报名费" before "分两次交，这是第一次"
  const paid = row.texts.find(({ column, text }) => column === 'goods' && isFee.test(text))
  const fee = paid && (tells(paid.text) || isThought(one.text)) ? paid : undefined
  if (one.column === 'summary' && !isFee.test(one.text)) return fee
  // "芙莉莲 景品" before "盒子有压痕"
  const item = one.column === 'remark' ? (among('goods') ?? fee) : undefined
  // "小燕生日蛋糕" before "和思雨一起买的"
  const isAside = item?.text.endsWith('的') && isThought(item.text) && wordsIn(one.text).some(isThing)
  return item && !isAside && !isBroad.test(item.text) ? item : undefined
}

const ticket = /^((火车|高铁|动车|车|退)票款?|退款|[CDGKTZ]\d+次?|[-－—:：\s])+/
const stations =
  /^((?!火车|高铁|动车|[票网])\p{Script=Han}){2,6}(\s?[-－—→~]+\s?|至|到)((?!火车|高铁|动车|[票网])\p{Script=Han}){2,6}/u
/** "太原南-北京西" of "火车票 太原南-北京西 二等座": who sells it, everybody knows. */
function journeyIn({ texts }: ToldRow): Told | undefined {
  const goods = texts.find(({ column }) => column === 'goods')
  const isTrain =
    /^[CDGKTZ]\d{1,4}次?\s/.test(goods?.text ?? '') ||
    texts.some(({ column, text }) => column === 'party' && /铁路|12306/.test(text))
  if (!isTrain) return undefined
  const [text] = stations.exec(goods?.text.replace(ticket, '') ?? '') ?? []
  return text ? { column: 'goods', text } : undefined
}

/** "黄鼠狼来过" beside "修鸡窝", but not "看店两天" beside a teahouse. */
const isAside = (one: Told, { column, text }: Told) =>
  one.column === 'goods' && column === 'remark' && isThought(text) && !/^[寄送]?给/.test(text)

/** "收费" beside "银川" */
const isDue =
  /^(?!.*[消缴付])\S+(?<!会员?)费$|(津贴|补贴|罚款|税款|保险金|分红|报销|贷款还款|[医社]保(代扣|缴费)?)$/
const isKnownDue = ({ text }: Told) => isDue.test(text) && knowsThing(text)
export const isPlace = (text: string) =>
  isCity(text) ||
  /[分支]行$/.test(text) ||
  (!text.endsWith('场') && wordsIn(text).every(({ kind }) => kind === 'place'))
/** "境外汇款手续费" beside "UNIVERSITY OF SYDNEY" */
const isOfBank = ({ column, text }: Told) => column === 'way' && /..(手续|电报|工本)费$/.test(text)
/** "生育津贴" beside "南昌市医疗保险事业管理局" */
const isOffice = /((?<!供电)局|厅|[支大]队|支部|委员会|管理中心)$/
/** "按年提取" and "按月发放" tell nothing without whoever does it. */
export const isDoneAlone =
  /^(按[年月季期次]度?|每[年月季]|[年月季]度|定期|批量|约定|一次性|自动|部分|[租购建]房|退休|离职|月冲|满期|到期|期满)+(提取|发放|给付|领取|支取|划转|代扣)(还贷|租房)?$|^[提支]取(还贷|租房)$/
/** "社会保险" of "社会保险事业管理局": beside what an office does its field tells enough. */
const ofOffice = /(事业|事务|基金|资金|经办|服务|管理|股份|有限|责任)*(中心|[局处所]|公司)$/

/** "with Tong" beside "museum ticket" tells who else was there. */
const isCompany = /^with \S+( and \S+)?$/i

/** "报名费首付", "Wallet充值" and "信息费" tell little without whoever gets them, whose registered name may leave no room. */
const isFeeAlone =
  /^(?=.{2,6}$).*(费|首付|[尾余首]款|[定订押]金)|^\S{0,2}期款|^\S{0,2}(补[收缴交]|欠费)$|^\S{1,2}票(\d+张)?$|^(e?-?wallet|钱包|余额)充值$/i
const inFewSigns = (text: string) => forPictures(() => shortened(text))

/** "罗倩" and "新婚快乐", but no "加油" beside "阿婆水果摊": what people write to each other tells little without them. */
function saidTo({ writer, isIncome, texts }: ToldRow): [Told, Told] | undefined {
  const whom = texts.find(({ column }) => column === 'party')
  const said = texts.find(({ column }) => column === 'message')
  if (writer !== 'app' || !whom || !said || namesNothing(whom.text)) return undefined
  const isGreeting = (isWish.test(said.text) || isOccasion.test(said.text)) && !knowsThing(whom.text)
  // "押金两个月" is no rent.
  const isDeposit = /^[定订押]金\S/.test(said.text)
  // A customer may be called "橘子汽水".
  const isOrdered = isIncome && !namesNothing(said.text) && !isWish.test(said.text)
  return isGreeting || isDeposit || isOrdered || isWritten(said.text, whom) ? [whom, said] : undefined
}

/** The text by which somebody knows a payment again, and what else tells of it. */
function bestTwo(row: ToldRow): [Told?, Told?] {
  const both = saidTo(row)
  if (both) return both
  const all = namesAmong(row)
  const names = all.filter(({ column }) => column !== 'category')
  const category = row.texts.find(({ column }) => column === 'category')?.text ?? ''
  const isTold = names.some(({ text }) => tells(text))
  const telling = names.filter(
    ({ text }) =>
      !(names.length > 1 && isCompany.test(text)) &&
      (tells(text) || (!namesNothing(text) && (namesKind(text) || !isTold))),
  )
  // "路边" beside "补胎" tells nothing.
  const vague = names.filter(({ text }) => namesKind(category) || knowsThing(text))
  const [one, ...others] = telling.length > 0 ? telling : vague
  if (!one) return []
  const due = row.texts.find(
    ({ column, text }) => ['summary', 'goods', 'way'].includes(column) && isDue.test(text),
  )
  const payee = due === one ? row.texts.find(({ column }) => isSeller(column)) : one
  if (due && payee && (isPlace(payee.text) || isOfBank(due) || isOffice.test(payee.text))) return [due]
  // "医保缴费" beside "周果 2027年度"
  if (due && row.writer === 'bank' && one.column === 'goods' && isKnownDue(due) && !knowsThing(one.text))
    return [one, due]
  // "按年提取" beside "市公积金中心"
  const doer = isDoneAlone.test(one.text) && row.texts.find(({ column }) => isSeller(column))
  if (doer) return [one, doer]
  // "代发" beside "美团"
  const whom =
    namesNothing(one.text) &&
    row.texts.find(
      ({ column, text }) =>
        // "顾客消费" tells less than "抖音支付".
        isSeller(column) && text !== one.text && (!namesNothing(text) || namesMarket(text)),
    )
  if (whom) return [whom]
  // "美团打车-订单2612" beside "美团"
  const kindSold =
    row.writer === 'app' &&
    one.column === 'party' &&
    namesMarket(one.text) &&
    !tells(one.text) &&
    row.texts.find(({ column, text }) => column === 'goods' && soldAtMarket(text))
  if (kindSold) return kindSold.text.includes(one.text) ? [kindSold] : [one, kindSold]
  // "妈妈" beside "这个月手头紧先给这么多"
  const isLongThought = !fits(one.text) && !knowsThing(one.text) && !wordsIn(one.text).some(isThing)
  const kin =
    row.writer === 'book' &&
    isLongThought &&
    row.texts.find(({ column, text }) => isSeller(column) && text.length < 4 && isCalledKin.test(text))
  if (kin) return [kin]
  // "小豆花烙锅" beside "周三不想做饭"
  const isIdle = one.column === 'remark' && isThought(one.text) && !wordsIn(one.text).some(isBought)
  const shop =
    row.writer === 'book' && isIdle && row.texts.find(({ column, text }) => column === 'party' && tells(text))
  if (shop) return [shop, one]
  // "贷款还款" beside "贷款扣款"
  const charged =
    one.column === 'summary' &&
    /扣[款费]$/.test(one.text) &&
    row.texts.find(({ column, text }) => /goods|remark/.test(column) && !namesNothing(text))
  if (charged) return [charged]
  // "代发报销款" beside whoever pays it
  const paidOut =
    one.column === 'holder' && row.texts.find(({ text }) => /^代发(?!其[他它])..+[费款]$/.test(text))
  if (paidOut) return [paidOut]
  const seller = sellerOf(one, row)
  if (seller) return [seller, one]
  const own = ownWords(one, row)
  if (own) return isAside(own, one) ? [own] : [own, one]
  const journey = journeyIn(row)
  if (journey) return [journey]
  const title = titleOfGoods(row)
  if (title && (one === title || one.column === 'party'))
    return [
      title,
      row.texts.find(({ column, text }) => column === 'party' && sellsMany.test(text) && fits(text)),
    ]
  const other =
    others.find(
      ({ column, text }) =>
        !general.includes(column) &&
        !namesNothing(text) &&
        !isMasked.test(cleaned(text)) &&
        !isAside(one, { column, text }),
    ) ?? besideOf(one, row, all)
  const party = row.texts.find(({ column, text }) => column === 'party' && !text.includes('12306'))
  const short = shortened(one.text)
  // "大麦 演出票", but no "京东 电费"
  const isKnown = party && !isRegistered(party.text) && (tells(party.text) || short.includes('票'))
  const whoGets = isFeeAlone.test(isKnown ? short : one.text) ? party : undefined
  return [one, other ?? whoGets]
}

/** Its name stands beside each of them. */
const isOfSchool = /(学|住宿)费$/

/** Whether a text alone tells more of a payment than the one by which it is known best. */
function tellsMore(other: Told, one: Told, { writer, isIncome, texts }: ToldRow): boolean {
  if (other.column === 'goods' && isOfSchool.test(other.text)) return true
  if (other.column === 'goods' && isOfAnySeller(other.text)) return false
  const isKnown = knowsThing(other.text.replace(isBack, ''))
  // "Steam钱包充值" beside the company that sells it
  if (other.column === 'party' && /..充值$/.test(other.text)) return !one.text.includes('充值')
  // "大衣" was only washed.
  if (other.column === 'party' && isWash.test(other.text)) return !/[洗改]/.test(one.text)
  // "电影票钱" tells more than who has lent it.
  if (one.column === 'party') {
    // "圣诞聚餐AA" beside "厨房群"
    if (other.column === 'message' && one.text.endsWith('群') && !namesNothing(other.text)) return true
    if (isServing.test(other.text)) return false
    // Whoever has bought something is known by no more than a nickname.
    if (
      writer === 'app' &&
      isIncome &&
      other.column === 'goods' &&
      !isPerson(one.text) &&
      !/退/.test(other.text)
    )
      return tells(other.text) && !isWish.test(other.text)
    if (sellsMany.test(one.text)) return tells(other.text)
    // "豆包寄养8天" beside "爪爪宠物生活馆"
    const isOwn =
      other.column === 'message' &&
      tells(other.text) &&
      !/^第|的$|^.{2,3}费$|[那各]\S{0,2}[顿桌次张]$|场两?张$/.test(other.text)
    if (isOwn && !isSomebody(one.text) && !isWish.test(other.text) && !isOfAnySeller(other.text)) return true
    if ((isPartOfPrice(other.text) && !namesNothing(other.text)) || isMending.test(other.text)) return true
    const isSent = texts.some(({ column, text }) => column === 'way' && /^(转账|群收款)$/.test(text))
    const tellsThing =
      isOwnThing(other.text) ||
      ((other.column === 'message' || (isSent && other.column === 'remark')) && tells(other.text))
    return (
      tellsThing &&
      !isWish.test(other.text) &&
      (!knowsThing(one.text) ||
        // "闲置小白鞋" beside "桃子爱吃桃", who has bought them
        (isIncome && !other.text.includes('退')) ||
        isTitled.test(one.text) ||
        ((isSent || isCalledKin.test(one.text)) && !isThought(other.text)))
    )
  }
  // "琴弦" beside "SHAR MUSIC ANN ARBOR"
  if (one.column === 'goods' && writer === 'bank')
    return (
      !knowsThing(one.text) && ((other.column === 'remark' && isOwnThing(other.text)) || isKnownDue(other))
    )
  // Who pays "助研津贴" is known anyway.
  if (one.column === 'holder')
    return (
      tells(other.text) &&
      (isPerson(one.text)
        ? !isWish.test(other.text)
        : isIncome && (isKnown || (!fits(one.text) && /\p{Script=Han}/u.test(other.text))))
    )
  // "面粉酵母" in a list of what was bought, where "馒头没发起来" is noted beside it.
  if (one.column === 'remark' && other.column === 'goods' && writer === 'book' && isThought(one.text))
    return true
  // "水电煤" tells more than what somebody thinks of it.
  const isKind = /category$/.test(other.column) || fee.test(other.text)
  return (
    one.column === 'remark' &&
    isKind &&
    other.text.length > 1 &&
    regular.test(other.text) &&
    !/^(罚款|停车费?)$/.test(other.text) &&
    // "去东渡码头接浩浩"
    !(other.text === '打车' && /[去到回接送从]/.test(one.text)) &&
    isThought(shortened(one.text)) &&
    !wordsIn(one.text).some(({ kind }) => kind === 'shop' || kind === 'maker')
  )
}

/** "贷款扣款" beside "贷款还款", and "批量结息" beside "活期利息" */
const withoutBank = (text: string) =>
  text
    .replace(/^(系统|自动|批量|代[发扣缴付])+(?=..)/, '')
    .replace('结息', '利息')
    .replace(/(?<=..)(扣[款费]|还[款本]|入账|存入|支出)$/, '')

/** "9月物业费" says what "代扣物业费" does, and "短信服务费" what "短信费" does. */
const saysThat = (other: string, text: string) =>
  other.toLowerCase().includes(text.toLowerCase().replace('铁路12306', '12306')) ||
  (/[款费息条资金]$/.test(other) && other.replace('结息', '利息').includes(withoutBank(text))) ||
  // "中石化" and "中国石化"
  other.replace('国', '') === text ||
  (/..[费金]$/.test(text) && other.endsWith(text.slice(-3))) ||
  (/..费$/.test(text) && /费$/.test(other) && other.includes(text.slice(0, -1)))

const when =
  /^(\d{1,2}|[一二三四五六七八九十]{1,2})月(份|[上下]半?月?)?$|^(?!.*[过课])\p{Script=Han}{1,3}(?<![一二两三四五六七九十几])节$|^(中秋|端午|春节|国庆|元旦)$|^第?[一二三四]季度$|^[上下]半年$/u

const isWhen = (text: string) => when.test(text.replace(/的$/, ''))

/** "4月工资" and "教师节奖金": neither tells anything alone. */
function whenPaid({ writer, texts }: ToldRow): string {
  const note = texts.find(({ text }) => isWhen(text))?.text.replace(/的$/, '') ?? ''
  const kind = texts.findLast(({ column }) => /category$/.test(column))?.text ?? ''
  const name = note + kind
  return writer === 'book' && note && kind && !isBroad.test(kind) && fits(name) ? name : ''
}

/** "明制马面裙" and not "木槿" of "木槿年华明制马面裙汉服女", which "木槿年华汉服店" sells. */
function shortTitle({ column, text }: Told, { texts }: ToldRow): string {
  const short = shortened(text)
  const seller = texts.find((told) => told.column === 'party')?.text ?? ''
  const from = text.indexOf(short)
  // "石头门坎素包" of "石头门坎素包古文化街店双人餐", and no "麻花古文化街店"
  const [branch = ''] =
    (tells(seller) && text.startsWith(seller) && /^\S{2,12}?店/.exec(text.slice(seller.length))) || []
  const isTorn = !short.startsWith(seller) || short.length === seller.length + 1
  if (branch && from >= 0 && from < seller.length + branch.length && isTorn) return shortened(seller)
  let place = 0
  while (place < seller.length && text[place] === seller[place]) place += 1
  const isOfSeller = from >= 0 && from < place && (from > 0 || short.length <= place)
  if (column !== 'goods' || !isOfSeller || wordsIn(short).some(isKnownSeller)) return short
  // "遮阳网" of "遮阳网工厂店"
  if (short.length >= place && wordsIn(short).some(isBought)) return short
  const rest = shortened(text.slice(place).trim())
  return wordsIn(rest).some(isBought) && !rest.endsWith('式') ? rest : short
}
const isKnownSeller = ({ kind }: Word) => kind === 'shop' || kind === 'maker'

/** "借你500" of "借你500周转", but no "还一" of "还一半" */
const lentSum = /^.{0,2}[借还]你?(\d+|(?=.?[十百千万])[一二两三四五六七八九十百千万]+)/

/** "马玉芳 份子钱" of "份子钱 恭喜恭喜", and "王子昂 车票钱" of "还你上次的车票钱" */
function inBrief(whom: string, said: Told): string {
  const name = said.column === 'goods' ? whom : whom.replace(/[(（].*/, '')
  const [thing = ''] = /(?<=.的)[^\s，,。!！].+$/.exec(said.text) ?? []
  const clauses = said.text.split(/[\s，,。!！]+|(?:谢谢|感谢|辛苦(?!费)).{0,3}$/).filter(Boolean)
  const first = clauses.find((clause) => !namesNothing(clause) && !isWish.test(clause)) ?? ''
  // "灯泡，插座" is one half as much as the other.
  const isListed = clauses.slice(1).some((clause) => wordsIn(clause).some(isBought))
  const isTold = isSomebody(name) && !isListed && (knowsThing(first) || /[钱款费借还帮修搬]/.test(first))
  const parts = [
    isPerson(name) && knowsThing(thing) ? thing : '',
    [clauses[0] ?? ''].find(isPartOfPrice) ?? (isTold ? (lentSum.exec(first)?.[0] ?? first) : ''),
  ]
  // "罗小琴 生日快乐" of "对不起晚了 生日快乐"
  if (isSomebody(name)) parts.push(clauses.find((clause) => /^..快乐$/.test(clause)) ?? '')
  return (
    parts
      .map((part) => part && !part.includes(name) && `${name} ${part}`)
      .find((both) => both && fits(both)) || ''
  )
}

/** "接送机" and "租车" beside "西安咸阳国际机场 舒适型5座": where somebody was met tells less than what was done. */
const isStation = /(机场|火车站|[东南西北]站)$/
function doneAtStation(name: string, { column, text }: Told, { texts }: ToldRow): string {
  if (column !== 'goods' || name === text || !isStation.test(name)) return ''
  const kind = texts.find((told) => told.text !== text && wordsIn(told.text)[0]?.kind === 'service')?.text
  return kind ? ([`${kind} ${name}`, kind].find(fits) ?? '') : ''
}

/** "LEGO乐高" beside "乐高机械组" */
const latinFirst = /^[a-z .&'-]+(?=\p{Script=Han})/iu

/** "住房公积金 按年提取": what an office does tells little alone, and less than whose office it is. */
function besideField(office: string, deed: string): string {
  const field = office.replace(ofOffice, '')
  const end = lastPart(field, (part) => fits(`${part} ${deed}`))
  const known = [office, field, end].filter((who) => who.length > 3).map((who) => `${who} ${deed}`)
  return [...known, office].find(fits) ?? ''
}

/** "分期手续费" beside "账单分期" */
const isDebt = /^(账单|现金)分期$/
const costOfDebt = /分期\S{0,3}(费|利息)/
const partOfPrice = /首付款?|[定订押]金|[首中尾]期?款/
const partAlone = /^([定订押]金|[首尾余]款)$/

const longestRemark = 20

/** "少了一份花甲没上，说好退", "多给了两块不用找" and "鱼不新鲜" tell a shop how it went, and not what was paid for. */
const isComplaint =
  /^(又|还|上次)?([少漏]([了上]|给了?)|多[给付收]了?|还有.*没[上给])|没上|^不用找|不新鲜|(下次|再也)不.{0,2}[来买吃]|说好[退送]/

/** What a payment's bill is called. Its category shows beside it anyway. */
export function nameOf(told: ToldRow): string {
  const isNoted = ({ column, text }: Told) =>
    (column === 'remark' || (column === 'goods' && told.writer === 'book')) &&
    text !== '信用卡' &&
    text.length <= longestRemark &&
    isRemark.test(text)
  // "工资" beside "涨了一点"
  const isKnown = told.writer === 'book' && told.texts.some((one) => !isNoted(one) && !namesNothing(one.text))
  const isOfShop =
    !told.isIncome && told.texts.some(({ column, text }) => column === 'party' && knowsThing(text))
  const texts = told.texts.filter(
    (one) =>
      !(isOfShop && one.column === 'message' && isComplaint.test(one.text)) &&
      (told.isIncome || !isDiscount.test(one.text)) &&
      !(isKnown && isNoted(one)) &&
      !(isDebt.test(one.text) && told.texts.some(({ text }) => costOfDebt.test(text))),
  )
  const row = withoutWhere(texts.length === 0 ? told : { ...told, texts })
  const [one, other] = bestTwo(row)
  const paidWhen = !one || isWhen(one.text) ? whenPaid(row) : ''
  if (!one || paidWhen) return paidWhen
  const name = shortTitle(one, row)
  const done = doneAtStation(name, one, row)
  if (done) return done
  const more = other ? shortTitle(other, row) : ''
  if (!other) return name
  // "年终奖" beside "工资"
  if (name === '工资' && /[奖金费贴]$/.test(more)) return more
  if (more === '工资' && /[奖金费贴]$/.test(name)) return name
  if (saysThat(name, more) || saysThat(more, name)) {
    // "12月工资" beside "代发工资", "银行卡年费" beside "年费", and "妈妈生日" beside "妈妈"
    const isLess =
      withoutBank(name) !== name ||
      (/^.{1,2}[费息险]$/.test(name) && more.endsWith(name)) ||
      (isSeller(one.column) && ['message', 'remark'].includes(other.column) && isSomebody(name))
    return isLess && more.length >= name.length && withoutBank(more) === more ? more : name
  }
  const kind = [one, other].find(({ column }) => /category$/.test(column))
  const note = kind === one ? more : name
  // "航拍 定金" and "妈妈给的 买羽绒服"
  const isKindFirst = kind && (partAlone.test(note) || (row.isIncome && isPurchase.test(note)))
  const isOneFirst = isKindFirst ? kind === one : row.texts.indexOf(one) < row.texts.indexOf(other)
  const joined = (mine: string, others: string) => (isOneFirst ? `${mine} ${others}` : `${others} ${mine}`)
  const withBriefSeller = isSeller(one.column)
    ? joined(inFewSigns(name), more)
    : joined(name, inFewSigns(more))
  const isVague = isFeeAlone.test(isSeller(one.column) ? more : name)
  const whole = joined(name, more)
  const both = !fits(whole) && isVague && fits(withBriefSeller) ? withBriefSeller : whole
  // "给恋与充了 不要告诉任何人" beside "游戏"
  const isNamed = knowsThing(name) || wordsIn(name).some(isThing)
  const isLeftOver = told.writer === 'book' && name !== one.text && !isNamed && tellsMore(other, one, row)
  const [seller, sold] = isSeller(one.column) ? [name, more] : [more, name]
  const isSold = told.writer !== 'book' && [one, other].some(({ column }) => column === 'goods')
  const once = isSold && [one, other].some(({ column }) => isSeller(column)) ? toldOnce(seller, sold) : ''
  if (once && fits(once)) return once
  // "滴滴打车" beside "滴滴出行"
  const isTwice =
    seller.replace(latinFirst, '').slice(0, 2) === sold.slice(0, 2) &&
    isSeller(one.column) !== isSeller(other.column)
  if (fits(both) && isTwice && wordsIn(name).slice(0, 1).some(isKnownSeller))
    return isSeller(one.column) ? more : name
  if (fits(both) && !isLeftOver && (isVague || !(isNobody(one) || isNobody(other)))) return both
  const deed = isDoneAlone.test(sold) ? besideField(seller, sold) : ''
  if (deed) return deed
  const [whom, said] = isSeller(other.column)
    ? [more, { ...one, text: name }]
    : [name, { ...other, text: more }]
  // "厨房（水槽+龙头）" beside "装修" is nobody.
  const alone =
    (!/category$/.test(other.column) && inBrief(whom, said)) || (tellsMore(other, one, row) ? more : name)
  // "福建大剧院 荔枝换绛桃", and "开元森泊度假乐园 首付款" of a dear stay there
  const parts = isSold && alone === seller ? [partOfPrice.exec(sold)?.[0] ?? '', inFewSigns(sold)] : []
  return parts.map((part) => part && `${seller} ${part}`).find((both) => both && fits(both)) || alone
}
