import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table user add column im_name text`,
  sql`create unique index user_im_name on user (im_name)`,
  sql`create table chat_series (last integer not null) strict`,
  sql`insert into chat_series values (0)`,
  sql`create table chat_message (
    id integer primary key,
    number integer not null,
    pair_id integer not null references pair (id) on delete cascade,
    sender_id integer references user (id),
    body text not null,
    attributes text not null default '{}',
    at integer not null
  ) strict`,
  sql`create index chat_message_of_pair on chat_message (pair_id, id)`,
  sql`create index chat_message_changes on chat_message (pair_id, number)`,
  sql`create table chat_reader (
    pair_id integer not null references pair (id) on delete cascade,
    user_id integer not null references user (id) on delete cascade,
    read_id integer not null default 0,
    cleared_id integer not null default 0,
    primary key (pair_id, user_id)
  ) strict, without rowid`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
