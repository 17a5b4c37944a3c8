import { type Kysely, sql } from 'kysely'

const steps = [
  // Notices were only about bills. A column can't lose its "not null", so the table is made anew.
  sql`create table new_notice (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    kind text not null default 'message' check (kind in ('message', 'system', 'campaign')),
    bill_id integer references bill (id) on delete cascade,
    reaction_id integer,
    title text not null default '',
    content text not null default '',
    image text not null default '',
    route text not null default '',
    link text not null default '',
    at text not null,
    is_read integer not null default 0
  ) strict`,
  sql`insert into new_notice (id, user_id, bill_id, reaction_id, content, at, is_read)
    select id, user_id, bill_id, reaction_id, content, at, is_read from notice`,
  sql`drop table notice`,
  sql`alter table new_notice rename to notice`,
  sql`create index notice_by_user on notice (user_id, kind, id)`,
  sql`create index notice_by_bill on notice (bill_id)`,
  sql`create table push (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    content text not null,
    at integer not null
  ) strict`,
  sql`create index push_by_user on push (user_id, id)`,
  sql`create table reminded_day (
    user_id integer not null references user (id) on delete cascade,
    kind text not null check (kind in ('daily', 'birthday')),
    day text not null,
    primary key (user_id, kind, day)
  ) strict`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
