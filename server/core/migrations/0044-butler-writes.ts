import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table chat_answer (
    message_id integer primary key references chat_message (id) on delete cascade,
    bills text not null,
    due_at integer not null,
    tries integer not null default 0
  ) strict`,
  sql`create table chat_occasion (
    pair_id integer not null references pair (id) on delete cascade,
    occasion text not null,
    primary key (pair_id, occasion)
  ) strict, without rowid`,
  sql`create table scheduled_message (
    id integer primary key autoincrement,
    pair_id integer not null references pair (id) on delete cascade,
    card text not null,
    bills text not null default '[]',
    plans text not null default '[]',
    valid_until integer not null,
    offered_at integer not null default 0
  ) strict`,
  // As with a deleted bill: what the card still shows.
  sql`create trigger deleted_plan_on_card before delete on plan
    when exists (select 1 from chat_card where kind = 'plan' and subject_id = old.id)
    begin
      update chat_card set last_seen = json_object('id', old.id, 'name', old.name, 'user_id', old.initiator_id,
        'target', old.target, 'unit', old.unit, 'method', old.method, 'start_time', old.start_day,
        'end_time', old.end_day) where kind = 'plan' and subject_id = old.id;
      update chat_series set last = last + 1;
      update chat_message set number = (select last from chat_series)
        where id in (select message_id from chat_card where kind = 'plan' and subject_id = old.id);
    end`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
