import { Latest } from '../../../core/Latest'
import { knowsThing } from '../../category/categoryByWords'
import { appOf, isCity, tells, withoutKind } from '../names'
import { begun } from './begun'
import { bestPhrase } from './bestPhrase'
import { clauseTold } from './clauseTold'
import { officeIn, servedAt } from './lastPart'
import { latinName } from './latinName'
import { learnedPhrases } from './learned'
import { littleByLittle } from './littleByLittle'
import { paidFor } from './paidFor'
import { phrasesIn } from './phrases'
import { withoutDay, withoutRemarks } from './remarks'
import { lastDeed, toldLast } from './sentenceEnd'
import { isFee } from './thingsIn'
import { unbroken } from './unbroken'
import { untold } from './untold'
import { wholeName } from './wholeName'
import { fits, isBrief, roomOfNames } from './width'
import { isOfShop, withoutBranch } from './withoutBranch'
import { areParts, endsAsPart } from './words'
import { fruitOrMaker, isBought, isThing, type Word, wordsIn } from './wordsIn'

const longestText = 100
const lastDash = /[\s\-－:：]+$/

/** The train before its stations, and how much a phone holds. */
const ofGoods =
  /^[CDGKTZ]\d{1,4}次?\s?(?=\p{Script=Han}{2,6}[-－—])|(\s\d{4}mAh\S*)?\s?(6|8|12|16|24)GB?\s?\+\s?(64|128|256|512|1)[GT]B?.*$/gu
/** "2026年4月-6月" and "(2026.09-2026.11)" behind what was paid for that time. */
const period =
  /(?<=\p{Script=Han}{2})[-－—\s(（]*(20\d{2}[年./-]|\d{1,2}月)[\d年月日./-]*[-－—~～至到][\d年月日./-]+[)）]?(?=$|[-－—\s])/u
/** "小象超市-西瓜 酸奶 鸡蛋等5件" and "美团买菜 小瓜 鸡蛋 牛奶" */
const basket =
  /^(?:[【[][^】\]]+[】\]])?([^-－—]{2,}?)(订单)?(?:[-－—]|(?<=超市|买菜|鲜生|便利店)\s)(.*等\d+件(商品)?|(?<=(超市|买菜|鲜生?|便利店)[-－—\s])\p{Script=Han}+(\s\p{Script=Han}+){2,})$/u
/** "武汉市江汉区" before a registered name, and the university before "协和医院". */
const region =
  /^(\p{Script=Han}{2,3}市(?!场)\p{Script=Han}{1,3}[区县](?=\p{Script=Han}{3})(?!(人民|中心|中医|妇幼|第.)\S{0,6}院$)|\p{Script=Han}{2,3}市(?=\p{Script=Han}{1,3}[区县]\S+院$)|\p{Script=Han}{2,12}自治[州县](?=\p{Script=Han}{3})(?!(\p{Script=Han}{1,2}族)*自治|\S{0,2}(人民|中心|中医|妇幼)\S{0,6}院$)|\p{Script=Han}{2,20}附属(?!第)(?=\p{Script=Han}{2,9}医院))/u

/** "青木 青木大学", but not "猫砂 猫砂盆" */
const withoutTwice = (text: string) =>
  text.replace(/^(\p{Script=Han}{2,3})\s(?=\1)/u, (twice, first) => (knowsThing(first) ? twice : ''))

/** Of "【顺丰包邮】【海底捞】双人餐" only the last one may name anything. */
const opening = /^(?:[【[][^】\]]{1,9}[】\]]\s*(?=[【[]))*[【[]([^】\]]{1,9})[】\]](?=.)/
const terms =
  /^(到店|自提|堂食|外[带卖]|团购|配送)$|通用|工作日|周末|限时|新客|专享|特惠|秒杀|抢购|爆款|正品|官方|新款|现货|包邮|补贴|买.[送赠]|\d折/
/** "工作日双人餐", "100元代金券1张" */
const meal = String.raw`(工作日|周末|节假日|全[国场店天]|到店|自提|堂食|外带|通用|经典|人气|亲子|精选|精品|招牌|尊享|豪华|超值|聚会|欢聚|自助|任选|不加价|[早午晚]?[餐茶]|套餐|下午茶|饮品|门?票|(代金|团购|抵用|优惠)?券|[单双多两三四五六八十]([至到][四五六八十])?[人杯份]|[\d.]+([-~至到]\d+)?[人元张份]|[(（][^()（）]*[)）])+([-－—][^-－—]+店)?$`
const anyMeal = new RegExp(`[】\\]]${meal}`)
/** "烤肉双人套餐" */
const mealAtEnd =
  /([单双两三四五六八十\d]人\p{Script=Han}{0,4}餐|[\d元抵]\d*元?代金券|[单双]人\p{Script=Han}{0,4}票)$/u
