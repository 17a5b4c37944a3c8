import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table carried_out (
    user_id integer not null references user (id) on delete cascade,
    call text not null,
    request_id text not null,
    content_hash text not null,
    made text not null,
    primary key (user_id, call, request_id)
  ) strict, without rowid`,
  // A bill that is still open in an editor can be sent once more.
  sql`insert into carried_out select author_id, 'POST /api/flows', request_id, '', id from bill where regular = 0`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
