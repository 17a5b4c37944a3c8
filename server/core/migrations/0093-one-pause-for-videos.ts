import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table user add column last_video_at integer not null default 0`,
  sql`alter table task_video drop column at`,
  sql`alter table challenge_day drop column last_video_at`,
  sql`alter table butler_task drop column watched_by`,
  sql`alter table butler_task drop column watched_at`,
  sql`alter table cash_pool_member add column tasks_today integer not null default 0`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
