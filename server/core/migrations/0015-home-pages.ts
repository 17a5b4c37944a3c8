import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table user add column new_home_page integer not null default 1`,
  sql`alter table user add column show_ocr integer not null default 0`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
