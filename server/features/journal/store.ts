import type { SelectQueryBuilder } from 'kysely'
import type { z } from 'zod'
import type { Period } from '../../../shared/periods'
import type { Stored } from '../../core/addresses'
import { anyOf } from '../../core/anyOf'
import { type Book, billsOf, listedKinds, newestFirst, requirePair } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill, JournalEntry, Schema } from '../../core/schema'
import { type changedEntry, mostLinked } from './rules'
import { isOffered } from './statuses'

/** Whose entry, and of which day. */
type Owned = Pick<JournalEntry, 'user_id' | 'day'>

/**
 * What the two have noted on these days. The own notes are there whatever book they were written in, the partner's from
 * all books that the two have shared.
 */
export async function entriesOf(
  db: Database,
  { pair, userId, partner }: Book,
  { from, until }: Period,
): Promise<JournalEntry[]> {
  if (!pair) return []
  const entries = db.selectFrom('journal_entry').selectAll().where('day', '>=', from).where('day', '<', until)
  const ownBooks = db.selectFrom('pair_member').select('pair_id').where('user_id', '=', userId)
  const shared = entries
    .where('pair_id', 'in', ownBooks)
    // What was written before the match was for nobody else.
    .where('brought_by', 'is', null)
  return [
    ...(await newestOf(entries, pair.id, userId).execute()),
    ...(await newestOf(shared, pair.id, partner?.id ?? 0).execute()),
  ]
}

/** Somebody may have two of one day: that of the present book counts, or else the newest. */
const newestOf = (
  entries: SelectQueryBuilder<Schema, 'journal_entry', JournalEntry>,
  pairId: number,
  userId: number,
) =>
  entries
    .where('user_id', '=', userId)
    .orderBy(({ eb }) => eb('pair_id', '=', pairId), 'desc')
    .orderBy('pair_id', 'desc')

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
  const pair_id = requirePair(book, '打卡钱包状态').id
  const ofDay = change.selectFrom('journal_entry').selectAll().where('day', '=', owned.day)
  const old = await newestOf(ofDay, pair_id, owned.user_id).limit(1).executeTakeFirst()
  const picture = stored(image)
  if (!isOffered(picture) && (!picture || picture !== old?.image)) throw new Refusal('请选择钱包状态')
  const values = { title, content, image: picture, status_id }
  const isAsBefore = old?.title === title && old.content === content && old.image === picture
  const isOfOthers = old && (old.brought_by !== null || old.pair_id !== pair_id)
  // What is written now is for the partner too.
  const isNew = !isAsBefore && isOfOthers
  const written = isNew ? { ...values, default_title: title, pair_id, brought_by: null } : values
  const { id } = old
    ? await change
        .updateTable('journal_entry')
        .set(written)
        .where('id', '=', old.id)
        .returning('id')
        .executeTakeFirstOrThrow()
    : await change
        .insertInto('journal_entry')
        .values({ ...owned, ...values, default_title: title, pair_id })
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
