import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table habit_challenge (
    id integer primary key autoincrement,
    user_id integer not null unique references user (id) on delete cascade,
    start_day text not null,
    reminded_on text not null default ''
  ) strict`,
  sql`create table challenge_day (
    user_id integer not null references user (id) on delete cascade,
    day text not null,
    has_check_in integer not null default 0,
    has_bill integer not null default 0,
    is_made_up integer not null default 0,
    is_received integer not null default 0,
    videos integer not null default 0,
    last_video_at integer not null default 0,
    primary key (user_id, day)
  ) strict, without rowid`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
