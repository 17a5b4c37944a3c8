import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CouponModel } from '../../../shared/records/home'
import { appEventBus } from '../../core/AppEventBus'
import { appRouter } from '../../core/router'
import { host } from '../../host/bridge'
import { urlLauncherChannelName } from '../../host/urlLauncher'
import { answerCalls } from '../../net/testing'
import { isOverlayShowing } from '../../ui/overlay'
import { MatchStateEvent } from '../account/events'
import { userStore } from '../account/UserStore'
import { imService } from '../chat/IMService'
import { openWelfareEntry } from '../welfare/openWelfareEntry'
import { CouponListViewModel } from './CouponListViewModel'
import { HomeStartDayEvent } from './events'
import { MineViewModel } from './MineViewModel'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 1, 9) })
  userStore().saveUserInfoJson({ id: 11 })
})
afterEach(() => vi.useRealTimers())

test('the figures follow the book, and are 0 without a partner', async () => {
  let count = 3
  const calls = answerCalls({
    'GET /api/flows/count': () => ({ count }),
    'GET /api/plans': { finished: [{}], in_progress: [{}, {}] },
    'GET /api/coupon': [{ name: '午餐' }],
  })
  userStore().saveFriendInfoJson({ id: 22 })
  userStore().saveMatchInfo({ id: 5 })
  userStore().saveMatchTime('2026-02-28 23:59:00')
  const mine = new MineViewModel()
  mine.initViewModel()
  const figures = async () => {
    await vi.advanceTimersByTimeAsync(600)
    return [mine.matchedDays.value, mine.billCount.value, mine.planCount.value, mine.coupons.length]
  }
  expect(await figures()).toEqual([2, 3, 3, 1])
  count = 4
  await imService().onCmdMessage('{"type": 4, "data": {"flow_id": 7}}')
  expect(await figures()).toEqual([2, 4, 3, 1])

  userStore().clearPartnerData()
  count = 0
  appEventBus().fireEvent(new MatchStateEvent(false))
  const asked = calls.length
  expect(await figures()).toEqual([0, 0, 0, 1])
  expect(calls.slice(asked).map(({ path }) => path)).not.toContain('/api/plans')
  mine.disposeViewModel()
})

test('a notice about the start day opens its sheet, unless the tab has gone meanwhile', async () => {
  answerCalls({})
  const isAsked = async (leave: (mine: MineViewModel) => void) => {
    const mine = new MineViewModel()
    mine.initViewModel()
    appEventBus().fireEvent(new HomeStartDayEvent())
    await vi.advanceTimersByTimeAsync(400)
    leave(mine)
    await vi.advanceTimersByTimeAsync(200)
    mine.disposeViewModel()
    return isOverlayShowing('DayPickerSheet')
  }
  expect(await isAsked((mine) => mine.disposeViewModel())).toBe(false)
  expect(await isAsked(() => {})).toBe(true)
})

test('the welfare centre shows while a pool is open, and otherwise once per person', async () => {
  let countdown = 5
  answerCalls({ 'GET /api/reward/v2/homepage': () => ({ cash_pool: { countdown } }) })
  const push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  const openedBy = async (id: number) => {
    userStore().saveUserInfoJson({ id })
    await openWelfareEntry()
    return push.mock.lastCall?.[0]
  }
  expect(await openedBy(11)).toBe('/welfare_center')
  countdown = 0
  expect(await openedBy(11)).toBe('/welfare_center')
  expect(await openedBy(11)).toBe('/welfare_center/my_earning')
  countdown = 5
  expect(await openedBy(11)).toBe('/welfare_center')
  countdown = 0
  expect(await openedBy(11)).toBe('/welfare_center/my_earning')
  expect(await openedBy(12)).toBe('/welfare_center')
})

test.each([
  [{ schema: 'shop://a', android_link: 'https://shop.test' }, ['shop://a']],
  [{ schema: 'other://a', android_link: 'https://shop.test' }, ['https://shop.test']],
  [{ schema: 'javascript:alert(1)' }, []],
])('the coupon %j opens %j', async (json, opened) => {
  const launched: string[] = []
  host.provide(urlLauncherChannelName, {
    canLaunch: (address: string) => !address.startsWith('other'),
    launch: (address: string) => launched.push(address),
  })
  await new CouponListViewModel([]).openCoupon(CouponModel.fromJson(json))
  expect(launched).toEqual(opened)
})
