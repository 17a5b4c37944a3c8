import { moneyAtEnd } from './money'
import { withoutNotes } from './payments'

/** A piece of text in a picture, and where it stands. */
export interface Word {
  text: string
  left: number
  right: number
  top: number
  bottom: number
  /** By the picture's edge: it reads as something else. */
  isCut?: boolean
  /** A dot stands before it, as before the places of a ride. */
  hasDot?: boolean
  /** How high its letters show. */
  letters?: number
  /** Neither black nor grey nor white. */
  isColoured?: boolean
}

export const middle = ({ top, bottom }: Word) => (top + bottom) / 2
export const centre = ({ left, right }: Word) => (left + right) / 2
export const heightOf = ({ top, bottom }: Word) => bottom - top

export const median = (numbers: number[]) =>
  numbers.toSorted((one, other) => one - other)[Math.floor(numbers.length / 2)] ?? 0

/** "12.50" or "2028.01" alone: among amounts it is one. */
export const perhapsDay = /^((0?[1-9]|1[0-2])\.(0[1-9]|[12]\d|3[01])|20\d{2}\.(0[1-9]|1[0-2]))$/

/** Digits are as wide as each other, signs about half of that. */
export const widthOf = (text: string) =>
  Array.from(text, (letter): number =>
    /[\p{Script=Han}：，（）《》]/u.test(letter) ? 1.8 : /[\p{L}\d¥￥¤+]/u.test(letter) ? 1 : 0.5,
  ).reduce((all, width) => all + width, 0)
/** A box is a little wider than its text. */
export const rim = 4
/** How large its letters are: the height of a box tells that less well. */
export const sizeOf = ({ text, left, right }: Word) => (right - left - rim) / widthOf(text)

/** "12.30" alone may be a day. */
export const hasAmount = (text: string) => !perhapsDay.test(text) && moneyAtEnd(withoutNotes(text)) !== null

/** From left to right, and from top to bottom. */
export function linesOf(words: Word[]): Word[][] {
  const lines: Word[][] = []
  for (const word of words.toSorted((one, other) => middle(one) - middle(other))) {
    const line = lines.at(-1)
    const first = line?.[0]
    const height = first ? Math.min(heightOf(word), heightOf(first)) : 0
    if (first && middle(word) - middle(first) < height / 2) line.push(word)
    else lines.push([word])
  }
  return lines.map((line) => line.sort((one, other) => one.left - other.left))
}
