import { type Kysely, sql } from 'kysely'

export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`create index bill_by_origin on bill (copy_of) where copy_of is not null`.execute(db)
}
