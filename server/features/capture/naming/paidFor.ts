import { categoryOfThing, lastSigns } from '../../../core/things'
import { fits } from './width'
import { areParts, foodWords } from './words'
import { isThing, type Word, wordsIn } from './wordsIn'

const isHan = (text = '') => /^\p{Script=Han}/u.test(text)
const isSingle = (word: Word | undefined) => word !== undefined && /^\p{Script=Han}$/u.test(word.text)
const isOne = (word: Word | undefined) => word !== undefined && isThing(word) && word.kind !== 'class'
const isCount = (word: Word | undefined) =>
  word?.kind === 'count' || /^[\d一二两三四五六七八九十几]+$/.test(word?.text ?? '')
const isSpace = (word: Word | undefined) => !word || !/[\p{L}\p{N}、]/u.test(word.text)

const buys = /^(买|点|换|修|交|付|租|吃|喝)|^[叫配订补做囤寄洗装打加挂拔剪染添包办捐](了|.*[个份条张杯]$)/
const joins = /^([和与加跟、+&]|以及)$/
/** "报名费" tells what was paid, whatever it was for. */
export const isFee =
  /.((?<![扣缴收付续免消])费|费用|押金|定金|订金|尾款|首付|罚款|工钱|租金|工资|奖金|补贴)$|(责任|意外|医疗|重疾|车损)险$/
/** They tell neither where nor what was seen. */
const isOfMany =
  /^(.{0,2}票|手机|飞机|采暖|地铁|公交|会员|[年季月次]卡|ic卡|酒店|民宿|食堂|(自动)?续[费订期]|充值|充电|保费|.?期?保费|利息|还款|套餐|外卖|(.次)?体验课|一日门票)$/i
