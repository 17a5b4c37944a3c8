import { type Kysely, sql } from 'kysely'

/** Whose bills a category has: at the end of a match each takes the own ones along. */
const steps = [
  sql`drop index bill_by_category`,
  sql`create index bill_by_category on bill (category_id, day, author_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
