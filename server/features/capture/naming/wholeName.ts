import type { Phrase } from './phrases'
import { fits } from './width'
import { heads, isThing, segmenter, type Word, wordsIn } from './wordsIn'

const isSingle = ({ text }: Word) => /^\p{Script=Han}$/u.test(text)
/** "全" of "全手工" */
const isHalf = (word: Word | undefined) =>
  word !== undefined && isSingle(word) && ['other', 'deed', 'link'].includes(word.kind)

/** "滤纸" behind "手冲咖啡"; "家用" and "管理有限" aren't. */
const mayBeBought = ({ kind, text }: Word) =>
  heads.test(text) ||
  text === '之' ||
  ((['other', 'thing', 'stuff', 'class', 'service', 'house'].includes(kind) ||
    (kind === 'deed' && text.length > 1)) &&
    !/^(服务|管理|集团|咨询|销售|通知|退款|有限|尾号)/.test(text))

/** A shop is known without its street, and without its branch: "人民广场分店". */
const isKnownAlone = (word: Word | undefined) => word?.kind === 'shop' || word?.kind === 'house'
const branch = /^\p{Script=Han}{2,}(?<![酒饭])店/u

/** "买了个" before "手机支架" */
const isSaid = ([first, ...others]: Word[]) =>
  first !== undefined &&
  (first.kind === 'count' ||
    (isSingle(first) && first.kind === 'deed') ||
    [first, ...others].some(({ kind }) => kind === 'link'))

const isOfNoWord = (word: Word | undefined) =>
  word !== undefined && isSingle(word) && ['other', 'count'].includes(word.kind)

/**
 * "公路车码表" and not "公路车" of "公路车码表无线GPS中文", "男士速干短裤" and not "速干短裤": where a name goes on with words
 * that may tell what it was, they belong to it, as far as there is room.
 */
export function wholeName(whole: string, name: string, phrases: readonly Phrase[]): string {
  const found = whole.indexOf(name)
  if (found < 0) return name
  const words = wordsIn(whole)
  const ends = new Set(Array.from(segmenter.segment(whole), ({ index, segment }) => index + segment.length))
  const wordBefore = (place: number) => words.findLast(({ to }) => to <= place)
  const wordBehind = (place: number) => words.find(({ to }) => to > place)
  /** "足球场", "吸汗带" and "上臂式" */
  const isLastOfWord = (place: number) =>
    /^([场馆厅车式]|带(?!\p{Script=Han}))/u.test(whole.slice(place)) && wordBehind(place)?.text.length === 1
  /** "配电箱" has no dictionary, and falls apart into single signs. */
  const isInWord = (place: number) =>
    !ends.has(place) || isLastOfWord(place) || [wordBefore(place), wordBehind(place)].every(isOfNoWord)

  const to = found + name.length
  const [before = ''] = /\p{Script=Han}*$/u.exec(whole.slice(0, found)) ?? []
  const [behind = ''] = /^\p{Script=Han}*/u.exec(whole.slice(to)) ?? []
  const last = to + behind.length

  // "类" of "A类牛奶绒毛毯" belongs to the letter.
  const isOfLetter = ({ from, kind, text }: Word) =>
    /[A-Z]$/i.test(whole.slice(0, from)) ||
    ((kind === 'count' || /^(?![一二三四五六七八九十])\p{Script=Han}$/u.test(text)) &&
      /\d$/.test(whole.slice(0, from)))
  const skipped = words.filter(
    (word) => word.from >= found - before.length && word.from < found && !isOfLetter(word),
  )
  const first = skipped[0]?.from ?? found
  const opening = wordBehind(found)
  const isTorn =
    skipped.length > 0 && (!ends.has(found) || (opening && (opening.kind === 'count' || isHalf(opening))))
  // "九寨沟景区门票" of "九寨沟景区门票+观光车"
  const [start = ''] = /^\p{Script=Han}+/u.exec(name) ?? []
  if (
    skipped.length > 0 &&
    start !== name &&
    !isSaid(skipped) &&
    !fits(whole.slice(first, to)) &&
    fits(whole.slice(first, found + start.length)) &&
    start.length > 1
  )
    return whole.slice(first, found + start.length)
  // "看戏" of "看戏(若梅请客)"
  if (
    start.length === 1 &&
    skipped.length > 0 &&
    /^[,，(（]/.test(whole.slice(found + 1)) &&
    fits(whole.slice(first, found + 1))
  )
    return whole.slice(first, found + 1)
  const from = isTorn || (!isSaid(skipped) && fits(whole.slice(first, to))) ? first : found

  const goesOn = (end: number) => {
    const next = wordBehind(end)
    if (end >= last || !next || branch.test(whole.slice(end))) return false
    return isInWord(end) || (!isKnownAlone(wordBefore(end)) && mayBeBought(next))
  }
  const hasRoom = fits(whole.slice(from, to))
  if (hasRoom && !goesOn(to)) return whole.slice(from, to)
  const longer = phrases
    .filter(({ text }) => whole.startsWith(text, from))
    .map(({ text }) => from + text.length)
    .filter((end) => end <= last && (end > to || !hasRoom))
    .filter((end) => end === last || !(isLastOfWord(end) || isHalf(wordBefore(end))))
  if (hasRoom) return whole.slice(from, longer.find((end) => !goesOn(end)) ?? longer.at(-1) ?? to)
  const end = longer.at(-1) ?? from
  const isTold = words.some((word) => isThing(word) && word.from >= from && word.to <= end)
  return isTold || !ends.has(found) ? whole.slice(from, end) : name
}
