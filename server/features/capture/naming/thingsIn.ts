import { categoryOfThing } from '../../../core/things'
import { isBuying, isCount, isHan, isNamed, isSingle, isTorn, joins, type Title } from './Title'
import { areParts, foodWords } from './words'
import { isBought, isThing, type Word } from './wordsIn'

/** A thing that a title names, with what belongs to it. */
export interface ThingNamed {
  first: number
  last: number
  /** What speaks for it as what was paid for. */
  weight: number
}

/** "报名费" tells what was paid, whatever it was for. */
export const isFee =
  /.((?<![扣缴收付续免消])费|费用|押金|定金|订金|尾款|首付|罚款|工钱|租金|工资|奖金|补贴)$|(责任|意外|医疗|重疾|车损)险$/
/** They tell neither where nor what was seen. */
const isOfMany =
  /^(((?![邮猴粮藏]).{0,2}|小火车|观光车)票|.{0,4}(套|客|大床|双床)房|押题|手机|飞机|采暖|高铁|地铁|公交|会员|[年季月次]卡|美式|激活码|兑换码|ic卡|酒店|民宿|食堂|(自动)?续[费订期]|充值|充电|.?期?保费|利息|还款|套餐|外卖|(.次)?体验课|课程|一日门票)$/i
/** Whatever it is for, or made of it, tells more. */
const isBareFee = /^(尾款|定金|订金|押金|补贴|首付|罚款|工钱|租金|黄金|学费|房费|餐费|会费)$/
const isMended = /维修|修理|清洗|保养$/
const isForThat = /^(专用|用|配件|套餐)/
/** What comes along, or isn't in it, was not bought. */
const isBeside =
  /((?<=\s)[有带附]|(送|赠)了?(\d+\p{Script=Han})?|适用于?|无|免|不?含(\S?|(?!\S*[糖量油水])\S{2,4})|非|没收|顺便\S{0,2})$/u
const isPlus = /^[+＋加]$/

const isPet = /^.{0,2}(鸽子|鹦鹉|仓鼠|乌龟|金鱼|兔子|守宫|蜥蜴|锦鲤|热带鱼|龙猫|刺猬|甲虫)$/
/** What stands behind it was bought for it: "收音机指示灯泡" */
export const isOwner = ({ text }: Word) =>
  /[单反机车船库脑琴号鼓柜灶锅枪杆拍床桌椅盘革馅草娃]$/.test(text) || foodWords.has(text) || isPet.test(text)
const isTool =
  /^(模具|模板|模型|标本|头盔|工具|支架|配件|温控器|遥控器)$|^(防|收纳|清洁|清洗|替换|修复|改造|工具)|工具$/
/** What machines work on is no part of them, nor what a chair is good for: "切割机石材", "人体工学椅护腰" */
const isWorkedOn = /^(护[腰颈背]|石材|瓷砖|木材|木板|金属|水泥|墙面|内衣|内裤|袜子|电缆)/

/** What other things are put into or used on: "密封条门窗", "保鲜盒冰箱", "鱼饵鲫鱼" */
const isUsedOn = /^(门窗|防盗门|木门|冰箱|冰柜|[鲫鲤草鲢]鱼)$/

/** "陈皮八角桂皮" */
const isCooked = ({ text }: Word) =>
  /^(蔬菜|水果)$/.test(categoryOfThing.get(text) ?? '') || foodWords.has(text.slice(0, -1))
const isEaten = ({ text }: Word) =>
  /餐饮|零食|水果|蔬菜|烟酒/.test(categoryOfThing.get(text) ?? '') ||
  foodWords.has(text) ||
  /[粮食茶酒]$/.test(text)
/** "冰糖葫芦竹签", "猫粮勺子" and "攀岩镁粉" */
const isFor = (word: Word, next: Word) =>
  ['thing', 'stuff'].includes(next.kind) &&
  !isEaten(next) &&
  !next.text.startsWith(word.text.slice(-2)) &&
  (isEaten(word) || (word.kind === 'service' && !isMended.test(word.text)))
export const endAlike = (one: Word, other: Word) => one.text.slice(-1) === other.text.slice(-1)

/** "汤圆" of "汤圆绝育手术" is a cat. */
export const isPetFor = (word: Word, next: Word) =>
  isEaten(word) && /^(宠物.|绝育|寄养|洗澡|洗护|疫苗|驱虫|体检|修毛|剪毛)/.test(next.text)

