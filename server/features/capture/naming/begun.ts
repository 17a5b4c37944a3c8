import { namesNothing } from '../names'
import { isBuying, joins } from './Title'
import { fits } from './width'
import { isBought, isThing, type Word, wordsIn } from './wordsIn'

/* People know their own words by how they begin: a name torn out of the middle of a sentence tells them less. */

const isSaid = ({ from, kind, text }: Word) =>
  kind === 'deed' || (kind === 'link' && (from === 0 || !joins.test(text)))

const isSingle = ({ kind, text }: Word) => kind === 'other' && /^\p{Script=Han}$/u.test(text)
const mayEndAlone = /[半坏断漏破碎裂丢掉响亮总姐哥叔姨婶嫂上里边旁后前]/
/** "两瓶", "买了" and "的" go on, but "没声音了" and "跟晨晨" don't. */
function goesOn(words: readonly Word[]): boolean {
  const [before, last, word] = [words.at(-3), words.at(-2), words.at(-1)]
  if (!word) return true
  const isName = last && isSingle(last) && /^[、和跟与给找约请陪]$/.test(before?.text ?? '')
  return word.text === '了'
    ? last?.kind !== 'other' || last.text.length === 1
    : (['count', 'link', 'deed'].includes(word.kind) && !/[坏断碎丢够].?$|^[一两二三]晚$/.test(word.text)) ||
        (/[的给、要]$|^[这那].$|^[收逛]了$/.test(word.text) && !isThing(word)) ||
        (isSingle(word) && !mayEndAlone.test(word.text) && !isName)
}

/** "租客" of "把旧床卖给楼下的租客了", and "鸡豆凉粉" */
const isHalf = (word: Word, next: Word | undefined) =>
  next !== undefined &&
  (/^[了的过着们]/.test(next.text) || (word.kind === 'other' && (isSingle(next) || isBought(next))))

/** "从押金" of "从押金里扣的", but "分给邻居" is whole. */
function isOpen(words: readonly Word[]): boolean {
  const place = words.findLastIndex(({ text }) => /^[把被从替给]$/.test(text))
  const behind = words.slice(place + 1)
  const said = behind.slice(behind.findLastIndex(({ text }) => text === '的') + 1)
  const isTo = words[place]?.text === '给'
  return (
    place >= 0 &&
    !(isTo && /[分卖送寄借捐转交多]$/.test(words[place - 1]?.text ?? '')) &&
    !said.some((word) => word.kind === 'deed' || mayEndAlone.test(word.text) || (isTo && isThing(word)))
  )
}

/** The longest beginning of a sentence that ends where something was said. */
function beginning(whole: string, words: readonly Word[], least: number): string {
  const last = words.findLast(
    (word, place) =>
      word.to >= least &&
      fits(whole.slice(0, word.to)) &&
      !goesOn(words.slice(0, place + 1)) &&
      !isHalf(word, words[place + 1]) &&
      !isOpen(words.slice(0, place + 1)),
  )
  // "旧书报" of "把旧书报卖给收废品的大爷"
  if (!last && whole.startsWith('把')) return beginning(whole.slice(1), wordsIn(whole.slice(1)), shortest - 1)
  // "行李箱轮子掉了" of "行李箱轮子掉了在当地买新的"
  return whole.slice(0, last?.to ?? 0).replace(/(?<=.{4})在.{1,3}$/u, '')
}
const shortest = 4
/** It tells enough. */
const long = 6
/** Shops write longer ones. */
const longest = 20

/** Who is named in a sentence is sold nothing by it. */
const isOfSeller = ({ kind, text }: Word) =>
  kind === 'maker' || (kind === 'trait' && !/孩子|宝宝|老[人板]|学生|[爸妈]|[春夏秋冬]天/.test(text))

/** "坐了两小时" and "卖给废品站" */
const saysHow =
  /^(卖给|付(司机|师傅|老板)|加(?!.{0,5}油|班|餐)|坐(?!\S{0,3}[车船机巴铁])|停了|等了|[一二两三四五六七八九十几半]+[袋箱盒包瓶斤个]$|[包发]红包$)|^(大爷|大哥|大姐|阿姨|师傅)$/
/** "表妹睡" of "买张折叠床给来玩的表妹睡" */
const isWhom = /^\S{0,2}[哥姐弟妹叔姨婆爷妈爸伯]/
const ofPlace = /[里边旁上下前后时路店省市区县镇乡村街巷桥城州岛]/
const isBeside = /^(旁边|附近|门口|对面|隔壁|[里外旁])$/

/** A sentence's words around a name that was found in it. */
interface Found {
  before: readonly Word[]
  within: readonly Word[]
  behind: readonly Word[]
}

