import { dayPattern, minutePattern } from '../../../shared/dates'
import { groupBy } from '../../../shared/groupBy'
import type { AlikeBill } from './AlikeBills'

/** A bill as one of two that may tell of the same payment. */
export interface Payment extends AlikeBill {
  owner: number | null
  /** Who has entered it, or brought the file. */
  writer: number
  /** The book that it was entered into. */
  origin: number | null
  is_of_file: number
}

type Compare = (one: Payment, other: Payment) => boolean

/**
 * Those of an earlier match that the book doesn't have yet. Somebody may have entered a payment in one book, and have
 * brought it into another one by a file. What stood in one book beside each other are two payments, and so is what each
 * of the \`sameTwo\` has paid.
 */
export function paymentsNotIn<Bill extends Payment>(
  book: Payment[],
  bills: Bill[],
  sameTwo: boolean,
): Bill[] {
  const isOwners: Compare = (one, other) => one.owner === other.owner
  // A file knows no former partner, and may not know what was common.
  const mayBeOwners: Compare = (one, other) => !sameTwo || one.owner === null || other.owner === null
  // People don't type the minute.
  const isTyped: Compare = (one, other) => one.writer === other.writer && one.is_of_file !== other.is_of_file
  const found = new Set<Payment>()
  for (const [moment, isSame] of [
    [minutePattern, isOwners],
    [minutePattern, mayBeOwners],
    [dayPattern, isTyped],
  ] as const) {
    const keyOf = ({ flow_type, amount, datetime }: Payment) =>
      `${flow_type} ${Math.abs(amount)} ${datetime.slice(0, moment.length)}`
    const alike = groupBy(
      book.filter((payment) => !found.has(payment)),
      keyOf,
    )
    for (const bill of bills) {
      if (found.has(bill)) continue
      const other = alike
        .get(keyOf(bill))
        ?.find(
          (one) =>
            !found.has(one) &&
            one.origin !== bill.origin &&
            (one.is_of_file || bill.is_of_file) &&
            isSame(one, bill),
        )
      if (other) found.add(bill).add(other)
    }
  }
  return bills.filter((bill) => !found.has(bill))
}
