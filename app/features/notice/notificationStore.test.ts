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

test('what was read stays read when the server is away, and without anything newer the last answer serves', async () => {
  const answer = (unread: number, more = {}) =>
    answerCalls({
      'GET /api/notifications': { code: 200, data: { user_message: { unread } }, msg: '', ...more },
    })
  answer(2, { isKept: true })
  await loadNotificationSummary()
  expect(unreadNoticeCount().value).toBe(2)
  answer(1)
  await loadNotificationSummary()
  answer(2, { isKept: true })
  expect(await loadNotificationSummary()).toMatchObject({ user_message: { unread: 1 } })
  expect(unreadNoticeCount().value).toBe(1)
})
