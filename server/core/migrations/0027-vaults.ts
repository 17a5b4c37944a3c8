import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table vault add column cover text not null default '/fenmo/cover/1.png'`,
  sql`alter table vault add column touched_at integer not null default 0`,
  sql`alter table vault add column problem text`,
  sql`create index vault_by_user on vault (user_id)`,
  sql`create table vault_plan (
    id integer primary key,
    vault_id integer not null references vault (id) on delete cascade,
    name text not null,
    amount integer not null check (amount > 0),
    way text not null,
    times integer not null check (times = -1 or times > 0),
    start_day text not null,
    next_day text not null,
    ended_at text,
    is_announced integer not null default 0
  ) strict`,
  sql`create index vault_plan_by_vault on vault_plan (vault_id)`,
  sql`create index vault_plan_due on vault_plan (next_day) where ended_at is null`,
  sql`create table vault_record (
    id integer primary key autoincrement,
    vault_id integer not null references vault (id) on delete cascade,
    plan_id integer references vault_plan (id) on delete set null,
    amount integer not null check (amount <> 0),
    title text not null,
    at text not null
  ) strict`,
  sql`create index vault_record_by_vault on vault_record (vault_id, id)`,
  sql`create index vault_record_by_plan on vault_record (plan_id)`,
  // It outlives the vault: the app still asks how closing it went.
  sql`create table vault_operation (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    vault_id integer,
    kind text not null,
    content text not null default '{}',
    status integer not null default 1,
    problem text not null default '',
    at text not null
  ) strict`,
  sql`create index vault_operation_by_vault on vault_operation (vault_id)`,
  // A vault has the id of the operation that opened it.
  sql`insert into vault_operation (id, user_id, vault_id, kind, status, at)
    select id, user_id, id, 'open', 3, datetime('now', 'localtime') from vault`,
  sql`create table empty_wallet (
    user_id integer primary key references user (id) on delete cascade
  ) strict`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
