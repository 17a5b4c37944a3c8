import { type Kysely, sql } from 'kysely'

/** Also of those who aren't signed in. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`drop index phone_report_by_user`.execute(db)
  await sql`create index phone_report_by_user on phone_report (user_id)`.execute(db)
}
