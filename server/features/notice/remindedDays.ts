import type { Expression } from 'kysely'
import { addDays, formatDate } from '../../../shared/dates'
import type { Change, Database } from '../../core/database'
import type { RemindedDayTable } from '../../core/schema'

/** Who was reminded of something on a day. */
export const remindedOn = (db: Database, kind: RemindedDayTable['kind'], day: string | Expression<string>) =>
  db.selectFrom('reminded_day').select('user_id').where('kind', '=', kind).where('day', '=', day)

/** False for somebody who was reminded already. */
export async function markReminded(change: Change, reminded: RemindedDayTable): Promise<boolean> {
  const marked = await change.insertInto('reminded_day').orIgnore().values(reminded).executeTakeFirst()
  return marked.numInsertedOrUpdatedRows === 1n
}

/** They matter on their own day. */
export async function forgetOldReminders(db: Database): Promise<void> {
  await db
    .deleteFrom('reminded_day')
    .where('day', '<', addDays(formatDate(new Date()), -1))
    .execute()
}
