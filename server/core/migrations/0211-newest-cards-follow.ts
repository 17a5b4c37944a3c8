import { type Kysely, sql } from 'kysely'

/**
 * A plan has a reminder for each day of years, and each one that changes goes to both phones: only the newest follow, and
 * the card with which the plan began.
 */
const newest = 50

const cardsOf = (plan: string) => `from chat_card where kind = 'plan' and subject_id = ${plan}`

const follow = (trigger: string, event: string, plan: string) => [
  sql.raw(`drop trigger ${trigger}`),
  sql.raw(`create trigger ${trigger} ${event} when exists (select 1 ${cardsOf(plan)})
    begin
      update chat_series set last = last + 1;
      update chat_message set number = (select last from chat_series) where id in (
        select message_id from (select message_id ${cardsOf(plan)} order by message_id desc limit ${newest})
        union select min(message_id) ${cardsOf(plan)});
    end`),
]

const steps = [
  ...follow('changed_plan_on_card', 'after update on plan', 'new.id'),
  ...follow('deposit_on_card', 'after insert on deposit', 'new.plan_id'),
  ...follow('former_deposit_on_card', 'after delete on deposit', 'old.plan_id'),
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
