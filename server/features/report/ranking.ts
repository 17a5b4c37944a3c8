import type { Period } from '../../../shared/periods'
import { type Book, billsOf, isOfSide, isWithin, listedKinds, newestFirst, sidesOf } from '../../core/book'
import type { Database } from '../../core/database'
import type { User } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { ownerNames, shownBills } from '../bill/shownBill'

interface Wanted {
  page: number
  page_size: number
  /** Only of this kind, or of this side. */
  flow_type?: 'expense' | 'income' | undefined
  amount_user?: number | undefined
}

/** A page of the period's bills, the largest first. The counts are those of the whole period. */
export async function rankingOf(
  db: Database,
  caller: User,
  book: Book,
  period: Period,
  { page, page_size, flow_type, amount_user }: Wanted,
  origin: string,
) {
  const found = billsOf(db, book)
    .where(isWithin(period))
    .where('flow_type', 'in', book.pair ? listedKinds : [])
  const counts = await found
    .select(({ fn }) => ['flow_type', 'owner_id', fn.countAll<number>().as('count')])
    .groupBy(['flow_type', 'owner_id'])
    .execute()
  const ids = found
    .where('flow_type', 'in', flow_type ? [flow_type] : listedKinds)
    .where(isOfSide(book, amount_user))
    .select('id')
    // All that stands in the index: to look at each bill of a year for its time of day takes ten times as long.
    .orderBy('amount', 'desc')
    .orderBy('day', 'desc')
    .orderBy('id', 'desc')
    .limit(page_size)
    .offset((page - 1) * page_size)
  await othersFirst()
  const bills = await db
    .selectFrom('bill')
    .selectAll()
    .where('id', 'in', ids)
    .orderBy('amount', 'desc')
    .$call(newestFirst)
    .execute()

  const sum = (rows: typeof counts) => rows.reduce((total, { count }) => total + count, 0)
  const countsOf = (kind: 'expense' | 'income') => {
    const ofKind = counts.filter(({ flow_type }) => flow_type === kind)
    const { self, ta, both } = sidesOf(ofKind, book.userId)
    return {
      [`${kind}_total`]: sum(ofKind),
      [`both_${kind}_total`]: sum(both),
      [`self_${kind}_total`]: sum(self),
      [`ta_${kind}_total`]: sum(ta),
    }
  }
  const nameOf = ownerNames(caller, book.partner)
  return {
    total: sum(counts),
    ...countsOf('expense'),
    ...countsOf('income'),
    list: (await shownBills(db, bills, origin)).map((bill) => ({
      ...bill,
      user_name: nameOf(bill.amount_user),
    })),
  }
}