/** "【海底世界】成人票+海豚表演" */
const ticketFirst =
  /】\s*(成人|儿童|学生|老人|亲子|家庭|[单双]人|[\d一二两三]大[\d一二两三]小)\p{Script=Han}{0,2}[票餐]/u
/** "西塔老太太泥炉烤肉-双人精选套餐" */
const mealBehind = new RegExp(`(?<=^(?!.{2}团购)[^-－—]{2,}[^-－—\\d])[-－—]${meal}`)

/** "【马旺子】双人餐" is known by the restaurant, "【工作日】洗剪吹" and "【瑞幸】生椰拿铁" by the rest. */
const withoutOpening = (text: string) =>
  text.replace(opening, (_, told) =>
    (anyMeal.test(text) || mealAtEnd.test(text) || ticketFirst.test(text)) && !terms.test(told)
      ? `${told} `
      : '',
  )

/** "周大福(赛格国际店) 对戒": a thing tells as much as the branch before it. */
function thingOfBranch(text: string): string {
  const [, shop = '', thing = ''] = /^(.{2,}店[)）])[-－—\s]*(.{2,})$/u.exec(text) ?? []
  const isTold = tells(thing) && wordsIn(thing).some(isBought) && !/餐|券|订单|App/.test(thing)
  return isTold && fits(`${shop} ${thing}`) ? `${shop} ${thing}` : ''
}

/** What a text tells of a payment, without what stands in many. */
export function cleaned(name: string): string {
  const bought = thingOfBranch(name)
  if (bought) return bought
  const text = withoutOpening(name.slice(0, longestText))
  const rest = withoutTwice(text)
    .replace(mealBehind, '')
    // "海洋王国门票成人票2张"
    .replace(
      /(?<=\S{4}门票)[-－—\s]?(成人|儿童|老人|学生|亲子|家庭|优待|全价|半价|[单双]人|[\d一二两三]大[\d一二两三]小)票?\s?(x?\d+张?)?$/,
      '',
    )
    // "Lonely Planet新西兰 二手"
    .replace(/(?<=\S{4})\s+(二手|正版|全新|闲置|现货|包邮)$/, '')
    // "四六级考试报名费" of "全国大学英语四、六级考试报名费"
    .replace(/(?<=[一二三四五六七八九])、(?=[一二三四五六七八九][级期])/u, '')
    .replace(period, '')
    // "抖音充值-100钻石": how many there were tells nothing that the amount doesn't.
    .replace(/(?<=\S{2}充值)[-－—\s]\s*\d{1,6}\p{Script=Han}{0,3}$/u, '')
    .replace(untold, '')
    .replace(/[(（]\s*[)）]/g, '')
    .replace(ofGoods, '')
    .replace(region, '')
  const told = withoutKind(rest.replace(/([-－—])[-－—]+/g, '$1'))
  // "美团-美团" of "美团-美团订单"
  return (told.replace(lastDash, '').replace(/^(.{2,})[-－—]\1$/u, '$1') || text).trim()
}

export const isRegistered = (name: string) => /^[^-－—]{4,}(有限|责任|分)公司$/.test(name)

/** "丹巴县" and "解放北路三段", but not "扎龙自然保护区" before "成人票": tickets are for the place itself. */
const place =
  /^(?:(?![在去到从回逛买吃给的了店]|和(?!平|浩特))\p{Script=Han}){2,8}?(?:县|小区·?|(?<![治景度假园小社校厂展商新服务发税牧矿林住游])区|(?<![冰小])镇|(?<![公铁道线电网一顺半赶走])路(?![上边口费亚由])(街道)?|街[口道]?|巷子?(?!镇)|胡同|大道)([一二三四五东南西北中上下]段)?(?=(?!店|委|\S{0,2}[船门车人年童生]票)\p{Script=Han}{3})/u

/** "人民路" */
const lastStreet = 3

