import { Clues } from '../../../core/learning/LinearModel'
import type { Figure } from './figures'
import { isSame, type Message, sizeOf } from './Message'
import { addPieces, around } from './meaning'

/** A way to work out an amount from a figure and, in most of them, another one. */
export interface Sum {
  way: string
  value: number
  /** The place of the other figure. */
  other?: number
  /** Simple ways come first where several explain an amount. */
  cost: number
}

const withOther: [string, number, (value: number, other: number) => number][] = [
  ['×', 10, (value, other) => value * other],
  ['÷', 11, (value, other) => value / other],
  ['−', 13, (value, other) => value - other],
  ['+', 14, (value, other) => value + other],
  ['折', 15, (value, other) => (value * other) / (other < 10 ? 10 : 100)],
]
const alone: [string, number, (value: number) => number][] = [
  ['=', 0, (value) => value],
  ['½', 20, (value) => value / 2],
  ['2', 20, (value) => value * 2],
  ['1½', 21, (value) => value * 1.5],
]

/** Figures that belong together stand close to each other. */
const farthest = 3

/** @param isWhole two share it who both keep the book: no half of it is a bill */
export function sumsOf({ figures }: Message, place: number, isWhole = false): Sum[] {
  const { value, currency } = figures[place] as Figure
  const sums: Sum[] = alone.map(([way, cost, of]) => ({ way, cost, value: of(value) }))
  for (const [index, other] of figures.entries()) {
    if (index === place || other.value === 0 || other.value === 1) continue
    if (Math.abs(index - place) > farthest) continue
    // What is counted has no currency, what is paid for each has one.
    const price = (currency ? 0 : 2) + (other.currency ? 2 : 0) + (value < other.value ? 3 : 0)
    for (const [way, cost, of] of withOther)
      if (of(value, other.value) > 0)
        sums.push({ way, other: index, cost: cost + price, value: of(value, other.value) })
  }
  const isHalf = ({ way, other = place }: Sum) => way === '½' || (way === '÷' && figures[other]?.value === 2)
  return isWhole ? sums.filter((sum) => !isHalf(sum)) : sums
}

const far = 0.3

/** "2块一根买了6根": the places of the figures that count what the price is for. */
function countsFor({ text, figures }: Message, place: number): number[] {
  const figure = figures[place] as Figure
  const near = text.slice(Math.max(0, figure.from - 8), figure.to + 5)
  const measures = new Set(Array.from(near.matchAll(/[一每/1]\s?([^\s\d，,。])/g), ([, measure]) => measure))
  return figures.flatMap(({ to, value, currency }, index) =>
    index !== place && value > 1 && !currency && measures.has(text[to]) ? [index] : [],
  )
}

/** What speaks for working out the amount in one of these ways. */
export function sumClues(message: Message, place: number, meanings: number[], sum: Sum): Clues {
  const clues = new Clues()
  const { text, figures } = message
  const figure = figures[place] as Figure
  const other = sum.other === undefined ? undefined : figures[sum.other]
  const [before, after] = around(message, place)
  const { way } = sum
  const counts = countsFor(message, place)
  clues.add(`vM${way}${sum.other === undefined ? Math.min(counts.length, 2) : counts.includes(sum.other)}`)
  clues.add(`vN${way}${counts.length > 0}${figure.currency !== ''}`)
  clues.add(`v${way}`)
  clues.add(`vc${way}${figure.currency !== ''}${other && other.currency !== ''}`)
  clues.add(`vn${way}${Math.min(figures.length, 5)}${meanings.filter(Boolean).length > 1}`)
  clues.add(
    `vi${way}${isSame(sum.value, Math.round(sum.value))}${isSame(sum.value * 100, Math.round(sum.value * 100))}`,
  )
  const isNamed = figures.some((one, index) => index !== place && isSame(one.value, sum.value))
  clues.add(`vs${way}${isNamed}`)
  for (const length of [1, 2, 3]) {
    clues.add(`vl${way}${`^${before}`.slice(-length)}`)
    clues.add(`vr${way}${`${after}$`.slice(0, length)}`)
  }
  addPieces(clues, `vw${way}`, `^${before}#${after}$`, [2, 2], far)
  if (!other || sum.other === undefined) return clues
  const isBefore = sum.other < place
  const between = isBefore ? text.slice(other.to, figure.from) : text.slice(figure.to, other.from)
  const meaning = meanings[sum.other] ?? 0
  const side = `${way}${isBefore ? '<' : '>'}`
  clues.add(`vd${side}${Math.min(Math.abs(sum.other - place), 3)}`)
  clues.add(`vb${side}${Math.min(between.length >> 1, 8)}`)
  clues.add(`vm${way}${meaning}`)
  clues.add(`vz${way}${sizeOf(other.value)}`)
  clues.add(`vZ${way}${sizeOf(figure.value)}${sizeOf(other.value)}`)
  clues.add(`vq${way}${other.value % 1 === 0}`)
  const [left, right] = around(message, sum.other)
  for (const length of [1, 2, 3]) {
    clues.add(`vL${way}${`^${left}`.slice(-length)}`)
    clues.add(`vR${way}${`${right}$`.slice(0, length)}`)
  }
  clues.add(`vt${way}${between.length < 4 ? between : ''}`)
  addPieces(clues, `vB${side}`, between.slice(0, 20), [1, 2], far)
  return clues
}
