import { type Kysely, sql } from 'kysely'

/** Whoever had told a goal and left before the profile was asked for the goal again at each sign-in. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`update user set is_registered = 1 where id in (select user_id from goal)`.execute(db)
}
