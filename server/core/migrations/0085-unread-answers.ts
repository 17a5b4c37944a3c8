import { type Kysely, sql } from 'kysely'

export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`create index feedback_reply_unread on feedback_reply (feedback_id) where is_read = 0`.execute(db)
}
