import { remembered } from '../../../core/Latest'
import { categoryOfThing } from '../../../core/things'
import { fits } from './width'
import { areParts, countWords, foodWords, type WordKind, wordKinds } from './words'

export interface Word {
  from: number
  to: number
  text: string
  kind: WordKind | 'other'
}

export const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })
const longestWord = Math.max(...Array.from(wordKinds.keys(), (word) => word.length))

/** The fewest words count, and of those the known ones. */
const costs = { thing: 0.6, plain: 1.1, single: 1.3, torn: 1.8 }

/** "训练器", "麻将机" and "手工皂盒" are things, whether a dictionary has them or not. */
export const heads =
  /^[筐箱粉机杯盒苗片块膏液卡套架罐筒器桌椅盖袋票班课费网笔灯壶盆油饼酱糖汤饭茶酒丸板圈环锁绳线布管阀泵棉笼杆针扣铲钩纸刀剂霜裤裙衫鞋帽柜锅毯枕垫帘糕仪贴服衣袜壳网弦包皂床凳伞刷梳钳链镜炉梯篮缸靴锤锯]$/
const longHeads = /\p{Script=Han}[酒茶器仪剂膏霜裤裙衫鞋靴袜帽椅柜床灯锅壶毯枕垫帘糖饼糕酱酥阀泵笼]$/u
/** "三盒" is no thing. */
const isName =
  /^(?!同[事学]|朋友|室友|老[师板公婆]|邻居|快递|.*[了的一二三四五六七八九十两几])\p{Script=Han}+$/u
/** "蓝莓干" and "糯米藕" */
const foods = /^[鱼虾鸡鸭蟹煲干羹藕酥醋条丝卷馅皮籽仁肉粥面露]$/

/** They make phones as well, and then nobody eats them. */
export const fruitOrMaker = /^(苹果|小米)$/
const ofMachines =
  /(苹果|小米)\s?1\d(?!\d|[斤个枚元克袋kg])|apple|iphone|安卓|ipad|macbook|airpods|米家|xiaomi|redmi|红米|[(（]mi[)）]|手机|充电|快充|智能|蓝牙|数据线|钢化膜|手环|小米有品/i

const isOneOf =
  (...kinds: Word['kind'][]) =>
  ({ kind }: Pick<Word, 'kind'>) =>
    kinds.includes(kind)
export const isThing = isOneOf('thing', 'stuff', 'class', 'service')
const isOrMayBeThing = isOneOf('thing', 'stuff', 'class', 'service', 'trait', 'other')
export const isBought = isOneOf('thing', 'stuff')
const isPlain = isOneOf('deed', 'count', 'link', 'other')

