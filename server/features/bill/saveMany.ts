import { sql } from 'kysely'
import type { z } from 'zod'
import type { Call, Tell } from '../../core/Api'
import { type Book, billsOf, ownerIn } from '../../core/book'
import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { NewBill } from '../../core/schema'
import { namedAsset, requireRoomOnAccounts } from '../asset/store'
import { categoriesOf, columnsAmong } from '../category/store'
import { tellNoticesGo } from '../notice/store'
import { type billsBody, columnsOf } from './billBody'
import { billChanged } from './messages'
import { requireRoomForBills } from './roomForBills'

/** SQLite takes only so many values in one statement. */
const rowsAtOnce = 500

type ManyBills = z.infer<ReturnType<typeof billsBody>>

/** A payment moves an account once: a bill of an earlier book that tells of the same one gives it up. */
async function releaseAccounts(change: Change, { pair }: Book, bills: NewBill[]): Promise<void> {
  for (const { asset_id, day, flow_time, flow_type, amount } of bills) {
    if (!asset_id) continue
    const same = change
      .selectFrom('bill')
      .select('id')
      .where('asset_id', '=', asset_id)
      .where('day', '=', day)
      .where('flow_type', '=', flow_type)
      .where('amount', '=', amount)
      .where(sql`substr(flow_time, 12, 5)`, '=', flow_time.slice(11, 16))
      .where('pair_id', '!=', pair?.id ?? 0)
      .limit(1)
    await change.updateTable('bill').set({ asset_id: null }).where('id', 'in', same).execute()
  }
}

/** Before the first of them are saved: one that can't be would leave the others half done. */
export async function checkMany(change: Change, book: Book, { list }: ManyBills): Promise<void> {
  const columnsOfCategory = columnsAmong(await categoriesOf(change, book), { orOther: true })
  for (const bill of list) {
    columnsOfCategory(bill)
    ownerIn(book, bill.amount_user)
  }
  await requireRoomForBills(
    change,
    book,
    list.map(({ date }) => date.slice(0, 10)),
  )
}

/**
 * Saves what was read elsewhere, and gives the ids. `made` is what an earlier try of the same call has saved: its
 * place and ids are taken, so that a correction made in between counts, nothing stands there twice, and what shows the
 * bills, such as a card in the chat, follows.
 */
export async function saveMany(
  { caller, body, stored }: Call<ManyBills, unknown>,
  book: Book,
  change: Change,
  tell: Tell,
  made: number[] = [],
): Promise<number[]> {
  await takeBack(change, tell, book, made)
  const columnsOfCategory = columnsAmong(await categoriesOf(change, book), { orOther: true })
  const assets = new Map<unknown, Awaited<ReturnType<typeof namedAsset>>>()
  const rows = []
  for (const bill of body.list) {
    const asset = assets.get(bill.asset_id) ?? (await namedAsset(change, caller.id, bill.asset_id))
    assets.set(bill.asset_id, asset)
    // The partner's account, in a file of the app's own, is only a name.
    const named = bill.asset_id ? asset : { ...asset, asset_name: bill.asset_name ?? '' }
    rows.push({
      id: made[rows.length],
      ...columnsOf({ ...bill, flow_time: bill.flow_time || `${bill.date.slice(0, 10)} 00:00` }, book, stored),
      ...columnsOfCategory(bill),
      ...named,
      pair_id: book.pair?.id ?? null,
      author_id: caller.id,
      auto: bill.auto ? 1 : 0,
      in_bulk: 1,
      request_id: crypto.randomUUID(),
    })
  }
  await requireRoomForBills(
    change,
    book,
    rows.map(({ day }) => day),
  )
  const onAccounts = rows.filter(({ asset_id }) => asset_id)
  await requireRoomOnAccounts(change, caller.id, onAccounts.length)
  await releaseAccounts(change, book, rows)
  const ids: number[] = []
  for (let first = 0; first < rows.length; first += rowsAtOnce) {
    const saved = change
      .insertInto('bill')
      .values(rows.slice(first, first + rowsAtOnce))
      .returning('id')
    ids.push(...(await saved.execute()).map(({ id }) => id))
  }
  // 0 stands for several.
  if (book.partner) await tell(book.partner.id, billChanged(0))
  return ids
}

async function takeBack(change: Change, tell: Tell, book: Book, made: number[]): Promise<void> {
  for (let first = 0; first < made.length; first += rowsAtOnce) {
    const ids = made.slice(first, first + rowsAtOnce)
    const bills = billsOf(change, book).where('id', 'in', ids)
    const left = await bills.select('acted_by').execute()
    // What the partner has changed or deleted since must not come back.
    if (left.length < ids.length || left.some(({ acted_by }) => acted_by !== book.userId))
      throw new Refusal('这些账单刚刚有变化，请到账单里查看')
    await tellNoticesGo(change, tell, bills)
    await change.deleteFrom('bill').where('id', 'in', bills.select('id')).execute()
  }
}
