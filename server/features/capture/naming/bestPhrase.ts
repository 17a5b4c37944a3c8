import type { Clues } from '../../../core/learning/LinearModel'
import { namesMarket, namesNothing, tells } from '../names'
import type { Phrase } from './phrases'
import { fits } from './width'
import { areParts } from './words'
import { isBought, isThing, mainThing, type Word, wordsIn } from './wordsIn'

/** What fits stays whole, unless a part of it is so much better a name. */
const shorterBy = 1.5

/** The phrase of a long text by which somebody knows a payment again. */
export function bestPhrase(whole: string, phrases: Phrase[], scoreOf: (clues: Clues) => number): string {
  const scores = new Map<Clues, number>()
  const weigh = (clues: Clues) =>
    scores.get(clues) ?? (scores.set(clues, scoreOf(clues)).get(clues) as number)
  const soundest = Math.max(...phrases.map(({ soundness }) => soundness))
  const ranked = phrases
    .filter(({ soundness }) => soundness === soundest)
    .map(({ text, clues }) => ({
      text,
      score: clues.reduce((sum, some) => sum + weigh(some), text === whole ? shorterBy : 0),
    }))
    .sort((one, other) => other.score - one.score)
    .map(({ text }) => text)
  const best = ranked.find((text) => !namesNothing(text)) ?? ranked[0] ?? ''
  const words = wordsIn(whole)
  const part = partIn(whole, words)
  if (part) return part
  const [first] = words
  // "必胜客-济南泉城路餐厅"
  const isSeller = first?.kind === 'shop' && tells(first.text) && !namesMarket(first.text)
  if (isSeller && !best.includes(first.text) && !wordsIn(best).some(isThing)) return first.text
  return madeThing(whole, words) || withThing(whole, words, best)
}

/** "X2s" and "Mate 80" tell more than "耳机" and "手机", but "B760M" less than "主板". */
const hasModel = /[A-Za-z\d]/
const isKnownByModel = /(手机|平板|电脑|笔记本|表|耳机|相机|手环|微单|单反|游戏机|掌机)$/

/** Between a thing and its part: "M126a" of "惠普打印机M126a硒鼓". */
const isOfModel = ({ text }: Word) => /^[\s\w.*+/#-]+$|^[款版型寸代]$|^(原装|更换|替换)$/.test(text)

/** "打印机硒鼓" of "打印机M126a硒鼓": whoever has bought that has no new printer. */
function partIn(whole: string, words: Word[]): string {
  const isForMany = /配件|替换|更换|通用|适用|专用|原装/.test(whole)
  const first = words.findIndex(isBought)
  const [owner, ...others] = words.slice(Math.max(first, 0))
  const part = others.find((word) => !isOfModel(word) && !(isForMany && word.kind === 'trait'))
  if (!owner || !part || part.text === owner.text || part === others[0] || !areParts.test(part.text))
    return ''
  const maker = words[0]?.kind === 'maker' ? words[0].text : ''
  return [maker + owner.text + part.text, owner.text + part.text, part.text].find(fits) ?? ''
}

/** "小冰箱" */
const isShort = /^[小大新老纯鲜厚薄软长短]$/
const isOfGoods = (kind: Word['kind']) => ['thing', 'stuff', 'class', 'trait'].includes(kind)

/** "宽" of "宽口径" */
const isSingle = (word: Word | undefined) =>
  word?.kind === 'other' && /^(\p{Script=Han}|.*\d)$/u.test(word.text)

/** "书架音箱" of "漫步者 R1280T 书架音箱": of things in a row the last one tells what it is. */
function inRow(words: Word[], thing: Word): Word {
  let last = thing
  for (const word of words) if (word.from === last.to && isBought(word)) last = word
  const text = words
    .filter(({ from, to }) => from >= thing.from && to <= last.to)
    .map(({ text }) => text)
    .join('')
  return last !== thing && fits(text) ? { ...thing, to: last.to, text } : thing
}

/** "林氏木业实木双人床" of "林氏木业实木双人床1.8米带床垫" */
function madeThing(whole: string, words: Word[]): string {
  const thing = words[0]?.kind === 'maker' && words.find(isBought)
  const name = thing ? whole.slice(0, inRow(words, thing).to) : ''
  return fits(name) ? name : ''
}

/** "乐高积木" of "乐高城市系列警察局拼装积木": where there is no room for all, who made it and the thing itself. */
function withThing(whole: string, words: Word[], best: string): string {
  const main = mainThing(words)
  const thing = main && inRow(words, main)
  if (!thing || !words.some(({ kind }) => kind === 'maker' || kind === 'trait')) return best
  const maker = words[0]?.kind === 'maker' ? words[0].text : ''
  const isForOthers = whole.startsWith('专用', thing.to)
  if (isForOthers || (thing.kind === 'class' && best !== maker)) return best
  if (
    best.includes(thing.text)
      ? best.startsWith(maker)
      : (!maker || isKnownByModel.test(thing.text)) && hasModel.test(best.replace(maker, ''))
  )
    return best
  let name = maker + thing.text
  for (let place = words.indexOf(main as Word) - 1; place > 0; place -= 1) {
    const { from, text, kind } = words[place] as Word
    const longer = maker + whole.slice(from, thing.to)
    const isWhole =
      isOfGoods(kind) ||
      isShort.test(text) ||
      (/^\p{Script=Han}{2,}$/u.test(text) && !isSingle(words[place - 1]))
    if (!isWhole || !fits(longer)) break
    name = longer
  }
  if (fits(name)) return name
  // Who made it tells less.
  return !wordsIn(best).some(isThing) && fits(thing.text) ? thing.text : best
}
