import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { commonStore } from '../../core/stores'
import { followThisMonth } from './bookMonths'

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-12-14T12:00') }))
afterEach(() => vi.useRealTimers())

test('the month of today is followed by the next one as that begins; another one stays', async () => {
  commonStore().startDay = 15
  const shown = [
    { year: 2026, month: 11 },
    { year: 2026, month: 10 },
  ]
  const ends = shown.map((_, index) =>
    followThisMonth(
      () => shown[index] ?? { year: 0, month: 0 },
      (month) => (shown[index] = month),
    ),
  )
  await vi.advanceTimersByTimeAsync(24 * 3_600_000)
  expect(shown.map(({ month }) => month)).toEqual([12, 10])
  for (const end of ends) end()
})
