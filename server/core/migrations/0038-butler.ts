import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table butler (
    pair_id integer primary key references pair (id) on delete cascade,
    hatches_at integer not null,
    is_hatched integer not null default 0,
    name text not null default '',
    avatar text not null default '',
    character_id integer not null,
    own_character text not null default '',
    relationship_id integer not null,
    is_answering integer not null default 1,
    is_chatty integer not null default 1,
    mood real not null,
    satiety real not null,
    meters_at integer not null,
    has_mood_dot integer not null default 0,
    has_satiety_dot integer not null default 0
  ) strict`,
  sql`create table butler_nickname (
    pair_id integer not null references butler (pair_id) on delete cascade,
    user_id integer not null references user (id) on delete cascade,
    nickname text not null,
    primary key (pair_id, user_id)
  ) strict, without rowid`,
  sql`create table butler_task (
    pair_id integer not null references butler (pair_id) on delete cascade,
    day text not null,
    task_id integer not null,
    done integer not null,
    is_paid integer not null default 0,
    watched_by integer,
    watched_at integer not null default 0,
    primary key (pair_id, day, task_id)
  ) strict, without rowid`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
