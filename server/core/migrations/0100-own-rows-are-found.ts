import { type Kysely, sql } from 'kysely'

/** So that nobody's call goes through the rows of everybody. */
const steps = [
  // With all that sums and counts need.
  sql`drop index bill_by_day`,
  sql`create index bill_by_day on bill (pair_id, day, flow_type, owner_id, amount)`,
  sql`create index bill_by_hand on bill (author_id) where auto = 0 and regular = 0 and in_bulk = 0`,
  sql`create index regular_rule_by_pair on regular_rule (pair_id)`,
  sql`create index regular_rule_by_category on regular_rule (category_id)`,
  sql`create index regular_rule_by_asset on regular_rule (asset_id) where asset_id is not null`,
  sql`create index notice_by_comment on notice (comment_id) where comment_id is not null`,
  sql`create index chat_message_by_sender on chat_message (sender_id) where sender_id is not null`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
