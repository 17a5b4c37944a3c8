import { categoryOfThing, lastSigns } from '../../../core/things'
import { isCount, isHan, isNamed, isSingle, isTorn, joins, Title } from './Title'
import {
  endAlike,
  isBesideThing,
  isFee,
  isOwner,
  isPartOfNext,
  isPetFor,
  isWorkedBy,
  type ThingNamed,
  thingsIn,
} from './thingsIn'
import { fits } from './width'
import { areParts, endsAsPart } from './words'
import { isBought, type Word, wordsIn } from './wordsIn'

/** "iPhone 14 128G 蓝色 电池90%" is known by other words. */
export const isMachine =
  /^((苹果|小米)\s?1\d|iphone|ipad|macbook|airpods|kindle|switch|ps5|xbox|gopro|dji)(?!.*(保护套|保护壳|手机壳|钢化膜|表带|充电器|键盘|支架|收纳))/i
/** "塞尔达王国之泪" of "Switch 塞尔达王国之泪 卡带", but "Switch OLED 塞尔达限定" is a machine. */
function isGame(text: string): boolean {
  const [machine = ''] = /^(switch|ps5|xbox)(游戏)?\s+/i.exec(text) ?? []
  const [first] = machine ? wordsIn(text.slice(machine.length)) : []
  return first?.kind === 'service' && categoryOfThing.get(first.text) === '娱乐'
}
const endsAsSeller =
  /(店|馆|公司|(?<!原)厂|铺|超市|市场|中心|医院|学校|大学|酒店|餐厅|集团|站|局|所|院|广场|[服务营业网站]点|园|社|坊|轩|楼|阁|庄|部|城|小镇|商贸|科技|实业|餐饮|服饰|百货)([(（].*)?$/
/** "收银机一体机超市便利店奶茶店" begins with what it is. */
const isOther = (text: string) =>
  (isMachine.test(text) && !isGame(text)) ||
  (endsAsSeller.test(text) && !wordsIn(text).slice(0, 1).some(isBought))

/** Between a thing and its part: "M126a" of "惠普打印机M126a硒鼓". */
const isOfModel = /^[\s\w.*+/#-]+$|^([款版型寸代]|原装|更换|替换|通用|专用|改装|配件)$/
const isSort =
  /^(玩具|套装|套餐|礼盒|礼包|摆件|教程|教材|工具|配件|用品|特产|零食|神器|材料|原料|辅料|耗材|零件|大全)$/
const isDone =
  /(?<![易可免机水])(陪练|体验|安装|维修|修理|清洗|拆装|翻新|改造|保养|加工|打印|复印|装订|租借|租赁|回收)$/
/** What goods are before they are named. */
const isState = /^([一二三四五六七八九]成新|全新|全新未拆|二手|闲置|正品|正版|专柜|官方|新款|爆款|网红)$/
/** "代开发票的手续费" */
const isBareFee = /^(手续|工本|材料|人工|加工|服务)费$/
const isCourse = /(^跟团游|^自由行|课程?|班|教程|题库|会员|[年季月次]卡)(全程)?$/
const isForAny = /专用|通用|适用/

/** What was paid for, of a text that has no room. Nothing where no thing is known in it. */
export function paidFor(whole: string, text = whole): string {
  if (isOther(whole) || isOther(text)) return ''
  // "老师推荐的那本《建筑的永恒之道》"
  const [book, inside = ''] = /《([^《》]{2,})》/.exec(whole) ?? []
  if (book) return [book, inside].find(fits) ?? ''
  const title = new Title(whole)
  // "森马理发店" of "森马理发店男士精剪+洗吹"
  const [maker, house] = title.words
  if (maker?.kind === 'maker' && house?.kind === 'house' && !/专[卖营]店|旗舰店/.test(house.text))
    return title.textOf(0, 1)
  return listIn(whole, title) || thingIn(title)
}

const pieces = '[袋包盒瓶桶把个只条枚根颗卷提箱份块罐支双尾棵株盆]'
/** Between "大米" and "食用盐" in "大米10斤食用盐2袋" */
const amount = new RegExp(`[\\d.]+(?:公?斤|千?克|[km]?[gl]|${pieces})\\s*`, 'i')
/** "宝莲灯鱼20尾" of "宝莲灯鱼20尾 莫斯水草" */
const countedThing = new RegExp(`^\\p{Script=Han}{2,}\\d+${pieces}(?=[\\s，,、])`, 'u')

const isShop = /^\p{Script=Han}{0,4}(店|超市|商场|[市菜]场|药房|早市|夜市)$/u

/** "西红柿 黄瓜 豆腐" of "西红柿 黄瓜 豆腐 一条鱼" */
function listIn(whole: string, { isSold }: Title): string {
  const counted = whole.replace(/^\S+[-－—]/, '').split(amount)
  const isCounted = counted.length > 2 && counted.pop() === ''
  const things = isCounted ? counted : whole.split(/[\s，,、]+/)
  const [first = ''] = countedThing.exec(whole) ?? []
  if (first && !isSold && fits(first)) return first
  const isShort = things.length < 3 && !isCounted
  // "药店 感冒灵 体温计"
  const isKnown = (thing: string, place: number) =>
    categoryOfThing.has(thing) || (place === 0 && !isCounted && isShop.test(thing))
  if (isSold || isShort || !things.slice(0, 3).every(isKnown)) return ''
  const name = things.map((_, place) => things.slice(0, place + 1).join(' ')).findLast(fits) ?? ''
  // "布洛芬缓释胶囊" of "国大药房 布洛芬缓释胶囊 创可贴"
  return isShop.test(name) ? '' : name
}

function thingIn(title: Title): string {
  const { words } = title
  const things = thingsIn(title)
  const [best] = [...things].sort((one, other) => other.weight - one.weight || one.first - other.first)
  if (!best || best.weight < -1) return ''
  // Whoever has bought "惠普打印机硒鼓" has no new printer.
  const part = partBehind(title, best.last)
  if (part)
    return [title.textOf(0, best.last), title.textOf(best.first, best.last), '']
      .map((owner) => owner + part)
      .find(fits) as string
  let { first, last } = withPiece(title, best)
  const start = title.startOf(first)
  last = withNext(title, things, start, last)
  // "冲煮头密封圈" of "半自动咖啡机冲煮头密封圈"
  const isOfPart = areParts.test(words[last]?.text ?? '')
  while (last > first && !title.hasRoom(first, last))
    if (isOfPart) first += 1
    else last -= 1
  if (!title.hasRoom(first, last)) return ''
  const end = endOf(title, things, start, last)
  if (title.hasRoom(first, end)) last = end
  const maker = words[0]?.kind === 'maker' ? words[0].text : ''
  const begin = beginOf(title, { start, first, last, maker })
  // "执业药师中药学" of "执业药师中药学网课题库"
  if (begin > start && start < first && isCourse.test(title.textOf(begin, last))) {
    while (!title.hasRoom(start, last)) last -= 1
    return title.textOf(start, last)
  }
  const name = title.textOf(begin, last)
  if (begin === first && (name.length < 3 || isBareFee.test(name)))
    first =
      /[金款贴]$/.test(name) || isBareFee.test(name) || words[first - 1]?.text === '专用'
        ? ownerBefore(title, first, last)
        : deedBefore(title, first)
  if (first < begin) return title.textOf(first, last)
  return maker && begin > 0 ? ([title.textOf(0, last), maker + name].find(fits) ?? name) : name
}

function partBehind({ words }: Title, place: number): string {
  const owner = words[place] as Word
  const behind = words.slice(place + 1)
  // "铅酸" of "72V20A铅酸电池", but not "家用" of "酸奶机1L家用 内胆+菌粉"
  const end = behind.findIndex(
    ({ kind, text }, place) =>
      !isOfModel.test(text) &&
      !(kind === 'trait' && /\d/.test(behind[place - 1]?.text ?? '') && isHan(behind[place + 1]?.text)),
  )
  const part = behind[end]
  const model = behind.slice(0, end).map(({ text }) => text)
  if (!part || model.length === 0 || endAlike(owner, part)) return ''
  // "小米手环8腕带"
  const isMachine =
    owner.kind === 'stuff' ||
    owner.text.endsWith('机') ||
    (/[环表]$/.test(owner.text) && !model.includes(' '))
  // "扫地机器人T30 专用尘袋"
  const isPart =
    (part.kind !== 'trait' && endsAsPart.test(part.text)) || (model.includes('专用') && part.kind === 'thing')
  return isMachine && isPart ? part.text : ''
}

/** "和室友吃火锅" of "和室友吃火锅（我那份）" */
function withPiece(title: Title, { first, last }: ThingNamed): { first: number; last: number } {
  const [from, to] = title.pieceAround(first, last)
  const piece = title.textOf(from, to)
  if (!fits(piece) || isForAny.test(piece)) return { first, last }
  const next = title.words[last + 1]
  const goesOn = !title.isSold || ['thing', 'stuff', 'class', 'service', 'deed'].includes(next?.kind ?? '')
  const rest = last < to ? title.textOf(last + 1, to) : ''
  if (!goesOn || !/^\p{Script=Han}*$/u.test(rest)) return { first: from, last }
  // "韩素纸鲜花包装纸" of "韩素纸鲜花包装纸防水"
  let end = to
  while (end > last && title.words[end]?.kind === 'trait') end -= 1
  return { first: from, last: end }
}

const isCover = /[壳膜套包垫罩]$/
/** "手办防尘展示盒" */
const isKeeping = /^(防|打包|外卖|包装|收纳|展示|保护|清洁|护理|密封)/

/** "苹果套袋专用果袋" */
const isOtherName = /^(专用|通用|适用于?|同款|正品|定制|初学者?|[男女].?)$/

/** "转盘" of "微波炉玻璃转盘" is no microwave oven. */
const isOfTool = /^(修复|清洁|清洗|保养|打磨|玻璃|塑料|橡胶|陶瓷|牛皮|金属)$/

/** "消毒架" of "菜板防霉消毒架": what a thing is used with stands behind words of the seller, as its other names do. */
function toolBehind({ words, isSold }: Title, last: number): number | undefined {
  const isOfSeller = ({ kind, text }: Word) =>
    kind === 'trait' || (kind === 'other' && /^\p{Script=Han}{2}$/u.test(text))
  const name = words[last] as Word
  const tool = isSold
    ? words.findIndex((word, place) => place > last && (!isOfSeller(word) || isPetFor(name, word)))
    : -1
  const between = words.slice(last + 1, Math.max(tool, 0))
  const isApart = between.length === 0 || between.some(({ text }) => isOtherName.test(text))
  const isDoneWith = between.some(({ kind, text }) => kind === 'other' || isOfTool.test(text))
  return !isApart && isWorkedBy(name, words[tool] as Word, isDoneWith) ? tool : undefined
}

/** "单反双肩摄影包" */
function withNext(title: Title, things: ThingNamed[], start: number, last: number): number {
  const { words } = title
  const isKept =
    isKeeping.test(words[last + 1]?.text ?? '') &&
    (/^(防油|打包|外卖|包装)/.test(words[last + 1]?.text ?? '') ||
      words[last]?.kind === 'stuff' ||
      (isNamed(words[last]) && words[last + 1]?.kind === 'other'))
  const tool = toolBehind(title, last)
  if (tool && title.hasRoom(start, tool)) return tool
  if (!isKept && !isOwner(words[last] as Word)) return last
  const next = things.find(
    (thing) => thing.first > last && thing.weight >= 0 && !isOwner(words[thing.last] as Word),
  )
  if (!next || next.first === last + 1) return last
  // "相机斜挎摄影包" of "追光者微单相机斜挎摄影包"
  const hasRoom =
    title.hasRoom(start, next.last) ||
    (isCover.test(words[next.last]?.text ?? '') && title.hasRoom(last, next.last))
  if (!hasRoom) return last
  const between = words.slice(last + 1, next.first)
  const isApart = between.some(({ text }, place) => /\d/.test(text) || title.isBarrier(last + 1 + place))
  return isApart ? last : next.last
}

/** Behind a thing a name goes on where it would be torn, or where more was paid for. */
function endOf(title: Title, things: ThingNamed[], start: number, last: number): number {
  const { words } = title
  const [next, behind] = [words[last + 1], words[last + 2]]
  if (isSingle(next)) {
    // "婴儿桌角防撞条", but not "车载冰箱大货车"
    const thing =
      isTorn(next) && !/^[大小腌]$/.test(next?.text ?? '') && things.find(({ first }) => first === last + 2)
    if (thing && title.hasRoom(start, thing.last)) return thing.last
    // "热熔胶枪" and "手工布艺"
    const endsWord =
      !isFee.test(words[last]?.text ?? '') &&
      lastSigns.has(next?.text ?? '') &&
      !/^[带被说]$/.test(next?.text ?? '') &&
      !isSingle(behind)
    const isLast =
      isTorn(next) &&
      !/[防送带含可无]/.test(next?.text ?? '') &&
      !/^[\p{Script=Han}\d]/u.test(behind?.text ?? '')
    if ((endsWord || isLast) && title.hasRoom(start, last + 1)) return last + 1
  }
  // "爸住院的押金", "去驾校交学费" and "收音机的书"
  const rest = title.textOf(last + 1, last + 2)
  const isOfFee = (/^[的交付]$/.test(next?.text ?? '') && isFee.test(rest)) || /^的[书票]$/.test(rest)
  if (isOfFee && title.hasRoom(start, last + 2)) return last + 2
  // "小汽车玩具"
  // "美甲水钻饰品" is no "美甲".
  const isOfService = words[last]?.kind === 'service' && next?.kind === 'trait' && behind?.kind === 'class'
  const sort = isOfService ? last + 2 : last + 1
  if ((isOfService || isSort.test(next?.text ?? '')) && title.hasRoom(start, sort)) return sort
  // "婴儿床旁收纳"
  if (isBesideThing.test(title.textOf(last + 1, words.length - 1))) {
    let behind = last + 1
    while (words[behind + 1]?.kind === 'other' && isHan(words[behind + 1]?.text)) behind += 1
    if (title.hasRoom(last, behind)) return behind
  }
  // "洗碗机橱柜改造安装"
  let end = last + 1
  // "面膜体验装"
  const isDoneAt = (place: number) =>
    isDone.test(words[place]?.text ?? '') && !/^[装版馆店]/.test(words[place + 1]?.text ?? '')
  while (words[end]?.kind === 'other' && isHan(words[end]?.text) && !isDoneAt(end)) end += 1
  while (isDoneAt(end) && isDoneAt(end + 1)) end += 1
  // "改造" of "LED灯带改造灯板" belongs to what follows.
  const isOfNext =
    /^(改造|翻新)$/.test(words[end]?.text ?? '') && /[贴纸膜板布]$/.test(words[end + 1]?.text ?? '')
  const isDoneWith = isDoneAt(end) && !isDoneAt(last) && !isOfNext
  return isDoneWith && title.hasRoom(last, end) ? end : last
}

interface Place {
  start: number
  first: number
  last: number
  maker: string
}

/** "学" behind "解剖" is part of a name, and "与" is none. */
const isOfName = (word: Word | undefined) =>
  isSingle(word) && word?.kind !== 'link' && !/[岛山湖寺城镇村县市州]/.test(word?.text ?? '')

/** All that belongs to a thing, or as much of it as there is room for. */
function beginOf(title: Title, { start, first, last, maker }: Place): number {
  const { words } = title
  // "BCD浮力调节背心" of "九成新BCD浮力调节背心"
  let from = start
  while (from < first && !title.hasRoom(from, last) && isState.test(words[from]?.text ?? '')) from += 1
  if (title.hasRoom(from, last) && !title.isRestOfNumber(from)) return from
  // "人体解剖学" of "人体解剖学图谱" tells most.
  const { kind: lastKind, text: lastText } = words[last] as Word
  const isOfService =
    lastKind === 'service' ||
    /[课班]$/.test(lastText) ||
    /书籍|学习|旅行/.test(categoryOfThing.get(lastText) ?? '')
  let begin = first
  for (let place = first - 1; place >= Math.max(start, maker ? 1 : 0); place -= 1) {
    const { kind, text } = words[place] as Word
    // "大理6日跟团游" and "皇帝岛浮潜一日游"
    if (isOfService && /^(\d+|[日天晚岛山湖寺城镇村海])$/.test(text)) continue
    const belongs =
      ['trait', 'stuff', 'thing', 'service'].includes(kind) ||
      (joins.test(text) && isNamed(words[place - 1])) ||
      (isOfService &&
        /^\p{Script=Han}{2,}(?<!集团)$/u.test(text) &&
        (text.length > 2 || !isOfName(words[place - 1]))) ||
      // "马拉松半程报名费", but no "概念驾校补考费" of "新概念驾校补考费"
      (isFee.test(words[last]?.text ?? '') &&
        /^\p{Script=Han}+(?<!店|集团|局)$/u.test(text) &&
        (title.hasRoom(place - 1, last) || !isTorn(words[place - 1])))
    if (
      !belongs ||
      isPartOfNext(words[place], words[place + 1]) ||
      title.isRestOfNumber(place) ||
      !fits(maker + title.textOf(place, last))
    )
      break
    if (!isSingle(words[place])) begin = place
  }
  // "上门检测维修费" of "洗衣机不排水上门检测维修费"
  if (begin < first && /^[不没]$/.test(words[begin - 1]?.text ?? '')) begin += 1
  return begin
}

/** "实体书店的" of "给实体书店的补贴", and "钓鱼专用" of "钓鱼专用夹钳" */
function ownerBefore(title: Title, first: number, last: number): number {
  const { words } = title
  if (!/^(的|专用)$/.test(words[first - 1]?.text ?? '')) return first
  let owner = first - 2
  while (!title.isBarrier(owner - 1) && title.hasRoom(owner - 1, last)) owner -= 1
  return owner >= 0 && title.hasRoom(owner, last) ? owner : first
}

/** "买了条" of "买了条烟" */
function deedBefore({ words }: Title, first: number): number {
  let deed = first - 1
  while (isCount(words[deed])) deed -= 1
  return words[deed]?.kind === 'deed' && !words[deed]?.text.endsWith('的') ? deed : first
}
