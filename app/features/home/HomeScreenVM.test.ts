import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../core/AppEventBus'
import { appRouter, type PageEntry } from '../../core/router'
import { commonStore } from '../../core/stores'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { host } from '../../host/bridge'
import * as exit from '../../host/exitApp'
import { answerCalls } from '../../net/testing'
import { isOverlayShowing, overlayService } from '../../ui/overlay'
import { userStore } from '../account/UserStore'
import { keepReportingOnline } from '../chat/keepReportingOnline'
import { showMatchInviteDialog } from '../match/MatchInviteDialog'
import { HomeStartDayEvent } from '../mine/events'
import { BottomNavigatorType } from './BottomNavigatorType'
import { SwitchHomeTabEvent } from './events'
import { HomeScreenVM } from './HomeScreenVM'

const { home, wish, chart, mine } = BottomNavigatorType

beforeEach(() => {
  vi.useFakeTimers()
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  userStore().saveUserInfoJson({ id: 11 })
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test('a tab of the two leads to matching while there is no partner', () => {
  const push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  const screen = new HomeScreenVM(chart.value)
  expect(commonStore().currentHomeTab).toBe(home.value)
  screen.switchHomeTab(new SwitchHomeTabEvent(wish))
  expect([screen.tab.value, push.mock.calls.length]).toEqual([home, 1])
  screen.switchHomeTab(new SwitchHomeTabEvent(mine))
  expect([screen.tab.value, commonStore().currentHomeTab]).toEqual([mine, mine.value])
})

test('a notice about the start day opens its sheet also when the tab has to come first', async () => {
  answerCalls({})
  const screen = new HomeScreenVM(0)
  screen.initViewModel()
  appEventBus().fireEvent(new HomeStartDayEvent())
  await vi.dynamicImportSettled()
  await vi.advanceTimersByTimeAsync(600)
  expect(isOverlayShowing('DayPickerSheet')).toBe(true)
  screen.disposeViewModel()
})

test('only a second back key within 800 ms leaves the app; one that closes the invitation counts', () => {
  const leave = vi.spyOn(exit, 'exitApp').mockReturnValue()
  const screen = new HomeScreenVM(0)
  vi.spyOn(appRouter(), 'top', 'get').mockReturnValue({ viewModel: screen } as unknown as PageEntry)
  const backKey = () => overlayService().systemBack() || screen.onSystemBack()
  for (const pause of [801, 801, 800]) {
    backKey()
    expect(leave).not.toHaveBeenCalled()
    vi.advanceTimersByTime(pause)
  }
  backKey()
  expect(leave).toHaveBeenCalledOnce()

  vi.advanceTimersByTime(801)
  void showMatchInviteDialog({})
  backKey()
  expect([isOverlayShowing('matchDialog'), leave.mock.calls.length]).toEqual([false, 1])
  backKey()
  expect(leave).toHaveBeenCalledTimes(2)
})

test('the server hears once a minute that the app is in front, and nothing from the background', () => {
  const calls = answerCalls({})
  const end = keepReportingOnline()
  const reportsAfter = (minutes: number) => {
    vi.advanceTimersByTime(minutes * 60_000)
    return calls.splice(0).length
  }
  expect(reportsAfter(5)).toBe(0)
  userStore().saveFriendInfoJson({ id: 22 })
  expect(reportsAfter(5)).toBe(5)
  appLifecycleTracker().state.value = 'paused'
  expect(reportsAfter(5)).toBe(0)
  appLifecycleTracker().state.value = 'resumed'
  expect(reportsAfter(1)).toBe(1)
  end()
  expect(reportsAfter(5)).toBe(0)
})
