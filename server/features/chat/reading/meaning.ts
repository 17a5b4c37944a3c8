import {
  changeWords,
  finalPrices,
  laterWords,
  listPrices,
  otherFigures,
  otherPeople,
  paidWords,
  questionWords,
  settledWords,
  sums,
  unpaidWords,
} from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'

/**
 * What an amount is: a bill, part of the bill before it, money that wasn't spent, or no money at all. An unclear one may
 * have been meant as a bill.
 */
type Meaning = 'bill' | 'listPrice' | 'finalPrice' | 'sum' | 'change' | 'unpaid' | 'unclear' | 'noMoney'

/** Above it the figures are a number of something, such as a phone. */
const mostCents = 10 ** 9

/**
 * @param said what stands around the amount "¤"
 * @param thing what it may be for
 */
export function meaningOf(said: string, thing: string, cents: number, hasCurrency: boolean): Meaning {
  if (cents === 0 || cents >= mostCents || otherFigures.test(said)) return 'noMoney'
  // "28.888" has a digit too many.
  if (!Number.isInteger(cents)) return 'unclear'
  if (changeWords.test(said)) return 'change'
  if (finalPrices.test(said)) return 'finalPrice'
  if (listPrices.test(said)) return 'listPrice'
  const isLater = laterWords.test(said) && !settledWords.test(said)
  if (isLater || [unpaidWords, otherPeople, questionWords].some((words) => words.test(said))) return 'unpaid'
  if (sums.test(said)) return 'sum'
  if (said === '¤' && !hasCurrency) return 'unclear'
  // Figures without a currency are money where a thing has a price, or something was paid.
  const isMoney = hasCurrency || paidWords.test(said) || knowsThing(thing) || knowsThing(said)
  return isMoney ? 'bill' : 'unclear'
}
