import { sql } from 'kysely'
import type { Database } from './database'

/**
 * A book that was brought back from a copy lacks messages that phones have. So that none of their numbers is given out
 * again, each start goes on from the clock, which is ahead of them: a server writes less than one message in a ms.
 */
export async function passLostNumbers(db: Database): Promise<void> {
  const now = Date.now()
  await db.transaction().execute(async (change) => {
    const { last: after } = await change.selectFrom('chat_series').select('last').executeTakeFirstOrThrow()
    if (after < now) {
      await change.insertInto('chat_gap').values({ after, up_to: now }).execute()
      await change.updateTable('chat_series').set({ last: now }).execute()
    }
    await sql`update sqlite_sequence set seq = max(seq, ${now}) where name = 'live_message'`.execute(change)
  })
}
