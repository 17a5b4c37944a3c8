import { expect, test, vi } from 'vitest'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import { showRewardedAd } from '../ad/showRewardedAd'
import { showRewardReceiveDialog } from './RewardReceiveDialog'
import { claimWatchTaskReward } from './taskReward'

vi.mock('../ad/showRewardedAd')
vi.mock('./RewardReceiveDialog')
vi.mock('../../ui/motion/OneShotLottieDialog')

test.each(['PUT', 'GET'])('a video whose %s got no answer is paid without another one', async (lost) => {
  const noAnswer = { code: 502 }
  const names = new Set<string | undefined>()
  let isOnline = false
  const answer = (data: object) => (request: HttpRequest) => {
    names.add(request.headers['X-Request-ID'])
    return isOnline || request.method !== lost ? data : noAnswer
  }
  answerCalls({
    'PUT /api/reward/task/1': answer({}),
    'GET /api/reward/task/receive/1': answer({ amount: 500, earning_type: 'coin' }),
  })
  const watch = vi.mocked(showRewardedAd).mockReset().mockResolvedValue(1)
  const told = vi.mocked(showRewardReceiveDialog).mockReset()
  const owner = { rewardFlowBusy: false }
  expect(await claimWatchTaskReward(owner, 1)).toEqual(lost === 'PUT' ? null : { reward: null })
  isOnline = true
  expect(await claimWatchTaskReward(owner, 1)).toMatchObject({ reward: { amount: 500 } })
  expect([watch.mock.calls.length, told.mock.calls.length, names.size]).toEqual([1, 1, 1])

  await claimWatchTaskReward(owner, 1)
  expect([watch.mock.calls.length, names.size, owner.rewardFlowBusy]).toEqual([2, 2, false])
})
