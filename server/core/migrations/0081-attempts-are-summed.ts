import { type Kysely, sql } from 'kysely'

/** Who uploads much has many, and each further one asks for their sum. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`drop index attempt_by_subject`.execute(db)
  await sql`create index attempt_by_subject on attempt (kind, subject, at, size)`.execute(db)
}
