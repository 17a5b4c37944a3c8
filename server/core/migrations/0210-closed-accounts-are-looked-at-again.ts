import { type Kysely, sql } from 'kysely'

/** Somebody else may close an account while what is left of this one is being looked through. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`alter table closed_account add column looks integer not null default 1`.execute(db)
}
