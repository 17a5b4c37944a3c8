import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table notify_settings (
    user_id integer primary key references user (id) on delete cascade,
    enable integer not null default 0,
    every_time integer not null default 0,
    self_vault_store integer not null default 0,
    ta_vault_store integer not null default 0,
    vault_auto_store integer not null default 0,
    comment integer not null default 0,
    check_in_challenge integer not null default 0,
    birthday integer not null default 0,
    assistant integer not null default 0,
    remind integer not null default 0,
    remind_user_id integer references user (id) on delete set null,
    remind_at text not null default '20:00',
    remind_text text not null default '',
    reminded_until text not null default ''
  ) strict`,
  // Whoever has a way to sign in; the mascot has none.
  sql`insert into notify_settings (user_id) select distinct user_id from identity`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
