import { beforeEach, expect, test, vi } from 'vitest'
import { HistorySelectRangeType } from '../../../../shared/records/billChoices'
import { appEventBus } from '../../../core/AppEventBus'
import { answerCalls } from '../../../net/testing'
import { dismissOverlay } from '../../../ui/overlay'
import { userStore } from '../../account/UserStore'
import { HistoryImportViewModel } from './HistoryImportViewModel'
import { HistoryRangeSelectedEvent } from './HistoryRangeSelectedEvent'

const aMomentLater = () => vi.advanceTimersByTimeAsync(600)

beforeEach(() => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 33 })
})

test('each pairing keeps its own range, which says what is counted and asked for', async () => {
  const history = {
    match_id: 5,
    self_id: 11,
    ta_id: 22,
    self_count: 1,
    ta_count: 2,
    both_count: 3,
    total_count: 6,
  }
  const calls = answerCalls({
    'GET /api/flows/history': { histories: [history, { match_id: 6 }] },
    'POST /api/flows/history': { count: 1 },
  })
  const page = new HistoryImportViewModel()
  page.initViewModel()
  await aMomentLater()
  const { me, other, match, all } = HistorySelectRangeType
  const asked = []
  for (const range of [me, other, match, all]) {
    appEventBus().fireEvent(new HistoryRangeSelectedEvent(range))
    await aMomentLater()
    void page.onHistoryImportTap()
    await aMomentLater()
    dismissOverlay('CustomMessageDialog', true)
    await aMomentLater()
    asked.push([page.flowCount, calls.at(-1)?.body])
  }
  expect(asked).toEqual([
    [1, { match_id: 5, amount_user: 11 }],
    [2, { match_id: 5, amount_user: 22 }],
    [3, { match_id: 5, amount_user: -1 }],
    [6, { match_id: 5, amount_user: null }],
  ])
  page.selectHistoryRange(1)
  expect([page.histories.at(1).range, page.flowCount]).toEqual([me, 0])
  await page.onHistoryImportTap()
  expect(calls).toHaveLength(5)
  page.selectHistoryRange(0)
  expect(page.flowCount).toBe(6)
})
