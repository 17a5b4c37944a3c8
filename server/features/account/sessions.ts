import { randomBytes } from 'node:crypto'
import { sql } from 'kysely'
import { forget } from '../../core/callers'
import type { Change, Database } from '../../core/database'
import type { ServerKeys } from '../../core/keys'
import { now } from '../../core/moments'
import type { IdentityTable, WaitingSessionTable } from '../../core/schema'
import { sessionsKnown } from '../chat/accounts'
import type { CodeOwner } from './store'

interface SignIn {
  userId: number
  kind: IdentityTable['kind']
  deviceId: string
}

const waitingTime = 10 * 60_000

/** Rows: an account may have thousands from before the oldest were forgotten. */
const forgottenAtOnce = 1000
/** Phones by which somebody has signed in last, and accounts that wait to be chosen or confirmed. */
const [devicesKnown, waitingKnown] = [100, 20]

/** Somebody may sign in hundreds of times a second: only the newest are kept. */
const forgetOldest = (
  change: Change,
  table: 'session' | 'known_device' | 'waiting_session',
  userId: number,
  kept: number,
) =>
  sql`delete from ${sql.table(table)} where rowid in (select rowid from ${sql.table(table)} where user_id = ${userId}
    order by rowid desc limit ${forgottenAtOnce} offset ${kept})`.execute(change)

/**
 * A code signs in once more when its call comes again, and accounts of a number wait to be chosen. Both end with the next
 * sign-in elsewhere, with a sign-out and with the account: the phone may have been somebody else's. But whoever uses another
 * app for one of these accounts may have nothing to do with the others.
 */
export async function endOtherWays(db: Database, userId: number, next?: SignIn): Promise<void> {
  const numbers = db
    .selectFrom('identity')
    .select('subject')
    .where('user_id', '=', userId)
    .where('kind', '=', 'phone')
  await db
    .deleteFrom('sms_code')
    .where('phone', 'in', numbers)
    .where('used_by', 'is not', null)
    .$if(next !== undefined, (codes) => codes.where('device_id', '!=', next?.deviceId ?? ''))
    .execute()
  const last = db.selectFrom('user').select('login_kind').where('id', '=', userId)
  const isByNumber = next?.kind === 'phone' || (await last.executeTakeFirst())?.login_kind === 'phone'
  const accounts = db.selectFrom('identity').select('user_id').where('kind', '=', 'phone')
  await db
    .deleteFrom('waiting_session')
    .where(({ eb, or }) =>
      or([
        eb('user_id', '=', userId),
        ...(isByNumber ? [eb('user_id', 'in', accounts.where('subject', 'in', numbers))] : []),
      ]),
    )
    .execute()
}

const newToken = () => randomBytes(32).toString('base64url')

/** Signs in: a new token, and the hashes of the sign-ins that it ends. */
export async function startSession(
  change: Change,
  keys: ServerKeys,
  { userId, kind, deviceId }: SignIn,
  token = newToken(),
) {
  const ended = await change
    .updateTable('session')
    .set({ ended_at: now() })
    .where('user_id', '=', userId)
    .where('ended_at', 'is', null)
    .returning('token_hash')
    .execute()
  forget(userId)
  await endOtherWays(change, userId, { userId, kind, deviceId })
  const session = { token_hash: keys.hash(token), user_id: userId, started_at: now(), ended_at: null }
  await change.insertInto('session').values(session).execute()
  await forgetOldest(change, 'session', userId, sessionsKnown)
  await change.updateTable('user').set({ login_kind: kind }).where('id', '=', userId).execute()
  // By another app nobody shows that the number of the account is theirs: the phone could be anybody's.
  if (deviceId && kind === 'phone') {
    await change.replaceInto('known_device').values({ user_id: userId, device_id: deviceId }).execute()
    await forgetOldest(change, 'known_device', userId, devicesKnown)
  }
  return { token, ended: ended.map((one) => one.token_hash) }
}

/** A token that `confirmSession` makes a full one. Until then the account's other sign-in lasts. */
export async function startWaiting(
  change: Change,
  keys: ServerKeys,
  userId: number,
  waitsFor: WaitingSessionTable['waits_for'],
): Promise<string> {
  const token = newToken()
  const waiting = { token_hash: keys.hash(token), user_id: userId, waits_for: waitsFor }
  await change
    .insertInto('waiting_session')
    .values({ ...waiting, expires_at: Date.now() + waitingTime })
    .execute()
  await forgetOldest(change, 'waiting_session', userId, waitingKnown)
  return token
}

/** None when the token isn't this account's, has waited too long or waits for something else. */
export async function confirmSession(
  change: Change,
  keys: ServerKeys,
  signIn: SignIn,
  waitsFor: WaitingSessionTable['waits_for'],
  token: string,
) {
  const waiting = await change
    .deleteFrom('waiting_session')
    .where('token_hash', '=', keys.hash(token))
    .where('user_id', '=', signIn.userId)
    .where('waits_for', '=', waitsFor)
    .where('expires_at', '>=', Date.now())
    .returning('user_id')
    .executeTakeFirst()
  if (waiting) return startSession(change, keys, signIn, token)
  // Asked again, because the answer got lost or the phone couldn't go on: what this token opened stays open.
  const made = await change
    .selectFrom('session')
    .select('user_id')
    .where('token_hash', '=', keys.hash(token))
    .where('user_id', '=', signIn.userId)
    .where('ended_at', 'is', null)
    .executeTakeFirst()
  return made ? { token, ended: [] } : null
}

export async function endSession(db: Database, tokenHash: string): Promise<void> {
  const ended = await db
    .updateTable('session')
    .set({ ended_at: now() })
    .where('token_hash', '=', tokenHash)
    .where('ended_at', 'is', null)
    .returning('user_id')
    .executeTakeFirst()
  if (!ended) return
  forget(ended.user_id)
  await endOtherWays(db, ended.user_id)
}

export async function isSignedIn(db: Database, tokenHash: string): Promise<boolean> {
  const session = db.selectFrom('session').select('user_id').where('token_hash', '=', tokenHash)
  return (await session.where('ended_at', 'is', null).executeTakeFirst()) !== undefined
}

export async function isKnownDevice(db: Database, userId: number, deviceId: string): Promise<boolean> {
  const row = await db
    .selectFrom('known_device')
    .select('user_id')
    .where('user_id', '=', userId)
    .where('device_id', '=', deviceId)
    .executeTakeFirst()
  return row !== undefined
}

/** Whether somebody has signed in by this number on that phone before. */
export async function isOwnPhone(db: Database, { phone, device_id }: CodeOwner): Promise<boolean> {
  const row = await db
    .selectFrom('known_device')
    .innerJoin('identity', 'identity.user_id', 'known_device.user_id')
    .select('known_device.user_id')
    .where('kind', '=', 'phone')
    .where('subject', '=', phone)
    .where('device_id', '=', device_id)
    .executeTakeFirst()
  return row !== undefined
}
