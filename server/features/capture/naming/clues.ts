import { Clues } from '../../../core/learning/LinearModel'
import { knowsThing } from '../../category/categoryByWords'
import { namesKind, namesNothing, ownPart, tells } from '../names'

/** One of the texts that a list has beside a payment. */
export interface Told {
  column: string
  text: string
}

export interface ToldRow {
  /** Who has written it: a payment app, a bank, or whoever keeps a book. */
  writer: 'app' | 'bank' | 'book'
  isIncome: boolean
  texts: Told[]
}

/** How much a text tells, from "扫码付款" to "兰州拉面". */
const worthOf = (text: string) =>
  `${namesNothing(text) ? 0 : namesKind(text) ? 1 : tells(text) ? 3 : 2}${knowsThing(text) ? '+' : ''}`

/** What lies behind tells a name no better. */
const longest = 30
const longestPiece = 3

/** What speaks for each text as the name of the payment's bill, and what against it. */
export function cluesOf({ writer, isIncome, texts }: ToldRow): Clues[] {
  const worths = texts.map(({ text }) => worthOf(text))
  return texts.map(({ column, text }, place) => {
    const clues = new Clues()
    const worth = `${worths[place]} ${column}`
    const own = `own ${Math.min(ownPart(text), 5)}`
    const seat = `${column} ${writer}`
    for (const clue of [
      column,
      seat,
      `${column} ${isIncome}`,
      worth,
      `${worth} ${writer}`,
      own,
      `${own} ${seat}`,
    ])
      clues.addOnce(clue)
    for (const [other, told] of texts.entries()) {
      if (other === place) continue
      clues.addOnce(`${worths[place]} beside ${worths[other]}`)
      clues.addOnce(`${worth} beside ${worths[other]} ${told.column}`)
      if (text.includes(told.text)) clues.addOnce('holds another')
      if (told.text.includes(text)) clues.addOnce('stands in another')
    }
    clues.addOnce(`long ${Math.min(text.length, 12)}`)
    const whole = `^${text.slice(0, longest)}$`
    for (let from = 0; from < whole.length; from += 1)
      for (let to = from + 1; to <= Math.min(from + longestPiece, whole.length); to += 1) {
        const piece = whole.slice(from, to)
        clues.addOnce(piece)
        clues.addOnce(`${column}:${piece}`)
      }
    return clues
  })
}
