import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import { commonStore } from '../../../core/stores'
import { answerCalls } from '../../../net/testing'
import * as animation from '../../../ui/motion/OneShotLottieDialog'
import * as toast from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import * as video from '../../ad/showRewardedAd'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { WithdrawSuccessEvent } from '../events'
import * as rewardDialog from '../RewardReceiveDialog'
import { NewWelfareCenterVM } from './NewWelfareCenterVM'
import { formatDayCountdown } from './PoolCountdown'

/** What the page asked for, and what the person saw. */
let happened: unknown[]
/** By the period that the person is told about. */
let earned: Record<string, number>
let pool: { id: number; countdown: number; total: number } | undefined
let taskAnswer: unknown
let isOffline: boolean
let page: NewWelfareCenterVM

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 4, 10, 12) })
  userStore().saveUserInfoJson({ id: 11 })
  happened = []
  earned = {}
  pool = { id: 5, countdown: 60, total: 300 }
  taskAnswer = {}
  isOffline = false
  const earning = (id: number) => () => {
    happened.push(`ask ${id}`)
    return { amount: earned[id] ?? 0, earning_type: 'cash' }
  }
  answerCalls({
    'GET /api/reward/v2/homepage': () => {
      const data = { cash: 100, ...(pool && { cash_pool: pool }) }
      return isOffline ? { code: 200, data, isKept: true } : data
    },
    ...Object.fromEntries([1, 4, 5].map((id) => [`GET /api/reward/v2/cash/earning/${id}`, earning(id)])),
    'POST /api/reward/v2/task/5': ({ headers }: { headers: Record<string, string> }) => {
      happened.push(headers['X-Request-ID'])
      return taskAnswer
    },
  })
  vi.spyOn(toast, 'showToast').mockImplementation((text) => void happened.push(text))
  vi.spyOn(animation, 'showOneShotLottieDialog').mockImplementation(async (name) => void happened.push(name))
  vi.spyOn(rewardDialog, 'showRewardReceiveDialog').mockImplementation(
    async ({ title, amount }) => void happened.push(title, amount),
  )
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function visit(): Promise<unknown[]> {
  page = new NewWelfareCenterVM('')
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  return happened.splice(0)
}

test('a period that has ended since the last visit is told of, and the next visit asks for the newer one', async () => {
  expect(await visit()).toEqual(['ask 1'])
  expect(await visit()).toEqual([])
  pool = undefined
  earned = { 5: 1234 }
  const payout = ['ask 5', 'redPacket', '第5期瓜分现金成功！\n恭喜获得', 1234]
  expect(await visit()).toEqual(payout)
  expect(page.poolEndsAt.value).toBe(0)
  earned = {}
  expect(await visit()).toEqual(['ask 5'])
  pool = { id: 6, countdown: 60, total: 0 }
  expect(await visit()).toEqual(['ask 5'])
  expect(await visit()).toEqual([])
})

test('a video counts once it was watched to the end, one at a time, and only while a period runs', async () => {
  await visit()
  const play = vi.spyOn(video, 'showRewardedAd')
  const watch = async (result: 0 | 1 | 2) => {
    play.mockClear().mockImplementation(async () => {
      vi.setSystemTime(Date.now() + 5000)
      return result
    })
    await Promise.all([page.watchAdForPoolTask(), page.watchAdForPoolTask()])
    return [play.mock.calls.length, ...happened.splice(0)]
  }
  expect(await watch(0)).toEqual([1])
  expect(await watch(2)).toEqual([1, '视频获取失败'])
  expect(await watch(1)).toEqual([1, expect.any(String), '任务完成+1'])

  taskAnswer = { code: -1 }
  const [, lost] = await watch(1)
  taskAnswer = {}
  await visit()
  expect(await watch(1)).toEqual([0, lost, '任务完成+1'])
  taskAnswer = { code: 400 }
  expect(await watch(1)).toEqual([1, expect.any(String)])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await watch(1)).toEqual([0])
})

test('the pool counts up from what the person saw last; sums roll after a withdrawal', async () => {
  commonStore().saveLastCashPoolId(11, 5)
  commonStore().saveLastCashPoolAmount(11, 200)
  page = new NewWelfareCenterVM('')
  expect(page.poolTotal.value).toBe(200)
  await visit()
  expect([page.poolTotal.value, page.isStill.value]).toEqual([300, true])
  page.onPoolAmountAnimationEnd()
  expect(commonStore().lastCashPoolAmount(11)).toBe(300)

  pool = { id: 5, countdown: 60, total: 400 }
  appEventBus().fireEvent(new WithdrawSuccessEvent())
  await vi.advanceTimersByTimeAsync(0)
  expect([page.poolTotal.value, page.isStill.value]).toEqual([400, false])
})

test('sums that nobody knows are not shown as 0', async () => {
  answerCalls({ 'GET /api/reward/v2/homepage': { code: -1, data: null, msg: '' } })
  await visit()
  expect(page.hasFailed.value).toBe(true)
  answerCalls({ 'GET /api/reward/v2/homepage': { cash: 100 } })
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await vi.advanceTimersByTimeAsync(0)
  expect([page.hasFailed.value, page.home.value.cash]).toEqual([false, 100])
})

test('without the server the last sums show, and what they say of a period waits for it', async () => {
  isOffline = true
  expect(await visit()).toEqual([])
  expect([page.home.value.cash, page.poolTotal.value, page.poolEndsAt.value]).toEqual([100, 300, 0])
  // Nothing but the time tells that it is back.
  isOffline = false
  await vi.advanceTimersByTimeAsync(10_000)
  expect([page.isTimeKnown.value, page.poolEndsAt.value > Date.now()]).toEqual([true, true])
  expect(happened).toEqual(['ask 1'])
})

test.each([
  [0, '0:00:00:00'],
  [90_061, '1:01:01:01'],
])('%i seconds are left: %s', (seconds, text) => expect(formatDayCountdown(seconds)).toBe(text))
