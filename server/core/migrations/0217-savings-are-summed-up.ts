import { type Kysely, sql } from 'kysely'

/** Somebody may have tens of thousands of savings, and to read the bill of each from the disk keeps everybody waiting. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`create index bill_of_saving on bill (id, amount, author_id, day) where flow_type = 'store'`.execute(
    db,
  )
}
