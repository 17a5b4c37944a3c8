import { type Kysely, sql } from 'kysely'

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const table of ['regular_rule', 'plan', 'wish', 'journal_entry'])
    await sql`alter table ${sql.table(table)} add column brought_by integer`.execute(db)
  await sql`alter table category add column made_by integer`.execute(db)
}
