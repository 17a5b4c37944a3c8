import { randomBytes } from 'node:crypto'
import { sql } from 'kysely'
import type { ChatRefusal } from '../../../shared/records/chat'
import type { Services } from '../../core/Api'
import type { Database } from '../../core/database'
import type { ServerKeys } from '../../core/keys'
import type { User } from '../../core/schema'

/** The last sign-ins of somebody; a phone that was signed out before hears less of why. */
export const sessionsKnown = 20

export interface ChatSignIn {
  user: User
  /** Of the sign-in to the app, with which that to the chat ends. */
  tokenHash: string
}

/** Belongs to one sign-in. It is worked out anew each time, so that nothing but hashes is kept. */
export const chatTokenOf = (keys: ServerKeys, tokenHash: string) => keys.hash(`chat ${tokenHash}`)

/** Somebody's name in the chat. Once given it stays. */
export async function openChatAccount(db: Database, user: User): Promise<string> {
  if (user.im_name) return user.im_name
  const im_name = `u_${randomBytes(8).toString('hex')}`
  // Two windows may ask at once.
  const kept = await db
    .updateTable('user')
    .set(({ fn, val }) => ({ im_name: fn.coalesce('im_name', val(im_name)) }))
    .where('id', '=', user.id)
    .returning('im_name')
    .executeTakeFirst()
  return kept?.im_name ?? im_name
}

/** Who is signed in by "name:token", or why nobody is. */
export async function chatSignInOf(
  { db, keys }: Pick<Services, 'db' | 'keys'>,
  credential: string,
): Promise<ChatSignIn | ChatRefusal> {
  // Whoever comes with ever other ones would count as many.
  const [, name = '', token = ''] = /^([^:]*):([^:]*)$/.exec(credential) ?? []
  const sessions = await db
    .selectFrom('user')
    .innerJoin('session', 'session.user_id', 'user.id')
    .selectAll('user')
    .select(['token_hash', 'ended_at'])
    .where('im_name', '=', name)
    .orderBy(sql`session.rowid`, 'desc')
    .limit(sessionsKnown)
    .execute()
  // Compared as hashes, which tell nothing by how long it takes.
  const found = sessions.find(
    ({ token_hash }) => keys.hash(chatTokenOf(keys, token_hash)) === keys.hash(token),
  )
  if (!found) return 'signedOut'
  const { token_hash: tokenHash, ended_at, ...user } = found
  if (ended_at === null) return { user, tokenHash }
  return sessions.some((session) => session.ended_at === null) ? 'kicked' : 'signedOut'
}
