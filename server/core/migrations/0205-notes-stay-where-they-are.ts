import { type Kysely, sql } from 'kysely'

/** Notes of the wallet are found by their writer and day, in whatever book they were written. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`drop index journal_entry_by_user`.execute(db)
  await sql`create index journal_entry_by_user on journal_entry (user_id, day)`.execute(db)
}
