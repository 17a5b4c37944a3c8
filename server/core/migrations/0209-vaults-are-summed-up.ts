import { type Kysely, sql } from 'kysely'

/** What lies in a vault or has come by a plan is summed up by an index alone, and the last closing is found at once. */
export async function up(db: Kysely<unknown>): Promise<void> {
  for (const [index, columns] of [
    ['vault_record_by_vault', 'vault_record (vault_id, id, amount)'],
    ['vault_record_by_plan', 'vault_record (plan_id, amount)'],
    ['vault_operation_by_vault', 'vault_operation (vault_id, kind, id)'],
  ] as const) {
    await sql`drop index ${sql.ref(index)}`.execute(db)
    await sql`create index ${sql.ref(index)} on ${sql.raw(columns)}`.execute(db)
  }
}
