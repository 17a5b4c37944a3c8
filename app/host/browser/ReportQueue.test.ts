import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setBuildSettings } from '../../core/manifest'
import { StoreBox, setStoreValue } from '../../core/StoreBox'
import { forgetSingles } from '../../core/single'
import { appConfigBox } from '../../core/stores'
import { reportQueue } from './ReportQueue'

let isServerThere: boolean
let taken: { address: string; contents: unknown[] }[]

beforeEach(() => {
  vi.useFakeTimers()
  isServerThere = true
  taken = []
  vi.stubGlobal('fetch', async (address: string, { body }: { body: string }) => {
    if (!isServerThere) throw new Error('refused')
    const contents = JSON.parse(body).records.map((record: { content: unknown }) => record.content)
    taken.push({ address: new URL(address).pathname, contents })
    return Response.json({ code: 200 })
  })
  setStoreValue(true, 'privacy_agree', appConfigBox())
  setBuildSettings({ origin: 'http://pocket.test', debug: true })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('reports wait through a reload for the server, and then go out once, in order and without secrets', async () => {
  isServerThere = false
  reportQueue().add('track', { ev: 'first' })
  reportQueue().add('crash', { message: 'Bearer abc' })
  reportQueue().add('track', { ev: 'second' })
  setStoreValue('{"kind":', '0 damaged', new StoreBox('host.reports'))
  await vi.advanceTimersByTimeAsync(10_000)
  forgetSingles()
  isServerThere = true
  reportQueue().sendSoon()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(taken).toEqual([
    { address: '/api/v2/poke/events', contents: [{ ev: 'first' }, { ev: 'second' }] },
    { address: '/mxops/api/apm/ingest/bulk', contents: [{ message: 'Bearer ***' }] },
  ])
})

test('nothing leaves the phone before the privacy consent', async () => {
  setStoreValue(false, 'privacy_agree', appConfigBox())
  reportQueue().add('error', { message: 'early' })
  await vi.advanceTimersByTimeAsync(5000)
  expect(taken).toEqual([])
  setStoreValue(true, 'privacy_agree', appConfigBox())
  await vi.advanceTimersByTimeAsync(5000)
  expect(taken).toHaveLength(1)
})

test('the oldest go when too many wait', async () => {
  isServerThere = false
  for (let number = 1; number <= 2010; number += 1) reportQueue().add('track', { number })
  await vi.advanceTimersByTimeAsync(1000)
  isServerThere = true
  await vi.advanceTimersByTimeAsync(10_000)
  expect([taken[0]?.contents[0], taken.flatMap(({ contents }) => contents).length]).toEqual([
    { number: 11 },
    2000,
  ])
})

test('the oldest go when the storage is full', async () => {
  isServerThere = false
  for (let number = 1; number <= 4; number += 1) reportQueue().add('track', { number })
  vi.spyOn(localStorage, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  reportQueue().add('track', { number: 5 })
  isServerThere = true
  await vi.advanceTimersByTimeAsync(10_000)
  expect(taken.flatMap(({ contents }) => contents)).toEqual([{ number: 3 }, { number: 4 }, { number: 5 }])
})
