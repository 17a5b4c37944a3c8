import { categoryWords, surnames } from '../../../core/words'
import { areAlike, knowsThing } from '../../category/categoryByWords'
import { appOf, isPerson, namesKind, namesNothing, tells } from '../names'
import { withoutCarrier } from '../payments'
import type { Told, ToldRow } from './clues'
import { namesAmong } from './namesAmong'
import { paidFor } from './paidFor'
import { cleaned, isRegistered, shortened } from './shortened'
import { isFee } from './thingsIn'
import { fits } from './width'
import { isBought, isThing, isTitle, type Word, wordsIn } from './wordsIn'

/** What a sheet has at its foot, and where a card was used. */
const isOfAll = /^(合计|CN|CHN|HKG?|MO|TW|JPN?|USA?|SGP?|THA?|KOR?|GBR?|IE|FR|DE|AU)$/

/** "外卖订单" of "亲情卡-许宁-外卖订单" */
const cardOfFamily = /^亲[情属友]卡[-－—]\p{Script=Han}{2,4}[-－—](?=.{2})/u

/** "支付宝-消费" names at least who has carried it. */
function toldIn(text: string): string {
  const told = withoutCarrier(text.replace(cardOfFamily, ''))
  return appOf(told) || (/^(消费|支付|付款)$/.test(told) ? text : told)
}

export const textsIn = (columns: Record<string, string>): Told[] =>
  Object.entries(columns)
    .map(([column, text]) => ({ column, text: toldIn(text) }))
    .filter(
      ({ text }, place, all) =>
        /[^\d*]/.test(text) && !isOfAll.test(text) && all.findIndex((other) => other.text === text) === place,
    )

/** They tell what many payments have in common. */
const general = ['way', 'subcategory']
/** "薛**", "t_1538****" */
const isMasked = /\*{2}/

/** "密室逃脱" beside "部门小伙伴": the book has no such category. */
const isOwnThing = (text: string) =>
  tells(text) && !isBroad.test(text) && knowsThing(text) && !(text in categoryWords)

const isBack = /退[了货款回掉]*/g

/** "牛肉粉加蛋" and "猪肉和藕" name only things. */
const isSaid = ({ kind, text }: Word) => (kind === 'deed' || kind === 'link') && !/^[和加]$/.test(text)

/** "周六" and "AA" of "周六沙滩露营AA" */
const dayOrShare = /^([上这]?周|星期)[一二三四五六日天末](?=.{2})|(?<=.{2})(费用)?AA制?$/gi

/** "空调开太猛", "地铁没了" and "发工资了奖励自己" say why or how, not what was paid for, as "给学员带的水" does. */
function isThought(whole: string): boolean {
  const text = whole.replace(dayOrShare, '')
  // "加肉" beside "抓饭", and "馕坑用" beside "无烟煤"
  if (/^加(?![油班湿])|[^家日药费]用$/.test(text)) return true
  // "跳绳 学校要的" begins with the thing.
  const [first = ''] = text.split(/[\s,，、?？!！]/)
  if (first !== text && (knowsThing(first) || wordsIn(first).some(isThing)) && !isThought(first)) return false
  if (/^第.天|了$|部分$|另[算付]$|[收给付交]的$|没\p{Script=Han}{1,2}起来$/u.test(text)) return true
  // "三楼漏水修屋顶"
  if (/[修换装补通][^了的]{2,4}$/.test(text)) return false
  const words = wordsIn(text)
  // "摊车轮子坏了换一个"
  if (words.some(isThing) && words.some(({ kind, text }) => kind === 'deed' && /^[买换修配补租]/.test(text)))
    return false
  // "盖碗茶坐了一下午"
  if (words[0]?.kind === 'thing') return false
  const last = words.at(-1)
  const behind = words.slice(words.findLastIndex(({ text: word }) => word.endsWith('的')) + 1)
  const isNamed = behind.length < words.length && behind.length > 0 && !behind.some(isSaid)
  return (
    last !== undefined &&
    ['link', 'deed', 'count', 'other'].includes(last.kind) &&
    !knowsThing(last.text) &&
    words.some(isSaid) &&
    !isNamed
  )
}

