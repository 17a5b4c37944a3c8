import { type Kysely, sql } from 'kysely'

/** A call once gave its bill the name that a scheduled one gets on its day: that rule could book no more. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`update bill set request_id = lower(hex(randomblob(16)))
    where regular = 0 and request_id like 'regular %'`.execute(db)
}
