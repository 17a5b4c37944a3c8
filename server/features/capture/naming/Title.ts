import { lastSigns } from '../../../core/things'
import { fits } from './width'
import { isThing, type Word, wordsIn } from './wordsIn'

export const isHan = (text = '') => /^\p{Script=Han}/u.test(text)
export const isSingle = (word: Word | undefined) => /^\p{Script=Han}$/u.test(word?.text ?? '')
/** "丘" behind "章" */
export const isTorn = (word: Word | undefined) => word?.kind === 'other' && isSingle(word)
export const isNamed = (word: Word | undefined) =>
  word !== undefined && isThing(word) && word.kind !== 'class'
export const isCount = (word: Word | undefined) =>
  word?.kind === 'count' || /^[\d一二两三四五六七八九十几]+$/.test(word?.text ?? '')
const isSpace = (word: Word | undefined) => !/[\p{L}\p{N}、]/u.test(word?.text ?? '')

const buys =
  /^(买|点|换|修|交|付|租|吃|喝|捐|囤|奖励)|^[叫配订补做囤寄洗装打加挂拔剪染添包办捐](了|.*[个份条张杯]$)/
export const isBuying = (word: Word | undefined) => word?.kind === 'deed' && buys.test(word.text)
export const joins = /^([和与加跟、+&]|以及)$/
/** What was bought begins behind it. */
const isBefore =
  /^((?!美的)\S*的|专用|[店摊]用|适用于?|同款|通用|送|赠|专业|正品|退款|(官方)?旗舰店|专[营卖]店)$/
const isCalled = /^(女士|先生|老师|师傅|阿姨|[总姐哥叔])/

/** "视唱练耳分级教程" and "熊蜂授粉箱" end as things do. */
const mayEndThing = (text: string) =>
  /^(?![一二两三四五六七八九十])\p{Script=Han}{2,}$/u.test(text) &&
  lastSigns.has(text.slice(-1)) &&
  !/[费款餐券装册饭座弦票课班服训务子扣]$|(集团|平台|体验|主题|定制|布置|制作|大包)$/.test(text)

const isOfNumber = /^([岁段月日号寸速级升匹]|英寸|公斤)$/

const mayBeTorn = (word: Word | undefined) =>
  isSingle(word) && ['other', 'deed', 'count', 'service'].includes(word?.kind ?? '')

const isTool = /^[刀器机钩架枕锥枪棒钳锯铲叉耙锤]$/
/** "去眼刀" and "挖眼器" fall apart into single signs. */
function joinTorn(words: Word[]): void {
  for (let from = 0; from < words.length; from += 1) {
    if (!mayBeTorn(words[from]) || /\d$/.test(words[from - 1]?.text ?? '')) continue
    const last = [from + 1, from + 2].find((place) => isTool.test(words[place]?.text ?? ''))
    const torn = last ? words.slice(from, last + 1) : []
    if (torn.length > 0 && torn.every(mayBeTorn))
      words.splice(from, torn.length, {
        from: torn[0]?.from ?? 0,
        to: torn.at(-1)?.to ?? 0,
        text: torn.map(({ text }) => text).join(''),
        kind: 'thing',
      })
  }
}

/** Behind a service it is a tool: "锉条" and "地锁", but not "洗车两条". */
const endsAsTool = /[石粉锁条带布纸针盘瓶液扣轴杆]$/
const endsAsMade =
  /[器机剂膏蜡膜架棒板轮具灯笔桌垫夹芯罩圈框钵网勺炉梳尺壳枪钉柱绳筒箱泵阀筐弦巾座套嘴]$|..[液瓶盘针杆轴扣布片条带]$/
/** "两瓶" is no thing. */
const isNew = /^(?![一二两三四五六七八九十小大])\p{Script=Han}{2,4}$/u
const mayBeHalf = (word: Word | undefined) =>
  mayBeTorn(word) || (word?.kind === 'other' && /^\p{Script=Han}{2}$/u.test(word.text))

