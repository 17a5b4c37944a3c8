import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getLogger } from '../core/log'
import { AppRouter, setAppRouter } from '../core/router'
import { setStoreValue } from '../core/StoreBox'
import { PackageModule, registerService } from '../core/serviceRegistry'
import { appConfigBox } from '../core/stores'
import { isPrivacyDialogShowing } from '../features/login/PrivacyConsentPrompt'
import { appLifecycleTracker, lifecycleChannelName } from '../host/AppLifecycleTracker'
import { host } from '../host/bridge'
import { logService } from '../host/LogService'
import { privacyInitCoordinator } from '../host/PrivacyInitCoordinator'
import { answerCalls } from '../net/testing'
import { dismissOverlay } from '../ui/overlay'
import { onPrivacyGranted } from './onPrivacyGranted'
import { RootViewModel } from './RootViewModel'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'debug').mockReturnValue()
  host.provide(lifecycleChannelName, { watch() {}, current: () => 'resumed' })
  answerCalls({})
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test('modules that fail or never end hold up neither each other nor the services behind them', async () => {
  const run: string[] = []
  const modules = {
    failing: () => Promise.reject(new Error('broken')),
    endless: () => new Promise<void>(() => {}),
    good: () => run.push('good'),
  }
  for (const [name, hook] of Object.entries(modules)) {
    const make = () => Object.assign(new PackageModule(), { firstStartHook: hook, secondStartHook: hook })
    registerService(PackageModule, make, name)
  }
  const coordinator = privacyInitCoordinator()
  coordinator.postConsentCallback = async () => void run.push('services')
  await Promise.all([coordinator.runPrivacyGatedInit(), coordinator.runPrivacyGatedInit()])
  expect([run, coordinator.privacyInitDone]).toEqual([['good', 'good', 'services'], true])
})

test('of the services after the consent, the last one starts although the phone refuses all before it', async () => {
  const systemBars = vi.fn()
  host.provide('device', { systemBars })
  await onPrivacyGranted()
  expect(systemBars).toHaveBeenCalledOnce()
})

test('who leaves the window while the agreement runs is asked once and comes to one home page', async () => {
  const opened: string[] = []
  const redirect = ({ location }: { location: string }) => {
    opened.push(location)
    return null
  }
  const view = () => null
  const loadPage = () => ({ view, viewModel: () => new RootViewModel() })
  setAppRouter(new AppRouter({ loadPage, redirect, onLoadFailed() {} }))
  registerService(PackageModule, () => new PackageModule(), 'one')
  let agree = () => {}
  const agreePrivacy = vi.fn(
    () =>
      new Promise((resolve) => {
        agree = () => {
          setStoreValue(true, 'privacy_agree', appConfigBox())
          resolve(true)
        }
      }),
  )
  host.provide('fplugin.base/channel', { agreePrivacy })

  const root = new RootViewModel()
  root.initViewModel()
  await vi.waitFor(() => expect(isPrivacyDialogShowing()).toBe(true))
  dismissOverlay('privacy_dialog', true)
  await vi.advanceTimersByTimeAsync(10)
  appLifecycleTracker().state.value = 'paused'
  appLifecycleTracker().state.value = 'resumed'
  await vi.advanceTimersByTimeAsync(10)
  expect([isPrivacyDialogShowing(), agreePrivacy.mock.calls.length]).toEqual([false, 1])
  agree()
  await vi.advanceTimersByTimeAsync(5000)
  expect(opened).toEqual(['/home'])
})

test('a log line that the phone does not take is dropped, and with it what is logged about that', () => {
  const mxlogWithLevel = vi.fn(() => {
    getLogger('Host').severe('the log is full')
    throw new Error('full')
  })
  host.provide('mx_base_log', { mxlogWithLevel })
  logService()
  getLogger('AppLog').info('a line')
  getLogger('AppLog').info('another')
  expect(mxlogWithLevel).toHaveBeenCalledTimes(2)
})
