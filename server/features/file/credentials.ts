import type { Services } from '../../core/Api'
import { StorageRefusal } from './StorageRefusal'

/** Somebody who uploads, by one sign-in. */
export interface Uploader {
  userId: number
  tokenHash: string
}

const validFor = 30 * 60
const now = () => Math.floor(Date.now() / 1000)

const secretKeyOf = (keys: Services['keys'], { userId, tokenHash }: Uploader, token: string) =>
  keys.hash(`upload ${userId} ${token} ${tokenHash}`)

/**
 * What lets somebody upload for a while, and no longer than the sign-in lasts. It is worked out anew each time, so that
 * nothing is kept.
 */
export function credentialsOf(keys: Services['keys'], uploader: Uploader) {
  const start_time = now()
  const expired_time = start_time + validFor
  const token = String(expired_time)
  const secret_key = secretKeyOf(keys, uploader, token)
  return { secret_id: String(uploader.userId), secret_key, token, start_time, expired_time }
}

/** The sign-in that counts, or none: somebody has only one at a time. */
export function openSignIn(db: Services['db'], userId: number): Promise<Uploader | undefined> {
  return db
    .selectFrom('session')
    .select(['user_id as userId', 'token_hash as tokenHash'])
    .where('user_id', '=', userId)
    .where('ended_at', 'is', null)
    .executeTakeFirst()
}

/** Nobody signs in to it any more: only who can has a code. */
export async function isClosed(db: Services['db'], userId: number): Promise<boolean> {
  const user = db.selectFrom('user').select('match_code').where('id', '=', userId)
  return (await user.executeTakeFirstOrThrow()).match_code === null
}

export async function uploaderOf(
  { db, keys }: Pick<Services, 'db' | 'keys'>,
  secretId: string,
  secretKey: string,
  token: string,
): Promise<Uploader> {
  const uploader = await openSignIn(db, Number(secretId))
  // Compared as hashes, which tell nothing by how long it takes.
  if (!uploader || keys.hash(secretKeyOf(keys, uploader, token)) !== keys.hash(secretKey))
    throw new StorageRefusal(403, 'AccessDenied')
  if (Number(token) <= now()) throw new StorageRefusal(400, 'ExpiredToken')
  return uploader
}