/** "CHARLES&KEITH" of "CHARLES&KEITH 北京朝阳大悦城" */
function withoutTown(text: string): string {
  const [, shop = '', where = ''] = /^([a-z][\w.&'+ -]*\w)\s?(\p{Script=Han}+)$/iu.exec(text) ?? []
  const [town, ...others] = wordsIn(where)
  const isWhere = ({ kind }: Word) => ['place', 'shop', 'other'].includes(kind)
  return town?.kind === 'place' && others.every(isWhere) ? shop : text
}

/** Where a shop is tells less than its name: of that goes as much as has no room. */
function withoutPlaces(text: string): string {
  let rest = fits(text) ? text : withoutTown(withoutBranch(text))
  while (!fits(rest)) {
    const [where = ''] = place.exec(rest) ?? []
    // "街道口" is one word.
    const isTorn = wordsIn(rest).some(({ from, to }) => from < where.length && to > where.length)
    // "周大生珠宝人民路专卖店", and "井冈山天街度假酒店", of which nothing but its kind would be left
    const isOfName =
      /便利|优鲜|百货/.test(where) ||
      beginsAsHotel.test(rest.slice(where.length)) ||
      wordsIn(where.slice(0, -lastStreet)).some(isOfShop)
    if (!where || isTorn || isOfName) break
    rest = rest.slice(where.length)
  }
  return fits(rest) ? rest : text
}

/** "夏洛的网 E.B.怀特 小学生课外书": a book is called by its title, which stands first. */
const ofBooks =
  /上下册|书籍|从入门到精通|第[一二三四五六\d]+[版册辑部]|\s\d+册|学生用书|教材|真题|杂志|专辑|心理学|小说|自我启发|出版社|[全共]套?[\d一二三四五六七八九十]+[册本]|精装|平装|典藏版?|纪念版|珍藏版|增订版|译注|签名本|注释本|科幻|书局|人卫|注音|修订|插图|彩图|课外书|课外阅读|儿童文学|读物|文学奖|名著|\p{Script=Han}·\p{Script=Han}{2,}$/u
const title = /^(?!闲置|二手|转让|全新|正版|\S*([版套册书装]|年级|出版社)\s)\S{2,}(?=\s)/
const game = /\S+\s?vs\.?\s?\S+/i
/** "山东泰山对上海申花" of "中超山东泰山对上海申花 东看台" */
const match = /(CBA)?\p{Script=Han}{2,4}对\p{Script=Han}{2,4}(?=\s|$)/u
const ofMatch = /票|看台|第\d+轮/
function titleIn(text: string): string {
  const [teams = ''] = game.exec(text) ?? (ofMatch.test(text) ? match.exec(text) : null) ?? []
  if (teams) return teams
  const [first = ''] = (ofBooks.test(text) && (latinFirst.exec(text) ?? title.exec(text))) || []
  if (wordsIn(first)[0]?.kind === 'maker') return ''
  // "英语口译实务二级" of "CATTI英语口译实务二级"
  return fits(first) ? first : first.replace(/^[A-Z]+(?=\p{Script=Han})/u, '')
}

/** "Air Jordan 1 Low" of "Air Jordan 1 Low 黑红脚趾 42码" */
const latinFirst = /^[a-z][\w.&'+-]*( [\w.&'+-]+)+(?= \p{Script=Han})/iu

/** "大疆" and "Mini" before "系列智能飞行电池" */
const machineFirst =
  /^(?:[a-z]+\s(?=\p{Script=Han}{2,4}\s?[a-z]))?((?:\p{Script=Han}{2,4}(?=\s?[a-z]))?)\s?([a-z][\w.&'+-]*(?: [\w.&'+-]+)*?)(?:\s(?:\d+(?:GB?|TB?|mm)|[\d.]+\p{Script=Han}{1,2}(?=\s)))?\s?(?:系列|(?:20)?\d*款)?\s?(\p{Script=Han}.*)$/iu
const isWrap = /^(?![带含送礼])\p{Script=Han}{1,5}([壳膜包带盒架罩垫贴帽]|(?<!全)套)$/u
/** "电池90%" and "键盘完好" tell only what a machine is like, and "相机套机" has no cover. */
const isState = /^([\d完良正无有没]|\p{Script=Han}$)/u
const isExchange = /^(更换|替换|维修)/

const isPart = (word: Word | undefined) =>
  word !== undefined && (endsAsPart.test(word.text) || isWrap.test(word.text))

/** "飞行电池" of "智能飞行电池", and "后屏壳" */
function firstPart(text: string): string {
  const [piece = ''] = text.split(' ')
  const words = wordsIn(text)
  const first = words.findIndex(({ kind }) => kind !== 'trait')
  const isOfPart = words[first]?.kind === 'other' && /^\p{Script=Han}{2}$/u.test(words[first]?.text ?? '')
  let last = first
  while (
    areParts.test(words[last + 1]?.text ?? '') &&
    (isBought(words[last] as Word) || (isOfPart && last === first))
  )
    last += 1
  const next = words[last + 1]
  const isOfNext = next && isThing(next) && !isExchange.test(next.text)
  if (!isPart(words[last]) || isOfNext || isState.test(next?.text ?? ''))
    return isWrap.test(piece) ? piece : ''
  return text.slice(words[first]?.from, words[last]?.to)
}