const isForThat = /^(专用|用|配件|套餐)/
/** A seller, and "iPhone 14 128G 蓝色 电池90%", are known by other words. */
const isOther =
  /^(iphone|ipad|macbook|airpods|kindle|switch|ps5|xbox|gopro|dji)|(店|馆|公司|厂|铺|超市|市场|中心|医院|学校|大学|酒店|餐厅|集团|站|局|所|院|广场|园|社|坊|轩|楼|阁|庄|部|城|商贸|科技|实业|餐饮|服饰|百货)([(（].*)?$/i

/** What else is bought for it, or belongs to it: "收音机指示灯泡" */
const isMachine = ({ text }: Word) =>
  /[单机车脑琴号鼓柜灶锅枪杆拍床桌椅盘]$/.test(text) || foodWords.has(text) || isPet.test(text)
const isPet = /^(鸽子|鹦鹉|仓鼠|乌龟|金鱼|兔子)$/

/** "陈皮八角桂皮" */
const isCooked = ({ text }: Word) => /^(蔬菜|水果)$/.test(categoryOfThing.get(text) ?? '')

/** "拖拉机三角带", "圆号弱音器" and "油费过路费", but only the first of "斩骨刀砍骨刀" */
const goesWith = (word: Word, next: Word) =>
  (word.kind === 'service' && next.kind === 'service') ||
  isFee.test(next.text) ||
  (isCooked(word) && isCooked(next)) ||
  areParts.test(next.text) ||
  /^(模具|模板|工具|支架|配件)$|^(防|收纳|清洁|清洗|替换|修复)/.test(next.text) ||
  (isMachine(word) && word.text.slice(-1) !== next.text.slice(-1)) ||
  (/[单机车脑琴号笛鼓柜灶锅枪杆拍球床桌椅门窗头]$/.test(word.text) &&
    /[壳膜套包盒箱垫架带罩布油液刷贴绳线器片盖纸袋锁泵胎管]$/.test(next.text))

/** Between a thing and its part: "M126a" of "惠普打印机M126a硒鼓". */
const isOfModel = /^[\s\w.*+/#-]+$|^([款版型寸代]|原装|更换|替换|通用|专用)$/

const isSort = /^(玩具|套装|礼盒|礼包|摆件|教程|教材|工具|配件|用品|特产|零食|神器|材料|大全)$/
const isDone = /^(安装|维修|修理|清洗|拆装|翻新|改造|保养|加工|打印|复印|装订|租借|租赁|回收)$/

/** "丘" behind "章" */
const isTorn = (word: Word | undefined) => isSingle(word) && word?.kind === 'other'

/** Things in a row. */
interface Group {
  first: number
  last: number
  weight: number
}

class Title {
  readonly words: Word[]
  constructor(private readonly whole: string) {
    // "视唱练耳分级教程" and "熊蜂授粉箱" end as things do.
    const first = /\s/.exec(whole)?.index ?? whole.length
    this.words = wordsIn(whole).map((word, place, all) =>
      word.kind === 'other' &&
      word.to <= first &&
      /^\p{Script=Han}{2,}$/u.test(word.text) &&
      lastSigns.has(word.text.slice(-1)) &&
      !/[费款餐券装册饭座弦票课班服训务子]$/.test(word.text) &&
      !isHan(all[place + 1]?.text) &&
      isHan(all[place - 1]?.text)
        ? { ...word, kind: 'thing' }
        : word,
    )
  }

  textOf(from: number, to: number) {
    return this.whole.slice(this.words[from]?.from, this.words[to]?.to)
  }

  /** What was bought begins behind it: "买的", "换了个" or a space. */
  isBarrier(place: number): boolean {
    const word = this.words[place]
    if (!word || isSpace(word)) return true
    const { kind, text } = word
    if (/^(的|专用|适用于?|同款|通用|送|赠|专业|正品|退款)$/.test(text)) return true
    if (joins.test(text) && place > 0 && !this.isBarrier(place - 1)) return false
    if (kind === 'count') return /^[一两几]/.test(text) || this.words[place - 1]?.kind === 'deed'
    return kind === 'link' || (kind === 'deed' && (text.length > 1 || buys.test(text)))
  }

  /** "西红柿 黄瓜 豆腐" of "西红柿 黄瓜 豆腐 一条鱼" */
  list(): string {
    const pieces = this.whole.split(/[\s，,、]+/)
    const isSold = this.words.some(({ kind }) => kind === 'trait' || kind === 'maker')
    if (isSold || pieces.length < 3 || !pieces.slice(0, 3).every((piece) => categoryOfThing.has(piece)))
      return ''
    const ends = pieces.map((_, place) => pieces.slice(0, place + 1).join(' '))
    return ends.findLast(fits) ?? ''
  }

  /** "月" of "最后一个月房租" says nothing. */
  startOf(first: number): number {
    let start = first
    while (start > 0 && !this.isBarrier(start - 1)) start -= 1
    const before = this.words[start - 1]?.text ?? ''
    const isName = /^(女士|先生|老师|师傅|阿姨|[总姐哥叔])/.test(this.words[start + 1]?.text ?? '')
    const isRest = !isName && isTorn(this.words[start]) && isHan(before) && !/[的了]$/.test(before)
    return isRest && start < first ? start + 1 : start
  }

  /** "265" of "Forerunner 265跑步手表", and "公里" of "120公里" */
  isNumber(place: number): boolean {
    const { from = 0, text = '' } = this.words[place] ?? {}
    const before = this.whole.slice(0, from)
    return /\d[-.]?$/.test(before) || (/^[a-z\d]/i.test(text) && /[a-z\d][-./\s]*$/i.test(before))
  }

  partBehind(place: number): string {
    const behind = this.words.slice(place + 1)
    const part = behind.find(({ text }) => !isOfModel.test(text))
    return part && part !== behind[0] && areParts.test(part.text) ? part.text : ''
  }

  /** Behind the last thing a name goes on where it would be torn, or where more was paid for than the thing. */
  endOf(start: number, last: number, groups: Group[]): number {
    const { words } = this
    const hasRoom = (place: number) => fits(this.textOf(start, place))
    const next = words[last + 1]
    const isEnd = !isHan(words[last + 2]?.text) && !/^\d/.test(words[last + 2]?.text ?? '')
    if (isSingle(next)) {
      // "婴儿桌角防撞条"
      const behind = groups.find(({ first }) => first === last + 2)
      if (behind && hasRoom(behind.last)) return behind.last
      // "热熔胶枪" and "手工布艺"
      const isLast = lastSigns.has(next?.text ?? '') && next?.text !== '带' && !isTorn(words[last + 2])
      if ((isLast || (isEnd && next?.kind === 'other')) && hasRoom(last + 1)) return last + 1
    }
    // "小汽车玩具"
    if (isSort.test(next?.text ?? '') && hasRoom(last + 1)) return last + 1
    // "洗碗机橱柜改造安装"
    let end = last + 1
    while (words[end]?.kind === 'other' && isHan(words[end]?.text)) end += 1
    return isDone.test(words[end]?.text ?? '') && hasRoom(end) ? end : last
  }

  groups(): Group[] {
    const { words } = this
    const isSold = words.some(({ kind }) => kind === 'trait' || kind === 'maker')
    const groups: Group[] = []
    for (let first = 0; first < words.length; first += 1) {
      const isEaten = words[first]?.kind === 'shop' && /^[吃喝点]/.test(words[first - 1]?.text ?? '')
      if (!isOne(words[first]) && !isEaten) continue
      let end = first
      while (isOne(words[end + 1])) end += 1
      let last = first
      const areTwo = end === first + 1 && words[first]?.text.slice(-1) !== words[end]?.text.slice(-1)
      if (areTwo && words[end]?.kind === 'thing' && fits(this.textOf(this.startOf(first), end))) last = end
      while (last < end && goesWith(words[last] as Word, words[last + 1] as Word)) last += 1
      // "背心式文胸"
      while (/^[式型]$/.test(words[last + 1]?.text ?? '') && isOne(words[last + 2])) last += 2
      // "牛奶和水果"
      while (
        joins.test(words[last + 1]?.text ?? '') &&
        isThing(words[last + 2] ?? { kind: 'other' }) &&
        fits(this.textOf(first, last + 2))
      )
        last += 2
      let before = first - 1
      while (isCount(words[before])) before -= 1
      const back = words[before]
      const [name, behind] = [words[last], words[last + 1]]
      let weight = 0
      if (words.slice(first, last + 1).some(({ text }) => isFee.test(text))) weight += 3
      // "买了个血糖仪"
      const isSaid = before < first - 1 || (back?.text.length ?? 0) > 1 || !isSold
      if (back?.kind === 'deed' && isSaid && buys.test(back.text)) weight += 2
      else if (/的$/.test(words[first - 1]?.text ?? '')) weight += 1
      if (/顺便\S{0,2}$/.test(this.whole.slice(0, words[first]?.from))) weight -= 3
      if ((end === first || words[first]?.kind === 'stuff') && isForThat.test(words[end + 1]?.text ?? ''))
        weight -= 3
      if (/((送|赠)了?|适用于?|无|免|不含|非|没收)$/.test(this.whole.slice(0, words[first]?.from)))
        weight -= 3
      // "苹果" of "苹果树斑点落叶病杀菌剂"
      if (
        (name?.kind === 'service' || foodWords.has(name?.text ?? '')) &&
        behind?.kind === 'other' &&
        isHan(behind.text)
      )
        weight -= 1
      if (name?.text.length === 1) weight = weight > 0 ? -0.5 : -2
      if (isOfMany.test(this.textOf(first, last))) weight -= 3
      groups.push({ first, last, weight })
      first = Math.max(last, end)
    }
    return groups
  }
}

/** What was paid for, of a text that has no room. Nothing where no thing is known in it. */
export function paidFor(whole: string, text: string): string {
  if (isOther.test(whole) || isOther.test(text)) return ''
  // "老师推荐的那本《建筑的永恒之道》"
  const [book = '', inside = ''] = /《([^《》]{2,})》/.exec(whole) ?? []
  if (book) return [book, inside].find(fits) ?? ''
  const title = new Title(whole)
  const { words } = title
  const list = title.list()
  if (list) return list
  const groups = title.groups()
  const [best] = [...groups].sort((one, other) => other.weight - one.weight || one.first - other.first)
  if (!best || best.weight < -1) return ''
  let { first, last } = best
  // "惠普打印机硒鼓" of "惠普打印机M126a硒鼓": whoever has bought that has no new printer.
  const part =
    (words[last]?.kind === 'stuff' || /机$/.test(words[last]?.text ?? '')) && title.partBehind(last)
  if (part) return [title.textOf(0, last) + part, title.textOf(first, last) + part, part].find(fits) ?? ''
  // "和室友吃火锅" of "和室友吃火锅（我那份）"
  let [from, to] = [first, last]
  while (!isSpace(words[from - 1])) from -= 1
  while (!isSpace(words[to + 1])) to += 1
  // "600" of "150-600镜头" and "3S" of "Master 3S无线鼠标"
  if (from < first && title.isNumber(from)) from += 1
  const piece = title.textOf(from, to)
  if (fits(piece) && !/专用|通用|适用/.test(piece)) {
    first = from
    const isSold = words.some(({ kind }) => kind === 'maker' || kind === 'trait')
    if (!isSold || ['thing', 'stuff', 'class', 'service', 'deed'].includes(words[last + 1]?.kind ?? ''))
      if (!/[^\p{Script=Han}]/u.test(whole.slice(words[last]?.to, words[to]?.to))) last = to
  }
  const start = title.startOf(first)
  // "单反双肩摄影包"
  for (const next of isMachine(words[last] as Word) ? groups : []) {
    if (next.first <= last || next.weight < 0 || isMachine(words[next.last] as Word)) continue
    const isApart = words
      .slice(last + 1, next.first)
      .some(({ text }, place) => /\d/.test(text) || title.isBarrier(last + 1 + place))
    if (isApart || next.first === last + 1 || !fits(title.textOf(start, next.last))) break
    last = next.last
  }
  while (last > first && !fits(title.textOf(first, last))) last -= 1
  if (!fits(title.textOf(first, last))) return ''
  last = title.endOf(start, last, groups)
  const maker = words[0]?.kind === 'maker' ? words[0].text : ''
  let begin = first
  // "BCD浮力调节背心" of "九成新BCD浮力调节背心"
  let rest = start
  while (rest < first && !fits(title.textOf(rest, last)) && words[rest]?.kind === 'trait') rest += 1
  if (fits(title.textOf(rest, last)) && !title.isNumber(rest)) begin = rest
  else
    for (let place = first - 1; place >= Math.max(start, maker ? 1 : 0); place -= 1) {
      const { kind, text } = words[place] as Word
      const isSound =
        (joins.test(text) && isOne(words[place - 1])) ||
        ['trait', 'stuff', 'thing', 'service'].includes(kind) ||
        (words[last]?.kind === 'service' && /^\p{Script=Han}{2,}$/u.test(text) && !isSingle(words[place - 1]))
      if (!isSound || title.isNumber(place) || !fits(maker + title.textOf(place, last))) break
      if (!isSingle(words[place])) begin = place
    }
  // "买了条烟"
  if (begin === first && title.textOf(first, last).length < 3) {
    let deed = first - 1
    while (isCount(words[deed])) deed -= 1
    if (words[deed]?.kind === 'deed' && /[^的]$/.test(words[deed]?.text ?? '的'))
      return title.textOf(deed, last)
  }
  const name = title.textOf(begin, last)
  if (!maker || begin === 0) return name
  return [title.textOf(0, last), maker + name].find(fits) ?? name
}
