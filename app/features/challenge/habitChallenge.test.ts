import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HabitChallengeModel } from '../../../shared/records/challenge'
import { completer } from '../../core/completer'
import * as router from '../../core/router'
import { lifecycleChannelName } from '../../host/AppLifecycleTracker'
import { host } from '../../host/bridge'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import * as toast from '../../ui/toast'
import * as video from '../ad/showRewardedAd'
import { HabitChallengeViewModel } from './HabitChallengeViewModel'

const path = '/api/user/member/challenge'
const noAnswer = { code: 502 }

/** What the person saw, and what was sent. */
let happened: unknown[]
/** The calls that get no answer. */
let lost: string[]
let statuses: number[]
let page: HabitChallengeViewModel

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 4, 14, 12) })
  happened = []
  lost = []
  const answer = (what: string) => (request: HttpRequest) => {
    happened.push(what)
    if (lost.includes(what)) return noAnswer
    const { numbers = [] } = (request.body ?? {}) as { numbers?: number[] }
    for (const number of numbers) statuses[number - 1] = 2
    return {}
  }
  answerCalls({
    [`GET ${path}/yearly`]: () => ({
      id: 7,
      current_number: 5,
      total_days: 365,
      start_date: '2026-05-10',
      end_date: '2027-05-09',
      check_in_records: statuses.map((status) => ({ status })),
    }),
    [`POST ${path}/receive`]: answer('receive'),
    [`PUT ${path}/7/video/3`]: answer('video'),
    [`PUT ${path}/7/number/3`]: answer('number'),
  })
  vi.spyOn(toast, 'showToast').mockImplementation((text) => void happened.push(text))
  host.provide('push/channel', { 'push:switch_state': () => true })
  host.provide(lifecycleChannelName, { watch() {}, current: () => 'resumed' })
  vi.spyOn(router, 'isPageRouteCurrent').mockReturnValue(true)
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function visit(...given: number[]): Promise<void> {
  statuses = given
  page = new HabitChallengeViewModel()
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(3000)
}
const shown = () => page.challenge.value.check_in_records.map(({ status }) => status.name)

test('what is done is collected by one call, and an open day stays open', async () => {
  await visit(1, 0, 1, 2, 1, 0)
  expect(happened).toEqual(['receive', '签到成功'])
  expect(shown()).toEqual(['received', 'uncompleted', 'received', 'received', 'received', 'uncompleted'])
})

test('a day that the server could not collect stays as it was until the next load', async () => {
  lost = ['receive']
  await visit(2, 2, 2, 2, 1)
  expect([happened, shown().at(-1)]).toEqual([['receive'], 'completed'])
  lost = []
  await page.loadHabitChallenge()
  await vi.advanceTimersByTimeAsync(3000)
  expect([happened, shown().at(-1)]).toEqual([['receive', 'receive', '签到成功'], 'received'])
})

test('a make-up that was lost on the way is told again without another video', async () => {
  await visit(2, 2, 0, 2, 0)
  const watch = vi.spyOn(video, 'showRewardedAd').mockResolvedValue(0)
  const staysOpen = async (...lostNow: string[]) => {
    lost = lostNow
    happened = []
    const isOpen = await page.confirmMakeUpCheckIn(3, true)
    return [isOpen, ...happened]
  }
  expect(await staysOpen()).toEqual([true])
  watch.mockResolvedValue(2)
  expect(await staysOpen()).toEqual([true, '视频获取失败'])
  watch.mockResolvedValue(1)
  expect(await staysOpen('video')).toEqual([true, 'video'])
  expect(await staysOpen('number')).toEqual([true, 'video', 'number'])
  expect(await staysOpen()).toEqual([false, 'number', '补签成功'])
  expect(watch).toHaveBeenCalledTimes(3)
})

test('while a video plays no button of the dialog does anything', async () => {
  await visit(2, 2, 0, 2, 0)
  const playing = completer<video.RewardResultCode>()
  vi.spyOn(video, 'showRewardedAd').mockReturnValue(playing.promise)
  const first = page.confirmMakeUpCheckIn(3, true)
  for (const isConfirmed of [true, false]) expect(await page.confirmMakeUpCheckIn(3, isConfirmed)).toBe(true)
  expect(happened).toEqual(Array(2).fill('正在观看视频中，点击按钮无效'))
  playing.complete(0)
  expect(await first).toBe(true)
  expect(await page.confirmMakeUpCheckIn(3, false)).toBe(false)
})

test.each([
  // days done, whether they are collected, today's number: progress and state
  [0, true, 5, '0%', 'running'],
  [1, true, 5, '1%', 'running'],
  [182, true, 200, '50%', 'running'],
  [364, true, 365, '99%', 'running'],
  [365, false, 365, '100%', 'running'],
  [365, true, 365, '100%', 'running succeeded'],
  [364, true, 366, '99%', 'failed'],
  [365, false, 366, '100%', ''],
  [365, true, 366, '100%', 'succeeded'],
])(
  '%i days (all collected: %s) show on day %i %s, %s',
  (check_in_times, isCollected, current_number, progress, state) => {
    page = new HabitChallengeViewModel()
    const status = (index: number) => (index >= check_in_times ? 0 : isCollected ? 2 : 1)
    const check_in_records = Array.from({ length: 365 }, (_, index) => ({ status: status(index) }))
    page.challenge.value = HabitChallengeModel.fromJson({
      check_in_times,
      current_number,
      check_in_records,
      total_days: 365,
    })
    const states = {
      running: page.isChallengeRunning,
      succeeded: page.isChallengeSucceeded,
      failed: page.isChallengeFailed,
    }
    const names = Object.entries(states).flatMap(([name, holds]) => (holds ? name : []))
    expect([page.challengeProgressText, names.join(' ')]).toEqual([progress, state])
  },
)
