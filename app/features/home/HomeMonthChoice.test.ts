import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerCalls } from '../../net/testing'
import { HomeMonthChoice } from './HomeMonthChoice'

const load = vi.fn(async () => true)
let newest: unknown
let choice: HomeMonthChoice

beforeEach(async () => {
  vi.useFakeTimers()
  newest = { year: 2026, month: 12 }
  answerCalls({ 'GET /api/flows/latest': () => newest })
  choice = new HomeMonthChoice(load)
  await choice.followNewestBill()
  load.mockClear()
})
afterEach(() => {
  choice.end()
  vi.useRealTimers()
})

test('a start without the network follows the newest bill once the connection is back', async () => {
  newest = { code: 200, msg: '', data: { year: 2026, month: 11 }, isKept: true }
  await choice.followNewestBill()
  expect(choice.month).toBe('2026年11月')
  newest = { year: 2027, month: 1 }
  await vi.advanceTimersByTimeAsync(2000)
  expect([choice.month, load.mock.calls.length]).toEqual(['2027年01月', 2])
})

test('a month that was picked stays when an older answer comes, and makes room for the former one', async () => {
  let answer = (_: unknown) => {}
  newest = new Promise((done) => (answer = done))
  const older = choice.followNewestBill()
  const takeBack = choice.pick('2026年03月')
  answer({ year: 2027, month: 1 })
  await older
  expect(choice.month).toBe('2026年03月')
  takeBack()
  expect([choice.month, choice.isPicked]).toEqual(['2026年12月', false])
  const takeBackLate = choice.pick('2026年04月')
  choice.pick('2026年05月')
  takeBackLate()
  expect([choice.month, load.mock.calls.length]).toEqual(['2026年05月', 0])
})
