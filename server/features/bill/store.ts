import { type Selectable, sql } from 'kysely'
import type { Tell } from '../../core/Api'
import { type Book, billsOf, isApart, isInBook, isNotOthers, isOwnAssetEntry } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill, BillTable, NewBill } from '../../core/schema'
import { tellNoticesGo } from '../notice/store'
import { requireRoomForBills } from './roomForBills'
import type { Bills } from './stretches'

export async function saveNewBill(change: Change, bill: NewBill): Promise<Bill> {
  const book = { userId: bill.author_id, pair: bill.pair_id ? { id: bill.pair_id } : null }
  await requireRoomForBills(change, book, [bill.day])
  return addBill(change, bill)
}

/** For whoever adds several and has made sure that there is room for them. */
export async function addBill(change: Change, bill: NewBill): Promise<Bill> {
  return change.insertInto('bill').values(bill).returningAll().executeTakeFirstOrThrow()
}

/** One of the book, or what has moved an account of the caller. */
export async function findBill(db: Database, book: Book, id: number): Promise<Bill | undefined> {
  return db
    .selectFrom('bill')
    .selectAll()
    .where('id', '=', id)
    .where((eb) => eb.or([isInBook(book)(eb), isOwnAssetEntry(book)(eb)]))
    .executeTakeFirst()
}

/** Where nobody opens it any more, although it still stands with its account. */
export async function isInEarlierBook(db: Database, userId: number, id: number): Promise<boolean> {
  const bill = await db
    .selectFrom('bill')
    .innerJoin('pair_member', 'pair_member.pair_id', 'bill.pair_id')
    .select('bill.id')
    .where('bill.id', '=', id)
    .where('user_id', '=', userId)
    .where('ended_at', 'is not', null)
    .executeTakeFirst()
  return bill !== undefined
}

/** A bill of an earlier book stays there, but the account of the caller may go on without it. Gives whether it was so. */
export async function takeOffAccount(change: Change, userId: number, id: number): Promise<boolean> {
  if (!(await isInEarlierBook(change, userId, id))) return false
  const { numUpdatedRows } = await change
    .updateTable('bill')
    .set({ asset_id: null })
    .where('id', '=', id)
    .where('asset_id', 'in', change.selectFrom('asset').select('id').where('user_id', '=', userId))
    .executeTakeFirst()
  return numUpdatedRows > 0n
}

export async function requireBill(db: Database, book: Book, id: number): Promise<Bill> {
  const bill = await findBill(db, book, id)
  if (!bill) throw new Refusal('账单不存在!', 404)
  return bill
}

export async function updateBill(
  change: Change,
  book: Book,
  { id, day }: Bill,
  values: Partial<Selectable<BillTable>>,
): Promise<Bill> {
  if (values.day && values.day !== day) await requireRoomForBills(change, book, [values.day], [day])
  return change
    .updateTable('bill')
    .set(values)
    .where('id', '=', id)
    .where(isInBook(book))
    .returningAll()
    .executeTakeFirstOrThrow()
}

export async function deleteBill(change: Change, tell: Tell, book: Book, id: number): Promise<void> {
  const bill = billsOf(change, book).where('id', '=', id)
  await tellNoticesGo(change, tell, bill)
  await removeBills(change, book, bill)
}

/**
 * Gives how many have gone: none that the other one had before a new match, see `requireNotOthers`. A copy from an earlier
 * match moved the account instead of its first bill, or of the copy at home. That one does so again when somebody else than
 * the owner of the account deletes the copy, and nobody has corrected it. One that moves an account by now, as that of a
 * former partner, goes on doing so.
 */
export async function removeBills(change: Change, book: Book, all: Bills): Promise<number> {
  const { userId } = book
  const bills = all.$if(isApart(book), (some) =>
    some.where(({ eb, or }) => or([isNotOthers(book), eb('copy_of', 'is not', null)])),
  )
  const copies = bills.where('copy_of', 'is not', null).where('asset_id', 'is not', null)
  const atHome = sql`(select home.id from bill as home
    where home.copy_of = copy.copy_of and home.amount = copy.amount and home.pair_id in (select pair.id
      from pair_member join pair on pair.id = pair_id where user_id = asset.user_id and term_ends_at is not null))`
  await sql`update bill set asset_id = copy.asset_id
    from (${copies.select(['copy_of', 'asset_id', 'amount'])}) as copy join asset on asset.id = copy.asset_id
    where bill.id = coalesce(${atHome}, copy.copy_of)
      and bill.amount = copy.amount and bill.asset_id is null and asset.user_id <> ${userId}
      and bill.pair_id in (select pair_id from pair_member where user_id = asset.user_id)`.execute(change)
  const { numDeletedRows } = await change
    .deleteFrom('bill')
    .where('id', 'in', bills.select('id'))
    .executeTakeFirstOrThrow()
  return Number(numDeletedRows)
}
