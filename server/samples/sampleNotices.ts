import { addDays, formatDate } from '../../shared/dates'
import type { Change } from '../core/database'
import { now } from '../core/moments'
import type { User } from '../core/schema'

const timeOf = (daysAgo: number) => `${addDays(formatDate(new Date()), -daysAgo)} 19:30:00`
/** The emoji that this notice is about was withdrawn. */
const goneReaction = 1_000_000

/** Somebody's message centre: something read and something new in each of its tabs. */
export async function addSampleNotices(
  change: Change,
  user_id: number,
  partner: User,
  { billId, comment }: { billId: number; comment: string },
): Promise<void> {
  const messages = [
    { content: `${partner.nickname}评论了账单：又喝奶茶啦`, is_read: 1, at: timeOf(3) },
    { content: `${partner.nickname}给账单回了一个😍`, reaction_id: goneReaction, at: timeOf(1) },
    { content: `${partner.nickname}评论了账单：${comment}`, at: now() },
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
      content: `${partner.nickname}把每月起始日改成了1日，账单、预算和报表都从这一天开始计算。`,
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
      .values({ ...row, user_id })
      .execute()
}

/** Ben's is in a week, so that Anna's phone can tell. */
export async function setSampleBirthdays(change: Change, anna: User, ben: User): Promise<void> {
  for (const [{ id }, year, days] of [
    [anna, 2000, 160],
    [ben, 1996, 7],
  ] as const) {
    const birthday = `${year}${addDays(formatDate(new Date()), days).slice(4)}`
    await change.updateTable('user').set({ birthday }).where('id', '=', id).execute()
  }
}
