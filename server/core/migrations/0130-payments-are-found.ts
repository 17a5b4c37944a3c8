import { type Kysely, sql } from 'kysely'

/** With all that tells a payment: an earlier book may have thousands of bills of its day and amount. */
const steps = [
  sql`drop index bill_by_asset`,
  sql`create index bill_by_asset on bill (asset_id, day, flow_type, amount, substr(flow_time, 12, 5), pair_id)
    where asset_id is not null`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