/** "显影液" behind "胶卷" and "降温板" behind "仓鼠" are in no list. */
function joinUnknown(words: Word[]): void {
  for (let from = 1; from < words.length; from += 1) {
    const before = words[from - 1]
    if (!isNamed(before) && before?.kind !== 'trait') continue
    let end = from
    while (end < from + 3 && mayBeHalf(words[end])) end += 1
    const parts = words.slice(from, Math.max(end, from + 1))
    const text = parts.map((part) => part.text).join('')
    // "多孔带" of "插排多孔带USB"
    const isWith = text.endsWith('带') && /^\w/.test(words[from + parts.length]?.text ?? '')
    const isWhole =
      !isWith &&
      parts.every((part) => part.kind === 'other' || mayBeTorn(part)) &&
      (text.length > 2 || isNamed(before))
    const isMade = endsAsMade.test(text) || (before?.kind === 'service' && endsAsTool.test(text))
    if (isWhole && isNew.test(text) && isMade && !isTorn(words[from + parts.length]))
      words.splice(from, parts.length, {
        from: parts[0]?.from ?? 0,
        to: parts.at(-1)?.to ?? 0,
        text,
        kind: 'thing',
      })
  }
}

/** "5mm", "14寸" and "20支": people rarely note such things. */
const measured = /\d\s?([cm]m|m[lm]|kg|[gwv]|寸|英寸|米|[只支片条个根包盒瓶张付副枚粒卷]装?)(?![a-z])/i

/** A long text, and where a name in it may begin and end. */
export class Title {
  readonly words: Word[]
  /** As shops write, and no note of somebody's own. */
  readonly isSold: boolean

  constructor(private readonly whole: string) {
    const space = /\s/.exec(whole)?.index ?? whole.length
    this.words = wordsIn(whole).map((word, place, all) => {
      const isLast = word.to <= space && isHan(all[place - 1]?.text) && !isHan(all[place + 1]?.text)
      return isLast && word.kind === 'other' && mayEndThing(word.text) ? { ...word, kind: 'thing' } : word
    })
    this.isSold =
      this.words.some(({ kind }) => kind === 'trait' || kind === 'maker') &&
      !this.words.some(({ kind, text }) => kind === 'deed' && text.endsWith('了'))
    if (this.isSold || measured.test(whole)) {
      joinTorn(this.words)
      joinUnknown(this.words)
    }
  }

  textOf(first: number, last: number): string {
    return this.whole.slice(this.words[first]?.from, this.words[last]?.to)
  }

  hasRoom(first: number, last: number): boolean {
    return fits(this.textOf(first, last))
  }

  before(place: number): string {
    return this.whole.slice(0, this.words[place]?.from)
  }

  /** "买的", "换了个" and a space stand before what was bought. */
  isBarrier(place: number): boolean {
    const word = this.words[place]
    if (!word || isSpace(word) || isBefore.test(word.text)) return true
    if (joins.test(word.text) && place > 0 && !this.isBarrier(place - 1)) return false
    if (word.kind === 'count')
      return (
        /^[一两几]/.test(word.text) ||
        ['deed', 'link'].includes(this.words[place - 1]?.kind ?? '') ||
        /^[一二两三四五六七八九十几]$/.test(this.words[place - 1]?.text ?? '')
      )
    return (
      (word.kind === 'link' && !/^[不没]$/.test(word.text)) ||
      (word.kind === 'deed' &&
        (word.text.length > 1 || isBuying(word) || (!this.isSold && word.text === '做')))
    )
  }

  /** Where the words begin that belong to a thing. "月" of "最后一个月房租" says nothing. */
  startOf(first: number): number {
    let start = first
    while (start > 0 && !this.isBarrier(start - 1)) start -= 1
    const before = this.words[start - 1]?.text ?? ''
    const isRest =
      isTorn(this.words[start]) &&
      !joins.test(this.words[start + 1]?.text ?? '') &&
      isHan(before) &&
      !/[的了]$/.test(before) &&
      !isBefore.test(before) &&
      !isCalled.test(this.words[start + 1]?.text ?? '')
    return isRest && start < first ? start + 1 : start
  }

  /** "265" of "Forerunner 265跑步手表", and "公里" of "120公里" */
  isRestOfNumber(place: number): boolean {
    const before = this.before(place)
    return (
      /\d[-.*×]?$/.test(before) ||
      (/^[a-z\d]/i.test(this.words[place]?.text ?? '') && /[a-z\d][-./*×\s]*$/i.test(before))
    )
  }

  /** From one space to the next. */
  pieceAround(first: number, last: number): [number, number] {
    let [from, to] = [first, last]
    while (!isSpace(this.words[from - 1])) from -= 1
    while (!isSpace(this.words[to + 1])) to += 1
    if (from < first && this.isRestOfNumber(from)) from += 1
    // "岁" of "3-6岁儿童绘本"
    if (from < first && isOfNumber.test(this.words[from]?.text ?? '') && /\d$/.test(this.before(from)))
      from += 1
    return [from, to]
  }
}
