import { type Kysely, sql } from 'kysely'

/** In which book the bill of a saving stands: those that have yet to follow their plan are found without a look at each bill. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`drop index bill_of_saving`.execute(db)
  await sql`create index bill_of_saving on bill (id, pair_id, amount, author_id, day) where flow_type = 'store'`.execute(
    db,
  )
}
