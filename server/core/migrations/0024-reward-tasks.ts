import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table task_video (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    task_id integer not null,
    day text not null,
    at integer not null,
    is_paid integer not null default 0
  ) strict`,
  sql`create index task_video_by_user on task_video (user_id, day, task_id)`,
  sql`create index unpaid_task_video on task_video (user_id, task_id) where is_paid = 0`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
