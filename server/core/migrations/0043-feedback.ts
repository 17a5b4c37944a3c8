import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table feedback (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    kind text not null check (kind in ('bug', 'feedback')),
    description text not null,
    category text not null default '',
    happened_at text not null default '',
    attachments text not null default '[]',
    app_version text not null default '',
    phone text not null default '',
    is_done integer not null default 0,
    created_at text not null
  ) strict`,
  sql`create index feedback_user on feedback (user_id)`,
  sql`create table feedback_reply (
    id integer primary key autoincrement,
    feedback_id integer not null references feedback (id) on delete cascade,
    text text not null,
    picture text not null default '',
    is_read integer not null default 0,
    created_at text not null
  ) strict`,
  sql`create index feedback_reply_feedback on feedback_reply (feedback_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
