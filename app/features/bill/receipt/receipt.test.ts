import { beforeEach, expect, test, vi } from 'vitest'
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

test('a receipt that could not be loaded can be loaded again, and shows without a budget', async () => {
  const answer = vi.fn().mockReturnValueOnce({ code: 500 }).mockReturnValue({ total_expense: 5 })
  const calls = answerCalls({ 'GET /api/flows/receipt': answer })
  const page = new DayReceiptViewModel('2026-06-12')
  await page.loadReceipt()
  expect([page.hasFailed.value, page.receipt.valueOrNull, page.mood.value]).toEqual([true, null, defaultImg])
  await page.loadReceipt()
  expect([page.hasFailed.value, page.receipt.value.total_expense, page.mood.value]).toEqual([false, 5, calm])
  expect(calls.map(({ query }) => query)).toEqual([
    { date: '2026-06-12' },
    { date: '2026-06-12' },
    { year: 2026, month: 6 },
  ])
})
