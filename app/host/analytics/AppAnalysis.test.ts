import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  EventRecorder,
  setUserProperties,
  trackAnalysisEvent,
  trackCmgoEvent,
  trackEvent,
} from '../../core/analytics'
import { onlineConfigBox } from '../../core/onlineConfig'
import { setStoreValue } from '../../core/StoreBox'
import { registerService } from '../../core/serviceRegistry'
import { answerCalls } from '../../net/testing'
import { host } from '../bridge'
import { AnalyticsHostAdapter, appAnalysis } from './AppAnalysis'
import { fetchFrequencyRules } from './frequencyRules'

interface Told {
  ev?: string
  arg: Record<string, unknown>
  user_id: string
}
let told: Told[]
let userId: string

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 30, 10) })
  told = []
  userId = '11'
  const take = (record: Told) => void told.push(record)
  host.provide('mx_base_analysis', {
    'analysis:track': take,
    'analysis:event': take,
    'analysis:userSet': take,
    'analysis:distinctID_get': () => 'this phone',
  })
  registerService(EventRecorder, appAnalysis)
  registerService(
    AnalyticsHostAdapter,
    () =>
      new (class extends AnalyticsHostAdapter {
        userId = () => userId
      })(),
  )
  answerCalls({})
})
afterEach(() => vi.useRealTimers())

const names = async () => {
  await vi.advanceTimersByTimeAsync(0)
  return told.splice(0).map(({ ev }) => ev)
}

async function rule(name: string, text: string, poke_type = 'track'): Promise<void> {
  answerCalls({ 'GET /frequency_rules/fenmo': { list: [{ poke_type, name, rule: text }], timestamp: 5 } })
  await fetchFrequencyRules()
}

test('records are numbered, and each is later than the one before', async () => {
  trackEvent('first', { from: 'home', nothing: null })
  trackEvent('second', { __timestamp__: 5 })
  trackEvent('third')
  await names().then((all) => expect(all).toEqual(['first', 'second', 'third']))
  trackEvent('fourth')
  trackEvent('fifth')
  await vi.advanceTimersByTimeAsync(0)
  const [fourth, fifth] = told.map(({ arg }) => arg)
  expect([fourth?.__seq_id, fifth?.__seq_id]).toEqual([4, 5])
  expect(Number(fifth?.__timestamp__) - Number(fourth?.__timestamp__)).toBe(10)
})

test.each([
  ['without a rule', ''],
  ['with the same rule from the server', 'once_per_day'],
])('an event that counts once a day goes out once a day and person, %s', async (_name, text) => {
  await rule('visit', text)
  const visit = () => trackEvent('visit', {}, { repeatable: false })
  visit()
  visit()
  expect(await names()).toEqual(['visit'])
  userId = '22'
  visit()
  expect(await names()).toEqual(['visit'])
  vi.setSystemTime(new Date(2026, 11, 31, 10))
  visit()
  expect(await names()).toEqual(['visit'])
})

test.each([
  ['once_per_day', 1],
  ['always', 2],
  ['close', 0],
  ['offline', 0],
])('the rule "%s" lets %i of two events through', async (text, count) => {
  await rule('home_ck', text)
  trackEvent('home_ck')
  trackEvent('home_ck')
  expect((await names()).length).toBe(count)
})

test('a property that is refused does not hold up the others', async () => {
  await rule('level', 'close', 'user_set')
  setUserProperties({ level: 1, total: 2 })
  setUserProperties({ level: 1 })
  await vi.advanceTimersByTimeAsync(0)
  expect(told).toEqual([{ arg: { total: 2, __seq_id: 1, __timestamp__: expect.any(Number) }, user_id: '11' }])
})

test('events named by area wait for the switch of the server, and carry no number', async () => {
  trackCmgoEvent('Account.SUC')
  expect(await names()).toEqual([])
  setStoreValue(1, 'intercept_cmgo_event_switch', onlineConfigBox)
  trackCmgoEvent('Account.SUC')
  await vi.advanceTimersByTimeAsync(0)
  expect(told).toEqual([{ ev: 'Account.SUC', arg: { __timestamp__: expect.any(Number) }, user_id: '11' }])
})

test('only the measures of use pass as such; who listens hears of events and properties', async () => {
  const [heard, seen]: [unknown[], unknown[]] = [[], []]
  appAnalysis().listeners.push((name, parameters) => heard.push([name, parameters]))
  appAnalysis().eventStream.listen((record) => seen.push(record))
  for (const name of ['c_logout', 'ta_app_end']) trackAnalysisEvent({ name, parameters: { a: 1 } })
  expect(await names()).toEqual(['ta_app_end'])
  setUserProperties({ level: 1 })
  await vi.advanceTimersByTimeAsync(0)
  expect(heard).toEqual([['ta_app_end', { a: 1 }]])
  expect(seen).toEqual([
    { userId: '11', name: 'ta_app_end', params: { a: 1, __seq_id: 1, __timestamp__: expect.any(Number) } },
    { userId: '11', params: { level: 1, __seq_id: 1, __timestamp__: expect.any(Number) } },
  ])
})
