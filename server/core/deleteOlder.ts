import { type RawBuilder, sql } from 'kysely'
import type { Database } from './database'
import { othersFirst } from './Turns'

const rowsAtOnce = 2000

/** Deletes what came before that moment in ms, little by little: nobody has to wait for a day's worth. */
export async function deleteOlder(
  db: Database,
  table: 'attempt' | 'live_message' | 'phone_report' | 'push',
  before: number,
  only: RawBuilder<unknown> = sql`true`,
): Promise<void> {
  for (let deleted = rowsAtOnce; deleted === rowsAtOnce; await othersFirst()) {
    const { numAffectedRows } = await sql`delete from ${sql.table(table)} where rowid in
      (select rowid from ${sql.table(table)} where at < ${before} and ${only} limit ${rowsAtOnce})`.execute(
      db,
    )
    deleted = Number(numAffectedRows)
  }
}
