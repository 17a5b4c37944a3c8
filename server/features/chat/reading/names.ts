import { Clues, chancesOf, type LinearModel } from '../../../core/learning/LinearModel'
import { isPause, type Message, segmenter } from './Message'
import { addPieces } from './meaning'

/** A figure that makes a bill, and the names that the bills before it have got. */
export interface NameQuestion {
  message: Message
  /** The figure's place among those of the message, and the places of all that make bills. */
  place: number
  bills: number[]
  taken: Name[]
}

export interface Name {
  from: number
  to: number
}

const wordStarts = new WeakMap<Message, Set<number>>()

/** Whether a word begins there. */
function startsWord(message: Message, at: number): boolean {
  let starts = wordStarts.get(message)
  if (!starts) {
    starts = new Set(Array.from(segmenter.segment(message.text), ({ index }) => index)).add(
      message.text.length,
    )
    // "前天外卖" isn't "前", "天外" and "卖".
    for (const { index, 0: said } of message.text.matchAll(/大?[昨前今]天/g)) starts.add(index + said.length)
    wordStarts.set(message, starts)
  }
  return starts.has(at)
}

const reach = 45
export const longestName = 12

/** No amount of a bill is part of a name. */
const isAmount = ({ message: { figures }, bills }: NameQuestion, at: number) =>
  bills.some((bill) => {
    const { from, to } = figures[bill] ?? { from: 0, to: 0 }
    return at >= from && at < to
  })

/** Nothing says what "花了30" was for. */
export const nowhere = -1

/** Where the bill's name may begin. */
export function beginnings(question: NameQuestion): number[] {
  const { text, figures } = question.message
  const { from, to } = figures[question.place] ?? { from: 0, to: 0 }
  const places = [nowhere]
  for (let at = Math.max(0, from - reach); at < Math.min(text.length, to + reach); at += 1)
    if (startsWord(question.message, at) && !isPause(text[at]) && !isAmount(question, at)) places.push(at)
  return places
}

/** No day is part of a name. */
const day = /[昨前今]天$/

/** Where it may end then. */
export function endings(question: NameQuestion, from: number): number[] {
  const { text } = question.message
  const ends: number[] = []
  for (let to = from + 1; to <= text.length && to - from <= longestName; to += 1) {
    if (isPause(text[to - 1]) || isAmount(question, to - 1) || day.test(text.slice(from, to))) break
    ends.push(to)
  }
  return ends
}

const few = (count: number, most: number) => Math.min(count, most)

export function beginningClues({ message, place, bills, taken }: NameQuestion, at: number): Clues {
  const { text, figures } = message
  const figure = figures[place]
  const clues = new Clues()
  if (!figure) return clues
  if (at === nowhere) {
    clues.add('n')
    clues.add(`n${few(text.length, 12)}`)
    addPieces(clues, 'n', `^${text.replace(/\d+/g, '#')}$`, [2, 3], 0.3)
    return clues
  }
  const isBefore = at < figure.from
  const between = isBefore ? text.slice(at, figure.from) : text.slice(figure.to, at)
  let pauses = 0
  for (const [index, sign] of [...between].entries())
    if (isPause(sign) && (index === 0 || !isPause(between[index - 1]))) pauses += 1
  const [from, to] = isBefore ? [at, figure.from] : [figure.to, at]
  const crossed = bills.filter((bill) => {
    const other = figures[bill]
    return other && other.from >= from && other.to <= to
  }).length
  const isTaken = taken.some((name) => at >= name.from && at < name.to)
  const startsClause = at === 0 || isPause(text[at - 1])
  const isBare = isPause(text[figure.from - 1] ?? ' ') ? (isPause(text[figure.to] ?? ' ') ? 'b' : 'r') : 'l'
  const side = `${isBefore ? '<' : '>'}${few(pauses, 4)}${few(crossed, 2)}`
  const order = bills.indexOf(place)
  const before = `^${text.slice(Math.max(0, at - 3), at)}`
  const after = `${text.slice(at, at + 4)}$`
  clues.add(`nw${startsClause}${before.slice(-1)}`)
  clues.add(`nS${side}`)
  clues.add(`nB${side}${isBare}`)
  clues.add(`nO${side}${few(order, 2)}${few(bills.length, 3)}`)
  clues.add(`nT${isTaken}${isBefore}`)
  clues.add(`nC${startsClause}${side}`)
  clues.add(`nD${isBefore}${few(between.length, 12)}`)
  for (let length = 1; length <= 3; length += 1) clues.add(`nl${before.slice(-length)}`)
  for (let length = 1; length <= 4; length += 1) clues.add(`nr${after.slice(0, length)}`)
  clues.add(`nm${before.slice(-1)}|${after.slice(0, 1)}`)
  clues.add(`nM${before.slice(-2)}|${after.slice(0, 1)}`)
  clues.add(`nN${before.slice(-1)}|${after.slice(0, 2)}`)
  clues.add(`nx${startsClause}${after.slice(0, 1)}`)
  clues.add(`nX${startsClause}${after.slice(0, 2)}`)
  return clues
}

export function endingClues({ message, place }: NameQuestion, from: number, to: number): Clues {
  const clues = new Clues()
  const { text, figures } = message
  const name = text.slice(from, to)
  const after = `${text.slice(to, to + 3)}$`
  const isFigure = figures.some((figure) => figure.from === to)
  const isEnd = to === text.length || isPause(text[to])
  const word = startsWord(message, to)
  let words = 0
  for (let at = from + 1; at < to; at += 1) if (startsWord(message, at)) words += 1
  clues.add(`eW${word}${few(words, 3)}`)
  clues.add(`eV${word}${after.slice(0, 1)}`)
  clues.add(`eU${word}${few(words, 3)}${name.slice(-1)}`)
  clues.add(`eL${name.length}`)
  clues.add(`eE${isEnd}${isFigure}`)
  clues.add(`eG${isEnd}${isFigure}${name.length}`)
  clues.add(`eF${figures[place]?.from === to}`)
  clues.add(`ew${name}`)
  for (let length = 1; length <= 3; length += 1) clues.add(`el${length}${name.slice(-length)}`)
  for (let length = 1; length <= 3; length += 1) clues.add(`er${after.slice(0, length)}`)
  clues.add(`em${name.slice(-1)}|${after.slice(0, 1)}`)
  clues.add(`eM${name.slice(-2)}|${after.slice(0, 1)}`)
  clues.add(`eN${name.slice(-1)}|${after.slice(0, 2)}`)
  clues.add(`ei${isEnd || isFigure}${name.slice(-1)}`)
  return clues
}

const mostBeginnings = 6

/** What the person would call the bill; none where the message has no words. */
export function nameOf(model: LinearModel, question: NameQuestion): Name | null {
  const starts = beginnings(question)
  const chances = chancesOf(starts.map((at) => model.scoreOf(beginningClues(question, at))))
  const likely = starts
    .map((from, index) => ({ from, chance: chances[index] ?? 0 }))
    .sort((one, other) => other.chance - one.chance)
    .slice(0, mostBeginnings)
  let best: (Name & { chance: number }) | null = null
  if (likely[0]?.from === nowhere) return null
  for (const { from, chance } of likely) {
    if (from === nowhere) continue
    const ends = endings(question, from)
    const endChances = chancesOf(ends.map((to) => model.scoreOf(endingClues(question, from, to))))
    for (const [index, to] of ends.entries()) {
      const both = chance * (endChances[index] ?? 0)
      if (both > (best?.chance ?? 0)) best = { from, to, chance: both }
    }
  }
  return best
}
