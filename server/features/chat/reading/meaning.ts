import { Clues } from '../../../core/learning/LinearModel'
import type { Figure } from './figures'
import { isPause, isSame, type Message, segmenter, sizeOf } from './Message'

/** What a figure is: none of a bill's amounts, what was spent, or what was got. */
export const meanings = ['none', 'expense', 'income'] as const

const isWritten = ({ numeral }: Figure) => /^\d/.test(numeral)

/** Other figures matter less by what they are than by how they are written. */
const signOf = (figure: Figure) =>
  figure.currency ? '$' : isWritten(figure) ? '#' : figure.value < 10 ? figure.numeral : '%'

/** Characters. What stands farther away tells nothing of a figure, and to look at all of a long message for each takes long. */
const reach = 100

/** The text before and behind a figure, with a sign for each other one. */
export function around({ text, figures }: Message, place: number): [string, string] {
  const part = (from: number, until: number, chosen: Figure[]) => {
    let [drawn, end] = ['', from]
    for (const figure of chosen) {
      drawn += text.slice(end, figure.from) + signOf(figure)
      end = figure.to
    }
    return drawn + text.slice(end, until)
  }
  const figure = figures[place]
  if (!figure) return [text, '']
  return [
    part(0, figure.from, figures.slice(0, place)).slice(-reach),
    part(figure.to, text.length, figures.slice(place + 1)).slice(0, reach),
  ]
}

/** Adds every piece of a text. */
export function addPieces(
  clues: Clues,
  mark: string,
  text: string,
  lengths: [number, number],
  volume: number,
) {
  for (let length = lengths[0]; length <= lengths[1]; length += 1)
    for (let from = 0; from + length <= text.length; from += 1)
      clues.addOnce(mark + text.slice(from, from + length), volume)
}

/** What stands near a figure tells more than what stands far from it. */
const near = 0.7
const far = 0.3

const wordsIn = (text: string) =>
  Array.from(segmenter.segment(text), ({ segment }) => segment).filter((word) => !isPause(word[0]))

/** Words on each side of a figure up to the next pause, and those beyond it: no sentence has more, and each makes a pair with each. */
const [mostOwn, mostBeside] = [45, 20]

/** Words that stand together tell more than each alone: a guest who pays, a master who takes. */
function addPairs(clues: Clues, earlier: string[], own: string[], later: string[]): void {
  for (const [index, word] of own.entries()) {
    clues.addOnce(`1${word}`, near)
    for (const other of own.slice(index + 1, index + 6)) clues.addOnce(`2${word}|${other}`, far)
    for (const other of earlier) clues.addOnce(`3${other}|${word}`, far)
    for (const other of later) clues.addOnce(`4${word}|${other}`, far)
  }
  for (const word of earlier) clues.addOnce(`5${word}`, far)
  for (const word of later) clues.addOnce(`6${word}`, far)
}

