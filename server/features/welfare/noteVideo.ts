import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { CashPoolSettings } from '../../core/settingsFile/cashPoolSettings'

/** No video is shorter: whoever tells of the next one sooner, whatever it pays, hasn't watched it. */
export async function noteVideo(
  change: Change,
  { secondsBetweenTasks }: CashPoolSettings,
  userId: number,
): Promise<void> {
  const last_video_at = Date.now()
  const { numUpdatedRows } = await change
    .updateTable('user')
    .set({ last_video_at })
    .where('id', '=', userId)
    .where('last_video_at', '<=', last_video_at - secondsBetweenTasks * 1000)
    .executeTakeFirst()
  if (numUpdatedRows === 0n) throw new Refusal('操作太快啦，请稍后再试~')
}
