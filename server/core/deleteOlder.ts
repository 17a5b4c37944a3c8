import { type RawBuilder, sql } from 'kysely'
import type { Database } from './database'
import { othersFirst } from './Turns'

const rowsAtOnce = 2000

/** Deletes what came before that moment in ms, little by little: nobody has to wait for a look at millions of rows. */
export async function deleteOlder(
  db: Database,
  table: 'attempt' | 'live_message' | 'phone_report' | 'push',
  before: number,
  only: RawBuilder<unknown> = sql`true`,
): Promise<void> {
  const rows = sql.table(table)
  for (let done = 0; ; await othersFirst()) {
    const next = await sql<{ last: number | null }>`select max(rowid) as last from
      (select rowid from ${rows} where rowid > ${done} order by rowid limit ${rowsAtOnce})`.execute(db)
    const last = next.rows[0]?.last ?? null
    if (last === null) return
    await sql`delete from ${rows}
      where rowid > ${done} and rowid <= ${last} and at < ${before} and ${only}`.execute(db)
    done = last
  }
}
