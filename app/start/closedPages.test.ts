import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BillFlowModel } from '../../shared/records/bill'
import type { RoutePath } from '../../shared/routes'
import { AppEventBus } from '../core/AppEventBus'
import { ChangeSource } from '../core/Observable'
import { AppRouter, setAppRouter } from '../core/router'
import { BillEmojiBubbleVM } from '../features/bill/talk/BillEmojiBubbleVM'
import { BubbleFrom } from '../features/bill/talk/BubbleFrom'
import { butlerService } from '../features/butler/ButlerService'
import { multipleBillService } from '../features/capture/MultipleBillService'
import { IMService } from '../features/chat/IMService'
import { lifecycleChannelName } from '../host/AppLifecycleTracker'
import { host } from '../host/bridge'
import { PermissionStatus, permissionsChannelName } from '../host/permissions'
import { answerCalls } from '../net/testing'
import { loadPage } from './pageLoaders'

const pages: RoutePath[] = [
  '/assistant',
  '/home',
  '/home/match_with_friend',
  '/home/match_with_tm',
  '/home/multiple',
  '/home/save_create/save_animation_dialog',
  '/home/save_detail',
  '/home/wish_create/wish_plan_state',
  '/habit_challenge',
  '/home/wish_create',
  '/home/wish_create/wish_complete',
  '/history',
  '/import',
  '/import/import_result',
  '/bill',
  '/bill/auto_record_setting',
  '/bill/receipt',
  '/bill/remark_imgs',
  '/bill/search',
  '/bill/select_transaction_details',
  '/bill/transcation',
  '/butler/butler_detail_page',
  '/butler/butler_egg_page',
  '/butler/butler_setting_page',
  '/butler/butler_v2',
  '/mine/safe',
  '/journals_calendar',
  '/journals_calendar/status/sign',
  '/photo_preview',
  '/report',
  '/sop_home/sop_bug_main',
  '/timer_bill',
  '/timer_bill/edit',
  '/vault',
  '/vault/detail',
  '/vault/plan/create',
]
// Their code takes longer to come than a test may last.
await Promise.all(pages.map(loadPage))

/** What was subscribed and not ended. */
const open = new Set<unknown[]>()

type Subscribe = (...args: unknown[]) => () => unknown

function watch(owner: object, method: string): void {
  const methods = owner as Record<string, Subscribe>
  const subscribe = methods[method] as Subscribe
  vi.spyOn(methods, method).mockImplementation(function (this: unknown, ...args) {
    const end = subscribe.apply(this, args)
    const subscription = [method, ...args]
    open.add(subscription)
    return () => {
      open.delete(subscription)
      return end()
    }
  })
}

beforeEach(() => {
  vi.useFakeTimers()
  open.clear()
  // Listens as long as the app runs.
  multipleBillService()
  butlerService()
  watch(AppEventBus.prototype, 'subscribeEvent')
  watch(IMService.prototype, 'addMessageHandler')
  watch(ChangeSource.prototype, 'listen')
  host.provide(lifecycleChannelName, { watch() {}, current: () => 'resumed' })
  host.provide(permissionsChannelName, { status: () => PermissionStatus.denied })
  host.provide('push/channel', { 'push:switch_state': () => true })
  answerCalls({})
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test.each(pages)('nothing listens any more once %s is closed', async (page) => {
  const router = new AppRouter({ loadPage, redirect: () => null, onLoadFailed() {} })
  setAppRouter(router)
  await router.go(page)
  await vi.advanceTimersByTimeAsync(1000)
  expect(open.size).toBeGreaterThan(0)
  router.close()
  await vi.advanceTimersByTimeAsync(1000)
  expect([...open]).toEqual([])
})

test('nor does a reaction bar that has gone', () => {
  const bill = BillFlowModel.fromJson({ id: 42 })
  const bar = new BillEmojiBubbleVM({ bill, place: BubbleFrom.home, width: 300 })
  bar.initViewModel()
  expect(open.size).toBeGreaterThan(0)
  bar.disposeViewModel()
  expect([...open]).toEqual([])
})
