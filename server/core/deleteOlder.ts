import { type RawBuilder, sql } from 'kysely'
import type { Database } from './database'
import { othersFirst } from './Turns'

/** Reports may have a megabyte each, and the disk gives all of it to find out when one came. */
const rowsAtOnce = { attempt: 2000, live_message: 2000, phone_report: 100, push: 2000 }

/** Deletes what came before that moment in ms, little by little: nobody has to wait for a look at millions of rows. */
export async function deleteOlder(
  db: Database,
  table: keyof typeof rowsAtOnce,
  before: number,
  only: RawBuilder<unknown> = sql`true`,
): Promise<void> {
  const rows = sql.table(table)
  for (let done = 0; ; await othersFirst()) {
    const next = await sql<{ last: number | null }>`select max(rowid) as last from
      (select rowid from ${rows} where rowid > ${done} order by rowid limit ${rowsAtOnce[table]})`.execute(db)
    const last = next.rows[0]?.last ?? null
    if (last === null) return
    await sql`delete from ${rows}
      where rowid > ${done} and rowid <= ${last} and at < ${before} and ${only}`.execute(db)
    done = last
  }
}