/** What many bills of a book have in common. */
const isBroad =
  /^(杂|其[他它]|孩子们?$|娃$|家(?![电具政装教居用])|日常(?!用品)|生活(?!费)|个人|公共(?!交通)|固定|必要|额外|临时|零星|意外$|特殊|开[支销]|花销|支出|费用|老[公婆爸妈娘])|[爸妈爷奶公婆哥姐弟妹母]$|^(吃喝|饮食|购物|人情(往来)?|送礼请客|副业|(家具|小)?家电|软件|居家物业)$/

/** "停车" tells what it was, "休闲娱乐" doesn't. */
const longestKind = 3
/** "生活费" */
const isCost = /..[费钱]$/

/** What is paid again and again: who notes such a payment rarely says what it was. */
export const regular =
  /水电|[水电气煤网话车]费(?!用)|燃气|煤气|天然气|(?<!建)房(?!东)|租|贷|物业|停车|加油|打车|(?<!赔偿)罚款|演唱会|理发/

/** "羽绒服" was only washed, "热水器" only mended. */
const done = /^.?[洗修寄].{0,2}$/

/** The book has no category for it. */
const fee = /年费|手续费|税|利息|违约金|滞纳金/

/** It has one for each of them, which shows beside the name anyway. */
const ofIncomes = /工资|薪|奖|兼职|理财|利息|红包|礼金|退款/
const ofIncomesAlone = /^(工资|奖金|兼职|理财)$/
const isShown = (kind: string, isIncome: boolean) =>
  isIncome ? ofIncomes.test(kind) : kind in categoryWords && !ofIncomesAlone.test(kind)

/** What somebody gets from a tenant, an office or at home: "小公寓11月" and "打车" tell only what for. */
const owed = /(?<!退)租(?!车)|^报销|生活费|零花钱/

/** "下大雨" stands beside "打车", "次卧" beside "房租", "年费" beside "信用卡", and "28寸" beside "箱子". */
function kindBeside(note: Told, { writer, isIncome, texts }: ToldRow): Told | undefined {
  if (note.column !== 'remark' && !(writer === 'book' && note.column === 'summary')) return undefined
  const charged = fee.test(note.text) ? undefined : texts.find(({ text }) => fee.test(text))
  const kinds = texts.filter(
    ({ column, text }) => /goods|category$/.test(column) && text.length > 1 && !isBroad.test(text),
  )
  const kind = (isIncome && kinds.find(({ text }) => owed.test(text))) || kinds[0]
  if (charged || !kind || isShown(kind.text, isIncome) || note.text.includes(kind.text.slice(0, 2)))
    return charged
  const isKnown = knowsThing(shortened(note.text).replace(isBack, ''))
  const isOther =
    knowsThing(kind.text) &&
    (!areAlike(note.text, kind.text) || (done.test(kind.text) && !/[洗修换补]/.test(note.text)))
  const isVague =
    isThought(note.text) ||
    ((kind.column === 'goods' || regular.test(kind.text)) && !wordsIn(note.text).some(isThing))
  const isNew = isIncome
    ? !owed.test(note.text) && (owed.test(kind.text) || isThought(note.text))
    : isOther || (isVague && !regular.test(note.text))
  const tellsKind =
    tells(kind.text) ||
    ((kind.column !== 'category' || kind.text.length <= longestKind) &&
      (knowsThing(kind.text) || isCost.test(kind.text)))
  return tellsKind && (isNew || !isKnown) ? kind : undefined
}

/** What people write beside their payments, as no shop does. */
const isOwnWord = ({ column }: Told, { writer }: ToldRow) =>
  column === 'message' || (writer === 'app' && column === 'remark')

/** "电影票" to a friend tells what for, but "加油" only cheers whoever sells fruit. */
const isWritten = (text: string, one: Told) => tells(text) || (!namesNothing(text) && !knowsThing(one.text))

/** "采暖费" beside "沈阳惠天热电", "吃饭" beside "沧州", "早餐" beside "王姐", and "12月工资" beside "苏州澄湖医院" */
function purposeBeside(whom: Told, { writer, isIncome, texts }: ToldRow): Told | undefined {
  const isStranger = writer === 'book' && whom.column === 'party' && !knowsThing(whom.text)
  const isPayer = writer === 'bank' && isIncome && whom.column === 'holder' && !isPerson(whom.text)
  return texts.find(
    ({ column, text }) =>
      ((column === 'goods' && (isStranger || (!knowsThing(whom.text) && isFee.test(shortened(text))))) ||
        (isPayer && column !== 'holder')) &&
      !namesNothing(text) &&
      knowsThing(text),
  )
}

