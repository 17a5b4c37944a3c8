import { correctionWords, movedWords, newAmountWords } from '../../core/words'
import { learned } from './reading/learned'
import type { Owner } from './reading/owner'
import { type ReadFigure, readFigures } from './reading/Reader'

/** A bill that somebody has mentioned. */
export interface SpokenBill {
  /** What it is for, in the person's words. */
  remark: string
  /** cents */
  amount: number
  flowType: 'expense' | 'income'
  owner: Owner
  day: string
}

interface UnreadMoney {
  cents: number
  /** Whoever has said it may believe that it is booked. */
  isUnclear: boolean
}

interface Reading {
  bills: SpokenBill[]
  /** Money of which no bill came. */
  unread: UnreadMoney[]
  /** A bill that stands already is to be changed or deleted. */
  isCorrection: boolean
}

/** Below it the butler rather asks than books, or leaves out without a word. */
const sureOfBill = 0.78
const sureOfNone = 0.5
/** Above it the figures are a number of something, such as a phone. */
const mostCents = 10 ** 9

/**
 * Reads a text such as "昨天午饭25，老公打车18.5元". What its figures mean, which words name them and which day belongs to
 * them was learned from examples (`reading/learning/`). In doubt there is no bill. What goes from one to the other is
 * spent by nobody where both keep the book.
 */
export function readText(text: string, today: string, partnerNames: string[], isOfBoth = false): Reading {
  const figures = readFigures(learned(), text, today, partnerNames).filter(
    ({ cents }) => cents > 0 && cents < mostCents,
  )
  const isChange = newAmountWords.test(text)
  const staysInBook = ({ whose }: ReadFigure) => isOfBoth && whose.isBetween
  const isSure = ({ meaning, chance, cents }: ReadFigure) =>
    meaning !== 'none' && chance >= sureOfBill && Number.isInteger(cents)
  const isBill = (figure: ReadFigure) => !isChange && !staysInBook(figure) && isSure(figure)
  const read = withLastAmounts(figures.filter(isBill))
  const unread = figures
    .filter((figure) => !isBill(figure))
    .map((read) => ({
      cents: read.cents,
      isUnclear: !staysInBook(read) && (read.meaning !== 'none' || read.chance < sureOfNone),
      isMoney:
        staysInBook(read) ||
        read.figure.currency !== '' ||
        (read.figure.value >= 10 && movedWords.test(text)),
    }))
    .filter(({ isUnclear, isMoney }) => isUnclear || isMoney)
  return {
    bills: read.flatMap(({ name, cents, meaning, days, whose }) =>
      days.map((day) => ({
        remark: name,
        amount: cents,
        flowType: meaning === 'income' ? 'income' : 'expense',
        owner: whose.owner,
        day,
      })),
    ),
    unread: unread.map(({ cents, isUnclear }) => ({ cents, isUnclear })),
    isCorrection: read.length === 0 && correctionWords.test(text),
  }
}

/** "午饭31，其实花了28" is one bill, of 28. */
const withLastAmounts = (bills: ReadFigure[]) =>
  bills.flatMap((bill, index) => {
    const next = bills[index + 1]
    if (next?.name === '其实') return { ...bill, cents: next.cents }
    return bill.name === '其实' ? (index > 0 ? [] : { ...bill, name: '' }) : bill
  })

export const readSentence = (
  text: string,
  today: string,
  partnerNames: string[] = [],
  isOfBoth = false,
): SpokenBill[] => readText(text, today, partnerNames, isOfBoth).bills
