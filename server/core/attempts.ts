import type { Database } from './database'

type Kind = 'sms' | 'wrong-match-code'

const spanOf: Record<Kind, { most: number; within: number }> = {
  sms: { most: 10, within: 10 * 60_000 },
  'wrong-match-code': { most: 10, within: 10 * 60_000 },
}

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
