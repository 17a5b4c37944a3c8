import type { z } from 'zod'
import type { Period } from '../../../shared/periods'
import type { Stored } from '../../core/addresses'
import { type Book, billsOf, listedKinds, newestFirst } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill, JournalEntry } from '../../core/schema'
import type { changedEntry } from './rules'
import { isOffered } from './statuses'

type Owned = Pick<JournalEntry, 'pair_id' | 'user_id' | 'day'>

/** What the two have noted on these days. */
export function entriesOf(
  db: Database,
  { pair, userId }: Book,
  { from, until }: Period,
): Promise<JournalEntry[]> {
  return (
    db
      .selectFrom('journal_entry')
      .selectAll()
      .where('pair_id', '=', pair?.id ?? 0)
      .where('day', '>=', from)
      .where('day', '<', until)
      // What was written before the match was for nobody else.
      .where(({ eb, or }) => or([eb('user_id', '=', userId), eb('brought_by', 'is', null)]))
      .execute()
  )
}

/** What can be linked: all that the home page lists under that day. */
export function billsOfDay(db: Database, book: Book, day: string): Promise<Bill[]> {
  return billsOf(db, book)
    .selectAll()
    .where('day', '=', day)
    .where('flow_type', 'in', listedKinds)
    .$call(newestFirst)
    .execute()
}

export async function linkedBillIds(db: Database, { id }: Pick<JournalEntry, 'id'>): Promise<Set<number>> {
  const rows = await db.selectFrom('journal_bill').select('bill_id').where('entry_id', '=', id).execute()
  return new Set(rows.map(({ bill_id }) => bill_id))
}

/** Writes the person's entry of that day, or changes it. Gives its id. */
export async function saveEntry(
  change: Change,
  book: Book,
  owned: Owned,
  { title, content, image, status_id, flow_ids }: z.infer<typeof changedEntry>,
  stored: Stored,
): Promise<number> {
  const old = await change
    .selectFrom('journal_entry')
    .select('image')
    .where(({ and }) => and(owned))
    .executeTakeFirst()
  const picture = stored(image)
  if (!isOffered(picture) && (!picture || picture !== old?.image)) throw new Refusal('请选择钱包状态')
  const values = { title, content, image: picture, status_id }
  const { id } = await change
    .insertInto('journal_entry')
    .values({ ...owned, ...values, default_title: title })
    .onConflict((twice) => twice.columns(['pair_id', 'day', 'user_id']).doUpdateSet(values))
    .returning('id')
    .executeTakeFirstOrThrow()
  // The partner may have deleted or moved one meanwhile.
  const linked = (await billsOfDay(change, book, owned.day)).filter((bill) => flow_ids.includes(bill.id))
  await change.deleteFrom('journal_bill').where('entry_id', '=', id).execute()
  if (linked.length > 0)
    await change
      .insertInto('journal_bill')
      .values(linked.map((bill) => ({ entry_id: id, bill_id: bill.id })))
      .execute()
  return id
}
