import { type Kysely, sql } from 'kysely'

/** What a deleted bill still shows on its card. */
const lastSeen = sql`json_object('id', old.id, 'amount', old.amount, 'amount_user', old.owner_id,
  'amount_type', old.category_name, 'amount_type_icon', old.category_icon, 'flow_type', old.flow_type,
  'remark', old.remark, 'datetime', old.day, 'flow_time', old.flow_time, 'plan_name', old.plan_name)`

/** Every card of something that has changed gets a new number, by which phones find it. */
const renumber = (kind: string, id: string) => {
  const cards = `select message_id from chat_card where kind = '${kind}' and subject_id = ${id}`
  return sql.raw(`update chat_series set last = last + 1;
    update chat_message set number = (select last from chat_series) where id in (${cards});`)
}

/** Triggers, because bills and plans change in many places. */
const follow = (name: string, event: string, kind: string, id: string, first = sql``) => sql`
  create trigger ${sql.raw(name)} ${sql.raw(event)}
  when exists (select 1 from chat_card where kind = ${sql.lit(kind)} and subject_id = ${sql.raw(id)})
  begin ${first} ${renumber(kind, id)} end`

const keepLastSeen = sql`update chat_card set last_seen = ${lastSeen} where kind = 'bill' and subject_id = old.id;`

const steps = [
  sql`create table chat_card (
    message_id integer not null references chat_message (id) on delete cascade,
    position integer not null,
    kind text not null check (kind in ('bill', 'plan')),
    subject_id integer not null,
    last_seen text,
    primary key (message_id, position)
  ) strict, without rowid`,
  sql`create index chat_card_by_subject on chat_card (kind, subject_id)`,
  follow('changed_bill_on_card', 'after update on bill', 'bill', 'new.id'),
  follow('deleted_bill_on_card', 'before delete on bill', 'bill', 'old.id', keepLastSeen),
  follow('changed_plan_on_card', 'after update on plan', 'plan', 'new.id'),
  follow('deposit_on_card', 'after insert on deposit', 'plan', 'new.plan_id'),
  follow('former_deposit_on_card', 'after delete on deposit', 'plan', 'old.plan_id'),
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