/** "汤圆去宠物医院" and "橙子说想吃面": neither was eaten. */
const isAlive =
  /^(一起|又|也|昨天|今天)*(说|把|不肯|非要|走丢|生病|发烧|拉肚|打架|跟\S+打架|口炎|拔牙|打?疫苗|绝育|驱虫|体检|洗[澡护]|寄养|去\S*(宠物|看病|疫苗|公园|动物园|海洋馆|玩))/

/** "豆腐" of "豆腐-膀胱结石手术尾款" */
const isTreated =
  /^[-－—:：\s]\s?\S*(手术|治疗|住院|急诊|复[查诊]|疫苗|驱虫|绝育|寄养|体检|检查|化验|彩超|输液|打针|缝针|拆线|麻醉|开药|药浴|[洗拔]牙|洗澡|剪毛|[炎病癣])/

/** "工位" of "跟隔壁工位的小姐姐拼车" */
const isOfSomeone = /^的\S{0,2}([哥姐弟妹叔姨爷娘]|同[事学]|师傅|老师|老板|朋友)/

/** "拖拉机三角带", "圆号弱音器" and "油费过路费", but only the first of "斩骨刀砍骨刀" */
const goesWith = (word: Word, next: Word) =>
  isFee.test(next.text) ||
  areParts.test(next.text) ||
  isTool.test(next.text) ||
  /^(按摩|推拿|spa)$/i.test(next.text) ||
  (word.kind === 'service' && next.kind === 'service' && !(isFee.test(word.text) && next.text === '花')) ||
  (isCooked(word) && isCooked(next)) ||
  isPetFor(word, next) ||
  isFor(word, next) ||
  (isOwner(word) && !endAlike(word, next) && !isWorkedOn.test(next.text))

/** "器" and "架子" */
const isMade =
  /([壳膜套包盒箱垫架带罩布液剂料脂刷贴绳线器机片盖纸袋锁泵管灯钉夹扣板盘桶土炭串帘笼表被豆刀勺铲笔石雾杆]|[^电]瓶)子?$/
/** "显卡支架" and "多菌灵", but not "热水器", are followed by other names of theirs. */
const isAlone = ({ text }: Word) =>
  (isMade.test(text) && text.length > 3 && !text.endsWith('器')) || /[胶灵固]$/.test(text)
/** "毛衣去球器" and "吉他拨片盒" */
const isMadeFor = (word: Word, next: Word) =>
  (isMade.test(next.text) || next.text.startsWith(word.text.slice(-1))) &&
  !word.text.endsWith(next.text.replace(/子$/, '').slice(-1)) &&
  !isAlone(word)

const isEquipment = /[器机仪计表壶桶缸盆柜锅炉洒枪钻灯扇宝箱架椅床包袋盒杯盘石车夹鞋条套装]$/
const isCare =
  /^(收纳|清洁|清洗|消毒|沥水|展示|分装|储存|去污|打气|充气)|^(工具|支架|挂架|托盘|底座|配件|罩)$/
/** "菜板防霉消毒架" and "足球教练战术板", but not "口红不掉色唇釉" */
export function isWorkedBy(word: Word, next: Word, isDoneWith: boolean): boolean {
  if (isPetFor(word, next)) return true
  if (next.kind !== 'thing' || isEaten(next) || endAlike(word, next) || next.text.includes(word.text))
    return false
  const isOfIts = next.text.includes(word.text.slice(-1))
  return (
    (isDoneWith && !isOfIts && (isMade.test(next.text) || !isEquipment.test(word.text))) ||
    (isMade.test(next.text) && isEaten(word)) ||
    (word.kind === 'service' && !isMended.test(word.text)) ||
    isCare.test(next.text) ||
    // "钢笔真皮笔袋" and "手表自动摇表器"
    (isOfIts && !/[子刀]$/.test(next.text)) ||
    /..[泵剂]$/.test(next.text) ||
    (/.架$|..[器机仪筒刀枪表箱]$/.test(next.text) && !isEquipment.test(word.text))
  )
}

