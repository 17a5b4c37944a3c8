import type { Phrase } from './phrases'
import { fits } from './width'
import { isThing, type Word, wordsIn } from './wordsIn'

/** "滤纸" behind "手冲咖啡" may be what was bought; "家用" and "管理有限" aren't, and a shop is known without its street. */
const mayBeBought = ({ kind, text }: Word) =>
  (['other', 'thing', 'stuff', 'class', 'service', 'house'].includes(kind) ||
    (kind === 'deed' && text.length > 1)) &&
  !ofMany.test(text)
const ofMany = /^(服务|管理|集团|咨询|销售|通知|退款|有限|尾号)/
const isKnownAlone = ({ kind }: Word) => kind === 'shop' || kind === 'house'

/** "人民广场分店" */
const branch = /^\p{Script=Han}{2,}店/u

/** "全" of "全手工" */
const isHalf = ({ kind, text }: Word) => kind === 'other' && /^.$/u.test(text)

/** "买了个" before "手机支架", and "类" of "A类牛奶绒毛毯" */
const isSaid = (words: Word[]) =>
  words.some(({ kind }) => kind === 'link') ||
  words.slice(0, 1).some(({ kind, text }) => kind === 'count' || (kind !== 'thing' && /^.$/u.test(text)))

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/** Between signs of a word that no dictionary has: "配电箱" */
const isInWord = (word: Word | undefined, next: Word) =>
  word !== undefined &&
  [word, next].every(({ kind, text }) => ['other', 'count'].includes(kind) && /^\p{Script=Han}$/u.test(text))

/**
 * "公路车码表" and not "公路车" of "公路车码表无线GPS中文", "男士速干短裤" and not "速干短裤": where a name goes on with words
 * that may tell what it was, they belong to it, as far as there is room.
 */
export function wholeName(whole: string, name: string, phrases: readonly Phrase[]): string {
  const found = whole.indexOf(name)
  if (found < 0) return name
  const words = wordsIn(whole)
  const ends = new Set(Array.from(segmenter.segment(whole), ({ index, segment }) => index + segment.length))
  const to = found + name.length
  const [before = ''] = /\p{Script=Han}*$/u.exec(whole.slice(0, found)) ?? []
  const [behind = ''] = /^\p{Script=Han}*/u.exec(whole.slice(to)) ?? []
  const last = to + behind.length
  const held = words.filter((word) => word.from >= found - before.length && word.from < found)
  const first = held[0]?.from ?? found
  const opening = words.find((word) => word.from >= found)
  const isTorn =
    first < found && (!ends.has(found) || (opening && (opening.kind === 'count' || isHalf(opening))))
  const from = isTorn || (!isSaid(held) && fits(whole.slice(first, to))) ? first : found

  const goesOn = (end: number) => {
    const word = words.findLast(({ to }) => to <= end)
    const next = words.find(({ to }) => to > end)
    if (end >= last || !next || branch.test(whole.slice(end))) return false
    return !ends.has(end) || isInWord(word, next) || (!(word && isKnownAlone(word)) && mayBeBought(next))
  }
  const hasRoom = fits(whole.slice(from, to))
  if (hasRoom && !goesOn(to)) return whole.slice(from, to)
  const longer = phrases
    .filter(({ text }) => whole.startsWith(text, from))
    .map(({ text }) => from + text.length)
    .filter((end) => end <= last && (end > to || !hasRoom))
    .filter((end) => end === last || !words.some((word) => word.to === end && isHalf(word)))
  // "纯粮食高粱酒" of "浓香型52度纯粮食高粱酒散装": what it was stands last.
  const next = words.find((word) => word.to > to)
  const isNamed = words.some((word) => isThing(word) && word.from >= from && word.to <= to)
  if (!isNamed && next && isThing(next) && next.to <= last && longer.length === 0) {
    const ending = phrases.find(({ text }) => text.length > next.text.length && whole.endsWith(text, next.to))
    if (ending) return ending.text
  }
  const end = (hasRoom && longer.find((end) => !goesOn(end))) || (longer.at(-1) ?? to)
  const tells = hasRoom || words.some((word) => isThing(word) && word.from >= from && word.to <= end)
  return tells && fits(whole.slice(from, end)) ? whole.slice(from, end) : name
}
