import { type Kysely, sql } from 'kysely'

const steps = [
  // A check can't be changed, so the column is made anew. Savings, balance adjustments and transfers are bills of
  // their own kind: one table gives all that a list of bills can hold its ids.
  sql`alter table bill add column kind text not null default 'expense'
    check (kind in ('expense', 'income', 'store', 'record', 'transfer'))`,
  sql`update bill set kind = flow_type`,
  sql`alter table bill drop column flow_type`,
  sql`alter table bill rename column kind to flow_type`,
  sql`alter table bill add column plan_name text not null default ''`,
  sql`alter table bill add column regular integer not null default 0`,
  sql`create table comment (
    id integer primary key autoincrement,
    bill_id integer not null references bill (id) on delete cascade,
    author_id integer not null references user (id),
    text text not null,
    at text not null
  ) strict`,
  sql`create index comment_by_bill on comment (bill_id)`,
  sql`create table reaction (
    id integer primary key autoincrement,
    bill_id integer not null references bill (id) on delete cascade,
    emoji text not null,
    at text not null,
    unique (bill_id, emoji)
  ) strict`,
  sql`create table reaction_user (
    reaction_id integer not null references reaction (id) on delete cascade,
    user_id integer not null references user (id),
    primary key (reaction_id, user_id)
  ) strict`,
  sql`create table notice (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    bill_id integer not null references bill (id) on delete cascade,
    reaction_id integer,
    content text not null,
    at text not null,
    is_read integer not null default 0
  ) strict`,
  sql`create index notice_by_user on notice (user_id, id)`,
  sql`create index notice_by_bill on notice (bill_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
