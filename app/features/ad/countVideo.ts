import { generateCompactUuid } from '../../../shared/records/message'
import { pause } from '../../core/pause'
import { getStoreValue, removeStoreValue, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { commonStore } from '../../core/stores'
import type { ApiResponse } from '../../net/ApiResponse'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'

/** ms. No video is shorter: the server counts none that it hears of sooner after another. */
const shortestVideo = 3000
const lastCounted = single(() => ({ at: 0 }))

/**
 * Plays a video and has the server count it. When nobody answered for the last one that was watched, that one counts
 * first, without another. Nothing when none was watched to its end.
 *
 * @param name of the video on this phone, until the server has answered for it
 * @param count tells the server of it, each time with the same request id
 */
export async function countVideo<Reply extends Pick<ApiResponse<unknown>, 'isAnswered'>>(
  name: string,
  watch: () => Promise<boolean>,
  count: (requestId: string) => Promise<Reply>,
): Promise<Reply | null> {
  const box = commonStore()
  const waiting = getStoreValue('', name, box)
  // Earlier versions of the app have kept some without an id.
  const isMarked = getStoreValue(false, name, box)
  if (!waiting && !isMarked && !(await watch())) return null
  const requestId = waiting || generateCompactUuid()
  setStoreValue(requestId, name, box)
  // What was watched earlier may come right after another one.
  const rest = lastCounted().at + shortestVideo - Date.now()
  if ((waiting || isMarked) && rest > 0) await runWithDelayedLoading(briefWait, () => pause(rest))
  const reply = await count(requestId)
  if (!reply.isAnswered) return reply
  removeStoreValue(name, box)
  lastCounted().at = Date.now()
  return reply
}
