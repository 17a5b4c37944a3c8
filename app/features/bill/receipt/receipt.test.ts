import { beforeEach, expect, test, vi } from 'vitest'
import { commonStore } from '../../../core/stores'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { matchDayNumber } from '../../match/matchDayNumber'
import { DayReceiptViewModel } from './DayReceiptViewModel'
import { totalText } from './ReceiptHeader'
import { ReceiptSatusType, receiptMood } from './ReceiptSatusType'

const { crying, smiling, calm, celebrating, defaultImg } = ReceiptSatusType

beforeEach(() => userStore().saveMatchTime('2026-06-01 23:59:00'))

test.each([
  ['2026-06-01', 1],
  ['2026-06-02', 2],
  ['2026-05-20', 1],
  ['2027-06-01', 366],
])('%s is day %i of the partners', (day, number) => {
  expect(matchDayNumber(day)).toBe(number)
})

test('the partners have met on the day that this phone had then, whatever the day of the server', () => {
  userStore().saveMatchInfo({ created_at_timestamp: new Date('2026-06-02T01:59').getTime() / 1000 })
  expect(['2026-06-02', '2026-06-03'].map(matchDayNumber)).toEqual([1, 2])
})

test.each([
  ['2026-06-10', 99999, 300000, celebrating],
  ['2026-06-11', 10000, 300000, calm],
  ['2026-06-11', 10001, 300000, crying],
  ['2026-06-11', 9999, 300000, smiling],
  ['2026-06-11', 10001, 0, calm],
])('on %s, %i cents spent of %i for the month: %s', (day, expense, target, mood) => {
  expect(receiptMood(day, expense, target)).toBe(mood)
})

test('nobody celebrates days without a partner', () => {
  userStore().clearPartnerData()
  expect(receiptMood('2026-06-10', 100, 0)).toBe(calm)
})

test.each([
  [123456, '¥1234.56'],
  [1234567, '¥12346'],
  [-500, '-¥5.00'],
])('%i cents are printed as %s', (cents, text) => {
  expect(totalText(cents)).toBe(text)
})

test('a receipt that could not be loaded comes later, and its day is judged by its month of the book', async () => {
  vi.useFakeTimers()
  commonStore().startDay = 25
  // The partner, who spends most, has no budget.
  const receipt = { total_expense: 90001, self_detail: { amounts: [], expense: 10001 } }
  const calls = answerCalls({
    'GET /api/flows/receipt': vi.fn().mockReturnValueOnce({ code: 500 }).mockReturnValue(receipt),
    'GET /api/targets': { expense_target: 310000, self_target: 310000 },
  })
  const page = new DayReceiptViewModel('2026-06-12')
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  expect([page.loadState.value, page.receipt.valueOrNull, page.mood.value]).toEqual([
    'error',
    null,
    defaultImg,
  ])
  await vi.advanceTimersByTimeAsync(2000)
  expect([page.loadState.value, page.receipt.value.total_expense, page.mood.value]).toEqual([
    'done',
    90001,
    smiling,
  ])
  expect(calls.at(-1)?.query).toEqual({ year: 2026, month: 5 })
  page.disposeViewModel()
  vi.useRealTimers()
})
