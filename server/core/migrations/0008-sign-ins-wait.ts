import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

const steps = [
  sql`create table waiting_session (
    token_hash text primary key,
    user_id integer not null references user (id) on delete cascade,
    waits_for text not null check (waits_for in ('choice', 'device')),
    expires_at integer not null
  ) strict`,
  sql`create table known_device (
    user_id integer not null references user (id) on delete cascade,
    device_id text not null,
    primary key (user_id, device_id)
  ) strict`,
  sql`alter table user add column login_kind text not null default 'phone'`,
  sql`alter table sms_code add column purpose text not null default 'login'`,
]

export async function up(db: Kysely<Schema>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