/** "周琦" beside "订婚": a present is known by whom it was for, and so are wages and what was lent. */
const isForSomebody = /礼(?![盒品物服堂])|人情|份子|红包|孝敬|学费|押金|借|还(?![款本贷])/
/** "转到邮储存定期" goes to nobody else. */
const isMoved = /^转|转[到入出存]|定期|活期|还款|理财|贷|工资/
const whomBeside = (note: Told, { writer, isIncome, texts }: ToldRow) =>
  isForSomebody.test(note.text) ||
  (writer === 'bank' && note.column === 'goods' && !isMoved.test(note.text)) ||
  (!isIncome && note.text.includes('工资')) ||
  (writer === 'book' &&
    note.column === 'remark' &&
    texts.some(({ column, text }) => /category$/.test(column) && isForSomebody.test(text)))
    ? texts.find(
        ({ column, text }) =>
          (column === 'holder' || (column === 'party' && writer !== 'bank')) &&
          (writer === 'book' ? tells(text) : isSomebody(text)) &&
          fits(`${text} ${shortened(note.text)}`),
      )
    : undefined

const isSeller = (column: string) => column === 'party' || column === 'holder'

/** What anybody sells: "4人餐 堂食", "月卡 固定座", "海景大床房1晚" and "分期付款 3/12" */
const anybodysGoods =
  /^\p{Script=Han}{1,6}店(?=.)|(会员?|年|学|房|住宿|场地|报名|登记|工本|考试)费|分期(付款)?|[年季月周次]卡|个人|会员|年度|(固定|自由)?座位?|包[间厢]|[卡雅]座|[大双]床房|[标房]间|[海江湖山]景|豪华|舒适|标准|庭院|亲子|家庭|套餐|餐费?|堂食|外带|打包|体验|场地|号?场|账单|订阅|[数电][字子]刊|[年月季]付|(vip|plus|pro|premium|plan|monthly|yearly|annual|subscription|membership)\b|充值|续[费订]|点券|钻石|金币|GB|小时|分钟|[元个张份位人次节天晚期月年卡全]|[一二两三四五六七八九十单双半]|[-－—\d\s.,/×x*+()（）]/giu
const isOfAnySeller = (text: string) => text.replace(anybodysGoods, '') === ''

/** They tell more than whoever gets them. */
const isOwnFee = /学费|会费|住宿费/

/** Who sells what anybody may sell. */
const sellerOf = (one: Told, { writer, texts }: ToldRow) =>
  writer !== 'book' && one.column === 'goods' && isOfAnySeller(one.text)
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
  text.length > longestNote && paidFor(text, text) !== '' && !/[租票券险费]|体验|保养/.test(text)
const longestNote = 16

/** Of a publisher or a stall only what was bought there tells anything. */
const isAnyGoods = /^(图书|书籍|文具|销售|预订|\s)+/
const sellsMany =
  /出版社|书[店城局网]$|市场.*摊|[A-Z\d][档号铺]$|楼[A-Z]*\d+$|种子站|群$|网[上络]|^(京东|阿里健康)大药房/

/** "瓜哥严选" tells less than "大牛肉辣酱下饭菜", unlike a shop that has a name, or one of "萧记三鲜烩面". */
function titleOfGoods({ writer, isIncome, texts }: ToldRow): Told | undefined {
  const party = writer === 'app' && !isIncome && texts.find(({ column }) => column === 'party')
  if (!party) return undefined
  const hasMany = sellsMany.test(party.text)
  const title = texts.find(
    ({ column, text }) =>
      column === 'goods' &&
      !namesNothing(text) &&
      (isTitle(text) || isLongTitle(text) || (hasMany && tells(text) && !isAnyGoods.test(text))),
  )
  if (!title) return undefined
  const short = shortened(title.text)
  // "步步高点读笔" tells all that "步步高教育电子" does.
  const isKnown = ({ kind, text }: Word) =>
    kind === 'maker'
      ? !(short.includes(text) && wordsIn(short).some(isBought))
      : ['shop', 'house'].includes(kind) || (isThing({ kind }) && title.text.includes(text))
  return hasMany || !wordsIn(party.text).some(isKnown) ? title : undefined
}

