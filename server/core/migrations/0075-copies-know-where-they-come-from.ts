import { type Kysely, sql } from 'kysely'

export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`alter table bill add column entered_by integer`.execute(db)
  await sql`alter table category add column first_id integer`.execute(db)
}
