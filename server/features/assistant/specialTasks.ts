import type { Database } from '../../core/database'
import type { OperatorSettings } from '../../core/settingsFile/SettingsFile'
import { rewardTasksOf } from '../welfare/taskRoutes'

/** The videos that pay, each with its `AssistantStatus`: it is done once the last one of the day is paid. */
export async function specialTasksFor(db: Database, settings: OperatorSettings, userId: number) {
  const tasks = await rewardTasksOf(db, settings, userId)
  return tasks.map(({ id, title, tag, videosPerDay, reward, current, isCounted, isPaid }, index) => ({
    id,
    type: 'watch',
    title,
    tag,
    sub_title: reward,
    current,
    target: videosPerDay,
    feedback: '奖励到手啦，明天再来~',
    sort: index + 1,
    status: isCounted ? 1 + Number(isPaid) : 0,
  }))
}
