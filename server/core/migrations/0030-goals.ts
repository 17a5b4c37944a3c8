import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table goal (
    user_id integer primary key references user (id) on delete cascade,
    type text not null,
    answers text not null
  ) strict`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
