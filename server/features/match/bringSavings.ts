import { sql } from 'kysely'
import type { Tell } from '../../core/Api'
import type { Change, Database } from '../../core/database'
import type { Due } from '../../core/everyMinute'
import { othersFirst } from '../../core/Turns'
import { billChanged } from '../bill/messages'

type ChangeBook = (make: (change: Change, tell: Tell) => Promise<void>) => Promise<unknown>

/** Savings that go along at once: somebody may have tens of thousands, and others wait for no more. */
const atOnce = 2000

/** Plans have come into this book, and their savings follow: with the match itself, but for the rest of very many. */
export async function bringSavings(change: Change, pairId: number): Promise<void> {
  const waiting = change.selectFrom('moved_plans').select('pair_id').where('pair_id', '=', pairId)
  if (await waiting.executeTakeFirst()) return
  if (await bringSome(change, pairId))
    await change.insertInto('moved_plans').values({ pair_id: pairId }).execute()
}

/** Gives whether there may be more. */
async function bringSome(change: Change, pairId: number): Promise<boolean> {
  const { rows } = await sql<{ id: number; brought_by: number | null }>`select bill.id, plan.brought_by
    from plan join deposit on plan_id = plan.id join bill on bill.id = bill_id
    where plan.pair_id = ${pairId} and bill.pair_id <> ${pairId} limit ${atOnce}`.execute(change)
  const ids = JSON.stringify(rows.map(({ id }) => id))
  await sql`update bill set pair_id = ${pairId}, owner_id = deposit.owner_id
    from json_each(${ids}) join deposit on bill_id = value where bill.id = value`.execute(change)
  // What was said about them was for whoever was there.
  const brought = JSON.stringify(rows.filter(({ brought_by }) => brought_by).map(({ id }) => id))
  for (const table of ['comment', 'reaction', 'notice'])
    await sql`delete from ${sql.table(table)} where bill_id in (select value from json_each(${brought}))`.execute(
      change,
    )
  return rows.length === atOnce
}

/** After a match of these people has begun or ended. */
export async function bringRestOfSavings(
  db: Database,
  changeBook: ChangeBook,
  userIds: number[],
): Promise<void> {
  const books = db
    .selectFrom('moved_plans')
    .innerJoin('pair_member', 'pair_member.pair_id', 'moved_plans.pair_id')
    .select('moved_plans.pair_id')
    .distinct()
    .where('user_id', 'in', userIds)
  for (const { pair_id } of await books.execute()) await bringRest(changeBook, pair_id)
}

/** What was cut off, as by a restart. */
export async function bringSavingsOfAll({ db, one }: Due): Promise<void> {
  for (const { pair_id } of await db.selectFrom('moved_plans').selectAll().execute())
    await bringRest((make) => one(`savings of match ${pair_id}`, make), pair_id)
}

async function bringRest(changeBook: ChangeBook, pairId: number): Promise<void> {
  for (let isMore = true; isMore; await othersFirst()) {
    // Where a step fails the book stays among those that `bringSavingsOfAll` goes through.
    isMore = false
    await changeBook(async (change, tell) => {
      const book = change.selectFrom('moved_plans').selectAll().where('pair_id', '=', pairId)
      if (!(await book.executeTakeFirst())) return
      isMore = await bringSome(change, pairId)
      if (isMore) return
      await change.deleteFrom('moved_plans').where('pair_id', '=', pairId).execute()
      const readers = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', pairId)
      for (const { user_id } of await readers.where('ended_at', 'is', null).execute())
        await tell(user_id, billChanged(0))
    })
  }
}