/** The last word that belongs to a thing, of things in a row. */
function lastOf(title: Title, first: number, end: number): number {
  const { words } = title
  const wordAt = (place: number) => words[place] as Word
  let last = first
  // "鱼" of "增氧机鱼塘"
  if (end > first && words[end]?.kind === 'stuff' && isSingle(words[end]) && isTorn(words[end + 1])) end -= 1
  // "门窗" of "密封条门窗防风"
  if (end > first && !isEaten(wordAt(first)) && isUsedOn.test(wordAt(first + 1).text)) end = first
  // "婴儿内衣裤" of "迷你洗衣机婴儿内衣裤专用3公斤"
  if (end === first + 1 && words[end + 1]?.text === '专用' && !isHan(words[end + 2]?.text)) end = first
  // "剁椒鱼头专用酱"
  const areTwo =
    end === first + 1 &&
    wordAt(end).kind === 'thing' &&
    !endAlike(wordAt(first), wordAt(end)) &&
    // "米粉高铁原味" and "生日蜡烛数字蛋糕装饰"
    !isOfMany.test(wordAt(end).text) &&
    !(isOwner(wordAt(end)) && words[end + 1]?.text === '专用') &&
    !/^(装饰|摆件|插件|模型|图案)/.test(words[end + 1]?.text ?? '')
  if (areTwo && title.hasRoom(title.startOf(first), end)) last = end
  // "显微镜载玻片" of "显微镜载玻片盖玻片"
  const [one, next, after] = words.slice(first, end + 1)
  const isOfBoth = one && next && after && endAlike(next, after) && !one.text.includes(next.text.slice(-1))
  if (isOfBoth && next.kind === 'thing' && title.hasRoom(title.startOf(first), first + 1)) last = first + 1
  while (last < end && goesWith(wordAt(last), wordAt(last + 1))) last += 1
  const isHead =
    last < end &&
    (last === first || !isMade.test(wordAt(last).text)) &&
    (last + 1 === end || wordAt(last + 1).kind === 'thing') &&
    isMadeFor(wordAt(last), wordAt(last + 1))
  if (isHead && title.hasRoom(title.startOf(first), last + 1)) last += 1
  // "空调室外机支架"
  if (isHead && last < end && isTool.test(wordAt(last + 1).text)) last += 1
  // "背心式文胸"
  while (/^[式型]$/.test(words[last + 1]?.text ?? '') && isNamed(words[last + 2])) last += 2
  // "牛奶和水果"
  const isJoined = () =>
    joins.test(words[last + 1]?.text ?? '') && words[last + 2] !== undefined && isThing(wordAt(last + 2))
  while (isJoined() && title.hasRoom(first, last + 2)) last += 2
  return last
}

