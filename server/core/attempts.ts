import type { Database } from './database'
import { Refusal } from './Refusal'

const minute = 60_000
const day = 24 * 60 * minute

const spanOf = {
  /** What one phone asks for a number. */
  sms: { most: 10, within: 10 * minute },
  'sms-from-address': { most: 200, within: day },
  // More than one address gets: no stranger alone can use up somebody's codes.
  'sms-to-number': { most: 300, within: day },
  'wrong-match-code': { most: 10, within: 10 * minute },
}
type Kind = keyof typeof spanOf

export async function hasAttemptsLeft(db: Database, kind: Kind, subject: string): Promise<boolean> {
  const { most, within } = spanOf[kind]
  const row = await db
    .selectFrom('attempt')
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .where('kind', '=', kind)
    .where('subject', '=', subject)
    .where('at', '>', Date.now() - within)
    .executeTakeFirstOrThrow()
  return row.count < most
}

export async function recordAttempt(db: Database, kind: Kind, subject: string): Promise<void> {
  const outdated = Date.now() - spanOf[kind].within
  await db.deleteFrom('attempt').where('kind', '=', kind).where('at', '<=', outdated).execute()
  await db.insertInto('attempt').values({ kind, subject, at: Date.now() }).execute()
}

/** Counts it, or refuses with these words where nothing is left. */
export async function countAttempt(
  db: Database,
  kind: Kind,
  subject: string,
  refusal: string,
): Promise<void> {
  if (!(await hasAttemptsLeft(db, kind, subject))) throw new Refusal(refusal)
  await recordAttempt(db, kind, subject)
}