function tellsNothing(name: string, { before, within, behind }: Found): boolean {
  const isOwned = before.at(-1)?.text.endsWith('的')
  if (saysHow.test(name) || (namesNothing(name) && !isOwned)) return true
  // "去拔了两颗"
  if (behind.length === 0 && /了[一两三几][颗根片针]$/.test(name) && !within.some(isThing)) return true
  return (
    isOwned === true &&
    behind.length === 0 &&
    isWhom.test(name) &&
    within.every(({ kind }) => kind === 'other')
  )
}

/** "普、何师傅" of "和老普、何师傅", and "旁边喝粥" of "在医院旁边喝粥" */
function isTorn({ before, within }: Found): boolean {
  const [last, first] = [before.at(-1), within[0]]
  if (!last || !first) return false
  return (
    (first.kind === 'other' &&
      last.kind === 'other' &&
      (isSingle(last) || isSingle(first)) &&
      !ofPlace.test(last.text)) ||
    isBeside.test(first.text)
  )
}

/** Where a name at the end begins: "订农家菜馆包间", "给老伴带糖葫芦" */
function startOf(name: string, { before, within }: Found): number | undefined {
  const last = before.at(-1)
  if (/^[给帮替]$/.test(last?.text ?? '') && within[0]?.kind !== 'deed') return last?.from
  // "送奶奶回乡下过路费"
  if (/^[陪送接]$/.test(last?.text ?? '') && within[0]?.kind === 'other') return last?.from
  if (name.length > 2 || last?.kind === 'deed') return undefined
  return before.findLast(({ kind, text }) => kind === 'deed' && !/[的了]$/.test(text))?.from
}

/** "燃气灶" of "燃气灶打不着火换电池": nobody has bought one. */
function isVague({ before, within, behind }: Found): boolean {
  if (!within.every(isThing)) return !within.some(isThing)
  const next = behind.findIndex(isBought)
  const told = behind.slice(0, next < 0 ? undefined : next)
  return !before.some(isBuying) && told.some((word) => isSaid(word) || word.kind === 'service')
}

/** "动物园喂长颈鹿" and not "小火车" of "动物园喂长颈鹿和小火车": whoever has gone out has bought no such thing. */
const isOuting = (words: readonly Word[]) =>
  words[0]?.kind === 'house' &&
  words.some(({ kind }) => kind === 'deed') &&
  words.some(({ text }) => joins.test(text)) &&
  !words.some((word) => isBuying(word) && !/^[吃喝玩]/.test(word.text))

/** "搬新家请朋友吃饭" and not "买礼炮" of "搬新家请朋友吃饭和买礼炮" */
const isSecond = ({ before }: Found) =>
  joins.test(before.at(-1)?.text ?? '') && before.some(({ kind }) => kind === 'deed')

export function begun(whole: string, name: string): string {
  const from = whole.indexOf(name)
  if (from < 0 || name === whole || whole.length > longest || whole.endsWith('订单')) return name
  const words = wordsIn(whole)
  // "去4S店做首保" begins as no title does.
  const isTold = words[0]?.kind === 'deed' || /^[给和跟帮替陪把从在]/.test(whole)
  if (!(isTold ? /^[\p{Script=Han}、\w]+$/u : /^[\p{Script=Han}、]+$/u).test(whole)) return name
  const mostOfSeller = isTold ? 1 : 0
  if (!words.some(isSaid) || words.filter(isOfSeller).length > mostOfSeller) return name
  const end = from + name.length
  const found = {
    before: words.filter((word) => word.from < from),
    within: words.filter((word) => word.from >= from && word.to <= end),
    behind: words.filter((word) => word.from >= end),
  }
  const begin = (least: number) => beginning(whole, words, least) || name
  if (tellsNothing(name, found) || isSecond(found) || (from > 0 && isOuting(words))) return begin(shortest)
  if (isTorn(found)) {
    const start = found.before.findLast((word) => word.text.length > 1 || isSaid(word))?.from ?? 0
    return fits(whole.slice(start, end)) ? whole.slice(start, end) : begin(shortest)
  }
  if (end === whole.length) {
    const more = whole.slice(startOf(name, found) ?? from)
    // "和老冯、小吕、大黄" of "和老冯、小吕、大黄钓鱼喝酒"
    const isCut = name.length < 3 ? more === name && /^[和跟].*、/.test(whole) : !fits(more)
    if (isCut) return begin(shortest)
    return fits(more) ? more : name
  }
  const left = whole.slice(0, end)
  const isWhole = fits(left) && !isOpen(words.filter(({ to }) => to <= end))
  if (from === 0) {
    if (goesOn(found.within) || !isWhole) return beginning(whole, words, shortest) || name.replace(/时$/, '')
    const isShort = name.length < long && found.behind[0]?.kind !== 'count'
    return isShort && (found.behind.some(isSaid) || !found.within.some(isThing)) ? begin(end) : name
  }
  if (isVague(found) && !(isWhole && left.length >= long)) return begin(end)
  if (isWhole) return goesOn(found.within) ? begin(shortest) : left
  return name
}
