import { type Kysely, sql } from 'kysely'

const additions = [
  `create table closed_account (user_id integer primary key references user (id)) strict`,
  `create index bill_alone on bill (author_id, day) where pair_id is null`,
  `create index bill_with_pictures on bill (pair_id) where images <> '[]'`,
  `create index pair_member_by_user on pair_member (user_id)`,
  `create index session_by_user on session (user_id)`,
  `create index phone_report_by_user on phone_report (user_id) where user_id is not null`,
  `create index vault_operation_by_user on vault_operation (user_id)`,
  `create index scheduled_message_by_pair on scheduled_message (pair_id)`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const addition of additions) await sql.raw(addition).execute(db)
}
