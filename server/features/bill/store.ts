import type { Selectable } from 'kysely'
import { type BookMonth, bookMonthOfDay, daysOfBookMonth } from '../../../shared/months'
import { type Book, billsOf, isInBook } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { Bill, BillTable, NewBill } from '../../core/schema'

/** The new bill, or the one that the same call has already made. */
export async function insertBill(change: Change, bill: NewBill): Promise<{ bill: Bill; isNew: boolean }> {
  const made = await change
    .insertInto('bill')
    .values(bill)
    .onConflict((conflict) => conflict.columns(['author_id', 'request_id']).doNothing())
    .returningAll()
    .executeTakeFirst()
  if (made) return { bill: made, isNew: true }
  const known = await change
    .selectFrom('bill')
    .selectAll()
    .where('author_id', '=', bill.author_id)
    .where('request_id', '=', bill.request_id)
    .executeTakeFirstOrThrow()
  return { bill: known, isNew: false }
}

export async function updateBill(
  change: Change,
  book: Book,
  id: number,
  values: Partial<Selectable<BillTable>>,
): Promise<Bill | undefined> {
  return change
    .updateTable('bill')
    .set(values)
    .where('id', '=', id)
    .where(isInBook(book))
    .returningAll()
    .executeTakeFirst()
}

export async function deleteBill(change: Change, book: Book, id: number): Promise<boolean> {
  const gone = await change
    .deleteFrom('bill')
    .where('id', '=', id)
    .where(isInBook(book))
    .returning('id')
    .executeTakeFirst()
  return gone !== undefined
}

const startDayOf = ({ pair }: Book) => pair?.start_day ?? 1

/** The month's bills, newest first, and what each owner earned and spent on each day. */
export async function monthOf(db: Database, book: Book, month: BookMonth) {
  const { from, until } = daysOfBookMonth(month, startDayOf(book))
  const inMonth = billsOf(db, book).where('day', '>=', from).where('day', '<', until)
  const bills = await inMonth
    .selectAll()
    .orderBy('day', 'desc')
    .orderBy('flow_time', 'desc')
    .orderBy('id', 'desc')
    .execute()
  const sums = await inMonth
    .select(['day', 'owner_id', 'flow_type'])
    .select(({ fn }) => fn.sum<number>('amount').as('amount'))
    .groupBy(['day', 'owner_id', 'flow_type'])
    .execute()
  return { bills, sums }
}

/** The month of the newest bill. */
export async function latestMonth(db: Database, book: Book): Promise<BookMonth | null> {
  const newest = await billsOf(db, book)
    .select(({ fn }) => fn.max('day').as('day'))
    .executeTakeFirst()
  return newest?.day ? bookMonthOfDay(newest.day, startDayOf(book)) : null
}
