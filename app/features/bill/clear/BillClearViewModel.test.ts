import { beforeEach, expect, test, vi } from 'vitest'
import { BillAmountUserType } from '../../../../shared/records/billChoices'
import { answerCalls } from '../../../net/testing'
import { dismissOverlay, isOverlayShowing } from '../../../ui/overlay'
import { userStore } from '../../account/UserStore'
import { BillClearViewModel } from './BillClearViewModel'

const { self, other, common, all } = BillAmountUserType
const path = 'DELETE /api/flows/batch'
const noAnswer = { code: -1, data: null, msg: '' }

beforeEach(() => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  userStore().saveMatchInfo({ id: 7 })
})

/** Its month is chosen already. */
function aPage(): BillClearViewModel {
  const page = new BillClearViewModel()
  page.startDate.value = new Date(2026, 11, 1)
  page.endDate.value = new Date(2026, 11, 31)
  return page
}

async function clear(page: BillClearViewModel): Promise<void> {
  void page.clearBillsInRange()
  await vi.advanceTimersByTimeAsync(0)
  dismissOverlay('CustomMessageDialog', true)
  await vi.advanceTimersByTimeAsync(600)
}

test.each([
  [self, 11],
  [other, 22],
  [common, -1],
  [all, null],
])('%s names %s, and always the book that the page was opened in', async (target, amount_user) => {
  const calls = answerCalls({ [path]: { count: 1 } })
  const page = aPage()
  page.chooseTarget(target)
  userStore().saveMatchInfo({ id: 8 })
  await clear(page)
  expect(calls.map(({ query }) => query)).toEqual([
    { start_date: '2026-12-01', end_date: '2026-12-31', amount_user, match_id: 7 },
  ])
})

test.each([
  ['the match has just ended', () => userStore().clearPartnerData(), [self, other, common, all]],
  ['the partner has no id', () => userStore().saveFriendInfoJson({}), [other]],
  ['nobody knows who one is', () => userStore().saveUserInfoJson({}), [self]],
])('nothing is asked for when %s', async (_, happen, targets) => {
  const calls = answerCalls({ [path]: { count: 1 } })
  const page = aPage()
  happen()
  for (const target of targets) {
    page.chooseTarget(target)
    void page.clearBillsInRange()
    await vi.advanceTimersByTimeAsync(600)
    expect(isOverlayShowing('CustomMessageDialog')).toBe(false)
  }
  expect(calls).toEqual([])
})

test('a clearing is tried again under its name until it is answered, another one never', async () => {
  const answers = [noAnswer, { count: 3 }, noAnswer, { count: 1 }]
  const calls = answerCalls({ [path]: () => answers.shift() })
  const page = aPage()
  for (const target of [self, self, self, other]) {
    page.chooseTarget(target)
    await clear(page)
  }
  const [first, again, next, others] = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(again).toBe(first)
  expect(new Set([first, next, others]).size).toBe(3)
})
