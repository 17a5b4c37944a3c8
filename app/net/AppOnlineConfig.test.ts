import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getOnlineConfig } from '../core/onlineConfig'
import { registerService } from '../core/serviceRegistry'
import { appOnlineConfig, OnlineConfigHostAdapter, UpdateStatus } from './AppOnlineConfig'
import { decideExperiment, readExperimentValue } from './experiments'
import { answerCalls } from './testing'

beforeEach(() => {
  vi.useFakeTimers()
  registerService(OnlineConfigHostAdapter, () => new OnlineConfigHostAdapter())
})
afterEach(() => vi.useRealTimers())

test('parameters are replaced as a whole; without an answer the old ones stay', async () => {
  let answer: unknown = { a: 1, b: 2 }
  const calls = answerCalls({ 'GET /config/get': () => answer })
  const config = appOnlineConfig()
  const both = await Promise.all([config.updateOnlineConfig(), config.updateOnlineConfig()])
  expect([both, calls.length]).toEqual([[UpdateStatus.success, UpdateStatus.success], 1])
  answer = { b: 3 }
  const heard: number[] = []
  const end = config.subscribe(() => heard.push(getOnlineConfig('b', 0)))
  await config.updateOnlineConfig()
  expect([getOnlineConfig('a', 0), heard]).toEqual([0, [3]])
  end()
  answer = { code: 500, data: null, msg: 'away' }
  const refreshed = config.refreshOnlineConfigWithRetry(3)
  await vi.advanceTimersByTimeAsync(2000)
  expect([await refreshed, calls.length, getOnlineConfig('b', 0)]).toEqual([UpdateStatus.incomplete, 5, 3])
})

test('the server decides an experiment once a day, and again for a key it did not name', async () => {
  vi.setSystemTime('2026-12-30T10:00')
  const calls = answerCalls({ 'POST /api/experiments/activate': { result: { way: 'C', steps: [1] } } })
  const way = async (key: string) => readExperimentValue('', await decideExperiment('prompt', key, '11'))
  expect([await way('way'), await way('way'), await way('steps'), calls.length]).toEqual(['C', 'C', null, 1])
  expect(readExperimentValue([0], await decideExperiment('prompt', 'steps', '11'))).toEqual([1])
  expect([await way('other'), calls.length]).toEqual([null, 2])
  vi.setSystemTime('2026-12-31T10:00')
  expect([await way('way'), calls.length]).toEqual(['C', 3])
})
