import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table bill add column in_bulk integer not null default 0`,
  // No reference: the first one may be gone while its copies stay.
  sql`alter table bill add column copy_of integer`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
