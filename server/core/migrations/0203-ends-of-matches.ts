import { type Kysely, sql } from 'kysely'

/** Whose accounts are still to be given back. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`create table ended_match (pair_id integer primary key references pair (id) on delete cascade) strict`.execute(
    db,
  )
}
