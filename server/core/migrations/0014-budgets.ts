import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table month_budget (
    id integer primary key autoincrement,
    pair_id integer not null references pair (id),
    owner_id integer references user (id),
    year integer not null,
    month integer not null check (month between 1 and 12),
    total integer not null default 0 check (total >= 0)
  ) strict`,
  sql`create unique index month_budget_of on month_budget (pair_id, year, month, ifnull(owner_id, 0))`,
  sql`create table category_budget (
    budget_id integer not null references month_budget (id) on delete cascade,
    category_id integer not null references category (id) on delete cascade,
    target integer not null check (target >= 0),
    position integer not null,
    primary key (budget_id, category_id)
  ) strict`,
  sql`create index category_budget_by_category on category_budget (category_id)`,
  // What a pair wanted to spend at most in a month was one figure; now it is the sum of its budgets.
  sql`insert into month_budget (pair_id, year, month, total)
    select pair_id, year, month, expense from month_target where expense > 0`,
  sql`alter table month_target drop column expense`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
