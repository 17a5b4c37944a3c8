import { type Kysely, sql } from 'kysely'

/** So that nobody waits while what somebody else has piled up is gone through. */
const steps = [
  // Beside the bills of somebody alone lie adjustments and transfers.
  sql`drop index bill_alone`,
  sql`create index bill_alone on bill (author_id, day, flow_type) where pair_id is null`,
  // What was told to the butler names no account.
  sql`drop index bill_by_hand`,
  sql`create index bill_by_hand on bill (author_id)
    where auto = 0 and regular = 0 and in_bulk = 0 and request_id not like 'chat %'`,
  // A bill may have been brought into hundreds of matches, and moves an account in one of them.
  sql`drop index bill_by_origin`,
  sql`create index bill_by_origin on bill (copy_of, pair_id) where copy_of is not null`,
  sql`create index copy_on_account on bill (copy_of) where copy_of is not null and asset_id is not null`,
  // Each minute these are looked for among those of all people.
  sql`create index regular_rule_due on regular_rule (next_day) where end_day is null or end_day >= next_day`,
  sql`create index pair_by_term on pair (term_ends_at) where is_term_end_told = 0 and term_ends_at is not null`,
  sql`create index waiting_session_by_user on waiting_session (user_id)`,
  // Books into which very many savings still have to follow their plans.
  sql`create table moved_plans (pair_id integer primary key references pair (id) on delete cascade) strict`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
