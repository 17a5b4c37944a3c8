import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

const changes = [
  sql`create table phone_report (
    id text primary key,
    kind text not null,
    user_id integer references user (id) on delete cascade,
    device_id text not null,
    content text not null,
    at integer not null
  ) strict`,
  sql`create index phone_report_by_kind on phone_report (kind, at)`,
  sql`create table log_request (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    reason text not null,
    answered_at integer,
    noticed_at integer
  ) strict`,
  sql`create index log_request_by_user on log_request (user_id, id)`,
  sql`create table experiment_variant (
    experiment text not null,
    user_id integer not null references user (id) on delete cascade,
    variant text not null,
    primary key (experiment, user_id)
  ) strict`,
  sql`alter table bill add column lat real`,
  sql`alter table bill add column lng real`,
]

export async function up(db: Kysely<Schema>): Promise<void> {
  for (const change of changes) await change.execute(db)
}
