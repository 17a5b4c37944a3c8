import { type Kysely, sql } from 'kysely'

export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`create table chat_gap (after integer primary key, up_to integer not null) strict`.execute(db)
}
