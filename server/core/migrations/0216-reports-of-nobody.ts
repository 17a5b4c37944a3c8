import { type Kysely, sql } from 'kysely'

/** Those of one kind that nobody who was signed in has sent are found without a look at all others. */
const steps = [
  sql`drop index phone_report_by_user`,
  sql`create index phone_report_by_user on phone_report (user_id) where user_id is not null`,
  sql`create index phone_report_of_nobody on phone_report (kind) where user_id is null`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
