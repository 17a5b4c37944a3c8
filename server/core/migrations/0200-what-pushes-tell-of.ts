import { type Kysely, sql } from 'kysely'

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const [column, what] of [
    ['bill_id', 'integer references bill (id) on delete cascade'],
    ['comment_id', 'integer references comment (id) on delete cascade'],
    ['message_id', 'integer'],
  ]) {
    await sql`alter table push add column ${sql.raw(`${column} ${what}`)}`.execute(db)
    await sql`create index ${sql.raw(`push_by_${column} on push (${column})`)}`.execute(db)
  }
}
