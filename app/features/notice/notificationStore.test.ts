import { expect, test } from 'vitest'
import { answerCalls } from '../../net/testing'
import {
  forgetNotices,
  loadNotificationSummary,
  notificationStore,
  unreadNoticeCount,
} from './notificationStore'

test('all groups count, the newest answer holds, and nothing outlives its book', async () => {
  const answers: ((data: object) => void)[] = []
  answerCalls({ 'GET /api/notifications': () => new Promise((answer) => answers.push(answer)) })
  const loads = [loadNotificationSummary(), loadNotificationSummary()]
  await expect.poll(() => answers.length).toBe(2)
  answers[1]?.({ user_message: { unread: 1, notifications: [{ id: 5 }] }, system_message: { unread: 3 } })
  await loads[1]
  answers[0]?.({ user_message: { unread: 9 } })
  await loads[0]
  expect([unreadNoticeCount().value, notificationStore().length]).toEqual([4, 1])
  forgetNotices()
  expect([unreadNoticeCount().value, notificationStore().length]).toEqual([0, 0])
})
