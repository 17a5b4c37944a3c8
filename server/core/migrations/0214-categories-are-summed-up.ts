import { type Kysely, sql } from 'kysely'

/** What is asked for by category needn't be read bill by bill, which may take seconds from the disk. */
const steps = [
  sql`drop index bill_by_day`,
  sql`create index bill_by_day on bill (pair_id, day, flow_type, owner_id, amount, category_name)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
