import type { DueWork } from '../../core/everyMinute'
import type { OperatorSettings } from '../../core/settingsFile/SettingsFile'
import { push } from '../notice/push'
import { markReminded, remindedOn } from '../notice/remindedDays'
import { dailyTasksFor } from './dailyTasks'

const remindedAt = '20:00'

/** Tells in the evening how many tasks are done, while some are open. Who sets a goal later hears of it the next day. */
export const remindOfTasks =
  (settings: () => OperatorSettings): DueWork =>
  async ({ db, now, one }) => {
    const [day = '', time = ''] = now.split(' ')
    if (time < remindedAt) return
    const people = db
      .selectFrom('notify_settings')
      .select('user_id')
      .where('user_id', 'not in', remindedOn(db, 'assistant', day))
    for (const { user_id } of await people.execute())
      await one(`user ${user_id}`, async (change) => {
        if (!(await markReminded(change, { user_id, kind: 'assistant', day }))) return
        const tasks = await dailyTasksFor(change, settings(), user_id, day)
        const done = tasks.filter(({ status }) => status > 0).length
        if (done === tasks.length) return
        await push(change, user_id, 'assistant', {
          title: '小助手',
          text: `今天的任务完成了${done}个，还差${tasks.length - done}个，一起加油吧~`,
          route: '/assistant',
        })
      })
  }
