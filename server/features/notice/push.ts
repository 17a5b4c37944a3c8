import type { NotifyKind } from '../../../shared/records/notifySettings'
import type { Push } from '../../../shared/records/push'
import type { Change } from '../../core/database'
import { type UnswitchedKind, wantsToHear } from './notifySettings'

/** ms for which a phone that is off may fetch what it has missed */
export const pushKeptFor = 24 * 60 * 60 * 1000

/**
 * The only way to a phone whose app may be closed. Whoever has switched such things off gets none, and the mascot
 * never. It goes out after the commit.
 */
export async function push(
  change: Change,
  userId: number,
  kind: NotifyKind | UnswitchedKind,
  content: Push,
): Promise<void> {
  if (!(await wantsToHear(change, userId, kind))) return
  const at = Date.now()
  await change
    .deleteFrom('push')
    .where('at', '<', at - pushKeptFor)
    .execute()
  await change
    .insertInto('push')
    .values({ user_id: userId, content: JSON.stringify(content), at })
    .execute()
}