/** "GoPro运动相机电池" of "GoPro HERO12 系列运动相机电池": what belongs to a thing isn't called by it alone. */
function partIn(text: string): string {
  const [, maker = '', model = '', behind = ''] = machineFirst.exec(text) ?? []
  if (maker && wordsIn(maker)[0]?.kind !== 'maker' && !fruitOrMaker.test(maker)) return ''
  const part = firstPart(behind)
  if (!part) return ''
  const whole = text.slice(0, text.indexOf(part, text.length - behind.length) + part.length)
  if (fits(whole)) return whole
  if (maker) return [maker + model + part, maker + part].find(fits) ?? ''
  const named = text.includes(` ${part}`) ? ` ${part}` : part
  return latinName(model, (head) => fits(head + named)) + named
}

/** "行李托运" of "行李托运 大学生 蛇皮袋 顺心捷达": behind what was done stands only on what, where and how. */
const serviceIn =
  /^\p{Script=Han}{2,7}((?<!免|易|可)(维修|修理|清洗|保养|养护|护理|补漆|喷漆|安装|拆装|疏通|检测|调律|鉴定|翻新)|托运|寄存|快递|速递|出租|租赁|租借|代办|精修|救援)(?=\s)|^\p{Script=Han}{3,8}(?=\s上门)/u

/** Of one payment the same texts are looked at again and again, and many have the same. */
const known = new Latest<{ name: string }>(1000)

/** Of all that was bought in a shop one thing tells less than the shop does. */
function ofBasket(text: string, name: string): string {
  const [, seller = ''] = basket.exec(text) ?? []
  return tells(seller) && fits(seller) && !name.includes(seller) ? seller : name
}

/** Whoever has got or shared something has not done it: "给可可班主任买花" is no "可可班主任买花". */
function withWhom(text: string, name: string): string {
  const [before = ''] =
    /(?:[给和跟帮替陪]|给\p{Script=Han}{2,4}的)$/u.exec(text.slice(0, Math.max(text.indexOf(name), 0))) ?? []
  const [whom = ''] =
    /^\p{Script=Han}{1,6}?(?=[买吃喝看去坐玩修寄送交付订过做织缝上]\p{Script=Han}|翻新|带了)/u.exec(name) ??
    []
  if (!before || !whom) return name
  return fits(before + name) ? before + name : name.slice(whom.length)
}

/** "Lightroom年费" and not "年费" of "Photoshop和Lightroom年费" */
const ofService = [/[A-Z][\w.+]*( [A-Z][\w.+]*)*$/, /[a-z][\w.+]*$/i]
const isService = /^([A-Z][a-z]+)?([年月会续]费|会员|订阅|充值|课程?|教程|证书|[年月]卡|门票)$/
/** Of "给儿子买的Nintendo Switch" a name holds both words, and of "Bangkok-Chiang Mai 机票" too. */
const [wordBehind, wordBefore] = [/^ [A-Za-z]+(?!\w)/, /[A-Z][a-z]+ $/]
/** "东京迪士尼" of "东京迪士尼Tokyo DisneySea门票" */
const halfLatin = /(?<=\p{Script=Han}{3})[A-Za-z]+$/u
/** "Nintendo Switch" of "买了Nintendo Switch 2" */
const latinBought = /^\p{Script=Han}{1,2}(?=[A-Z][a-z]+$)/u

function wholeLatin(text: string, name: string): string {
  const from = text.indexOf(name)
  if (from < 0 || !/\p{Script=Han}/u.test(text)) return name
  const [left, right] = [text.slice(0, from), text.slice(from + name.length)]
  const [, half = '', service] = isService.exec(name) ?? []
  if (service) {
    const [all = '', last = ''] = ofService.map((form) => form.exec(left + half)?.[0] ?? '')
    // "Universal Studios" of "Universal Studios门票"
    return [all + service, all, last + service].find((some) => some && fits(some)) ?? name
  }
  const bought = name.replace(latinBought, '')
  const before = /^[A-Z][a-z]+ \p{Script=Han}/u.test(name) ? (wordBefore.exec(left)?.[0] ?? '') : ''
  const behind = /^[A-Z][a-z]+$/.test(bought) ? (wordBehind.exec(right)?.[0] ?? '') : ''
  const whole = before + (behind ? bought : name) + behind
  if (whole !== name && fits(whole)) return whole
  return /^ [A-Za-z]{2}/.test(right) ? name.replace(halfLatin, '') : name
}

/** "帝王鲜活波龙1只、蒜蓉酱、年糕" begins with no comma, nor with what stands behind it. */
function withFirst(text: string, name: string): string {
  const rest = name.replace(/^[、，,;；+\s]+/, '')
  const [first = ''] = text.split(/[、，,;；+]/)
  return rest === name || !first ? rest : fits(first) ? first : rest
}

/** "青橙海报 /" of "青橙海报 / 退赵雨定金" */
const signAtEnd = /\s+[/&+|]$/

