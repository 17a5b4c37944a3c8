import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

const steps = [
  sql`alter table pair drop column national_flag`,
  sql`alter table pair drop column currency_symbol`,
  sql`alter table pair add column term_ends_at text`,
  sql`alter table pair add column is_term_end_told integer not null default 0`,
  sql`alter table pair_member add column nickname text`,
  sql`alter table pair_member add column avatar text`,
  sql`alter table pair_member add column gender integer`,
  sql`create table vault (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    name text not null
  ) strict`,
]

export async function up(db: Kysely<Schema>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
