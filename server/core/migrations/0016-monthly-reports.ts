import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table monthly_report (
    id integer primary key autoincrement,
    pair_id integer not null references pair (id),
    owner_id integer not null references user (id) on delete cascade,
    year integer not null,
    month integer not null check (month between 1 and 12),
    content text not null default '',
    is_update integer not null default 0,
    has_failed integer not null default 0,
    ready_at integer not null,
    unique (pair_id, year, month)
  ) strict`,
  sql`create index monthly_report_by_owner on monthly_report (owner_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
