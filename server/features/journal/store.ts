import type { z } from 'zod'
import type { Period } from '../../../shared/periods'
import type { Stored } from '../../core/addresses'
import { anyOf } from '../../core/anyOf'
import { type Book, billsOf, listedKinds, newestFirst } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill, JournalEntry } from '../../core/schema'
import { type changedEntry, mostLinked } from './rules'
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

/** What can be linked: what the home page lists under that day. */
const billsOfDay = (db: Database, book: Book, day: string) =>
  billsOf(db, book).where('day', '=', day).where('flow_type', 'in', listedKinds)

export const offeredBills = (db: Database, book: Book, day: string): Promise<Bill[]> =>
  billsOfDay(db, book, day).selectAll().$call(newestFirst).limit(mostLinked).execute()

export function linkedBills(db: Database, book: Book, { id, day }: JournalEntry): Promise<Bill[]> {
  const linked = db.selectFrom('journal_bill').select('bill_id').where('entry_id', '=', id)
  return billsOfDay(db, book, day).where('id', 'in', linked).selectAll().$call(newestFirst).execute()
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
    .selectAll()
    .where(({ and }) => and(owned))
    .executeTakeFirst()
  const picture = stored(image)
  if (!isOffered(picture) && (!picture || picture !== old?.image)) throw new Refusal('请选择钱包状态')
  const values = { title, content, image: picture, status_id }
  const isAsBefore = old?.title === title && old.content === content && old.image === picture
  // What is written now is for the partner too.
  const isNew = !isAsBefore && old?.brought_by
  const written = isNew ? { ...values, default_title: title, brought_by: null } : values
  const { id } = await change
    .insertInto('journal_entry')
    .values({ ...owned, ...values, default_title: title })
    .onConflict((twice) => twice.columns(['pair_id', 'day', 'user_id']).doUpdateSet(written))
    .returning('id')
    .executeTakeFirstOrThrow()
  await change.deleteFrom('journal_bill').where('entry_id', '=', id).execute()
  // The partner may have deleted or moved one meanwhile.
  const linked = billsOfDay(change, book, owned.day).where('id', 'in', anyOf(flow_ids))
  await change
    .insertInto('journal_bill')
    .columns(['entry_id', 'bill_id'])
    .expression(linked.select([({ val }) => val(id).as('entry_id'), 'id as bill_id']))
    .execute()
  return id
}
