import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table bill add column transfer_id integer`,
  // The call that made a transfer names all its entries, the first one first.
  sql`update bill set transfer_id = made ->> '$[0]'
    from carried_out, json_each(made) as entry
    where call = 'POST /api/asset/transfer' and entry.value = bill.id and flow_type = 'transfer'`,
  sql`create index bill_by_transfer on bill (transfer_id) where transfer_id is not null`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
