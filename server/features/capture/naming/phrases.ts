import { Clues } from '../../../core/learning/LinearModel'
import { endsOfThings } from '../../category/categoryByWords'

/** As much as a row shows well: what other apps write about a payment is rarely worth more. */
export const longestName = 10
const narrow = /[\u0020-\u02af]/

/** Two letters are as wide as one Chinese sign. */
function widthOf(text: string): number {
  let width = 0
  for (const sign of text) width += narrow.test(sign) ? 0.5 : 1
  return width
}
export const fits = (name: string) => widthOf(name) <= longestName

export interface Phrase {
  text: string
  /** Those of where it begins and ends are shared with others. */
  clues: Clues[]
}

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })
/** What stands farther behind names nothing. */
const mostSigns = 32
/** A phrase neither begins nor ends with one. */
const isGlue = /^(an?|and|at|for|from|in|my|of|on|the|to|with)$/
/** Of "加油和过路费", but "和府捞面" is a shop. */
const joins = /^[和与及跟的了]$/
/** "三明治" of "买了个三明治" */
const counts = /^[个顿趟件份条杯盒袋瓶次副双只]$/
/** "带孩子去吃" of "带孩子去吃火锅", "给车换了副" of "给车换了副轮胎", and "给隔壁" of "给隔壁修电脑" */
const lacksThing =
  /[去来][吃喝看买玩逛]$|了[个副双条只台件份张]$|^[给帮替带].*[吃买换修搬送装做打拍]$|^[给帮替](?!.*[的买卖修换装做打交报送洗搬补拍加寄订点办调教养剪染充付租])/
/** Half a sentence: "十月份的，房东" of "十月份的，房东涨了一百" */
const isHalfSaid = (phrase: string, next: string) =>
  (/[，。！？；]/.test(phrase) && /[\p{L}\p{N}]/u.test(next)) ||
  (lacksThing.test(phrase) && /\p{Script=Han}/u.test(next))
/** "NEW" of "NEW YORK" */
const isHalfCity = /^(new|hong|los|las|san|kuala)$/i
/** Between "AE" and "-1", where "Netflix-12月" has two parts. */
const isInModel = (text: string, place: number) =>
  /[a-z]-?$/i.test(text.slice(0, place)) && /^-?\d+(?![\d年月期])/.test(text.slice(place))
const opens = /[《(（]/
const closes = /[\p{L}\p{N})）》+]/u
/** Half of what stands in brackets. */
const isTorn = /[(（《][^)）》]*$|^[^(（《]*[)）》]/
const kindOf = (sign: string) =>
  /\d/.test(sign) ? 'digit' : /[a-z]/i.test(sign) ? 'letter' : /\p{L}/u.test(sign) ? 'word' : sign

function cluesOf(...all: string[]): Clues {
  const clues = new Clues()
  for (const clue of all) clues.add(clue)
  return clues
}

/** Of its width, whether it ends with a thing, and whether the text begins with it. */
const widths = new Map<string, Clues>()
function cluesOfWidth(width: number, isThing: boolean, isFirst: boolean): Clues {
  const key = `wide ${width} ${isThing} ${isFirst}`
  const clues =
    widths.get(key) ?? cluesOf(`wide ${width}`, `wide ${width} ${isThing}`, `${isThing} ${isFirst}`)
  widths.set(key, clues)
  return clues
}

/** All that a row has room for of a longer text, with what speaks for it as a name. */
export function phrasesIn(whole: string): Phrase[] {
  const text = whole.slice(0, mostSigns)
  const hasBrackets = opens.test(text)
  const things = [...endsOfThings(text)]
  const words = Array.from(segmenter.segment(text), ({ index, segment, isWordLike }) => ({
    from: index,
    to: index + segment.length,
    canBegin:
      (isWordLike &&
        !isInModel(text, index) &&
        !isGlue.test(segment) &&
        !(index > 0 && (joins.test(segment) || counts.test(segment)))) ||
      opens.test(segment),
    canEnd:
      closes.test(segment.at(-1) ?? '') &&
      !isGlue.test(segment) &&
      !joins.test(segment) &&
      segment !== '第' &&
      !isHalfCity.test(segment) &&
      !isInModel(text, index + segment.length),
    isThing: things.includes(index + segment.length),
    length: segment.length,
    missed: cluesOf(`without ${segment}`),
  }))
  const ends = words.map(({ to, isThing, length }, place) => {
    const [last, next] = [text.slice(Math.max(to - 3, 0), to), text.slice(to, to + 2)]
    const follows = kindOf(next[0] ?? '$')
    const lengths = `lengths ${length} ${words[place + 1]?.length ?? 0}`
    const later = Math.min(things.filter((end) => end > to).length, 3)
    return cluesOf(
      ...[`ends ${last}`, `ends ${last.slice(-2)}`, `ends ${last.slice(-1)}`],
      ...[`before ${follows}`, `before ${next}`, `before ${next.slice(0, 1)}`],
      ...[`${last.slice(-1)} before ${next.slice(0, 1)}`, lengths, `${lengths} ${isThing}`],
      ...[`thing ${isThing}`, `thing ${isThing} before ${follows}`, `thing ${isThing} of ${later}`],
    )
  })
  return words.flatMap(({ from, canBegin, length }, first) => {
    if (!canBegin) return []
    const last = text.slice(Math.max(from - 2, 0), from)
    const begin = cluesOf(
      ...[`begins ${text.slice(from, from + 1)}`, `begins ${text.slice(from, from + 2)}`],
      ...[`behind ${last}`, `behind ${last.slice(-1)}`, `behind ${kindOf(last.slice(-1) || '^')}`],
      `skips ${Math.min(first, 6)}`,
      `enters ${words[first - 1]?.length ?? 0} ${length}`,
      `${last.slice(-1)} then ${text.slice(from, from + 1)}`,
    )
    const before = [begin, ...words.slice(0, first).map(({ missed }) => missed)]
    const phrases: Phrase[] = []
    for (const [place, { to, canEnd, isThing }] of words.slice(first).entries()) {
      const phrase = text.slice(from, to)
      const width = widthOf(phrase)
      if (width > longestName) break
      if (!canEnd || (hasBrackets && isTorn.test(phrase)) || isHalfSaid(phrase, text.charAt(to))) continue
      const end = ends[first + place] as Clues
      phrases.push({
        text: phrase,
        clues: [...before, end, cluesOfWidth(Math.round(width), isThing, from === 0)],
      })
    }
    return phrases
  })
}
