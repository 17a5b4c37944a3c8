import { addDays, formatDate } from '../../shared/dates'
import type { Change } from '../core/database'
import { now } from '../core/moments'
import type { User } from '../core/schema'

const timeOf = (daysAgo: number) => `${addDays(formatDate(new Date()), -daysAgo)} 19:30:00`
/** The emoji that this notice is about was withdrawn. */
const goneReaction = 1_000_000

/** Anna's message centre: something read and something new in each of its tabs. */
export async function addSampleNotices(change: Change, billId: number, anna: User, ben: User): Promise<void> {
  const messages = [
    { content: `${ben.nickname}评论了账单：又喝奶茶啦`, is_read: 1, at: timeOf(3) },
    { content: `${ben.nickname}给账单回了一个😍`, reaction_id: goneReaction, at: timeOf(1) },
    { content: `${ben.nickname}评论了账单：明天换我去买！`, at: now() },
  ]
  const others = [
    {
      kind: 'system',
      title: '欢迎来到啾朵口袋',
      content: '两个人的账，一起记。',
      is_read: 1,
      at: timeOf(30),
    },
    {
      kind: 'system',
      title: '每月起始日有变化',
      content: `${ben.nickname}把每月起始日改成了1日，账单、预算和报表都从这一天开始计算。`,
      route: '/home?tab=4',
      at: timeOf(2),
    },
    {
      kind: 'campaign',
      title: '每月的账单自动记',
      image: '/icons/banner/scheduled.svg',
      route: '/timer_bill',
      is_read: 1,
      at: timeOf(9),
    },
    {
      kind: 'campaign',
      title: '给这个月定个预算',
      image: '/icons/banner/budget.svg',
      route: '/bill/month_budget',
      at: timeOf(1),
    },
  ] as const
  const rows = [...messages.map((message) => ({ ...message, bill_id: billId })), ...others]
  for (const row of rows)
    await change
      .insertInto('notice')
      .values({ ...row, user_id: anna.id })
      .execute()
}

/** In a week, so that Anna's phone can tell. */
export async function setSampleBirthday(change: Change, ben: User): Promise<void> {
  const birthday = `1996${addDays(formatDate(new Date()), 7).slice(4)}`
  await change.updateTable('user').set({ birthday }).where('id', '=', ben.id).execute()
}
