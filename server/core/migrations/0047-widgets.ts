import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table widget (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    number integer not null,
    image text not null
  ) strict`,
  sql`create table widget_category (
    widget_id integer not null references widget (id) on delete cascade,
    place integer not null,
    category_id integer not null references category (id) on delete cascade,
    primary key (widget_id, place)
  ) strict, without rowid`,
  sql`create index widget_by_user on widget (user_id)`,
  sql`create index widget_category_by_category on widget_category (category_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