/** What a bill's row shows of a name. */
export function shortened(text: string): string {
  const short = text.slice(0, longestText)
  const name = () => {
    const phrase = wholeLatin(short, begun(short, unbroken(short, phraseOf(text))))
    const told = withFirst(short, ofBasket(short, withWhom(short, phrase))).replace(signAtEnd, '')
    return hotelIn(short, told) || wholeHotel(short, told) || told
  }
  const key = `${roomOfNames()} ${short}`
  return (known.get(key) ?? known.set(key, { name: name() })).name
}

/** "盒马" of "深圳盒马网络科技有限公司" */
const fromKnownSeller = (words: readonly Word[]) => {
  const place = words.findIndex(({ kind, text }) => kind === 'shop' || (kind === 'maker' && text.length > 2))
  return place < 0 ? [] : words.slice(place)
}

/** "扬州杨铭宇黄焖鸡米饭" of "扬州杨铭宇黄焖鸡米饭餐饮管理" */
const trade =
  /(?<=\p{Script=Han}{4})(餐饮|饮食|文化|企业|商业|产业|资产|投资|发展|服务|经营|运营|管理|连锁|实业|商贸|贸易|集团)+$/u

const saysHow = ({ kind, text }: Word) =>
  ['trait', 'count'].includes(kind) || /^([\d\s.,*+/×x-]+|[smlx\d]*l|[码款色])$/i.test(text)
/** "黑色 L码" and "升级款 2件装" behind the thing */
function withoutSorts(told: string): string {
  const place = told.lastIndexOf(' ')
  const isSort = place > 3 && !fits(told) && wordsIn(told.slice(place + 1)).every(saysHow)
  return isSort ? withoutSorts(told.slice(0, place).trim()) : told
}

/** Half of "美团打车-东柳街道到宁波市第一医院" tells nothing. */
const ride =
  /^(\p{Script=Han}{2,4}(?:打车|地铁))[-－—]((?!乘车)\p{Script=Han}\S*(?:[到至]|[-－—])\S*\p{Script=Han}\S*)$/u

const trip =
  /^(\p{Script=Han}[\p{Script=Han}A-Z\d]{1,9})\s?([-－—→])\s?((?:\p{Script=Han}{2,9}[-－—→])*\p{Script=Han}[\p{Script=Han}A-Z\d]{1,9})(?=\s)/u
const isStop = (text: string) => isCity(text) || wordsIn(text).every(({ kind }) => kind === 'place')
/** From "武汉站" or to it one only rides: "武汉站-珞珈山宾馆 经济型" pays for no hotel. */
const isStation = /([东南西北]|站|港|机场|码头)$/
/** "12月27日", "G7019", "MF8062", "二等舱", "大巴" and "往返" behind it tell when and how one went, whatever the stops are called. */
const going =
  /\s\d{1,2}月\d{1,2}日(?!\S)|(?<![A-Z\d])([CDGKTZ]\d{1,4}|[A-Z\d]{2}\d{3,4})次?(?![A-Z\d])|舱|[等务\d]座|[硬软动][座卧]|[上中下]铺|船|(?<!游)轮|[车机]票|大巴|中巴|巴士|[班拼包动]车|顺风车|快艇|[\d一二两三四五]日游|高铁|客运|航空|往返|单程|直达/
/** "珠海-杭州" of "珠海-杭州 南航CZ3751 经济舱" */
function tripIn(text: string): string {
  const [both = '', from = '', sign, to = ''] = trip.exec(text) ?? []
  const isTrip =
    sign === '→' ||
    going.test(text.slice(both.length)) ||
    [from, to].every(isStop) ||
    [from, to].some((end) => isStation.test(end) && wordsIn(end)[0]?.kind === 'place')
  return !fits(text) && fits(both) && isTrip ? both : ''
}
/** "大兴国际机场" of "望京SOHO→大兴国际机场" */
export const goalOf = (journey: string) => /→\s?(\S{2,})$/.exec(journey)?.[1] ?? ''
/** "春发生葫芦头泡馍(南院门店)": where there is little room, which branch it was tells least. */
const branchBehind = /(?<=^[^()（）]{2,})\s?[(（][^()（）·]*店[)）]$/u
/** "圣诞交换礼物（抽到护手霜）": what is added in brackets tells less than what stands before them. */
const withoutAside = (text: string) => {
  if (isBrief(text)) return text
  return fits(text)
    ? text.replace(branchBehind, '')
    : text.replace(/(?<=^\p{Script=Han}[^()（）]{3,})\s?[(（][^()（）]*(?<!店)[)）]$/u, '')
}

/** "年底大扫除" of "年底大扫除+油烟机清洗": what stands first is what most was paid for. */
const twoThings = /^((?!\S{0,6}店)\p{Script=Han}{3,7})\s?[+＋&]\s?\p{Script=Han}{2,}$/u

