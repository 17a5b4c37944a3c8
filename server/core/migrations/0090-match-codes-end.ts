import { randomInt } from 'node:crypto'
import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

/** Former partners know each other's codes. */
export async function up(db: Kysely<Schema>): Promise<void> {
  const { rows } = await sql<{ id: number }>`
    select distinct user.id from user
    join pair_member on user_id = user.id join pair on pair.id = pair_id
    where match_code is not null and ended_at is not null and term_ends_at is null
  `.execute(db)
  for (const { id } of rows) {
    let isDone = false
    while (!isDone) {
      const code = String(randomInt(10_000_000, 100_000_000))
      const renewed = await sql`update or ignore user set match_code = ${code} where id = ${id}`.execute(db)
      isDone = renewed.numAffectedRows === 1n
    }
  }
}
