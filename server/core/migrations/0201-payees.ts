import { type Kysely, sql } from 'kysely'

export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`create table payee (
    month text not null,
    account_hash text not null,
    user_id integer not null,
    primary key (month, account_hash)
  ) strict, without rowid`.execute(db)
}
