import type { DueWork } from '../../core/everyMinute'
import type { OperatorSettings } from '../../core/settingsFile/SettingsFile'
import { push } from '../notice/push'
import { dailyTasksFor } from './dailyTasks'

const remindedAt = '20:00'

/** Tells in the evening how many tasks are done, while some are open. Who sets a goal later hears of it the next day. */
export const remindOfTasks =
  (settings: () => OperatorSettings): DueWork =>
  async (change, _tell, now) => {
    const [day = '', time = ''] = now.split(' ')
    if (time < remindedAt) return
    const people = await change
      .insertInto('reminded_day')
      .orIgnore()
      .columns(['user_id', 'kind', 'day'])
      .expression(({ selectFrom, val }) =>
        selectFrom('notify_settings').select(['user_id', val('assistant').as('kind'), val(day).as('day')]),
      )
      .returning('user_id')
      .execute()
    for (const { user_id } of people) {
      const tasks = await dailyTasksFor(change, settings(), user_id, day)
      const done = tasks.filter(({ status }) => status > 0).length
      if (done === tasks.length) continue
      await push(change, user_id, 'assistant', {
        title: '小助手',
        text: `今天的任务完成了${done}个，还差${tasks.length - done}个，一起加油吧~`,
        route: '/assistant',
      })
    }
  }