/** "沈阳-上海" of "机票 沈阳SHE-上海PVG CZ6501" */
const flight =
  /(?<![^\P{Script=Han}票])((?:(?!票)\p{Script=Han}){2,5})[A-Z]{3}\s?[-－—→]+\s?(\p{Script=Han}{2,5})[A-Z]{3}(?![A-Za-z])/u
function flightIn(text: string): string {
  const [, from, to] = flight.exec(text) ?? []
  return from ? `${from}-${to}` : ''
}

/** "医疗保险费 代缴许大年" of "城乡居民基本医疗保险费-2027年度-代缴许大年", who isn't the only one at home. */
const dueFor =
  /^(?:城乡居民)?(?:基本)?(\S{2,}?[费险])[-－—](?:\S*[-－—])?(代[缴交充])人?[:：]?(\p{Script=Han}{1,4})$/u
function dueForWhom(text: string): string {
  const [, due = '', deed = '', whom = ''] = dueFor.exec(text) ?? []
  const brief = due.replace(/医疗保险费?|医保缴费/, '医保').replace('保险费', '保险')
  return whom && ([due, brief].map((name) => `${name} ${deed}${whom}`).find(fits) ?? '')
}

function phraseOf(text: string): string {
  const told = appOf(text) || flightIn(text) || dueForWhom(text) || tripIn(text)
  if (told) return told
  const [, carrier, journey = ''] = ride.exec(text) ?? []
  if (carrier) return carrier.endsWith('打车') && fits(journey) ? journey : carrier
  const all = withoutAside(withoutRemarks(cleaned(text)))
  const [, first = ''] = (!fits(all) && twoThings.exec(all)) || []
  if (first && fits(first) && tells(first)) return first
  const clause = fits(all) ? all : clauseTold(all)
  if (clause !== all) return phraseOf(clause)
  const end = fits(all) ? '' : servedAt(all) || officeIn(all)
  if (end) return end
  const isCompany = isRegistered(text)
  const brief = withoutPlaces(littleByLittle(withoutPlaces(fits(all) ? all : withoutDay(all))))
  const whole = isCompany && !fits(brief) ? brief.replace(trade, '') : brief
  const [known, behind] = isCompany || text.endsWith('集团') ? fromKnownSeller(wordsIn(whole)) : []
  // "青岛啤酒博物馆"
  if (known) return behind?.kind === 'house' ? known.text + behind.text : known.text
  if (fits(whole) && !isCompany) return whole
  const goal = goalOf(whole)
  if (goal && fits(goal)) return goal
  const [service = ''] = serviceIn.exec(whole) ?? []
  if (service && !fits(whole)) return service
  const title = titleIn(whole)
  if (title && fits(title)) return title
  const half = firstOfTitle(whole) || thingLike(whole) || sightIn(whole)
  if (half) return half
  const phrases = phrasesIn(whole)
  if (!/\p{Script=Han}/u.test(whole)) {
    // "Groceries at Carrefour"
    const [shop] = /(?<=^\S+ (at|from) )[A-Z].*/.exec(whole) ?? []
    return latinName(shop ?? whole)
  }
  // "第三者责任险" of "电动自行车第三者责任险"
  const insurance = isInsurance.test(whole) && phrases.find(({ text }) => whole.endsWith(text))?.text
  if (insurance) return insurance
  const seller = withoutRegion(whole)
  const place = [seller, seller.replace(/停车[场库]$/, ''), hospitalIn(whole)].find(
    (some) => some && fits(some),
  )
  if (!fits(whole) && place) return place
  const paid = paidFor(whole, text)
  const [latin] = latinFirst.exec(whole) ?? []
  const part = partIn(whole)
  if (part && fits(part)) return part
  const last = toldLast(whole, paid)
  if (last) return last
  const deed = lastDeed(whole)
  if (paid && !(isVague.test(paid) && deed.endsWith(paid)))
    return withHead(whole, withWholeSeller(whole, paid))
  // "和大哥家儿子结婚挂礼" of "隔壁和大哥家儿子结婚挂礼"
  const said = whole.replace(/^([今昨前][天晚]|刚刚?|终于|隔壁|请(?!人))(?=\S{4})/u, '')
  if (!fits(whole) && fits(said)) return said
  if (deed) return deed
  const unsorted = latinFirst.test(whole) ? whole : withoutSorts(whole)
  // "有笔记" of "二手考研政治肖四肖八 有笔记 不介意再拍"
  const isState = (text: string) => /^[有附含送赠]/.test(text) && whole.includes(` ${text}`)
  const telling = phrases.filter(({ text }) => unsorted.includes(text) && !isState(text))
  const best = bestPhrase(whole, telling, learnedPhrases.scoreOf)
  const name = wholeName(whole, best, phrases).replace(/(?<=.{2})(门店|小程序|外卖)?订单$/, '')
  // "SAN MIU 新苗超市" has two names.
  if (
    latin &&
    !name.startsWith(latin) &&
    (latin.includes(name) || isOfAny.test(name) || /\S\s+\S/.test(whole.slice(latin.length).trim()))
  )
    return phraseOf(latin)
  return withHead(whole, withWholeSeller(whole, name))
}

