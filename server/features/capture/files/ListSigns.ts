import { moneyOf } from '../money'
import { cardPayment, isOfCard, spendsByMinus, withoutWhen } from '../payments'
import type { Columns } from './columns'

/** What the signs before its amounts tell of a whole list. */
export class ListSigns {
  readonly areThere: boolean
  /** A plus stands before whatever has come, and a minus before the rest. */
  readonly areOnAll: boolean
  /** Some write a plus before incomes, a minus before some expenses, and nothing before others. */
  readonly areMixed: boolean
  readonly areRare: boolean
  /** Purchases have none, and what was paid to the card has a minus. */
  readonly areOfCard: boolean
  /** Only signs tell it, and a minus stands before what was spent. */
  readonly minusIsSpent: boolean

  constructor(columns: Columns, rows: string[][], isOfCreditCard: boolean, holdsExpenses: boolean) {
    const amounts = rows.flatMap((row) => {
      const money = moneyOf(columns.cell(row, 'amount'))
      return money ? { sign: money.sign, words: withoutWhen(row.join(' ')) } : []
    })
    const countOf = (wanted: number) => amounts.filter(({ sign }) => sign === wanted).length
    const [minus, plain, plus] = [countOf(-1), countOf(0), countOf(1)]
    this.areThere = minus + plus > 0
    this.areOnAll = minus > 0 && plus > 0 && plain === 0
    this.areMixed = minus > 0 && plus > 0 && plain > 0
    this.areRare = plain > amounts.length / 2
    const isHalfPlain = plain >= amounts.length / 2
    // A list of few purchases tells less than its title, and the minus before what was paid for them.
    const isTitled =
      isOfCreditCard &&
      minus > 0 &&
      amounts.every(({ sign, words }) => sign < 0 || !cardPayment.test(words)) &&
      (isHalfPlain || amounts.every(({ sign, words }) => sign >= 0 || cardPayment.test(words)))
    this.areOfCard = isTitled || isOfCard(amounts, isOfCreditCard)
    // Only cards tell when something was booked, and no balance.
    const isCard = columns.hasBookedDays && !columns.has('balance')
    const isBack = isHalfPlain && (columns.namesCosts || holdsExpenses || isCard)
    this.minusIsSpent = !this.areOfCard && !isBack && spendsByMinus(amounts)
  }
}
