import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

export async function up(db: Kysely<Schema>): Promise<void> {
  await sql`alter table sms_code add column device_id text not null default ''`.execute(db)
}
