import { addDays } from '../../../shared/dates'
import { type Book, billsOf, isWithin } from '../../core/book'
import type { Database } from '../../core/database'
import { stretchesOf } from '../bill/stretches'
import { ofRefund } from './naming/nameOf'

/** Days within which its money may come back: whatever it was, and what somebody calls by another name. */
const longest = { named: 366, other: 8 }

const noPurchase = '没有找到原来的支出'

interface Found {
  name: string
  /** cents */
  amount: number
  datetime: string
  doubt: string
  /** Its purchase is in no picture. */
  isLone: boolean
}

/** What has come back is an income only beside its purchase, which the book may have. */
export async function doubtLoneRefunds<Bill extends Found>(
  db: Database,
  book: Book,
  found: Bill[],
): Promise<Bill[]> {
  const open = new Set(found.filter(({ isLone, doubt }) => isLone && !doubt))
  const days = [...open].map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return found
  const least = Math.min(...[...open].map(({ amount }) => amount))
  const bought = billsOf(db, book).where('flow_type', '=', 'expense').where('amount', '>=', least)
  const period = { from: addDays(first, -longest.named), until: addDays(last, 1) }
  for await (const stretch of stretchesOf(bought, period)) {
    const some = await bought.where(isWithin(stretch)).select(['remark', 'amount', 'day']).execute()
    for (const refund of open) if (some.some((bill) => isFor(refund, bill))) open.delete(refund)
    if (open.size === 0) return found
  }
  return found.map((bill) => (open.has(bill) ? { ...bill, doubt: noPurchase } : bill))
}

function isFor(refund: Found, { remark, amount, day }: { remark: string; amount: number; day: string }) {
  const since = (days: number) => addDays(refund.datetime.slice(0, 10), -days)
  if (amount < refund.amount || day > since(0) || day < since(longest.named)) return false
  const name = refund.name.replace(ofRefund, '')
  // A picture's names are shorter than those of a file.
  const isNamed =
    [name, remark].every((one) => one.length > 1) && (remark.startsWith(name) || name.startsWith(remark))
  return isNamed || (amount === refund.amount && day >= since(longest.other))
}
