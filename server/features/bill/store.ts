import type { Selectable } from 'kysely'
import { type Book, billsOf, isInBook } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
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

export async function findBill(db: Database, book: Book, id: number): Promise<Bill | undefined> {
  return billsOf(db, book).selectAll().where('id', '=', id).executeTakeFirst()
}

export async function requireBill(db: Database, book: Book, id: number): Promise<Bill> {
  const bill = await findBill(db, book, id)
  if (!bill) throw new Refusal('账单不存在!', 404)
  return bill
}

export async function updateBill(
  change: Change,
  book: Book,
  id: number,
  values: Partial<Selectable<BillTable>>,
): Promise<Bill> {
  return change
    .updateTable('bill')
    .set(values)
    .where('id', '=', id)
    .where(isInBook(book))
    .returningAll()
    .executeTakeFirstOrThrow()
}

export async function deleteBill(change: Change, book: Book, id: number): Promise<void> {
  await change.deleteFrom('bill').where('id', '=', id).where(isInBook(book)).execute()
}
