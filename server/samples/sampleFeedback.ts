import { addDays, formatDate } from '../../shared/dates'
import type { Change } from '../core/database'
import type { User } from '../core/schema'

const timeOf = (daysAgo: number) => `${addDays(formatDate(new Date()), -daysAgo)} 21:10:00`

/** What somebody has told the makers: a fault that is mended by now, and an idea. */
export async function addSampleFeedback(change: Change, { id: user_id }: User): Promise<void> {
  const common = { user_id, attachments: '[]', app_version: '0.1.0', phone: '' }
  const fault = await change
    .insertInto('feedback')
    .values({
      ...common,
      kind: 'bug',
      category: '报表与预算',
      description: '年报表里饼图的字叠在一起了，看不清。',
      happened_at: `${timeOf(21).slice(0, 16)} 左右`,
      is_done: 1,
      created_at: timeOf(21),
    })
    .returning('id')
    .executeTakeFirstOrThrow()
  await change
    .insertInto('feedback_reply')
    .values({
      feedback_id: fault.id,
      text: '已经修好啦，更新到最新版本就能看到，谢谢你告诉我们！',
      is_read: 1,
      created_at: timeOf(18),
    })
    .execute()
  await change
    .insertInto('feedback')
    .values({
      ...common,
      kind: 'feedback',
      category: '',
      description: '希望预算也可以按周设置～',
      happened_at: '',
      created_at: timeOf(4),
    })
    .execute()
}
