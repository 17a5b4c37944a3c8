import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table screenshot_job (
    id integer primary key autoincrement,
    user_id integer not null unique references user (id) on delete cascade,
    day text not null,
    pictures text not null,
    state text not null default 'pending' check (state in ('pending', 'success', 'fail')),
    bills text not null default '[]'
  ) strict`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
