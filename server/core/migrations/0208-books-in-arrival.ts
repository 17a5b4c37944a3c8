import { type Kysely, sql } from 'kysely'

/** Bills that were entered alone follow into a book as savings do. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`alter table moved_plans rename to book_in_arrival`.execute(db)
}
