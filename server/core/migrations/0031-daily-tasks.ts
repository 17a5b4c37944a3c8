import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table daily_task (
    user_id integer not null references user (id) on delete cascade,
    day text not null,
    task text not null,
    is_paid integer not null default 0,
    primary key (user_id, day, task)
  ) strict`,
  // A check can't be dropped, and there are more kinds of reminders now.
  sql`create table new_reminded_day (
    user_id integer not null references user (id) on delete cascade,
    kind text not null,
    day text not null,
    primary key (user_id, kind, day)
  ) strict`,
  sql`insert into new_reminded_day select user_id, kind, day from reminded_day`,
  sql`drop table reminded_day`,
  sql`alter table new_reminded_day rename to reminded_day`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
