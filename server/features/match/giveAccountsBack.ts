import { sql } from 'kysely'
import type { Period } from '../../../shared/periods'
import type { Tell } from '../../core/Api'
import { anyOf } from '../../core/anyOf'
import { bookOf, isApart } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { Due } from '../../core/everyMinute'
import { othersFirst } from '../../core/Turns'
import { billChanged } from '../bill/messages'
import { allDays, lastStretch } from '../bill/stretches'
import { changeLoneBillsOver } from '../category/store'
import { isClosed } from '../file/credentials'
import { forgetTalk } from './bringBills'
import { lastMascotOf } from './ownThings'

type ChangeBook = (make: (change: Change, tell: Tell) => Promise<void>) => Promise<unknown>

/**
 * After the end of a match a bill that was copied into it moves its account again where it can be corrected. The other
 * one relies on that: it doesn't depend on what whoever has ended the match may still do today.
 */
export async function giveAccountsBack(changeBook: ChangeBook, pairId: number): Promise<void> {
  for (let until: string | null = allDays.until; until !== null; await othersFirst()) {
    const before: string = until
    // Where a step fails the match stays among those that `giveAccountsOfAllBack` goes through.
    until = null
    await changeBook(async (change, tell) => {
      const match = change.selectFrom('ended_match').selectAll().where('pair_id', '=', pairId)
      if (!(await match.executeTakeFirst())) return
      until = await giveSomeBack(change, tell, pairId, before)
      if (until === null) await change.deleteFrom('ended_match').where('pair_id', '=', pairId).execute()
    })
  }
}

/** Before these people go on with others: what is still on its way back to them wouldn't find them alone any more. */
export async function finishEndsOf(db: Database, changeBook: ChangeBook, userIds: number[]): Promise<void> {
  const matches = db
    .selectFrom('ended_match')
    .innerJoin('pair_member', 'pair_member.pair_id', 'ended_match.pair_id')
    .select('ended_match.pair_id')
    .distinct()
    .where('user_id', 'in', userIds)
  for (const { pair_id } of await matches.execute()) await giveAccountsBack(changeBook, pair_id)
}

/** What was cut off, as by a restart. */
export async function giveAccountsOfAllBack({ db, one }: Due): Promise<void> {
  for (const { pair_id } of await db.selectFrom('ended_match').selectAll().execute())
    await giveAccountsBack((make) => one(`match ${pair_id}`, make), pair_id)
}

/** Goes through some of the last days of a match, and gives the one before which there are others. */
async function giveSomeBack(
  change: Change,
  tell: Tell,
  pairId: number,
  until: string,
): Promise<string | null> {
  const all = change.selectFrom('bill').where('pair_id', '=', pairId)
  const { from, rest } = await lastStretch(all, { ...allDays, until })
  const members = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', pairId)
  for (const { user_id } of await members.execute()) {
    if (await takeLoneBillsBack(change, pairId, user_id, { from, until })) await tell(user_id, billChanged(0))
    const home = await lastMascotOf(change, user_id)
    if (!home) continue
    // "cross" and the plus have SQLite look at these days alone.
    const { rows } = await sql<{ id: number; copy_id: number; asset_id: number }>`
      select bill.id, copy.id as copy_id, copy.asset_id
      from bill as copy cross join bill on bill.amount = copy.amount
        and (bill.id = copy.copy_of or (bill.copy_of = copy.copy_of and bill.pair_id = ${home.pair_id}))
      where copy.pair_id = ${pairId} and copy.day >= ${from} and copy.day < ${until}
        and +copy.asset_id in (select id from asset where user_id = ${user_id})
        and +bill.pair_id = ${home.pair_id}`.execute(change)
    const pairs = sql`json_each(${JSON.stringify(rows)})`
    await sql`update bill set asset_id = value ->> 'asset_id' from ${pairs} where bill.id = value ->> 'id'`.execute(
      change,
    )
    await sql`update bill set asset_id = null from ${pairs} where bill.id = value ->> 'copy_id'`.execute(
      change,
    )
  }
  return rest
}

/**
 * After a match of some days whoever is alone again has what they had entered alone before: nobody else could change it.
 * Gives whether there was any on these days.
 */
async function takeLoneBillsBack(
  change: Change,
  pairId: number,
  userId: number,
  { from, until }: Period,
): Promise<boolean> {
  const members = change.selectFrom('pair_member').innerJoin('pair', 'pair.id', 'pair_id').selectAll('pair')
  const { ended_at, ...pair } = await members
    .select('ended_at')
    .where('pair_id', '=', pairId)
    .where('user_id', '=', userId)
    .executeTakeFirstOrThrow()
  const isAlone = (await bookOf(change, userId)).pair === null && !(await isClosed(change, userId))
  // It may be another day by now.
  if (!isApart({ pair }, ended_at?.slice(0, 10)) || !isAlone) return false
  const { rows } = await sql<{ id: number }>`update bill set pair_id = null, brought_by = null,
      owner_id = iif(owner_id is null, null, ${userId})
    where pair_id = ${pairId} and day >= ${from} and day < ${until} and brought_by = ${userId} and copy_of is null
    returning id`.execute(change)
  await changeLoneBillsOver(change, userId, anyOf(rows.map(({ id }) => id)))
  await forgetTalk(
    change,
    rows.map(({ id }) => ({ id, user_id: userId, until: pair.started_at })),
  )
  return rows.length > 0
}
