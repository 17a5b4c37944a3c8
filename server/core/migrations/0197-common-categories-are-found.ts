import { type Kysely, sql } from 'kysely'

/** They are looked for at each end of a match, and for everybody new: not among those of all people and books. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`create index category_of_nobody on category (pair_id, user_id)
    where pair_id is null and user_id is null`.execute(db)
}
