import { formatDate } from '../../../shared/dates'
import type { WelfareTaskModel } from '../../../shared/records/welfare'
import type { Api } from '../../core/Api'
import type { Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { OperatorSettings } from '../../core/settingsFile/SettingsFile'
import { noteVideo } from './noteVideo'
import { bookRewards } from './store'

const videosOf = (db: Database, userId: number, day: string) =>
  db.selectFrom('task_video').selectAll().where('user_id', '=', userId).where('day', '=', day).execute()

/** What pays today, with what somebody has done of it. */
export async function rewardTasksOf(db: Database, { rewardTasks }: OperatorSettings, userId: number) {
  const videos = await videosOf(db, userId, formatDate(new Date()))
  return rewardTasks.map((task) => {
    const watched = videos.filter(({ task_id }) => task_id === task.id)
    const { kind, amount } = task
    return {
      ...task,
      reward: kind === 'cash' ? `+${(amount / 100).toFixed(2)}元` : `+${Math.round(amount / 100)}金币`,
      current: watched.length,
      isCounted: watched.length >= task.videosPerDay,
      isPaid: watched.every(({ is_paid }) => is_paid),
    }
  })
}

export async function rewardTasksFor(
  db: Database,
  settings: OperatorSettings,
  userId: number,
): Promise<WelfareTaskModel[]> {
  const tasks = await rewardTasksOf(db, settings, userId)
  return tasks.map(({ id, title, tag, videosPerDay: target, current, isCounted, reward: sub_title }) => {
    const status = Number(isCounted)
    return { id, type: 'video', title, tag, current, target, status, route: '', sub_title }
  })
}

/** Videos that pay one by one, so many a day. */
export function rewardTaskRoutes(api: Api): void {
  const { settingsFile } = api.services

  function taskOf(id: string) {
    const task = settingsFile.read().rewardTasks.find((one) => one.id === Number(id))
    if (!task) throw new Refusal('任务不存在')
    return task
  }

  api.on('PUT', '/api/reward/task/:id', {}, (call) =>
    api.once(call, async (change) => {
      const { id: task_id, videosPerDay } = taskOf(call.param('id'))
      const [user_id, day] = [call.caller.id, formatDate(new Date())]
      const videos = await videosOf(change, user_id, day)
      const watched = videos.filter((video) => video.task_id === task_id)
      if (watched.length >= videosPerDay) {
        // Its reply got lost, and the reward waits.
        if (watched.some(({ is_paid }) => !is_paid)) return
        throw new Refusal('今天的任务已经完成啦，明天再来吧~')
      }
      await noteVideo(change, settingsFile.read().cashPool, user_id)
      await change.insertInto('task_video').values({ user_id, task_id, day }).execute()
    }),
  )

  api.on('GET', '/api/reward/task/receive/:id', {}, (call) =>
    api.once(call, async (change) => {
      const { id: task_id, title, videosPerDay, kind, amount, tag } = taskOf(call.param('id'))
      const user_id = call.caller.id
      const unpaid = await change
        .selectFrom('task_video')
        .select(['id', 'day'])
        .where(({ and }) => and({ user_id, task_id, is_paid: 0 }))
        .orderBy('id')
        .executeTakeFirst()
      if (!unpaid) throw new Refusal('没有可以领取的奖励')
      await change.updateTable('task_video').set({ is_paid: 1 }).where('id', '=', unpaid.id).execute()
      await bookRewards(change, [{ user_id, kind, amount, title }])
      const videos = await videosOf(change, user_id, unpaid.day)
      const paid = videos.filter((video) => video.task_id === task_id && video.is_paid)
      const earning_type = kind === 'cash' ? 'cash' : 'coin'
      return { amount, earning_type, tag, is_finished: paid.length >= videosPerDay }
    }),
  )
}