function weightOf(title: Title, first: number, last: number, end: number): number {
  const { words } = title
  const [name, behind] = [words[last] as Word, words[last + 1]]
  let deed = (title.isSold ? first : title.startOf(first)) - 1
  // "奖励自己一顿寿司"
  while (isCount(words[deed]) || words[deed]?.text === '自己') deed -= 1
  // "买了个血糖仪"
  const isSaid = deed < first - 1 || (words[deed]?.text.length ?? 0) > 1 || !title.isSold
  const wasBought = isSaid && isBuying(words[deed])
  // "手机平板" of "手机平板通用电容笔"
  const isForAll =
    words[end + 1]?.text === '通用' &&
    words.slice(first, end + 1).every(({ kind }) => kind === 'stuff') &&
    isBought(words[end + 2] ?? { kind: 'other' })
  // "瓷砖" of "瓷砖专用美缝剂"
  const isFor =
    (end === first || (words[first]?.kind === 'stuff' && words.slice(end + 2, end + 7).some(isNamed))) &&
    (isForThat.test(words[end + 1]?.text ?? '') || isForAll) &&
    !((isEaten(name) || areParts.test(name.text)) && /^(套餐|配件)$/.test(words[end + 1]?.text ?? '')) &&
    // "爆米花玉米粒专用球形"
    !(isEaten(name) && !words.slice(end + 2).some(isThing)) &&
    // "后备箱垫专用24款尾箱垫"
    !words.slice(end + 2, end + 5).some((other) => isNamed(other) && endAlike(name, other))
  // "苹果" of "苹果树斑点落叶病杀菌剂"
  const isHalf =
    ((name.kind === 'service' && !isMended.test(name.text)) || foodWords.has(name.text)) &&
    behind?.kind === 'other' &&
    isHan(behind.text)
  // "橙子" of "橙子青年公寓"
  const isOfHouse = words.slice(last + 1, last + 3).some(({ kind }) => kind === 'house')
  // "毛豆腐" of "臭鳜鱼+毛豆腐"
  const isAdded = isPlus.test(words[first - 1]?.text ?? '') && words.slice(0, first).some(isThing)
  const rest = title.textOf(last + 1, words.length - 1)
  // "尤克里里" of "尤克里里弹唱教学视频课"
  const isTaught = /^\S{0,3}(培训|考证|教学(视频|课))/.test(rest)
  // "洗车" of "洗车店用高压水枪"
  const isOfUser = /^[店摊馆院厂场]专?用/.test(rest)
  // "洗被子" of "能洗被子的洗衣机"
  const isForIt =
    (name.kind === 'service' || words[first - 1]?.kind === 'deed') &&
    behind?.text === '的' &&
    words.slice(last + 2).some(isBought)
  // "小火车" of "动物园喂长颈鹿和小火车" and "拍片" of "手术费用及拍片" are only half of it.
  const joint = words[first - 1]?.text ?? ''
  const isSecond =
    !title.isSold &&
    words[first - 2]?.kind === 'other' &&
    (/^[及与]$/.test(joint) || (joins.test(joint) && words[first - 3]?.kind === 'deed'))
  const weight =
    (words.slice(first, last + 1).some(({ text }) => isFee.test(text)) ? 3 : 0) +
    (wasBought ? 2 : /的(那\S{0,2})?$/.test(title.before(first)) ? 1 : 0) -
    (isFor || isOfUser || isForIt ? 3 : 0) -
    (isBeside.test(title.before(first)) || isAdded || isSecond ? 3 : 0) -
    (/含$/.test(title.before(first)) ? 2 : 0) -
    (isHalf || isTaught || isBesideThing.test(rest) ? 1 : 0) -
    (/^口?味$/.test(behind?.text ?? '') ? 3 : 0) -
    (isOfHouse && foodWords.has(name.text) ? 3 : 0)
  const isOther =
    isOfSomeone.test(rest) ||
    /被$/.test(title.before(first)) ||
    (isEaten(name) && (isAlive.test(rest) || isTreated.test(rest)))
  if (isOther && !title.isSold) return -4
  if (isBareFee.test(title.textOf(first, last))) return -0.5
  const told = name.text.length > 1 ? weight : weight > 0 ? -0.5 : -2
  return isOfMany.test(title.textOf(first, last)) ? told - 3 : told
}

/** "表带" of "氟橡胶表带智能手表" */
export const isPartOfNext = (word: Word | undefined, next: Word | undefined) =>
  next?.kind === 'stuff' && areParts.test(word?.text ?? '')

/** "摩托车" of "摩托车链条清洗剂链条油" is left out where there is no room for both. */
const isOnlyFor = (word: Word) => isBought(word) && !isEaten(word)

/** "冰箱" of "冰箱顶部防尘盖布", and "婴儿床" of "婴儿床旁收纳": what was bought stands beside it. */
export const isBesideThing =
  /^(旁边?(?!白)|[内外左右]侧|侧[边面]|底[部下]|顶[部上]|[上下前后]方|背后|后[背排]|前置|下(?=可|伸缩)|扶手)(?=\p{Script=Han}{2})/u

export function thingsIn(title: Title): ThingNamed[] {
  const { words } = title
  const things: ThingNamed[] = []
  for (let first = 0; first < words.length; first += 1) {
    // "吃海底捞" and "买瓶红牛"
    const isEaten =
      (words[first]?.kind === 'shop' && /^[吃喝点]/.test(words[first - 1]?.text ?? '')) ||
      (words[first]?.kind === 'maker' && isCount(words[first - 1]) && isBuying(words[first - 2]))
    if (!isNamed(words[first]) && !isEaten) continue
    if (isPartOfNext(words[first], words[first + 1])) continue
    let end = first
    while (isNamed(words[end + 1])) end += 1
    // "悬空柜安装费" of "电视背景墙悬空柜安装费"
    if (isFee.test(words[end]?.text ?? '')) while (first < end && !title.hasRoom(first, end)) first += 1
    const last = lastOf(title, first, end)
    if (last === first + 1 && isOnlyFor(words[first] as Word) && !title.hasRoom(first, last)) first = last
    things.push({ first, last, weight: weightOf(title, first, last, end) })
    first = Math.max(last, end)
  }
  return things
}