/** @param earlier what the figures before this one are, as places of `meanings` */
export function meaningClues(message: Message, place: number, earlier: number[]): Clues {
  const clues = new Clues()
  const { figures } = message
  const figure = figures[place]
  if (!figure) return clues
  const [before, after] = around(message, place)
  const unit = figure.currency ? '$' : ''
  for (let length = 1; length <= 5; length += 1) {
    clues.add(`l${length}${before.length < length ? `^${before}` : before.slice(-length)}`)
    clues.add(`r${length}${after.length < length ? `${after}$` : after.slice(0, length)}`)
  }
  for (const left of [1, 2])
    for (const right of [1, 2]) clues.add(`m${`^^${before}`.slice(-left)}¤${`${after}$$`.slice(0, right)}`)
  clues.add(`x${unit}${`^${before}`.slice(-1)}`)
  clues.add(`y${unit}${`${after}$`.slice(0, 1)}`)

  let from = before.length
  while (from > 0 && !isPause(before[from - 1])) from -= 1
  let to = 0
  while (to < after.length && !isPause(after[to])) to += 1
  let earlierFrom = Math.max(0, from - 1)
  while (earlierFrom > 0 && !isPause(before[earlierFrom - 1])) earlierFrom -= 1
  let laterTo = Math.min(after.length, to + 1)
  while (laterTo < after.length && !isPause(after[laterTo])) laterTo += 1
  addPieces(clues, 'A', before.slice(from), [1, 4], near)
  addPieces(clues, 'B', after.slice(0, to), [1, 4], near)
  addPieces(clues, 'F', before.slice(earlierFrom, from), [1, 3], far)
  addPieces(clues, 'G', after.slice(to, laterTo), [1, 3], far)
  addPieces(clues, 'C', before.slice(0, from), [1, 3], far)
  addPieces(clues, 'D', after.slice(to), [1, 3], far)
  const whole = `^${before}${signOf(figure)}${after}$`
  addPieces(clues, 'E', whole, [2, 4], far)

  addPairs(
    clues,
    wordsIn(before.slice(earlierFrom, from)).slice(-mostBeside),
    [...wordsIn(before.slice(from)).slice(-mostOwn), '¤', ...wordsIn(after.slice(0, to)).slice(0, mostOwn)],
    wordsIn(after.slice(to, laterTo)).slice(0, mostBeside),
  )

  const { value, numeral } = figure
  const size = sizeOf(value)
  clues.add(`S${unit}${isWritten(figure)}${value % 1 === 0}${size}`)
  clues.add(`s${size}`)
  clues.add(`u${unit}`)
  clues.add(`n${numeral.length}`)
  clues.add(`t${numeral}`)
  clues.add(`o${place === 0}${place === figures.length - 1}`)
  clues.add(`p${Math.min(place, 5)}`)
  clues.add(`c${Math.min(figures.length, 6)}`)

  for (const relation of relationsOf(message, place, earlier)) {
    clues.add(`R${relation}`)
    clues.add(`R${unit}${relation}`)
    if (relation === 'none') continue
    addPieces(clues, `W${relation}`, whole, [2, 2], far)
    addPieces(clues, `w${relation}`, before.slice(from), [1, 1], far)
  }

  const style = styleOf(message, place)
  const styles = figures.map((_, index) => styleOf(message, index))
  clues.add(`y${style}`)
  clues.add(`Y${style === styles[place - 1]}${style === styles[place + 1]}${earlier[place - 1] ?? '-'}`)
  clues.add(`a${style}${styles[place - 1] ?? '-'}${earlier[place - 1] ?? '-'}`)
  clues.add(`b${style}${styles[place + 1] ?? '-'}`)
  clues.add(`e${Math.min(styles.filter((other) => other === style).length, 4)}${unit}`)

  const [last = '-', lastButOne = '-'] = [earlier[place - 1], earlier[place - 2]]
  const lastFigure = figures[place - 1]
  clues.add(`P${last}`)
  clues.add(`Q${last}${lastButOne}`)
  clues.add(`N${Math.min(earlier.slice(0, place).filter(Boolean).length, 3)}`)
  clues.add(`L${last}${`^${before}`.slice(-1)}`)
  clues.add(`d${last}${lastFigure ? Math.min(5, figure.from - lastFigure.to) : ''}`)
  clues.add(`U${last}${lastFigure?.currency ? '$' : ''}${unit}`)
  return clues
}

/** People write all amounts of a message alike. */
function styleOf({ text, figures }: Message, place: number): string {
  const figure = figures[place]
  if (!figure) return ''
  const kindOf = (sign: string | undefined) =>
    !sign ? '^' : isPause(sign) ? '_' : /[\u4e00-\u9fff]/.test(sign) ? '字' : /\d/.test(sign) ? '#' : sign
  return `${kindOf(text[figure.from - 1])}${figure.currency ? '$' : ''}${isWritten(figure) ? 1 : 0}${kindOf(text[figure.to])}`
}

/** Which sums of other figures an amount is, or is part of. */
function relationsOf({ figures }: Message, place: number, earlier: number[]): Set<string> {
  const relations = new Set<string>()
  const value = figures[place]?.value ?? 0
  if (value <= 1) return relations.add('none')
  const sumOf = (chosen: Figure[]) => chosen.reduce((sum, other) => sum + other.value, 0)
  const before = figures.slice(0, place)
  const spent = before.filter((_, index) => earlier[index] === 1)
  if (spent.length > 0 && isSame(sumOf(spent), value))
    relations.add(spent.length > 1 ? 'sumOfSpent' : 'spent')
  const after = figures.slice(place + 1)
  if (before.length > 1 && isSame(sumOf(before), value)) relations.add('sumBefore')
  if (after.length > 1 && isSame(sumOf(after), value)) relations.add('sumAfter')
  const others = figures
    .map((other, index) => ({ value: other.value, side: index < place ? '<' : '>', index }))
    .filter((other) => other.index !== place && other.value > 1)
    .slice(0, 12)
  for (const one of others) {
    if (isSame(one.value, value)) relations.add(`same${one.side}`)
    for (const other of others) {
      if (other === one) continue
      const sides = one.side + other.side
      if (one.index < other.index && isSame(one.value * other.value, value)) relations.add(`product${sides}`)
      if (one.index < other.index && isSame(one.value + other.value, value)) relations.add(`sum${sides}`)
      if (isSame(value * other.value, one.value))
        relations.add(`factor${one.side}${value > other.value ? 'large' : 'small'}`)
      if (isSame(value - other.value, one.value)) relations.add(`whole${sides}`)
      if (isSame(one.value - other.value, value)) relations.add(`rest${sides}`)
    }
  }
  return relations.size > 0 ? relations : relations.add('none')
}
