import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table chat_answer add column today text not null default ''`,
  sql`update chat_answer set today = date('now', 'localtime')`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
