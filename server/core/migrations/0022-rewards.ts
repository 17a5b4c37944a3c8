import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table reward (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    kind text not null check (kind in ('cash', 'coins', 'points')),
    amount integer not null check (amount <> 0),
    title text not null,
    at text not null
  ) strict`,
  sql`create index reward_by_user on reward (user_id, kind, at, amount)`,
  sql`create index withdrawal on reward (id) where kind = 'cash' and amount < 0`,
  sql`create table payment_binding (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    account text not null,
    bound_at text not null,
    released_at text
  ) strict`,
  // One at a time.
  sql`create unique index payment_binding_by_user on payment_binding (user_id) where released_at is null`,
  sql`create index payment_binding_by_time on payment_binding (user_id, bound_at)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
