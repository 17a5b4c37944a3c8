import type { Selectable } from 'kysely'
import { type Book, billsOf, isInBook } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill, BillTable, NewBill } from '../../core/schema'

/** A call that is repeated, perhaps with a corrected amount, changes the bill that it has already made. */
export async function saveNewBill(change: Change, bill: NewBill): Promise<Bill> {
  return change
    .insertInto('bill')
    .values(bill)
    .onConflict((conflict) => conflict.columns(['author_id', 'request_id']).doUpdateSet(bill))
    .returningAll()
    .executeTakeFirstOrThrow()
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
