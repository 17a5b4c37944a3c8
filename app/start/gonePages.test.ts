import { beforeEach, expect, test, vi } from 'vitest'
import type { RoutePath } from '../../shared/routes'
import { appEventBus } from '../core/AppEventBus'
import { BaseViewModel } from '../core/BaseViewModel'
import { AppRouter, appRouter, definePage, setAppRouter } from '../core/router'
import { userStore } from '../features/account/UserStore'
import { BillChangeEvent } from '../features/bill/events'
import { answerCalls } from '../net/testing'
import * as toast from '../ui/toast'
import { loadPage } from './pageLoaders'

const home = definePage({ viewModel: () => new BaseViewModel(), view: () => null })
const refusal = (msg: string, code = 404) => ({ code, data: null, msg })

const pages: [RoutePath, unknown, string, object, string][] = [
  ['/asset/detail', { itemInfo: { id: 7 } }, 'GET /api/asset', refusal('账户不在了'), '账户不在了'],
  ['/timer_bill/edit', 7, 'GET /api/regular/7', refusal('定时记账不在了'), '定时记账不在了'],
  ['/home/save_detail', { planId: 7 }, 'GET /api/plan/7', refusal('计划不在了', 1006), '计划不在了'],
  ['/vault', { id: 7 }, 'GET /api/vault/7', refusal(''), '这个小金库已经注销了'],
  ['/vault/detail', { id: 7, user_id: 22 }, 'GET /api/vault/7', refusal(''), '这个小金库已经注销了'],
]
// Their code takes longer to come than a test may last.
await Promise.all(pages.map(([path]) => loadPage(path)))

beforeEach(() => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 11 })
  const load = (path: RoutePath) => (path === '/home' ? home : loadPage(path))
  setAppRouter(new AppRouter({ loadPage: load, redirect: () => null, onLoadFailed() {} }))
})

test.each(pages)(
  '%s says that what it is about is gone, and closes',
  async (path, extra, call, answer, words) => {
    const told = vi.spyOn(toast, 'showToast').mockClear()
    answerCalls({ [call]: answer })
    await appRouter().go('/home')
    void appRouter().push(path, extra)
    await vi.advanceTimersByTimeAsync(1000)
    expect(appRouter().getSnapshot()).toHaveLength(1)
    expect(told.mock.calls.flat()).toContain(words)
  },
)

test('below another page it says so once, and closes with that', async () => {
  const told = vi.spyOn(toast, 'showToast').mockClear()
  let answer: object = { asset: { id: 7 }, list: [] }
  answerCalls({ 'GET /api/asset': () => answer })
  await appRouter().go('/home')
  void appRouter().push('/asset/detail', { itemInfo: { id: 7 } })
  await vi.advanceTimersByTimeAsync(0)
  void appRouter().push('/timer_bill/edit')
  answer = refusal('账户不在了')
  for (const _ of [1, 2]) {
    appEventBus().fireEvent(new BillChangeEvent())
    await vi.advanceTimersByTimeAsync(0)
  }
  expect([appRouter().getSnapshot().length, told.mock.calls]).toEqual([3, [['账户不在了']]])
  appRouter().pop()
  expect(appRouter().getSnapshot()).toHaveLength(1)
})
