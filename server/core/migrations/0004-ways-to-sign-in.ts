import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

const steps = [
  sql`create table new_user (
    id integer primary key autoincrement,
    nickname text not null,
    avatar text not null default '',
    gender integer not null default 0 check (gender in (0, 1, 2)),
    birthday text not null default '',
    match_code text unique,
    app_version text not null default '',
    is_registered integer not null default 0,
    registered_at text not null
  ) strict`,
  sql`insert into new_user (id, nickname, avatar, gender, birthday, match_code, is_registered, registered_at)
    select id, nickname, avatar, gender, birthday, match_code, is_registered, registered_at from user`,
  sql`create table identity (
    user_id integer not null references user (id) on delete cascade,
    kind text not null check (kind in ('phone', 'wechat', 'qq', 'apple')),
    subject text not null,
    primary key (user_id, kind)
  ) strict`,
  sql`create index identity_by_subject on identity (kind, subject)`,
  sql`create unique index one_user_per_outside_account on identity (kind, subject) where kind != 'phone'`,
  sql`insert into identity (user_id, kind, subject) select id, 'phone', phone from user`,
  sql`drop table user`,
  sql`alter table new_user rename to user`,
]

/** SQLite can't take a column's constraints away, so the users move into a new table. */
export async function up(db: Kysely<Schema>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
