import { sql } from 'kysely'
import type { Database } from './database'
import { nextSize } from './nextSize'
import { othersFirst } from './Turns'

/** Rows that are looked at in one piece, first and at most. Each may stand at another place of an index. */
export const [fewRows, mostRows] = [100, 2000]

/** Deletes what came before that moment in ms, little by little: nobody has to wait for a look at millions of rows. */
export async function deleteOlder(
  db: Database,
  table: 'attempt' | 'live_message' | 'push',
  before: number,
): Promise<void> {
  const rows = sql.table(table)
  for (let [done, size] = [0, fewRows]; ; await othersFirst()) {
    const begin = performance.now()
    const next = await sql<{ last: number | null }>`select max(rowid) as last from
      (select rowid from ${rows} where rowid > ${done} order by rowid limit ${size})`.execute(db)
    const last = next.rows[0]?.last ?? null
    if (last === null) return
    await sql`delete from ${rows} where rowid > ${done} and rowid <= ${last} and at < ${before}`.execute(db)
    done = last
    size = nextSize(size, begin, mostRows)
  }
}
