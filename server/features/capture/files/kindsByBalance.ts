import { moneyOf } from '../money'
import type { Columns } from './columns'
import type { Kind } from './filePayment'

/** What is left after each payment tells which way it went, whatever words and signs stand beside it. */
export function kindsByBalance(rows: string[][], columns: Columns): Map<string[], Kind> {
  const listed = rows.flatMap((row) => {
    const [money, left] = [moneyOf(columns.cell(row, 'amount')), moneyOf(columns.cell(row, 'balance'))]
    return money && left ? { row, cents: money.cents, left: left.cents * (left.sign || 1) } : []
  })
  // The newest may stand above.
  const [one = [], other = []] = [-1, 1].map((step) =>
    listed.flatMap(({ row, cents, left }, index): [string[], Kind][] => {
      const change = left - (listed[index + step]?.left ?? left)
      return change !== 0 && Math.abs(change) === cents ? [[row, change > 0 ? 'income' : 'expense']] : []
    }),
  )
  // Where each has cost the same, both fit: rides are paid for.
  const spentIn = (some: [string[], Kind][]) => some.filter(([, kind]) => kind === 'expense').length
  const isOne = one.length === other.length ? spentIn(one) > spentIn(other) : one.length > other.length
  const most = isOne ? one : other
  return new Map(most.length > listed.length / 2 ? most : [])
}
