import { sql } from 'kysely'
import type { Tell } from '../../core/Api'
import { anyOf } from '../../core/anyOf'
import { assetEntryKinds, type Book } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { Due } from '../../core/everyMinute'
import { nextSize } from '../../core/nextSize'
import { Refusal } from '../../core/Refusal'
import { othersFirst } from '../../core/Turns'
import { billChanged } from '../bill/messages'

type ChangeBook = (make: (change: Change, tell: Tell) => Promise<void>) => Promise<unknown>

/**
 * Bills that go along at once, first and at most: somebody may have tens of thousands, and others wait for no more. A slow disk
 * takes seconds for the latter.
 */
const [firstSize, largestSize] = [200, 2000]

/** The rest follows after the change, see `bringRest`. */
const leaveRest = (change: Change, pairId: number) =>
  sql`insert or ignore into book_in_arrival (pair_id) values (${pairId})`.execute(change)

/** Plans have come into this book, and their savings follow. */
export async function bringSavings(change: Change, pairId: number): Promise<void> {
  const waiting = change.selectFrom('book_in_arrival').select('pair_id').where('pair_id', '=', pairId)
  if (await waiting.executeTakeFirst()) return
  if (await bringSomeSavings(change, pairId)) await leaveRest(change, pairId)
}

/** What the two have entered without any partner joins their book, under its categories. */
export async function bringLoneBills(change: Change, pairId: number): Promise<void> {
  if (await bringSomeLoneBills(change, pairId)) await leaveRest(change, pairId)
}

/** What arrives comes under categories that must be there. */
export async function requireArrived(change: Change, { pair }: Pick<Book, 'pair'>): Promise<void> {
  const arriving = change.selectFrom('book_in_arrival').select('pair_id')
  if (pair && (await arriving.where('pair_id', '=', pair.id).executeTakeFirst()))
    throw new Refusal('你们的账单正在合并，请稍后再试~')
}

/** Gives whether there may be more. */
async function bringSomeSavings(change: Change, pairId: number, size = firstSize): Promise<boolean> {
  const { rows } = await sql<Talked>`select bill.id, plan.brought_by as user_id,
      iif(old.term_ends_at is null, old.started_at, 'later') as until
    from plan join deposit on plan_id = plan.id
      join bill indexed by bill_of_saving on bill.id = bill_id and flow_type = 'store'
      join pair as old on old.id = bill.pair_id
    where plan.pair_id = ${pairId} and bill.pair_id <> ${pairId} limit ${size}`.execute(change)
  const ids = JSON.stringify(rows.map(({ id }) => id))
  await sql`update bill set pair_id = ${pairId}, owner_id = deposit.owner_id
    from json_each(${ids}) join deposit on bill_id = value where bill.id = value`.execute(change)
  await forgetTalk(
    change,
    rows.filter(({ user_id }) => user_id),
  )
  return rows.length === size
}

/** A bill that changes books, whose it is, and until when that one was without a partner. */
interface Talked {
  id: number
  user_id: number | null
  until: string
}

/** What was said about these bills was for whoever was there. What somebody has written alone stays. */
export async function forgetTalk(change: Change, bills: Talked[]): Promise<void> {
  const talked = sql`(select value ->> 'id' as bill_id, value ->> 'user_id' as user_id, value ->> 'until' as until
    from json_each(${JSON.stringify(bills)}))`
  await sql`delete from comment where id in (select id from ${talked} join comment using (bill_id)
    where author_id <> user_id or at > until)`.execute(change)
  await sql`delete from reaction_user where rowid in (select reaction_user.rowid
    from ${talked} as talked join reaction using (bill_id) join reaction_user on reaction_id = reaction.id
    where reaction_user.user_id <> talked.user_id)`.execute(change)
  const ids = anyOf(bills.map(({ id }) => id))
  await sql`delete from reaction where bill_id in ${ids}
    and not exists (select 1 from reaction_user where reaction_id = reaction.id)`.execute(change)
  await sql`delete from notice where bill_id in ${ids}`.execute(change)
}

/** The newest first. */
async function bringSomeLoneBills(change: Change, pairId: number, size = firstSize): Promise<boolean> {
  const members = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', pairId)
  let isMore = false
  for (const { user_id } of await members.where('ended_at', 'is', null).execute()) {
    const lone = change
      .selectFrom('bill')
      .select('id')
      .where('author_id', '=', user_id)
      .where('pair_id', 'is', null)
      .where('flow_type', 'not in', assetEntryKinds)
    const some = await lone.orderBy('day', 'desc').limit(size).execute()
    const ids = JSON.stringify(some.map(({ id }) => id))
    await sql`update bill set pair_id = ${pairId}, brought_by = bill.author_id, category_id = coalesce(shared.id, bill.category_id),
      category_name = coalesce(shared.name, bill.category_name),
      category_icon = coalesce('/icons/' || shared.picture, bill.category_icon)
      from json_each(${ids}) join bill as lone on lone.id = value
        left join category as own on own.id = lone.category_id
        left join category as shared on shared.id = own.shared_id
      where bill.id = value`.execute(change)
    isMore ||= some.length === size
  }
  return isMore
}

/** After a match of these people has begun or ended. */
export async function bringRestOf(db: Database, changeBook: ChangeBook, userIds: number[]): Promise<void> {
  const books = db
    .selectFrom('book_in_arrival')
    .innerJoin('pair_member', 'pair_member.pair_id', 'book_in_arrival.pair_id')
    .select('book_in_arrival.pair_id')
    .distinct()
    .where('user_id', 'in', userIds)
  for (const { pair_id } of await books.execute()) await bringRest(changeBook, pair_id)
}

/** What was cut off, as by a restart. */
export async function bringRestOfAll({ db, one }: Due): Promise<void> {
  for (const { pair_id } of await db.selectFrom('book_in_arrival').selectAll().execute())
    await bringRest((make) => one(`bills of match ${pair_id}`, make), pair_id)
}

async function bringRest(changeBook: ChangeBook, pairId: number): Promise<void> {
  let size = firstSize
  for (let isMore = true; isMore; await othersFirst()) {
    const begin = performance.now()
    // Where a step fails the book stays among those that `bringRestOfAll` goes through.
    isMore = false
    await changeBook(async (change, tell) => {
      const book = change.selectFrom('book_in_arrival').selectAll().where('pair_id', '=', pairId)
      if (!(await book.executeTakeFirst())) return
      isMore =
        (await bringSomeSavings(change, pairId, size)) || (await bringSomeLoneBills(change, pairId, size))
      if (isMore) return
      await change.deleteFrom('book_in_arrival').where('pair_id', '=', pairId).execute()
      const readers = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', pairId)
      for (const { user_id } of await readers.where('ended_at', 'is', null).execute())
        await tell(user_id, billChanged(0))
    })
    size = nextSize(size, begin, largestSize)
  }
}
