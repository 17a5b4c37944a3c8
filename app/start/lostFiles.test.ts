import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BaseViewModel } from '../core/BaseViewModel'
import { AppRouter, appRouter, setAppRouter } from '../core/router'
import { dismissOverlay, showOverlay } from '../ui/overlay'
import * as toast from '../ui/toast'
import { followLostFiles } from './lostFiles'

const reload = vi.fn()
const told = vi.spyOn(toast, 'showToast')
let isServerThere: boolean

beforeEach(async () => {
  vi.stubGlobal('sessionStorage', localStorage)
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('fetch', () => (isServerThere ? Promise.resolve({ status: 200 }) : Promise.reject()))
  isServerThere = true
  const loadPage = () => ({ viewModel: () => new BaseViewModel(), view: () => null })
  setAppRouter(new AppRouter({ loadPage, redirect: () => null, onLoadFailed() {} }))
  await appRouter().go('/home')
  startApp()
})
afterEach(() => {
  vi.clearAllMocks()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

function startApp() {
  vi.useFakeTimers()
  vi.stubGlobal('window', new EventTarget())
  followLostFiles()
}

/** A tap on what has two files. */
async function miss() {
  for (const _ of [1, 2]) window.dispatchEvent(new Event('vite:preloadError'))
  await vi.advanceTimersByTimeAsync(2000)
}

test('an app whose files are gone is loaded anew, unless it has only just come or the server is away', async () => {
  await miss()
  await vi.advanceTimersByTimeAsync(10_000)
  isServerThere = false
  await miss()
  expect(reload).not.toHaveBeenCalled()
  isServerThere = true
  await miss()
  expect(reload).toHaveBeenCalled()
})

test('where loading it anew doesn’t help, the app stays longer each time', async () => {
  for (const stay of [10_000, 20_000, 40_000]) {
    startApp()
    reload.mockClear()
    await vi.advanceTimersByTimeAsync(stay - 5000)
    await miss()
    expect(reload).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(5000)
    await miss()
    expect(reload).toHaveBeenCalled()
  }
})

test('whoever may have typed something is warned first', async () => {
  await vi.advanceTimersByTimeAsync(10_000)
  void showOverlay('a text field', { tag: 'field' })
  await miss()
  dismissOverlay('field')
  await vi.advanceTimersByTimeAsync(1000)
  void appRouter().push('/bill')
  await vi.advanceTimersByTimeAsync(0)
  expect(told).toHaveBeenCalled()
  expect(reload).not.toHaveBeenCalled()
  await miss()
  expect(reload).toHaveBeenCalled()
})
