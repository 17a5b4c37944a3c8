import { beforeEach, expect, test, vi } from 'vitest'
import { formatDate } from '../../../../shared/dates'
import { appRouter } from '../../../core/router'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { appLifecycleTracker } from '../../../host/AppLifecycleTracker'
import { host } from '../../../host/bridge'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { dismissOverlay, isOverlayShowing } from '../../../ui/overlay'
import { userStore } from '../../account/UserStore'
import {
  notifyMarks,
  recheckNotifyAfterSettings,
  syncNotifyOnFirstLaunch,
  syncNotifySwitchOnHome,
} from '../notifySwitch'
import { handleHomeNotifyGuide, promptNotificationsAfterComment } from './notifyPrompts'

let isPermitted: boolean
let isEnabled: boolean
let calls: HttpRequest[]
const openSettings = vi.fn()

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-12-05T10:00') })
  isPermitted = false
  isEnabled = false
  openSettings.mockClear()
  host.provide('push/channel', { 'push:switch_state': () => isPermitted })
  host.provide('permissions', { openSettings })
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  calls = answerCalls({
    'GET /api/settings/notify': () => ({ enable: isEnabled, comment: true }),
    'PUT /api/settings/notify': null,
  })
})

/** Whether it asks; the question is answered with yes or no. */
async function asks(prompt: () => Promise<void>, answer: boolean): Promise<boolean> {
  void prompt()
  await vi.advanceTimersByTimeAsync(0)
  const isAsked = isOverlayShowing('NotificationDialog')
  dismissOverlay('NotificationDialog', answer)
  await vi.advanceTimersByTimeAsync(300)
  return isAsked
}

const registered = (hoursAgo: number) => {
  const at = new Date(Date.now() - hoursAgo * 3_600_000)
  userStore().saveUserInfoJson({ id: 11, registered_at: formatDate(at, 'yyyy-MM-dd HH:mm:ss') })
}

test.each([
  ['on the third day', 51, true, true, true],
  ['on the fourth', 75, true, true, false],
  ['on the fifteenth', 14 * 24, true, true, true],
  ['without a saved bill', 51, false, true, false],
  ['of an old account', 51, true, false, false],
])('after the editor, %s', async (_when, hoursAgo, hasSaved, isNew, isAsked) => {
  registered(hoursAgo)
  setStoreValue(isNew, 'is_new_user', userStore())
  notifyMarks().billSavedSinceGuide = hasSaved
  expect(await asks(handleHomeNotifyGuide, false)).toBe(isAsked)
  notifyMarks().billSavedSinceGuide = true
  // Once a day.
  if (isAsked) expect(await asks(handleHomeNotifyGuide, false)).toBe(false)
})

test('a comment asks once, and only while something is off', async () => {
  isPermitted = true
  isEnabled = true
  expect(await asks(promptNotificationsAfterComment, true)).toBe(false)
  isEnabled = false
  const push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  const isRemembered = () => getStoreValue(false, 'comment_open_notify_prompt_time', userStore())
  void promptNotificationsAfterComment()
  await vi.advanceTimersByTimeAsync(0)
  // Whoever closes the app now has never answered.
  expect([isOverlayShowing('NotificationDialog'), isRemembered()]).toEqual([true, false])
  dismissOverlay('NotificationDialog', true)
  await vi.advanceTimersByTimeAsync(300)
  expect(isRemembered()).toBe(true)
  expect(push).toHaveBeenCalledWith('/mine/notify_set/notifySet', { autoEnablePush: true })
  expect(await asks(promptNotificationsAfterComment, true)).toBe(false)
})

test('whoever allows notifications in the settings of the phone has them on after the return', async () => {
  appLifecycleTracker().addLifecycleListener(recheckNotifyAfterSettings, false)
  await asks(promptNotificationsAfterComment, true)
  expect(openSettings).toHaveBeenCalledOnce()
  const saves = () => calls.filter(({ method }) => method === 'PUT')
  for (const state of ['paused', 'resumed', 'paused', 'resumed'] as const) {
    isPermitted = true
    appLifecycleTracker().state.value = state
    await vi.advanceTimersByTimeAsync(0)
  }
  expect(saves()).toMatchObject([{ body: { enable: true, comment: true } }])
})

test('the first start on a phone sets up a new account, and leaves any other as it is', async () => {
  isPermitted = true
  await syncNotifyOnFirstLaunch()
  expect(calls).toEqual([])
  setStoreValue(true, 'is_new_user', userStore())
  await syncNotifyOnFirstLaunch()
  await syncNotifyOnFirstLaunch()
  const daily = { enable: true, time: '20:00', content: '' }
  expect(calls).toMatchObject([{ method: 'PUT', body: { enable: true, every_time: true, daily } }])
})

test('only partners whose phone allows it are switched on at the start', async () => {
  const changes = async () => {
    await syncNotifySwitchOnHome()
    return calls.splice(0).map(({ method }) => method)
  }
  expect(await changes()).toEqual([])
  userStore().saveFriendInfoJson({ id: 22 })
  expect(await changes()).toEqual(['GET'])
  isPermitted = true
  expect(await changes()).toEqual(['GET', 'GET', 'PUT'])
  isEnabled = true
  expect(await changes()).toEqual(['GET'])
  setStoreValue(Date.now(), 'home_matched_notify_guide_time', commonStore())
  expect(await changes()).toEqual([])
})
