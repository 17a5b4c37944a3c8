import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BelongType } from '../../../../shared/records/bill'
import { appEventBus } from '../../../core/AppEventBus'
import * as analytics from '../../../core/analytics'
import { userStore } from '../../account/UserStore'
import { HomeCardScrollEvent } from '../events'
import { HomeCards } from './HomeCards'

const { all, me, other } = BelongType
let cards: HomeCards
const shown = () => cards.cardScope.value

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  cards = new HomeCards()
  cards.updateCardScopeOptions()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('one card after the other, round and round; what comes while one moves counts for nothing', () => {
  const track = vi.spyOn(analytics, 'trackEvent')
  const seen = [-300, -300, 300, 5].map((velocity) => {
    cards.swipeCard(velocity)
    cards.swipeCard(velocity)
    cards.stepCardScope(false)
    vi.advanceTimersByTime(400)
    return shown()
  })
  // The last finger had stopped: only the arrow did something.
  expect(seen).toEqual([other, me, other, me])
  expect(track.mock.calls).toEqual(Array(3).fill(['home_ck', { ck_function_name: '滑动卡片' }]))
})

test('an event asks for a card as a swipe does', async () => {
  const track = vi.spyOn(analytics, 'trackEvent')
  track.mockClear()
  const end = cards.follow()
  for (const target of [all, other]) appEventBus().fireEvent(new HomeCardScrollEvent(target, true, false))
  await vi.advanceTimersByTimeAsync(400)
  // One card at a time, whichever is meant; the one that shows is there already.
  expect([shown(), track.mock.calls.length]).toEqual([other, 1])
  end()
})

test("a partner's card comes with the partner, and leaves for one's own, also while it moves in", () => {
  userStore().clearPartnerData()
  cards.updateCardScopeOptions()
  cards.stepCardScope(false)
  expect(shown()).toBe(me)
  vi.advanceTimersByTime(400)

  userStore().saveFriendInfoJson({ id: 33 })
  cards.updateCardScopeOptions()
  cards.stepCardScope(true)
  expect(shown()).toBe(other)

  userStore().clearPartnerData()
  cards.updateCardScopeOptions()
  expect([shown(), cards.cardMove.value?.from]).toEqual([me, other])
})
