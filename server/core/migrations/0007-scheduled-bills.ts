import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table regular_rule (
    id integer primary key autoincrement,
    pair_id integer references pair (id),
    author_id integer not null references user (id),
    owner_id integer references user (id),
    flow_type text not null check (flow_type in ('expense', 'income')),
    amount integer not null check (amount >= 0),
    category_id integer not null,
    category_name text not null,
    category_icon text not null,
    remark text not null,
    asset_id integer,
    asset_name text not null,
    method text not null check (method in ('daily', 'weekly', 'monthly')),
    period text not null,
    start_day text not null,
    end_day text,
    next_day text not null
  ) strict`,
  sql`create index regular_rule_by_author on regular_rule (author_id)`,
  sql`create table month_target (
    pair_id integer not null references pair (id),
    year integer not null,
    month integer not null check (month between 1 and 12),
    income integer not null default 0,
    expense integer not null default 0,
    store integer not null default 0,
    primary key (pair_id, year, month)
  ) strict`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
