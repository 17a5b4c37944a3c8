import { Clues } from '../../../core/learning/LinearModel'
import type { Figure } from './figures'

const isLatin = (text: string) => /\d/.test(text)

/** What speaks for it that "块5" goes on to tell tenths, and doesn't begin to count something. */
export function tenthClues(text: string, figure: Figure, end: number): Clues {
  const clues = new Clues()
  const tenth = text.slice(end - 1, end)
  const after = `${text.slice(end, end + 2)}$`
  const isAlike = `${isLatin(figure.numeral)}${isLatin(tenth)}`
  clues.add(`z${isAlike}`)
  clues.add(`zt${isAlike}${tenth}`)
  clues.add(`zr${after.slice(0, 1)}`)
  clues.add(`zR${after.slice(0, 2)}`)
  clues.add(`za${isAlike}${after.slice(0, 1)}`)
  clues.add(`zA${tenth}${after.slice(0, 1)}`)
  return clues
}
