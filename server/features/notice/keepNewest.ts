import { type RawBuilder, sql } from 'kysely'
import type { Change } from '../../core/database'

/** Before somebody gets another one: what a partner may send without end pushes out what is oldest. */
export async function keepNewest(
  change: Change,
  table: 'notice' | 'push',
  isOfList: RawBuilder<unknown>,
  most: number,
): Promise<void> {
  const list = sql`${sql.table(table)} where ${isOfList}`
  await sql`delete from ${list}
    and id <= (select id from ${list} order by id desc limit 1 offset ${most - 1})`.execute(change)
}
