import { sql } from 'kysely'
import { addDays } from '../../../../shared/dates'
import { type Book, billsOf } from '../../../core/book'
import type { Database } from '../../../core/database'
import type { LeftOut, Reason } from '../payments'
import { type FileBill, type Payment, shortened } from './FileRows'

/** So long after a purchase its money may come back. */
const longestDays = 366

/**
 * Money that comes back is an income only if its purchase counts. Where the file doesn't have that, it may have been
 * bought before, and stand in the book.
 */
export function settleRefund(
  payment: Payment,
  payments: Payment[],
): { what: 'bill' | Reason; bill: FileBill } {
  const { what, kind, bill } = payment
  if (what !== 'refund') return { what, bill }
  const purchase = purchaseOf(payment, payments)
  if (purchase && purchase.what !== 'bill') return { what: 'unpaid', bill }
  // The file itself counts some.
  if (purchase || kind) return { what: 'bill', bill }
  const names = [nameOf(payment), payment.party].filter(Boolean)
  return { what: 'bill', bill: { ...bill, refundOf: [...names, ...names.map(shortened)] } }
}

const nameOf = ({ goods }: Payment) => goods.replace(/^退款[-—:：\s]*/, '')

/** By the number of its order, else by name: where several are called so, the one that cost as much. */
function purchaseOf(refund: Payment, payments: Payment[]): Payment | undefined {
  const { amount, datetime } = refund.bill
  const earlier = payments.filter(
    ({ what, bill }) =>
      what !== 'refund' && bill.flow_type === 'expense' && bill.amount >= amount && bill.datetime <= datetime,
  )
  const called = earlier.filter(({ goods, party }) => goods === nameOf(refund) && party === refund.party)
  return (
    earlier.find(({ order }) => order && refund.order.startsWith(order)) ??
    earlier.find(({ shopOrder }) => shopOrder && refund.shopOrder === shopOrder) ??
    called.find(({ bill }) => bill.amount === amount) ??
    called[0]
  )
}

/** Those whose purchase the file doesn't have count where the book has it. */
export async function countRefundsOfBook<
  Bill extends Pick<FileBill, 'refundOf' | 'amount' | 'datetime' | 'remark'>,
>(
  db: Database,
  book: Book,
  { bills, leftOut }: { bills: Bill[]; leftOut: LeftOut[] },
): Promise<{ bills: Bill[]; leftOut: LeftOut[] }> {
  const refunds = bills.filter(({ refundOf }) => refundOf)
  const days = refunds.map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return { bills, leftOut }
  const names = JSON.stringify(refunds.flatMap(({ refundOf }) => refundOf))
  const purchases = await billsOf(db, book)
    .where('flow_type', '=', 'expense')
    .where('day', '>=', addDays(first, -longestDays))
    .where('day', '<=', last)
    .where(sql<boolean>`remark in (select value from json_each(${names}))`)
    .groupBy('remark')
    .select(({ fn }) => ['remark', fn.max('amount').as('amount'), fn.min('day').as('day')])
    .execute()
  const byName = new Map(purchases.map((purchase) => [purchase.remark, purchase]))
  const counts = ({ refundOf, amount, datetime }: Bill) => {
    const named = (refundOf ?? []).flatMap((name) => byName.get(name) ?? [])
    return !refundOf || named.some((one) => one.amount >= amount && one.day <= datetime.slice(0, 10))
  }
  const others = bills.filter((bill) => !counts(bill))
  return {
    bills: bills.filter(counts),
    leftOut: [...leftOut, ...others.map(({ remark }) => ({ reason: 'loneRefund' as const, name: remark }))],
  }
}