/** "实验班", "第六版" and "100篇": whatever stands before them tells more. */
const isOfAny =
  /^(.{0,4}([班课篇券]|会员|(?:[机车门]|电子)票|链接|演唱会|音乐会|开放麦|一日游)|第.+|\d+([版篇册卷品集节次].*|\D)|.{0,2}真题|.名本|(小学|初中|高中)\p{Script=Han}{2}|.{1,4}版( .*)?|[^\p{Script=Han}]+|请.+|一对一.+|.*网盘.*)$/u
const isSubject = (text: string) =>
  /\p{Script=Han}{2}|^(PS\d|Switch|Xbox)$/iu.test(text) &&
  !/版$|VIP/.test(text) &&
  tells(text) &&
  !wordsIn(text).every(({ kind }) => ['trait', 'place', 'class'].includes(kind))

/** "初级会计职称" of "初级会计职称 高效实验班" */
function withHead(whole: string, name: string): string {
  const [head = ''] = whole.split(/\s+|[：:](?!\d)/)
  if (whole.indexOf(name) <= head.length || !isOfAny.test(name) || !isSubject(head)) return name
  const both = `${head} ${name}`
  return wordsIn(name).some(isThing) && fits(both) ? both : phraseOf(head)
}

/** "请邻居喂猫的红包" tells more. */
const isVague = /^(.|红包|材料|礼物|奖励|东西|用品|工具|费用|衣服|住宿|[月年]卡)$/

const isHouse = (word: Word | undefined) =>
  word !== undefined &&
  (word.kind === 'house' ||
    /^([馆厅行坊城店园社铺轩阁庄斋]|茶[园楼]|小?铺子?|会所|中心|基地|(量贩)?ktv)$/i.test(word.text))
const isOfSentence = ({ kind, text }: Word) =>
  ['link', 'deed', 'count'].includes(kind) || !/^[\p{Script=Han}\w·]+$/u.test(text)

const isKnownBrand = (word: Word | undefined) => word?.kind === 'shop' || word?.kind === 'maker'

/** "小黄鸭洗车行" of "小黄鸭洗车行精洗七座" */
function sellerIn(whole: string): string {
  const words = wordsIn(whole)
  const end = words.findIndex((word, place) => place > 0 && isHouse(word) && !isHouse(words[place + 1]))
  // "如家酒店重庆北站店" is known by its chain.
  // "一次性拖鞋酒店专用"
  const isForHouse =
    (words[end]?.kind === 'house' && words.slice(0, end).some(isBought)) ||
    /^专?用$/.test(words[end + 1]?.text ?? '') ||
    // "八行笺"
    /[一二三四五六七八九十\d]行$/.test(whole.slice(0, words[end]?.to))
  const isOther = end < 0 || isForHouse || isKnownBrand(words[0]) || words.slice(0, end).some(isOfSentence)
  // "交响乐团夏季音乐会" lacks only the town.
  const own = words.find(({ kind, text }) => kind !== 'place' && !/^[省市州湾]$/.test(text))
  return isOther ? '' : whole.slice(own?.from, words[end]?.to)
}

/** Of whoever sells it a name holds all or nothing: "熊猫茶园" of "熊猫茶园棋牌麻将4小时", and no "熊猫茶". */
function withWholeSeller(whole: string, name: string): string {
  const seller = sellerIn(whole)
  const from = whole.indexOf(name)
  const end = whole.indexOf(seller) + seller.length
  const isTorn = from >= 0 && from < end && !name.includes(seller)
  // "学生公寓电费" of "华中师范大学学生公寓电费"
  const due = isTorn && isFee.test(name) ? whole.slice(end, from + name.length) : ''
  if (due.length > 2) return due
  const tellsNothing = name.length < 3 && !knowsThing(name)
  return seller && fits(seller) && (isTorn || tellsNothing) ? seller : name
}

const endsAsSeller =
  /(店|馆|厂|[机车]场|车站|码头|集团|[组筹]委会|协会|超市|商场|市场|中心|医院|大学|学院|酒店|餐厅|公园|乐园|影城|书城|银行|博物院|景区)$/