/** A text's words: those that are known, and what lies between them. Of each payment the same texts are asked for often. */
export const wordsIn = remembered<readonly Word[]>((text) => {
  const lower = text.toLowerCase()
  const isOfMachine = ofMachines.test(text)
  const kindOf = (word: string) =>
    isOfMachine && fruitOrMaker.test(word) ? 'maker' : wordKinds.get(word.toLowerCase())
  /** For each place, the cheapest way to it. */
  const ways: { cost: number; from: number }[] = [{ cost: 0, from: 0 }]
  const offer = (from: number, to: number, cost: number) => {
    const whole = (ways[from]?.cost ?? Infinity) + cost
    if (whole < (ways[to]?.cost ?? Infinity)) ways[to] = { cost: whole, from }
  }
  for (const { index, segment } of segmenter.segment(text)) {
    const end = index + segment.length
    const isHan = /\p{Script=Han}/u.test(segment)
    for (let from = index; from < end; from += 1) {
      if (from > index && !isHan) break
      offer(from, end, from > index ? costs.torn : segment.length > 1 ? costs.plain : costs.single)
      if (isHan) for (let to = from + 1; to < end; to += 1) offer(from, to, costs.torn)
      for (let to = from + 2; to <= Math.min(from + longestWord, text.length); to += 1) {
        const kind = wordKinds.get(lower.slice(from, to))
        // "装了" tears "组装" no more than any other word does.
        if (kind) offer(from, to, isPlain({ kind }) ? costs.plain : costs.thing)
      }
    }
  }
  const words: Word[] = []
  for (let to = text.length; to > 0; ) {
    const { from } = ways[to] as { from: number }
    const word = text.slice(from, to)
    const kind = kindOf(word) ?? (longHeads.test(word) ? 'thing' : 'other')
    const next = words[0]
    const isHead =
      next !== undefined &&
      isOrMayBeThing({ kind }) &&
      ((word.length > 1 && isName.test(word) && heads.test(next.text)) ||
        (kind === 'stuff' && foods.test(next.text)) ||
        (isBought({ kind }) && areParts.test(next.text) && word.slice(-1) !== next.text.slice(-1))) &&
      fits(word + next.text)
    if (next && isHead) words[0] = { from, to: next.to, text: word + next.text, kind: 'thing' }
    else words.unshift({ from, to, text: word, kind })
    to = from
  }
  return words.map((word, place) =>
    words[place - 1]?.kind === 'deed' && place < words.length - 1 && countWords.has(word.text)
      ? { ...word, kind: 'count' }
      : word,
  )
})

/** "鸡肉" of "鸡肉配方成猫粮" */
const isFilling = /^(配方|口味|味|风味|馅|夹心)/

/** "吊带" tells only the cut of an "吊带连衣裙". */
const isWorn = (word: Word) => categoryOfThing.get(word.text) === '服饰'

/** The word that tells what was bought: "饼" of "玫瑰鲜花饼", "底料" of "番茄 火锅底料", and the first of several. */
export const mainThing = (words: readonly Word[]) =>
  words.find((word, place) => {
    const next = words[place + 1]
    const after = next?.text === ' ' && foodWords.has(word.text) ? words[place + 2] : next
    return (
      isBought(word) &&
      !(word.kind === 'stuff' && after && (isBought(after) || isFilling.test(after.text))) &&
      !(next && isWorn(word) && isWorn(next)) &&
      next?.text !== '专用'
    )
  }) ?? words.find(({ kind }) => kind === 'class')

/** "儿童雪地靴" are for a child. */
const isForWhom = /[儿童婴猫狗宠]|宝宝/
const isDone = isOneOf('deed', 'service', 'house')
const isSaidOfGoods = ({ kind, text }: Word) => kind === 'trait' || !/\p{Script=Han}/u.test(text)

/** "电磁炉" of "美的电磁炉家用", and the category that it belongs to. "换电池" pays for more than that. */
export function thingSold(name: string): { thing: string; category: string } {
  const words = wordsIn(name)
  const last = words.findLast((word) => !isSaidOfGoods(word))
  const thing = last?.text.toLowerCase() ?? ''
  // Of several things none tells more than the others, and money "给老姜" buys no ginger.
  const isAlone =
    !/[、，和+]|(^|\s)[转发]?[给还]\p{Script=Han}{2,3}$/u.test(name) &&
    !isForWhom.test(name) &&
    !words.some(isDone)
  return isAlone && wordKinds.get(thing) === 'thing'
    ? { thing, category: categoryOfThing.get(thing) ?? '' }
    : { thing: '', category: '' }
}

/** "免打孔浴室置物架" is what a shop writes of its goods. */
export function isTitle(text: string): boolean {
  // "甲油胶 美甲店专用" tells where it is used, not what was done.
  const words = wordsIn(text.replace(/\p{Script=Han}{2}[店馆院]专用/u, ''))
  return (
    words.some(isOneOf('maker', 'trait')) &&
    mainThing(words) !== undefined &&
    !words.some(isDone) &&
    !/[租票券险费]|体验|保养/.test(text)
  )
}
