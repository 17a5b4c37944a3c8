import { type Kysely, sql } from 'kysely'

/** On which days somebody has written. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`create index chat_message_by_day on chat_message (sender_id, at)
    where sender_id is not null and json_extract(body, '$.text') is not null`.execute(db)
}
