import { randomInt } from 'node:crypto'
import { type Selectable, sql } from 'kysely'
import { countAttempt } from '../../core/attempts'
import type { Change, Database } from '../../core/database'
import type { ServerKeys } from '../../core/keys'
import { now } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import type { IdentityTable as Identity, SmsCodeTable, User } from '../../core/schema'
import { addFirstCategories } from '../category/store'

const codeLife = 5 * 60_000
const triesPerCode = 5

/** Whose code it is: what somebody else asks for the same number, or guesses, doesn't touch it. */
export type CodeOwner = Pick<Selectable<SmsCodeTable>, 'purpose' | 'phone' | 'device_id'>

/** A new code for a number. Only the newest one counts. */
export async function createSmsCode(db: Database, keys: ServerKeys, owner: CodeOwner): Promise<string> {
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  await db
    .deleteFrom('sms_code')
    .where(({ and }) => and(owner))
    .execute()
  const code_hash = keys.hash(`${owner.phone} ${code}`)
  await db
    .insertInto('sms_code')
    .values({ ...owner, code_hash, expires_at: Date.now() + codeLife, tries_left: triesPerCode })
    .execute()
  return code
}

/** With what waits for a choice or a confirmation that never comes. */
export async function forgetOldCodes(db: Database): Promise<void> {
  for (const table of ['sms_code', 'waiting_session'] as const)
    await db.deleteFrom(table).where('expires_at', '<', Date.now()).execute()
}

/** The id of the right code, once; it is used up then. */
export async function takeSmsCode(
  db: Database,
  keys: ServerKeys,
  owner: CodeOwner,
  code: string,
  requestId: string,
): Promise<number | null> {
  // The try is used up before the code is looked at: guesses that come at once don't share one.
  const stored = await db
    .updateTable('sms_code')
    .set(({ eb }) => ({ tries_left: eb('tries_left', '-', 1) }))
    .where(({ and }) => and(owner))
    .where('expires_at', '>=', Date.now())
    .where('tries_left', '>', 0)
    .returning(['id', 'code_hash'])
    .executeTakeFirst()
  if (stored?.code_hash !== keys.hash(`${owner.phone} ${code}`)) return null
  const used = await db
    .updateTable('sms_code')
    .set({ used_by: requestId })
    .where('id', '=', stored.id)
    .where(({ eb, or }) => or([eb('used_by', 'is', null), eb('used_by', '=', requestId)]))
    .returning('id')
    .executeTakeFirst()
  return used?.id ?? null
}

/** Who signs in so: first come those that have done so on this device, and of these and of all others the last ones. */
export function usersOf(
  db: Database,
  kind: Identity['kind'],
  subject: string,
  deviceId = '',
): Promise<User[]> {
  return (
    db
      .selectFrom('identity')
      .innerJoin('user', 'user.id', 'identity.user_id')
      .selectAll('user')
      .where('kind', '=', kind)
      .where('subject', '=', subject)
      .orderBy(
        sql`(select rowid from known_device where user_id = ${sql.ref('user.id')} and device_id = ${deviceId})`,
        'desc',
      )
      // Of somebody who has signed in a hundred thousand times only the last one is looked at.
      .orderBy(
        sql`(select rowid from session where user_id = ${sql.ref('user.id')} order by rowid desc limit 1)`,
        'desc',
      )
      .orderBy('user.id')
      .execute()
  )
}

export async function userOfPhone(db: Database, phone: string): Promise<User | undefined> {
  const [user] = await usersOf(db, 'phone', phone)
  return user
}

/** As somebody types a number: also with +86 before it, and with spaces. */
export const userOfNumber = (db: Database, number: string) =>
  userOfPhone(db, `+86${number.replace(/^\+86|[\s-]/g, '')}`)

export async function findOrCreateUser(db: Change, phone: string): Promise<User> {
  const nickname = `啾友${phone.slice(-4)}`
  return (await userOfPhone(db, phone)) ?? createUser(db, { kind: 'phone', subject: phone, nickname })
}

export async function createUser(
  db: Change,
  { kind, subject, nickname }: Omit<Identity, 'user_id'> & { nickname: string },
): Promise<User> {
  await countAttempt(db, 'sign-up', `${kind} ${subject}`, new Refusal('今天注册太多次啦，请明天再来~'))
  const user = await db
    .insertInto('user')
    .values({ nickname, match_code: await unusedMatchCode(db), registered_at: now() })
    .returningAll()
    .executeTakeFirstOrThrow()
  await db.insertInto('identity').values({ user_id: user.id, kind, subject }).execute()
  await db.insertInto('notify_settings').values({ user_id: user.id }).execute()
  await addFirstCategories(db, user.id)
  return user
}

/** Whoever signs in by it gets a token for each. */
const mostAccounts = 20

/** In place of an earlier one. Other accounts may have the same number. */
export async function setPhone(db: Database, userId: number, phone: string): Promise<void> {
  const others = db
    .selectFrom('identity')
    .where('kind', '=', 'phone')
    .where('subject', '=', phone)
    .where('user_id', '<>', userId)
  const { count } = await others
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .executeTakeFirstOrThrow()
  if (count >= mostAccounts) throw new Refusal('这个手机号绑定的账号太多了，请换一个手机号')
  // Phones that have signed in by the earlier number say nothing about this one, and whoever has it now goes on nowhere.
  if ((await phoneOf(db, userId)) !== phone)
    for (const table of ['known_device', 'waiting_session'] as const)
      await db.deleteFrom(table).where('user_id', '=', userId).execute()
  await db
    .insertInto('identity')
    .values({ user_id: userId, kind: 'phone', subject: phone })
    .onConflict((conflict) => conflict.columns(['user_id', 'kind']).doUpdateSet({ subject: phone }))
    .execute()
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

/**
 * The same also after somebody has closed the account and signed up again. A number that others have too, such as its
 * former owner, names nobody.
 */
export async function lastingNameOf(db: Database, userId: number): Promise<string> {
  const identity = await db
    .selectFrom('identity')
    .select(['kind', 'subject'])
    .where('user_id', '=', userId)
    .where(({ exists, not, selectFrom }) =>
      not(
        exists(
          selectFrom('identity as other')
            .select('other.user_id')
            .whereRef('other.kind', '=', 'identity.kind')
            .whereRef('other.subject', '=', 'identity.subject')
            .where('other.user_id', '!=', userId),
        ),
      ),
    )
    .orderBy('kind')
    .limit(1)
    .executeTakeFirst()
  return identity ? `${identity.kind} ${identity.subject}` : String(userId)
}

/** Whoever knew the old one can't match by it any more. */
export async function renewMatchCode(db: Database, userId: number): Promise<void> {
  const match_code = await unusedMatchCode(db)
  await db.updateTable('user').set({ match_code }).where('id', '=', userId).execute()
}

async function unusedMatchCode(db: Database): Promise<string> {
  for (;;) {
    const code = String(randomInt(10_000_000, 100_000_000))
    const taken = await db.selectFrom('user').select('id').where('match_code', '=', code).executeTakeFirst()
    if (!taken) return code
  }
}
