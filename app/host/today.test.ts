import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { host } from './bridge'
import { today } from './today'

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-12-31T23:59') }))
afterEach(() => vi.useRealTimers())

const leave = (isLeaving: boolean) => host.call('fplugin.base/channel', 'lifecycle_detector', isLeaving)
const hours = (count: number) => vi.advanceTimersByTimeAsync(count * 3_600_000)

test('a day turns at midnight, or when somebody comes back on a later one', async () => {
  const days: string[] = []
  const end = today.subscribe(() => days.push(today.getSnapshot()))
  await hours(0.01)
  expect(days).toEqual([])
  await hours(25)
  expect(days).toEqual(['2027-01-01', '2027-01-02'])
  await leave(true)
  await hours(48)
  expect(days).toHaveLength(2)
  await leave(false)
  expect(days.slice(2)).toEqual(['2027-01-04'])
  end()
  await hours(48)
  expect([days.length, vi.getTimerCount()]).toEqual([3, 0])
})
