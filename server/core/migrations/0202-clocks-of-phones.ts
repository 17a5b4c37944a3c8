import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table user add column clock_ahead integer not null default 0`,
  // So far one mark stood for both whom a reminder reaches.
  sql`insert into reminded_day (user_id, kind, day)
    select user_id, 'partner', day from reminded_day where kind = 'daily'`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
