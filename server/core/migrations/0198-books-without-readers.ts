import { type Kysely, sql } from 'kysely'

/** Where both have closed their accounts, what they had left for each other is still to be cleared. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`insert or ignore into closed_account select user_id from pair_member as own
    where not exists (select 1 from pair_member as reader join user on user.id = reader.user_id
      where reader.pair_id = own.pair_id and match_code is not null)`.execute(db)
}
