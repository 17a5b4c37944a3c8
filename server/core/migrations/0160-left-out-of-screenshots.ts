import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table screenshot_job add column left_out text not null default '[]'`,
  sql`update screenshot_job set bills = replace(bills, '"cut":"day"', '"doubt":"日期不明"')`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
