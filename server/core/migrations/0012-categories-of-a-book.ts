import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

const copied = sql`flow_type, name, picture, sort`
const steps = [
  sql`create table new_category (
    id integer primary key autoincrement,
    pair_id integer references pair (id),
    user_id integer references user (id) on delete cascade,
    flow_type text not null check (flow_type in ('expense', 'income')),
    name text not null,
    picture text not null,
    sort integer not null,
    active integer not null default 1,
    custom integer not null default 0,
    unique (pair_id, flow_type, name),
    unique (user_id, flow_type, name)
  ) strict`,
  // The list that all books shared stays as the one that new people begin with.
  sql`insert into new_category (id, ${copied}) select id, ${copied} from category`,
  sql`insert into new_category (pair_id, ${copied})
    select pair.id, ${copied} from pair cross join category order by pair.id, category.id`,
  sql`insert into new_category (user_id, ${copied})
    select user.id, ${copied} from user cross join category
    where match_code is not null
      and user.id not in (select user_id from pair_member where ended_at is null)
    order by user.id, category.id`,
  ...['bill', 'regular_rule'].map(
    (table) => sql`update ${sql.table(table)} as entry set category_id = own.id
      from category as old join new_category as own on own.flow_type = old.flow_type and own.name = old.name
      where old.id = entry.category_id
        and (own.pair_id = entry.pair_id or (entry.pair_id is null and own.user_id = entry.author_id))`,
  ),
  sql`drop table category`,
  sql`alter table new_category rename to category`,
  sql`create index bill_by_category on bill (category_id, day)`,
]

export async function up(db: Kysely<Schema>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
