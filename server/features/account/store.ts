import { randomBytes, randomInt } from 'node:crypto'
import { formatDate } from '../../../shared/dates'
import type { Database } from '../../core/database'
import type { ServerKeys } from '../../core/keys'
import type { User } from '../../core/schema'

export const now = () => formatDate(new Date(), 'yyyy-MM-dd HH:mm:ss')

const codeLife = 5 * 60_000
const triesPerCode = 5

/** A new code for a number. Only the newest one counts. */
export async function createSmsCode(db: Database, keys: ServerKeys, phone: string): Promise<string> {
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  await db.deleteFrom('sms_code').where('phone', '=', phone).execute()
  const row = { phone, code_hash: keys.hash(`${phone} ${code}`), expires_at: Date.now() + codeLife }
  await db
    .insertInto('sms_code')
    .values({ ...row, tries_left: triesPerCode })
    .execute()
  return code
}

/** True once for the right code; it is used up then. */
export async function takeSmsCode(
  db: Database,
  keys: ServerKeys,
  phone: string,
  code: string,
): Promise<boolean> {
  const stored = await db.selectFrom('sms_code').selectAll().where('phone', '=', phone).executeTakeFirst()
  if (!stored || stored.expires_at < Date.now() || stored.tries_left < 1) return false
  const isRight = stored.code_hash === keys.hash(`${phone} ${code}`)
  if (isRight) {
    await db.deleteFrom('sms_code').where('id', '=', stored.id).execute()
  } else {
    await db
      .updateTable('sms_code')
      .set({ tries_left: stored.tries_left - 1 })
      .where('id', '=', stored.id)
      .execute()
  }
  return isRight
}

export async function userOfPhone(db: Database, phone: string): Promise<User | undefined> {
  return db
    .selectFrom('identity')
    .innerJoin('user', 'user.id', 'user_id')
    .selectAll('user')
    .where('kind', '=', 'phone')
    .where('subject', '=', phone)
    .orderBy('user.id')
    .executeTakeFirst()
}

export async function findOrCreateUser(db: Database, phone: string): Promise<User> {
  const known = await userOfPhone(db, phone)
  if (known) return known
  const user = await db
    .insertInto('user')
    .values({
      nickname: `啾友${phone.slice(-4)}`,
      match_code: await unusedMatchCode(db),
      registered_at: now(),
    })
    .returningAll()
    .executeTakeFirstOrThrow()
  await db.insertInto('identity').values({ user_id: user.id, kind: 'phone', subject: phone }).execute()
  return user
}

/** None for somebody who has only ever signed in by another app. */
export async function phoneOf(db: Database, userId: number): Promise<string | null> {
  const row = await db
    .selectFrom('identity')
    .select('subject')
    .where('user_id', '=', userId)
    .where('kind', '=', 'phone')
    .executeTakeFirst()
  return row?.subject ?? null
}

async function unusedMatchCode(db: Database): Promise<string> {
  for (;;) {
    const code = String(randomInt(10_000_000, 100_000_000))
    const taken = await db.selectFrom('user').select('id').where('match_code', '=', code).executeTakeFirst()
    if (!taken) return code
  }
}

/** Signs in: a new token, and the hashes of the sign-ins that it ends. */
export async function startSession(db: Database, keys: ServerKeys, userId: number) {
  const token = randomBytes(32).toString('base64url')
  const ended = await db
    .updateTable('session')
    .set({ ended_at: now() })
    .where('user_id', '=', userId)
    .where('ended_at', 'is', null)
    .returning('token_hash')
    .execute()
  await db
    .insertInto('session')
    .values({ token_hash: keys.hash(token), user_id: userId, started_at: now(), ended_at: null })
    .execute()
  return { token, ended: ended.map((session) => session.token_hash) }
}
