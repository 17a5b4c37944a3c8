import { Refusal } from '../../core/Refusal'
import type { CashPoolSettings } from '../../core/settingsFile/cashPoolSettings'

/** No video is shorter: whoever tells of the next one sooner hasn't watched it. */
export function requireTimeToWatch(
  { secondsBetweenTasks }: CashPoolSettings,
  earlierVideos: readonly number[],
): void {
  const now = Date.now()
  if (earlierVideos.some((at) => at > now - secondsBetweenTasks * 1000))
    throw new Refusal('操作太快啦，请稍后再试~')
}
