import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import { onlineConfigBox } from '../../../core/onlineConfig'
import { setStoreValue } from '../../../core/StoreBox'
import { answerCalls } from '../../../net/testing'
import { MatchStateEvent } from '../../account/events'
import { userStore } from '../../account/UserStore'
import { DismissBillCommentRemindEvent } from '../../bill/events'
import { imService } from '../../chat/IMService'
import { WidgetVisibilityEvent } from '../events'
import { HomeMatchScopeVM } from './HomeMatchScopeVM'

let scope: HomeMatchScopeVM
let card: unknown
let bill: unknown

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 5, 12) })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22, is_virtual: false })
  card = { flow_id: 7, title: 'Ta记了一笔新账单', amount_type: '餐饮', amount: 1250 }
  bill = { id: 7, amount: 1250, amount_type: '餐饮' }
})
afterEach(() => {
  scope.disposeViewModel()
  vi.useRealTimers()
})

async function start() {
  const calls = answerCalls({
    'GET /api/flow/card': () => card,
    'GET /api/flows/7': () => bill,
    'GET /api/flows/8': { id: 8 },
    'GET /api/flows/reaction/emoji': { list: ['👍', '😂', '🌹', '💰', '🙏'].map((emoji) => ({ emoji })) },
  })
  scope = new HomeMatchScopeVM()
  scope.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  return calls
}

const billShown = () => scope.remindCard.bill.valueOrNull?.id ?? null

test.each([
  ['the same evening', '2026-12-05 10:00:00', 8, false],
  ['the next day, for somebody who is new', '2026-12-05 10:00:00', 24, true],
  ['the next day, for somebody of three days', '2026-12-03 10:00:00', 24, false],
])('the invitation is closed; %s', async (_, registered_at, hours, isBack) => {
  userStore().saveUserInfoJson({ id: 11, registered_at })
  userStore().saveFriendInfoJson({ id: 22, is_virtual: true })
  const calls = await start()
  expect([scope.showMatchCard.value, calls.length]).toEqual([true, 0])
  scope.closeMatchPartnerCard()
  expect(scope.showMatchCard.value).toBe(false)
  vi.setSystemTime(Date.now() + hours * 3_600_000)
  scope.disposeViewModel()
  await start()
  expect(scope.showMatchCard.value).toBe(isBack)
})

test('only so many starts of a day show a bill, and one without a bill is none of them', async () => {
  const shown = async () => {
    await start()
    scope.disposeViewModel()
    return billShown()
  }
  const none = { flow_id: 0 }
  const some = card
  card = none
  expect(await shown()).toBe(null)
  card = some
  expect([await shown(), await shown()]).toEqual([7, null])
  vi.setSystemTime(new Date(2026, 11, 6))
  setStoreValue(3, 'home_flow_card_times', onlineConfigBox)
  expect([await shown(), await shown(), await shown(), await shown()]).toEqual([7, 7, 7, null])
})

test('the card follows its bill, and goes with it; the page hears of both', async () => {
  const told = vi.fn()
  appEventBus().subscribeEvent(WidgetVisibilityEvent, told, 'test')
  await start()
  expect(told).toHaveBeenLastCalledWith({ name: 'comment_remind', visible: true })
  expect(new Set(scope.remindCard.emojiChoices).size).toBe(3)
  bill = { id: 7, amount: 900 }
  const news = () => imService().onCmdMessage('{"type": 4, "data": {"flow_id": 7}}')
  await news()
  await vi.advanceTimersByTimeAsync(0)
  expect(scope.remindCard.bill.value.amount).toBe(900)
  bill = undefined
  await news()
  await vi.advanceTimersByTimeAsync(300)
  expect(billShown()).toBe(null)
  expect(told).toHaveBeenLastCalledWith({ name: 'comment_remind', visible: false })
})

test('whoever opens a bill has seen the card, also on the next day; a new partner brings another one', async () => {
  await start()
  appEventBus().fireEvent(new DismissBillCommentRemindEvent())
  expect(billShown()).toBe(7)
  await vi.advanceTimersByTimeAsync(300)
  expect(billShown()).toBe(null)

  scope.disposeViewModel()
  vi.setSystemTime(new Date(2026, 11, 6))
  await start()
  expect(billShown()).toBe(null)
  card = { flow_id: 8 }
  userStore().saveMatchInfo({ id: 6 })
  appEventBus().fireEvent(new MatchStateEvent(true))
  await vi.advanceTimersByTimeAsync(0)
  expect(billShown()).toBe(8)
  userStore().clearPartnerData()
  appEventBus().fireEvent(new MatchStateEvent(false))
  await vi.advanceTimersByTimeAsync(0)
  expect([billShown(), scope.showMatchCard.value]).toEqual([null, true])
})
