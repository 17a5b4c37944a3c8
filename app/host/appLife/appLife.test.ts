import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type AnalysisEvent, EventRecorder } from '../../core/analytics'
import { onlineConfigBox } from '../../core/onlineConfig'
import { getStoreValue, StoreBox, setStoreValue, storedKeys } from '../../core/StoreBox'
import { registerService } from '../../core/serviceRegistry'
import { answerCalls } from '../../net/testing'
import { host } from '../bridge'
import { appLifeAnalysisFor } from './appLifeAnalysisFor'

const records = new StoreBox('app.life')
const trackEvent = vi.fn()
const setUserProperties = vi.fn()
const held: { name: string }[] = []

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 })
  vi.clearAllMocks()
  held.length = 0
  const locks = { request: (name: string) => held.push({ name }), query: async () => ({ held: [...held] }) }
  vi.stubGlobal('navigator', { locks })
  host.provide('fplugin.base/channel', { initOK() {}, app_use_duration: () => 777.7 })
  const trackAnalysisEvent = ({ name, parameters }: AnalysisEvent) => trackEvent(name, parameters)
  registerService(EventRecorder, () => ({
    trackEvent,
    setUserProperties,
    trackAnalysisEvent,
    trackCmgoEvent: vi.fn(),
  }))
  answerCalls({})
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const signal = (isInBackground: boolean) =>
  host.call('fplugin.base/channel', 'lifecycle_detector', isInBackground)
const start = () => appLifeAnalysisFor().start(async () => {})
const events = () => trackEvent.mock.calls.splice(0).map(([name, parameters]) => [name, parameters])

test('12.3 seconds in front are reported when the app is left', async () => {
  await start()
  await signal(false)
  await vi.advanceTimersByTimeAsync(12_300)
  expect(storedKeys(records).map((key) => JSON.parse(getStoreValue('', key, records)))).toEqual([
    { created: expect.stringMatching(/^1970-01-01 \d\d:16:40\.000$/), duration: 10_000 },
  ])
  expect(appLifeAnalysisFor(208)).toMatchObject({ recordDuration: 10_000, currentUseDuration: 12_300 })
  await signal(true)
  await signal(true)
  await signal(false)
  expect(events()).toEqual([
    ['ta_app_start', { resume_from_background: false }],
    ['ta_app_end', { __timestamp__: 1_012_300, version: 208, duration_ms: 12_300 }],
    ['ta_app_start', { resume_from_background: true }],
  ])
})

test('the next start reports what a killed run has left, and not the run of another tab', async () => {
  setStoreValue({ created: 5000, duration: 10_000 }, 'fenmo_killed', records)
  setStoreValue({ created: 6000, duration: 5000 }, 'fenmo_open', records)
  setStoreValue('{"created":', 'fenmo_damaged', records)
  held.push({ name: 'fenmo_open' })
  await start()
  expect(events()).toEqual([
    ['ta_app_end', { __timestamp__: 15_000, version: 208, duration_ms: 10_000 }],
    ['c_app_end_error', expect.objectContaining({ from: '缓存' })],
    ['ta_app_end', { duration_ms: 777, version: 207 }],
  ])
  expect(storedKeys(records)).toEqual(['fenmo_open'])
})

test('the server may choose to believe the measure of the phone', async () => {
  setStoreValue(207, 'p_base_version', onlineConfigBox)
  await start()
  await signal(false)
  await signal(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(events()[1]).toEqual(['ta_app_end', { duration_ms: 777, version: 207 }])
})