const isWash = /(干洗|洗衣|裁缝|改衣)\S{0,2}$/
const isEatery = /(饭店|酒楼|餐厅|食府|大排档|小厨|[菜面饭粥]馆)$/

/** "豆花绝育" beside "瑞派宠物医院": what people have written themselves tells them more than where it was. */
const ownName = (party: Told, { texts }: ToldRow) =>
  isEatery.test(party.text) || isWash.test(party.text) || wordsIn(party.text).some(isThing)
    ? undefined
    : texts.find(
        ({ column, text }) =>
          ['goods', 'remark'].includes(column) &&
          text !== party.text &&
          !namesKind(text) &&
          wordsIn(text).some(isThing) &&
          !isThought(text),
      )

/** In a book what somebody has written tells more than its lists do. */
function ownWords(one: Told, row: ToldRow): Told | undefined {
  if (row.writer !== 'book') return undefined
  const among = (...columns: string[]) =>
    row.texts.find(({ column, text }) => columns.includes(column) && tells(text) && !namesKind(text))
  // "院子里打井的定金" beside "老房子"
  if (/category$/.test(one.column)) return among('remark', 'goods', 'summary')
  if (one.column === 'party') return ownName(one, row)
  // "芙莉莲 景品" before "盒子有压痕"
  const item = one.column === 'remark' ? among('goods') : undefined
  return item && !isBroad.test(item.text) ? item : undefined
}

const ticket = /^((火车|高铁|动车|车|退)票款?|退款|[CDGKTZ]\d+次?|[-－—:：\s])+/
const stations = /^((?![票网])\p{Script=Han}){2,6}(\s?[-－—→~]+\s?|至|到)((?![票网])\p{Script=Han}){2,6}/u
/** "太原南-北京西" of "火车票 太原南-北京西 二等座": who sells it, everybody knows. */
function journeyIn({ texts }: ToldRow): Told | undefined {
  const goods = texts.find(({ column }) => column === 'goods')
  const [text] = stations.exec(goods?.text.replace(ticket, '') ?? '') ?? []
  return text ? { column: 'goods', text } : undefined
}

/** "预付押金" beside "自如生活": it may come back, and more may be due. */
const isPartOfPrice = (text: string) => /^.{0,5}(押金|[定订]金|尾款|保证金)$|^[还借]钱$/.test(text)

/** The text by which somebody knows a payment again, and what else tells of it. */
function bestTwo(row: ToldRow): [Told?, Told?] {
  const all = namesAmong(row)
  const names = all.filter(({ column }) => column !== 'category')
  const category = row.texts.find(({ column }) => column === 'category')?.text ?? ''
  const isTold = names.some(({ text }) => tells(text))
  const telling = names.filter(
    ({ text }) => tells(text) || (!namesNothing(text) && (namesKind(text) || !isTold)),
  )
  // "路边" beside "补胎" tells nothing.
  const vague = names.filter(({ text }) => namesKind(category) || knowsThing(text))
  const [one, ...others] = telling.length > 0 ? telling : vague
  if (!one) return []
  // "贷款还款" beside "贷款扣款"
  const charged =
    one.column === 'summary' &&
    /扣[款费]$/.test(one.text) &&
    row.texts.find(({ column, text }) => column === 'goods' && !namesNothing(text))
  if (charged) return [charged]
  const seller = sellerOf(one, row)
  if (seller) return [seller, one]
  const own = ownWords(one, row)
  if (own) return [own, one]
  const journey = one.column === 'party' && /铁路|12306/.test(one.text) ? journeyIn(row) : undefined
  if (journey) return [journey]
  const title = titleOfGoods(row)
  if (title && (one === title || one.column === 'party'))
    return [
      title,
      row.texts.find(({ column, text }) => column === 'party' && sellsMany.test(text) && fits(text)),
    ]
  const other =
    others.find(
      ({ column, text }) => !general.includes(column) && !namesNothing(text) && !isMasked.test(cleaned(text)),
    ) ??
    row.texts.find((told) => told !== one && isPartOfPrice(told.text)) ??
    // "封神" beside "万达影城"
    (row.writer === 'book' && one.column === 'party'
      ? row.texts.find(
          ({ column, text }) =>
            column === 'remark' && !namesKind(text) && !isThought(text) && fits(`${one.text} ${text}`),
        )
      : undefined) ??
    // "礼金" beside "张秀英", and "买药" beside "外婆"
    (isSeller(one.column) && isSomebody(one.text)
      ? row.texts.find(
          ({ column, text }) =>
            ['goods', 'remark'].includes(column) && !namesNothing(text) && !/^..红包$|快乐/.test(text),
        )
      : undefined) ??
    row.texts.find((told) => told !== one && isOwnWord(told, row) && isWritten(told.text, one)) ??
    (knowsThing(one.text) ? undefined : all.find((told) => told !== one && isOwnThing(told.text))) ??
    (one.column === 'party' && !knowsThing(one.text)
      ? row.texts.find((told) => isOwnWord(told, row) && isWish.test(told.text))
      : undefined) ??
    purposeBeside(one, row) ??
    whomBeside(one, row) ??
    kindBeside(one, row) ??
    // "母亲节" beside "礼金"
    (/category$/.test(one.column) && isShown(one.text, row.isIncome)
      ? row.texts.find(({ column }) => column === 'remark')
      : undefined)
  return [one, other]
}

