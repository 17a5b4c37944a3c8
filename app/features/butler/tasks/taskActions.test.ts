import { beforeEach, expect, test, vi } from 'vitest'
import { ButlerTask } from '../../../../shared/records/butler'
import { answerCalls } from '../../../net/testing'
import { ADScenarioEnum } from '../../ad/ADScenarioEnum'
import { showRewardedAd } from '../../ad/showRewardedAd'
import { onButlerTaskClaim, onButlerTaskGo } from './taskActions'

vi.mock('../../ad/showRewardedAd')
const video = vi.mocked(showRewardedAd)
const closeSheet = vi.fn()
const task = ButlerTask.fromJson({ task_id: 3, task_type: 'mood', task_req_type: 'watch' })
const lost = { code: -1, data: null, msg: '' }
const changesOf = (calls: ReturnType<typeof answerCalls>) =>
  calls.filter(({ path }) => path !== '/api/keeper').map(({ method, path }) => `${method} ${path}`)

beforeEach(() => vi.clearAllMocks())

test('a video that was closed early changes nothing; one that the server never heard of counts later', async () => {
  video.mockResolvedValueOnce(0).mockResolvedValueOnce(1)
  let calls = answerCalls({ 'PUT /api/keeper/task/3': lost })
  await onButlerTaskGo(task, ADScenarioEnum.mood, closeSheet)
  expect(changesOf(calls)).toEqual([])
  await onButlerTaskGo(task, ADScenarioEnum.mood, closeSheet)
  calls = answerCalls({ 'PUT /api/keeper/task/3': {} })
  await onButlerTaskGo(task, ADScenarioEnum.mood, closeSheet)
  expect([changesOf(calls), video.mock.calls.length]).toEqual([['PUT /api/keeper/task/3'], 2])
})

test('a video of yesterday that nobody answered for counts for no task of today', async () => {
  vi.setSystemTime('2026-12-05T20:00')
  video.mockResolvedValue(1)
  answerCalls({ 'PUT /api/keeper/task/3': lost })
  await onButlerTaskGo(task, ADScenarioEnum.mood, closeSheet)
  vi.setSystemTime('2026-12-06T08:00')
  await onButlerTaskGo(task, ADScenarioEnum.mood, closeSheet)
  vi.useRealTimers()
  expect(video).toHaveBeenCalledTimes(2)
})

test('the sheet stays open until the reward is paid', async () => {
  answerCalls({ 'GET /api/keeper/task/reward/3': lost })
  await onButlerTaskClaim(task, closeSheet)
  expect(closeSheet).not.toHaveBeenCalled()
  answerCalls({ 'GET /api/keeper/task/reward/3': {} })
  await onButlerTaskClaim(task, closeSheet)
  expect(closeSheet).toHaveBeenCalledOnce()
})
