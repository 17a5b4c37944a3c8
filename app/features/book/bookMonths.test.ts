import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { commonStore } from '../../core/stores'
import { followThisMonth } from './bookMonths'
import { takeStartDay } from './events'

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-12-14T12:00') }))
afterEach(() => vi.useRealTimers())

test.each([
  ['as that begins', 15, () => vi.advanceTimersByTimeAsync(24 * 3_600_000)],
  [
    'when months begin earlier from now on',
    20,
    async () => {
      takeStartDay(10)
      await vi.advanceTimersByTimeAsync(0)
    },
  ],
])('the month of today is followed by the next one %s; another one stays', async (_name, startDay, turn) => {
  commonStore().startDay = startDay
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
  await turn()
  expect(shown.map(({ month }) => month)).toEqual([12, 10])
  for (const end of ends) end()
})
