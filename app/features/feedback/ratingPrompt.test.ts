import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { appRouter, type PageEntry } from '../../core/router'
import { setStoreValue } from '../../core/StoreBox'
import { commonStore, deviceInfoBox } from '../../core/stores'
import { host } from '../../host/bridge'
import { ratingChannelName, storeRating } from '../../host/storeRating'
import { urlLauncherChannelName } from '../../host/urlLauncher'
import { dismissOverlay, leavingTime, overlayService, showOverlay } from '../../ui/overlay'
import { userStore } from '../account/UserStore'
import { askFrequentVisitor, maybeShowRatingPrompt } from './ratingPrompt'

const home = { state: { path: '/home' } } as PageEntry
let top: MockInstance

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 9, 12) })
  top = vi.spyOn(appRouter(), 'top', 'get').mockReturnValue(home)
})

test.each([
  ['2026-03-02 11:59:59', 1],
  ['2026-03-02 12:00:00', 0],
  ['', 0],
])('who registered at "%s" is asked %i times', async (registered_at, times) => {
  userStore().saveUserInfoJson({ id: 11, registered_at })
  for (let bill = 0; bill < 3; bill += 1) maybeShowRatingPrompt()
  await vi.advanceTimersByTimeAsync(999)
  expect(overlayService().getSnapshot()).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(1)
  await vi.dynamicImportSettled()
  expect(overlayService().getSnapshot()).toHaveLength(times)
})

test('whoever comes often is asked at a start too, but only once in all, and not over another page', async () => {
  top.mockReturnValue(undefined)
  userStore().saveUserInfoJson({ id: 11, registered_at: '2026-03-01 12:00:00' })
  const asksAtStart = async (starts: number) => {
    setStoreValue(starts, 'app_launch_times', commonStore())
    const before = overlayService().getSnapshot().length
    askFrequentVisitor()
    await vi.dynamicImportSettled()
    return overlayService().getSnapshot().length > before
  }
  expect([await asksAtStart(9), await asksAtStart(10), await asksAtStart(11)]).toEqual([false, false, false])
  top.mockReturnValue(home)
  void showOverlay('a sheet that was still open')
  dismissOverlay()
  await vi.advanceTimersByTimeAsync(leavingTime)
  expect(overlayService().getSnapshot()).toHaveLength(1)
  maybeShowRatingPrompt()
  await vi.advanceTimersByTimeAsync(1000)
  expect(overlayService().getSnapshot()).toHaveLength(1)
})

test('the store opens through the rating service, on some phones by a link', async () => {
  const asked: unknown[] = []
  const ask = (argument: unknown) => asked.push(argument) > 0
  host.provide(ratingChannelName, { launchStore: ask })
  host.provide(urlLauncherChannelName, { canLaunch: () => true, launch: ask })
  setStoreValue('app.fenmo', 'packageName', deviceInfoBox())
  await storeRating().openStoreRating()
  expect(asked).toEqual([])
  storeRating().prepare()
  await storeRating().openStoreRating()
  setStoreValue('OnePlus 12', 'brand', deviceInfoBox())
  await storeRating().openStoreRating()
  expect(asked).toEqual([{ appId: 'app.fenmo' }, 'market://details?id=app.fenmo'])
})
