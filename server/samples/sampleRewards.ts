import { addDays, formatDate } from '../../shared/dates'
import type { Change } from '../core/database'
import type { RewardTable, User } from '../core/schema'
import { bookRewards } from '../features/welfare/store'

/** How many days ago, the amount, and what for. Only 30 days show; what is older still counts. */
const records: Record<RewardTable['kind'], [daysAgo: number, amount: number, title: string][]> = {
  cash: [
    [45, 2600, '看视频领现金'],
    [33, -1000, '提现到支付宝'],
    [12, 1205, '看视频领现金'],
    [5, -500, '提现到支付宝'],
    [1, 35, '看视频领现金'],
  ],
  coins: [
    [38, 4000, '看视频得金币'],
    [20, 250, '看视频得金币'],
    [8, -250, '兑换记账贴纸'],
    [2, 1200, '连续三天看完每日视频，额外奖励'],
  ],
  points: [
    [41, 50, '邀请搭子一起记账'],
    [15, 5, '每日签到'],
    [6, -30, '兑换小管家装扮'],
    [0, 10, '完成每日任务'],
  ],
}

export async function addSampleRewards(change: Change, people: User[]): Promise<void> {
  const today = formatDate(new Date())
  for (const [index, { id: user_id }] of people.entries()) {
    const rewards = Object.entries(records).flatMap(([kind, rows]) =>
      rows.map(([daysAgo, amount, title]) => ({
        user_id,
        kind: kind as RewardTable['kind'],
        amount,
        title,
        at: `${addDays(today, -daysAgo - index)} 07:40:00`,
      })),
    )
    await bookRewards(change, rewards)
  }
}
