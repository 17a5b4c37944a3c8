import { type Kysely, sql } from 'kysely'

const copied = sql`is_stock, priority, title, cover, target, unit, method, item`
const steps = [
  sql`create table wish (
    id integer primary key autoincrement,
    pair_id integer references pair (id),
    is_stock integer not null default 0,
    priority integer not null default 99,
    title text not null,
    remark text,
    cover text not null,
    target integer not null check (target > 0),
    end_day text not null default '',
    unit integer not null default 1 check (unit > 0),
    method text not null default '',
    item text not null default '',
    completed_at text
  ) strict`,
  sql`create index wish_by_pair on wish (pair_id)`,
  // Those that every new pairing begins with belong to no pair.
  sql`insert into wish (${copied}) values
    (1, 1, '一起去看海', '/fenmo/cover/1.png', 200000, 2000, 'daily', '奶茶'),
    (1, 2, '周末去露营', '/fenmo/cover/5.png', 120000, 10000, 'weekly', '披萨'),
    (1, 3, '换台大电视', '/fenmo/cover/2.png', 400000, 5000, 'daily', '咖啡')`,
  sql`insert into wish (pair_id, ${copied})
    select pair.id, ${copied} from pair cross join wish order by pair.id, wish.id`,
  sql`alter table plan add column item text not null default ''`,
  sql`alter table plan add column wish_id integer references wish (id) on delete set null`,
  sql`create unique index plan_of_wish on plan (wish_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
