import { sql } from 'kysely'
import type { Change, Database } from './database'
import { fewRows, mostRows } from './deleteOlder'
import { nextSize } from './nextSize'
import { othersFirst } from './Turns'

const minute = 60_000
const day = 24 * 60 * minute

const spanOf = {
  /** What one phone asks for a number. */
  sms: { most: 10, within: 10 * minute },
  /** Many may share it: whoever uses that up holds them up no longer than it goes on. */
  'sms-from-address': { most: 100, within: minute },
  'sms-from-address-to-number': { most: 20, within: day },
  /** One line may have thousands of networks beside each other, and each would count as another address. */
  'sms-from-neighbours-to-number': { most: 100, within: day },
  /** Asked for on all phones that have signed in by the number before; after that they count as others. */
  'sms-to-own-phones': { most: 50, within: day },
  /** Whoever closes an account and signs up again has all limits of one person anew. */
  'sign-up': { most: 10, within: day },
  /** See `guessedCodes.ts`. Some are only mistyped. */
  'wrong-sms-code-to-number': { most: 20, within: day },
  'wrong-sms-code-from-address': { most: 10, within: day },
  /** After that everybody needs two codes on a new phone: whoever wants that has to come from dozens of addresses. */
  'wrong-sms-code': { most: 400, within: day },
  /** For numbers without an account: many new people may come on one day, and few numbers will ever have one. */
  'wrong-sms-code-of-nobody': { most: 1000, within: day },
  /** On all phones that have been signed in before: some may belong to a former partner now, who may have made dozens of them. */
  'wrong-sms-code-on-own-phones': { most: 50, within: day },
  'first-of-two-sms-codes': { most: 1, within: 10 * minute },
  'wrong-match-code': { most: 10, within: 10 * minute },
  'wrong-match-code-from-address': { most: 30, within: day },
  /** Of all people, as somebody may have ever new addresses. */
  'wrong-match-code-of-all': { most: 500, within: day },
  /** Each person has these where others have used up those of the address, or of all. */
  'few-wrong-match-codes': { most: 3, within: day },
  /** All that the two have made alone goes along into each. */
  match: { most: 20, within: day },
  'unbind-notice': { most: 20, within: day },
  /** What somebody's partner hears of it. */
  'call-to-save': { most: 20, within: day },
  /** Comments and emoji on bills. */
  talk: { most: 500, within: day },
  /** Of one kind, on one phone. A message to the butler comes with its answer and a card: some write one each minute. */
  push: { most: 300, within: 60 * minute },
  /** Messages to the butler, each of which is answered. */
  chat: { most: 3000, within: day },
  /** A report that is made anew, and that the partner can't read meanwhile. */
  'report-anew': { most: 50, within: day },
  feedback: { most: 50, within: day },
  /** Bytes of the files of one person. */
  upload: { most: 1024 ** 3, within: day },
  'upload-from-address': { most: 10 * 1024 ** 3, within: day },
  /** After that each person there has a hundred pictures: a few accounts would else keep thousands from any. */
  'few-uploads': { most: 50 * 1024 ** 2, within: day },
}
type Kind = keyof typeof spanOf

/** None counts any longer. */
export const attemptsKeptFor = day

export async function hasAttemptsLeft(db: Database, kind: Kind, subject: string): Promise<boolean> {
  const { most, within } = spanOf[kind]
  const row = await db
    .selectFrom('attempt')
    .select(({ fn }) => fn.sum<number | null>('size').as('sum'))
    .where('kind', '=', kind)
    .where('subject', '=', subject)
    .where('at', '>', Date.now() - within)
    .executeTakeFirstOrThrow()
  return (row.sum ?? 0) < most
}

export async function recordAttempt(db: Database, kind: Kind, subject: string, size = 1): Promise<void> {
  await db.insertInto('attempt').values({ kind, subject, size, at: Date.now() }).execute()
}

/** Counts it, or fails with the refusal where nothing is left. */
export async function countAttempt(
  change: Change,
  kind: Kind,
  subject: string,
  refusal: Error,
  size = 1,
): Promise<void> {
  if (!(await hasAttemptsLeft(change, kind, subject))) throw refusal
  await recordAttempt(change, kind, subject, size)
}

type Count = readonly [kind: Kind, subject: string]

/** As `recordAttempt` for each of these, until the same `maker` puts it right. */
export async function recordMistake(db: Database, maker: string, counts: readonly Count[]): Promise<void> {
  const at = Date.now()
  const rows = [...counts, ['mistake', maker] as const].map(([kind, subject]) => ({ kind, subject, at }))
  await db.insertInto('attempt').values(rows).execute()
}

/** They no longer count, also for others. */
export async function putRight(db: Database, maker: string, counts: readonly Count[]): Promise<void> {
  const mistakes = await db
    .deleteFrom('attempt')
    .where('kind', '=', 'mistake')
    .where('subject', '=', maker)
    .returning('at')
    .execute()
  for (const { at } of mistakes) {
    // Of the same moment, so that both are forgotten at once.
    const rows = counts.map(([kind, subject]) => ({ kind, subject, at, size: -1 }))
    await db.insertInto('attempt').values(rows).execute()
  }
}

/** Whoever asks for a code isn't signed in, and may do so from ever new addresses. */
const ofStrangers = [
  'sms',
  'sms-from-address',
  'sms-from-address-to-number',
  'sms-from-neighbours-to-number',
] satisfies Kind[]
/** Together some 200 MB, and more than ten minutes of a flood. */
const mostOfStrangers = 1_000_000

/** The returned function forgets the oldest where there are too many, or they would fill the disk within some days. */
export function forgetStrangers(db: Database, most = mostOfStrangers): () => Promise<void> {
  /** The number of the first row that wasn't looked at. */
  let next = 0
  return async () => {
    const { rows } = await sql<Record<'first' | 'last', number | null>>`
      select (select min(rowid) from attempt) as first, (select max(rowid) from attempt) as last`.execute(db)
    const [{ first = 0, last = 0 } = {}] = rows
    let size = fewRows
    for (next = Math.max(next, first ?? 0); next <= (last ?? 0) - most; await othersFirst()) {
      const begin = performance.now()
      const end = Math.min(next + size, (last ?? 0) - most + 1)
      await db
        .deleteFrom('attempt')
        .where(sql<boolean>`rowid >= ${next} and rowid < ${end}`)
        .where('kind', 'in', ofStrangers)
        .execute()
      next = end
      size = nextSize(size, begin, mostRows)
    }
  }
}
