import { fits } from './width'
import { isThing, type Word, wordsIn } from './wordsIn'

/* A sentence without commas tells first where, with whom and why, and last what was paid for. */

/** "铝锅" of "露营忘带锅在山脚小店买的铝锅", and "搓了个澡" of "值完大夜班去澡堂搓了个澡" */
const atEnd =
  /(?<=([买吃喝点订换打租挑囤抢做充办修寄着坐请雇]|^[^+＋]+给\S{0,2}[^了])的)(?!部分|套餐|第)((?![的了他她我又还])\p{Script=Han}){2,9}$|(?!给)\p{Script=Han}了[个顿场碗杯份条双件把张台瓶]((?!的)\p{Script=Han}){1,6}$|\p{Script=Han}的第[一二三四](?!笔)\p{Script=Han}{1,4}$|打车[去到回](?![买拿])\p{Script=Han}{2,5}$/u

/** "送高中班主任的花", and "买的水" of "送儿子去夏令营路上买的水" */
const present = /[送给买]\p{Script=Han}{0,7}(?<!美)的\p{Script=Han}$/u
/** "加的油" and "加了三百油" */
const done = /[吃喝加充剪洗修]的\p{Script=Han}$|加[了满][一两二三四五六七八九十百几\d]*[块元升]?的?油$/u

/** "油钱" of "跟同事拼车上下班一个月的油钱" */
const owned = /(?<=\p{Script=Han}{3}的)(?!部分|套餐|第)((?![的了他她我又还])\p{Script=Han}){2,9}$/u
const isSum = /.[费钱款金礼奖贴]$/
/** "自费项目" of "跟团去桂林玩导游推荐的自费项目" */
const isNoun = /^(?!.*[吃喝买去来])\S{3,}$/
function ownedThing(whole: string, paid: string): string {
  const [text = ''] = (!/[\s+＋]/.test(whole) && owned.exec(whole)) || []
  const words = wordsIn(text)
  const last = words.at(-1)
  return last &&
    ((!paid && isNoun.test(text)) || isThing(last) || isSum.test(text)) &&
    !words.some(({ kind }) => kind === 'deed')
    ? text
    : ''
}

/** They say how it went, and not what was paid for. */
const isSaidOf =
  /^([来加]|玩(?!了))|^\S了[一两几半]\S?$|^[去回][了过]?$|^\S(了|给)?\S{0,3}(?<![箱包堆袋些点][吃喝穿用])[的了]$|(一半|一下|发货|安装)$|[她他]说|^[坏摔断丢涨]/

/** All that a sentence ends with, from something that was done: the longest first. */
function deedsIn(whole: string): string[] {
  if (!/^[\p{Script=Han}\w]+$/u.test(whole) || /^把/.test(whole)) return []
  const words = wordsIn(whole)
  const isDeed = (word: Word | undefined) => word?.kind === 'deed' && !word.text.endsWith('的')
  const begins = (word: Word, place: number) => {
    const next = words[place + 1]
    if (place === 0 || /^[的又再]/.test(next?.text ?? '') || /[没不别忘]$/.test(words[place - 1]?.text ?? ''))
      return false
    return word.kind === 'service' ? isDeed(next) : isDeed(word) && (!isDeed(next) || word.text === '去')
  }
  return words
    .filter(begins)
    .map(({ from }) => whole.slice(/.(?<!太)[多少]$/.test(whole.slice(0, from)) ? from - 1 : from))
    .filter((text) => fits(text) && text.length > 3)
}

/** "去医院复查白内障" of "带奶奶去医院复查白内障" */
export function lastDeed(whole: string): string {
  const deed = deedsIn(whole).find((text) => !isSaidOf.test(text)) ?? ''
  if (!isCounted.test(deed) || wordsIn(deed).some(isThing)) return deed
  const start = whole.lastIndexOf('的', whole.length - deed.length) + 1
  return (
    wordsIn(whole)
      .filter(({ from, kind }) => from >= start && kind !== 'link')
      .map(({ from }) => whole.slice(from))
      .find(fits) ?? deed
  )
}
/** "多洗两张" lacks the "毕业照" that stands before it. */
const isCounted = /[一二两三四五六七八九十几\d][个只双把台张块条件套副对盆棵株根支瓶包袋箱盒罐桶份杯本家遍]$/

/** "去锡林浩特的车费" tells more than "车费". */
const shortSum = 3

/** "停车被贴条" costs more than a "停车". */
const fined = /(停\S{0,2}|违停|超速|逆行|压线|红灯)被[贴拍罚拖扣]\S{0,3}$|停车罚[单款]$/

export function toldLast(whole: string, paid: string): string {
  const [fine] = fined.exec(whole) ?? []
  if (fine) return fine
  const end = [atEnd.exec(whole)?.[0] ?? '', ownedThing(whole, paid)].find(
    (text) => text && (!paid || !(text.includes(paid) || paid.endsWith(text))) && fits(text),
  )
  if (end && end.length <= shortSum && isSum.test(end)) return deedsIn(whole)[0] ?? end
  return end ?? present.exec(whole)?.[0] ?? ((!paid && done.exec(whole)?.[0]) || '')
}
