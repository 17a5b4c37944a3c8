import type { Period } from '../../../shared/periods'
import { type Book, billsOf, isOfSide, isWithin, newestFirst } from '../../core/book'
import type { Database } from '../../core/database'
import type { User } from '../../core/schema'
import { listedKinds, ownerNames, shownBills } from '../bill/shownBill'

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
  const bills = await found
    .where('flow_type', 'in', flow_type ? [flow_type] : listedKinds)
    .where(isOfSide(book, amount_user))
    .selectAll()
    .orderBy('amount', 'desc')
    .$call(newestFirst)
    .limit(page_size)
    .offset((page - 1) * page_size)
    .execute()

  const count = (kind?: string, isOwner = (_owner: number | null) => true) =>
    counts
      .filter(({ flow_type, owner_id }) => (!kind || flow_type === kind) && isOwner(owner_id))
      .reduce((sum, row) => sum + row.count, 0)
  const countsOf = (kind: 'expense' | 'income') => ({
    [`${kind}_total`]: count(kind),
    [`both_${kind}_total`]: count(kind, (owner) => owner === null),
    [`self_${kind}_total`]: count(kind, (owner) => owner === book.userId),
    [`ta_${kind}_total`]: count(kind, (owner) => owner !== null && owner !== book.userId),
  })
  const nameOf = ownerNames(caller, book.partner)
  return {
    total: count(),
    ...countsOf('expense'),
    ...countsOf('income'),
    list: (await shownBills(db, bills, origin)).map((bill) => ({
      ...bill,
      user_name: nameOf(bill.amount_user),
    })),
  }
}
