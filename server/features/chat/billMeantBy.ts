import { type Book, billsOf, enteredKinds } from '../../core/book'
import type { Change } from '../../core/database'
import type { Bill } from '../../core/schema'
import { newAmountTold } from '../../core/words'
import { meantBill } from './reading/meantBill'

const newestBills = 50

/** The bill that somebody speaks about. */
export async function billMeantBy(
  change: Change,
  book: Book,
  text: string,
  today: string,
  options?: Parameters<typeof meantBill>[3],
): Promise<Bill | undefined> {
  const newest = await billsOf(change, book)
    .where('flow_type', 'in', enteredKinds)
    .selectAll()
    .orderBy('id', 'desc')
    .limit(newestBills)
    .execute()
  return meantBill(text, newest, today, options)
}

/** The bill that gets another amount, as by "不对，宽带119". Where none is called so, it is a new one that is told. */
export const correctedBill = async (change: Change, book: Book, text: string, today: string) =>
  newAmountTold.test(text) ? billMeantBy(change, book, text, today, { hasNewPrice: true }) : undefined
