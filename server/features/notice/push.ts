import { sql } from 'kysely'
import type { NotifyKind } from '../../../shared/records/notifySettings'
import type { Push } from '../../../shared/records/push'
import { hasAttemptsLeft, recordAttempt } from '../../core/attempts'
import type { Change, Database } from '../../core/database'
import { keepNewest } from './keepNewest'
import { type UnswitchedKind, wantsToHear } from './notifySettings'

/** ms for which a phone that is off may fetch what it has missed */
export const pushKeptFor = 24 * 60 * 60 * 1000
/** For one phone. */
const mostWaiting = 100

type PushKind = NotifyKind | UnswitchedKind

/** Whether somebody's phone may tell more of this now. */
export const hasPushesLeft = (db: Database, userId: number, kind: PushKind): Promise<boolean> =>
  hasAttemptsLeft(db, 'push', `${userId} ${kind}`)

/**
 * The only way to a phone whose app may be closed. Whoever has switched such things off gets none, and the mascot
 * never. It goes out after the commit, unless what it is `about` has gone.
 */
export async function push(
  change: Change,
  userId: number,
  kind: PushKind,
  content: Push,
  about: { bill_id?: number; comment_id?: number; message_id?: number } = {},
): Promise<void> {
  if (!(await wantsToHear(change, userId, kind)) || !(await hasPushesLeft(change, userId, kind))) return
  await recordAttempt(change, 'push', `${userId} ${kind}`)
  await keepNewest(change, 'push', sql`user_id = ${userId}`, mostWaiting)
  await change
    .insertInto('push')
    .values({ user_id: userId, kind, content: JSON.stringify(content), at: Date.now(), ...about })
    .execute()
}

/** Of one's own vaults and tasks, whoever the partner is. */
const ownKinds: NotifyKind[] = ['self_vault_store', 'vault_auto_store', 'check_in_challenge', 'assistant']

/** Of the system, but about the partner or the book of both. */
const placesOfBoth = ['/home?tab=4', '/mine/friendinfo']

/** What waits for somebody whose partner has gone. The words of a reminder may have been meant for nobody else. */
export async function forgetPartner(change: Change, userId: number): Promise<void> {
  await change.deleteFrom('push').where('user_id', '=', userId).where('kind', 'not in', ownKinds).execute()
  await change
    .deleteFrom('notice')
    .where('user_id', '=', userId)
    .where(({ eb, or }) => or([eb('kind', '=', 'message'), eb('route', 'in', placesOfBoth)]))
    .execute()
  await change
    .updateTable('notify_settings')
    .set({ remind_text: '' })
    .where('user_id', '=', userId)
    .where('remind_user_id', 'is not', userId)
    .execute()
}
