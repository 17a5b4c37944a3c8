import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table journal_entry (
    id integer primary key autoincrement,
    pair_id integer not null references pair (id),
    user_id integer not null references user (id) on delete cascade,
    day text not null,
    title text not null,
    default_title text not null,
    image text not null,
    status_id integer not null,
    content text not null,
    unique (pair_id, day, user_id)
  ) strict`,
  sql`create table journal_bill (
    entry_id integer not null references journal_entry (id) on delete cascade,
    bill_id integer not null references bill (id) on delete cascade,
    primary key (entry_id, bill_id)
  ) strict, without rowid`,
  sql`create index journal_bill_by_bill on journal_bill (bill_id)`,
  sql`create index journal_entry_by_user on journal_entry (user_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