/** Without room for both, whoever has sent a present tells more. */
const isWish = /^祝|(快乐|百年好合|寿比南山)$|不好意思|谢谢|辛苦/

/** "椰子姐姐" may sell anything. */
const isCalledKin = /[姐妹哥弟叔姨嫂婆伯妈]$/
/** "和师傅" */
const isTitled = /^\p{Script=Han}(师傅|老师|医生|教练|经理|老板)$/u
/** "表姐小芸", "轩轩妈妈", "钢琴陈老师" */
const isCalledSo = new RegExp(
  `(${isCalledKin.source}|爸|老师|师傅|家长|先生|女士|教练|房东|[小老阿][${surnames}])$|^([表堂][哥姐弟妹]|阿姨|保姆|月嫂|房东)`,
  'u',
)
const isSomebody = (text: string) =>
  tells(text) &&
  (isPerson(text) || isCalledSo.test(text)) &&
  !wordsIn(text).some(({ kind }) => kind === 'shop')

/** Whether a text alone tells more of a payment than the one by which it is known best. */
function tellsMore(other: Told, one: Told, { writer, isIncome, texts }: ToldRow): boolean {
  if (other.column === 'goods' && isOfAnySeller(other.text)) return false
  const isKnown = knowsThing(other.text.replace(isBack, ''))
  // "大衣" was only washed.
  if (other.column === 'party' && isWash.test(other.text)) return !/[洗改]/.test(one.text)
  // "电影票钱" tells more than who has lent it.
  if (one.column === 'party') {
    if (sellsMany.test(one.text)) return tells(other.text)
    if (isPartOfPrice(other.text) && !namesNothing(other.text)) return true
    const isSent = texts.some(({ column, text }) => column === 'way' && text === '转账')
    const isThing = isOwnThing(other.text) || (other.column === 'message' && tells(other.text))
    return (
      isThing &&
      !isWish.test(other.text) &&
      (!knowsThing(one.text) ||
        isTitled.test(one.text) ||
        ((isSent || isCalledKin.test(one.text)) && !isThought(other.text)))
    )
  }
  // "琴弦" beside "SHAR MUSIC ANN ARBOR"
  if (one.column === 'goods' && writer === 'bank')
    return other.column === 'remark' && isOwnThing(other.text) && !knowsThing(one.text)
  // Who pays "助研津贴" is known anyway.
  if (one.column === 'holder')
    return tells(other.text) && (isPerson(one.text) ? !isWish.test(other.text) : isIncome && isKnown)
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
    other.text !== '罚款' &&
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
  other.toLowerCase().includes(text.toLowerCase()) ||
  (/[款费息条资金]$/.test(other) && other.replace('结息', '利息').includes(withoutBank(text))) ||
  // "中石化" and "中国石化"
  other.replace('国', '') === text ||
  (/..[费金]$/.test(text) && other.endsWith(text.slice(-3))) ||
  (/..费$/.test(text) && /费$/.test(other) && other.includes(text.slice(0, -1)))

const when =
  /^(\d{1,2}|[一二三四五六七八九十]{1,2})月份?$|^\p{Script=Han}{1,3}节$|^(中秋|端午|春节|国庆|元旦)$|^第?[一二三四]季度$|^[上下]半年$/u

/** "4月工资" and "教师节奖金": neither tells anything alone. */
function whenPaid({ writer, texts }: ToldRow): string {
  const note = texts.find(({ text }) => when.test(text))?.text ?? ''
  const kind = texts.findLast(({ column }) => /category$/.test(column))?.text ?? ''
  const name = note + kind
  return writer === 'book' && note && kind && fits(name) ? name : ''
}

/** "明制马面裙" and not "木槿" of "木槿年华明制马面裙汉服女", which "木槿年华汉服店" sells. */
function shortTitle({ column, text }: Told, { texts }: ToldRow): string {
  const short = shortened(text)
  const seller = texts.find((told) => told.column === 'party')?.text ?? ''
  let place = 0
  while (place < seller.length && text[place] === seller[place]) place += 1
  const from = text.indexOf(short)
  const isOfSeller = from >= 0 && from < place && (from > 0 || short.length <= place)
  if (column !== 'goods' || !isOfSeller || wordsIn(short).some(isKnownSeller)) return short
  // "遮阳网" of "遮阳网工厂店"
  if (short.length >= place && wordsIn(short).some(isBought)) return short
  const rest = shortened(text.slice(place).trim())
  return wordsIn(rest).some(isBought) && !rest.endsWith('式') ? rest : short
}
const isNobody = ({ column, text }: Told) => column === 'party' && isRegistered(text) && !knowsThing(text)
const isKnownSeller = ({ kind }: Word) => kind === 'shop' || kind === 'maker'

/** "马玉芳 份子钱" of "份子钱 恭喜恭喜", and "王子昂 车票钱" of "还你上次的车票钱" */
function inBrief(whom: string, said: Told): string {
  const name = said.column === 'goods' ? whom : whom.replace(/[(（].*/, '')
  const [thing = ''] = /(?<=.的).{2,}$/.exec(said.text) ?? []
  const clauses = said.text.split(/[\s，,。!！]+|(?:谢谢|感谢|辛苦(?!费)).{0,3}$/).filter(Boolean)
  const first = clauses.find((clause) => !namesNothing(clause) && !isWish.test(clause)) ?? ''
  // "灯泡，插座" is one half as much as the other.
  const isListed = clauses.slice(1).some((clause) => wordsIn(clause).some(isBought))
  const isTold = isSomebody(name) && !isListed && (knowsThing(first) || /[钱款费借还帮修搬]/.test(first))
  const parts = [
    isPerson(name) && knowsThing(thing) ? thing : '',
    [clauses[0] ?? ''].find(isPartOfPrice) ??
      (isTold ? (/^.{0,2}[借还]你?[\d一二两三四五六七八九十百千万]+/.exec(first)?.[0] ?? first) : ''),
  ]
  // "罗小琴 生日快乐" of "对不起晚了 生日快乐"
  if (isSomebody(name)) parts.push(clauses.find((clause) => /^..快乐$/.test(clause)) ?? '')
  return (
    parts
      .map((part) => part && !part.includes(name) && `${name} ${part}`)
      .find((both) => both && fits(both)) || ''
  )
}

/** What a payment's bill is called. Its category shows beside it anyway. */
export function nameOf(row: ToldRow): string {
  const [one, other] = bestTwo(row)
  if (!one) return whenPaid(row)
  const name = shortTitle(one, row)
  const more = other ? shortTitle(other, row) : ''
  if (!other) return name
  if (saysThat(name, more) || saysThat(more, name)) {
    // "12月工资" beside "代发工资", and "银行卡年费" beside "年费"
    const isLess = withoutBank(name) !== name || (/^.{1,2}[费息险]$/.test(name) && more.endsWith(name))
    return isLess && more.length >= name.length && withoutBank(more) === more ? more : name
  }
  const both = row.texts.indexOf(one) < row.texts.indexOf(other) ? `${name} ${more}` : `${more} ${name}`
  // "给恋与充了 不要告诉任何人" beside "游戏"
  const isNamed = knowsThing(name) || wordsIn(name).some(isThing)
  const isLeftOver = name !== one.text && !isNamed && tellsMore(other, one, row)
  if (fits(both) && !isLeftOver && !isNobody(one) && !isNobody(other)) return both
  const [whom, said] = isSeller(other.column)
    ? [more, { ...one, text: name }]
    : [name, { ...other, text: more }]
  return inBrief(whom, said) || (tellsMore(other, one, row) ? more : name)
}
