import { type Kysely, sql } from 'kysely'

/**
 * Whose the bills of a month are, of which category and how they came: a full month has thousands, and to read each of them
 * from the disk keeps everybody waiting for a second.
 */
const steps = [
  sql`drop index bill_by_day`,
  sql`create index bill_by_day on bill (pair_id, day, flow_type, owner_id, amount, category_name,
    category_id, author_id, entered_by, auto, regular, in_bulk)`,
  // At the end of a match: who has used which category.
  sql`drop index bill_by_category`,
  sql`create index bill_by_category on bill (category_id, day, author_id, acted_by, copy_of)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
