import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table cash_pool (
    id integer primary key,
    starts_at integer not null,
    ends_at integer not null,
    total integer not null check (total >= 0),
    people integer,
    most_cash integer
  ) strict`,
  sql`create table cash_pool_member (
    pool_id integer not null references cash_pool (id) on delete cascade,
    user_id integer not null references user (id) on delete cascade,
    tasks integer not null check (tasks > 0),
    last_task_at integer not null,
    share integer,
    is_announced integer not null default 0,
    primary key (user_id, pool_id)
  ) strict, without rowid`,
  sql`create index cash_pool_place on cash_pool_member (pool_id, tasks desc, last_task_at, user_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