/** "老君山文化旅游集团" of "洛阳老君山文化旅游集团" */
function withoutRegion(whole: string): string {
  const words = wordsIn(whole)
  const [first, ...others] = words.slice(0, -1)
  // "安徽省图书馆" is known by its province.
  const isRegion =
    first?.kind === 'place' ||
    (/..省$/.test(first?.text ?? '') && !others.some(({ kind }) => kind === 'house'))
  return endsAsSeller.test(whole) && isRegion ? whole.slice(first?.to).replace(/^[省市州]/, '') : whole
}

/** "国际和平妇幼保健院" of "中国福利会国际和平妇幼保健院" */
const hospitalIn = (whole: string) =>
  (/^((?![去到在])\p{Script=Han})+(医院|保健院)$/u.test(whole) &&
    wordsIn(whole)
      .filter(({ text }) => text.length > 1)
      .map(({ from }) => whole.slice(from))
      .find(fits)) ||
  ''

const kindOfHotel = '^(国际|商务|度假|温泉|主题|大)*(酒店|宾馆)'
const anyHotel = new RegExp(`${kindOfHotel}$`)
const beginsAsHotel = new RegExp(kindOfHotel)
const endsAsHotel = /(酒店|宾馆|客栈|民宿)$/
const roomOfHotel = /^(\S*(?:酒店|宾馆|客栈|民宿))\s+\S*[房间]\s*\d+晚/
/** "告庄西双景湄公河客栈" and not "景湄公河客栈" of "景洪告庄西双景湄公河客栈 3晚": a single sign begins no name of its own. */
function wholeHotel(whole: string, told: string): string {
  const from = endsAsHotel.test(told) ? whole.indexOf(told) : -1
  const words = from > 0 ? wordsIn(whole.slice(0, from + told.length)) : []
  const isTorn = words.some((word) => word.from === from && /^\p{Script=Han}$/u.test(word.text))
  const name = whole.slice(words.find(({ kind }) => kind !== 'place')?.from, from + told.length)
  return isTorn && fits(name) ? name : ''
}

/** "锦江国际酒店" of "武陵源青和锦江国际酒店 家庭房" */
function hotelIn(whole: string, told: string): string {
  // "黄山风景区" is no name for a room there.
  const [, hotel = ''] = endsAsHotel.test(told) ? [] : (roomOfHotel.exec(whole) ?? [])
  if (hotel && fits(hotel)) return hotel
  const house = anyHotel.test(told) ? whole.slice(0, whole.indexOf(told) + told.length) : hotel
  const words = wordsIn(house).filter(({ kind, text }) => text.length > 1 && kind !== 'place')
  return (
    words
      .map(({ from }) => house.slice(from).replace(/^[市州](?!民)/, ''))
      .find((name) => fits(name) && !anyHotel.test(name)) ?? ''
  )
}

/** "猫爬架" of "年糕同款猫爬架剑麻柱", but "毛衣明星同款" begins with what it is. */
function thingLike(text: string): string {
  const [, owner = '', rest = ''] = /^(\S{1,8}?)同款\s?(\p{Script=Han}{2}.*)$/u.exec(text) ?? []
  return !rest || (owner.length > 2 && wordsIn(owner).some(isBought)) ? '' : paidFor(rest)
}

/** "船舶动力装置原理" of "船舶动力装置原理与设计": what is joined to the first half of a title tells less. */
function firstOfTitle(text: string): string {
  const [first = ''] = /^\p{Script=Han}{4,}?(?=[与及]\p{Script=Han}{2,}(\s|$))/u.exec(text) ?? []
  if (!first) return ''
  const [all = ''] = text.split(/\s/)
  const isOther = wordsIn(all).some(
    (word) => isBought(word) || (word.kind === 'deed' && word.text.length > 1),
  )
  return isOther ? '' : ([all, first].find(fits) ?? '')
}

/** "SHIBUYA SKY展望台" of "东京SHIBUYA SKY展望台门票": a name of several Latin words stays whole, its town goes. */
function sightIn(text: string): string {
  const [, town = '', name = '', kind = '', ticket = ''] =
    /^(\p{Script=Han}{2,4}?)\s?([a-z][\w.&'+-]*(?: [\w.&'+-]+)+)(\p{Script=Han}*?)((?:门票)?)(?=\s|$)/iu.exec(
      text,
    ) ?? []
  return isStop(town) ? ([name + kind + ticket, name + kind, name + ticket, name].find(fits) ?? '') : ''
}

const isInsurance = /^\p{Script=Han}+险$/u

/** "HARBOUR CITY" doesn't make a "CITY" of "CITYSUPER". */
export const beginsWith = (name: string, words: string) =>
  name.startsWith(words) && !/^[a-z\d]{2}/i.test(words.slice(-1) + name.charAt(words.length))
