import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table plan (
    id integer primary key autoincrement,
    pair_id integer not null references pair (id),
    initiator_id integer not null references user (id),
    name text not null,
    cover text not null,
    method text not null,
    target integer not null check (target > 0),
    unit integer not null check (unit >= 0),
    start_day text not null,
    end_day text not null check (end_day >= start_day),
    is_confirmed integer not null default 0,
    completed_at text
  ) strict`,
  sql`create index plan_by_pair on plan (pair_id)`,
  sql`create table deposit (
    bill_id integer primary key references bill (id) on delete cascade,
    plan_id integer not null references plan (id) on delete cascade,
    owner_id integer not null references user (id),
    day text not null,
    at text not null,
    unique (plan_id, owner_id, day)
  ) strict`,
  // What a month asks for now follows from the plans.
  sql`alter table month_target drop column store`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
