import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../core/AppEventBus'
import { EventRecorder } from '../../core/analytics'
import { launchSourceService } from '../../core/launchSource'
import { setBuildSettings } from '../../core/manifest'
import { onlineConfigBox } from '../../core/onlineConfig'
import { setStoreValue } from '../../core/StoreBox'
import { registerService } from '../../core/serviceRegistry'
import { appConfigBox } from '../../core/stores'
import { appLifecycleTracker, lifecycleChannelName } from '../../host/AppLifecycleTracker'
import { type AdKind, type AdStatus, adReportsChannelName, adSdkChannelName } from '../../host/adSdk'
import { host } from '../../host/bridge'
import * as toast from '../../ui/toast'
import { userStore } from '../account/UserStore'
import { BottomNavigatorType } from '../home/BottomNavigatorType'
import { HomeTabChangedEvent } from '../home/events'
import { ADScenarioEnum } from './ADScenarioEnum'
import { adHelper } from './AdHelper'
import { initAdServices } from './initAdServices'
import { countInterstitialShown, interstitialRule } from './interstitialRule'
import { SplashAdViewModel } from './SplashAdViewModel'
import { showRewardedAd } from './showRewardedAd'
import { shouldShowSplashAd } from './splashRule'
import { splashAdOfStart, startAds } from './startAds'

/** What the ad company was asked for, and the analytics were told. */
let asked: string[]
let events: unknown[]
let toasts: string[]
let ready: Set<AdKind>

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 10, 12) })
  asked = []
  events = []
  toasts = []
  ready = new Set()
  setBuildSettings({ origin: 'http://pocket.test', debug: true })
  vi.spyOn(toast, 'showToast').mockImplementation((text) => void (text && toasts.push(text)))
  const trackEvent = (_name: string, { action }: Record<string, unknown>) => void events.push(action)
  const ignored = { trackCmgoEvent() {}, trackAnalysisEvent() {}, setUserProperties() {} }
  registerService(EventRecorder, () => ({ trackEvent, ...ignored }))
  host.provide(lifecycleChannelName, { watch() {}, current: () => 'resumed' })
  host.provide(adSdkChannelName, {
    start: () => 'ready',
    load: ({ kind }: { kind: AdKind }) => void asked.push(`load ${kind}`),
    validAds: () => [],
    isReady: ({ kind }: { kind: AdKind }) => ready.has(kind),
    loadStatus: ({ kind }: { kind: AdKind }) => ({ isLoading: false, isReady: ready.has(kind) }),
    show: ({ kind }: { kind: AdKind }) => void asked.push(`show ${kind}`),
  })
  setStoreValue(true, 'privacy_agree', appConfigBox())
  userStore().saveUserInfoJson({ id: 11, registered_at: '2026-05-08 12:00:00' })
  userStore().saveFriendInfoJson({ id: 12 })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function report(kind: AdKind, ...statuses: AdStatus[]): Promise<void> {
  for (const status of statuses) {
    if (status === 'loadFinished') ready.add(kind)
    if (status === 'shown' || status === 'playStarted') ready.delete(kind)
    await host.call(adReportsChannelName(kind), 'report', { status, placement: '', error: '', extra: {} })
    await vi.advanceTimersByTimeAsync(20)
  }
}

const watch = () => showRewardedAd(adHelper().rewardedWelfareScene, ADScenarioEnum.welfareHome)

test.each<[how: string, result: number, told: string[], reports: AdStatus[]]>([
  ['watched to the end', 1, [], ['loadFinished', 'playStarted', 'rewardGranted', 'closed']],
  ['closed early', 0, ['取消广告观看'], ['loadFinished', 'playStarted', 'closed']],
  ['without a video', 2, [], ['loadFailed']],
  ['that does not play', 0, ['广告拉取失败,请稍后再试~~~'], ['loadFinished', 'playFailed']],
  ['of which nothing is heard', 0, ['失败'], []],
])(
  'a video %s gives %i; the next one plays once and is reported once',
  async (_how, result, told, reports) => {
    const first = watch()
    expect(await watch()).toBe(0)
    await report('rewarded', ...reports)
    await vi.advanceTimersByTimeAsync(15_000)
    expect([await first, toasts]).toEqual([result, told])
    asked = []
    events = []
    await report('rewarded', 'loadFinished')
    expect(asked).toEqual([])

    const next = watch()
    await vi.advanceTimersByTimeAsync(0)
    await report('rewarded', 'playStarted', 'rewardGranted', 'closed')
    expect([await next, asked]).toEqual([1, ['show rewarded']])
    expect(events).toEqual(['点击广告', '开始播放广告', '完成播放广告'])
  },
)

const splashConfig = { newUserAdShowGapSeconds: 86_400, hotLaunchAdShowGapSeconds: 40 }
const setConfig = (name: string, config: object) => setStoreValue(config, name, onlineConfigBox)

test.each<[who: string, shows: boolean, change: () => unknown]>([
  ['somebody who registered two days ago', true, () => {}],
  ['a new user', false, () => userStore().saveUserInfoJson({ id: 11, registered_at: '2026-05-10 11:00:00' })],
  ['nobody who is signed in', false, () => userStore().saveUserInfoJson({})],
  ['nobody as shipped', false, () => setConfig('ad_splash_config', {})],
  ['whoever has just seen an ad', false, () => Object.assign(adHelper(), { lastFullScreenAdAt: Date.now() })],
])('at the start %s waits for an ad: %s', async (_who, shows, change) => {
  setConfig('ad_splash_config', splashConfig)
  const isAwaited = () => splashAdOfStart(() => {}) !== null
  expect(isAwaited()).toBe(false)
  await startAds()
  change()
  expect(isAwaited()).toBe(shows)
})

test.each<[ad: string, homeAfter: number, shown: string[], reports: [after: number, status: AdStatus][]]>([
  [
    'loaded in time',
    4000,
    ['show splash'],
    [
      [500, 'loadFinished'],
      [2600, 'shown'],
      [4000, 'closed'],
    ],
  ],
  [
    'that never ends',
    10_000,
    ['show splash'],
    [
      [500, 'loadFinished'],
      [2600, 'shown'],
    ],
  ],
  [
    'that fails',
    1000,
    [],
    [
      [1000, 'loadFailed'],
      [2000, 'loadFinished'],
    ],
  ],
  ['that comes too late', 2500, [], [[3000, 'loadFinished']]],
])('a start with an ad %s goes home after %i ms', async (_ad, homeAfter, shown, reports) => {
  setConfig('ad_splash_config', splashConfig)
  initAdServices()
  const start = Date.now()
  const home: number[] = []
  new SplashAdViewModel(() => home.push(Date.now() - start)).initViewModel()
  for (const [after, status] of reports) setTimeout(() => void report('splash', status), after)
  await vi.advanceTimersByTimeAsync(12_000)
  expect(home).toEqual([expect.closeTo(homeAfter, -2)])
  expect(asked.filter((one) => one === 'show splash')).toEqual(shown)
  expect(shouldShowSplashAd()).toBe(shown.length === 0)
})

test('who comes back after the configured gap sees an ad that was loaded meanwhile', async () => {
  setConfig('ad_splash_config', splashConfig)
  initAdServices()
  const goAway = async (seconds: number) => {
    asked = []
    await host.call('mx_mid_ad', 'lifecycle_stop', true)
    await vi.advanceTimersByTimeAsync(0)
    if (asked.length > 0) await report('splash', 'loadFinished')
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    await host.call('mx_mid_ad', 'lifecycle_stop', false)
    await vi.advanceTimersByTimeAsync(0)
    return asked
  }
  expect(await goAway(40)).toEqual(['load splash'])
  expect(await goAway(41)).toEqual(['show splash'])
})

const interstitialConfig = { between_gap_seconds: 60, day_limit_count: 2, register_gap_seconds: 3600 }

test.each<[when: string, allowed: boolean, change: () => unknown]>([
  ['two days after registration', true, () => {}],
  ['as shipped', false, () => setConfig('ad_interstitial_config', {})],
  ['in the background', false, () => Object.assign(appLifecycleTracker().state, { value: 'paused' })],
  [
    'to a new user',
    false,
    () => userStore().saveUserInfoJson({ id: 11, registered_at: '2026-05-10 11:30:00' }),
  ],
  ['without a partner', false, () => userStore().clearPartnerData()],
  ['under a splash ad', false, () => Object.assign(adHelper(), { isSplashShowing: true })],
  [
    '50 s after another ad',
    false,
    () => Object.assign(adHelper(), { lastFullScreenAdAt: Date.now() - 50_000 }),
  ],
  [
    '60 s after another ad',
    true,
    () => Object.assign(adHelper(), { lastFullScreenAdAt: Date.now() - 60_000 }),
  ],
  ['a third time on one day', false, () => [1, 2].forEach(countInterstitialShown)],
  [
    'on the next day',
    true,
    () => {
      for (const _time of [1, 2]) countInterstitialShown()
      vi.setSystemTime(new Date(2026, 4, 11, 0, 1))
    },
  ],
])('an ad over the home page %s: %s', (_when, allowed, change) => {
  setConfig('ad_interstitial_config', interstitialConfig)
  appLifecycleTracker()
  change()
  expect(interstitialRule()).toBe(allowed)
  expect(interstitialRule()).toBe(false)
})

test('ads that are switched on while the app runs show in the same run', async () => {
  await startAds()
  launchSourceService().homeHasRested()
  await vi.dynamicImportSettled()
  setConfig('ad_interstitial_config', interstitialConfig)
  appEventBus().fireEvent(new HomeTabChangedEvent(BottomNavigatorType.chart))
  await vi.advanceTimersByTimeAsync(0)
  expect(asked).toEqual(['load interstitial'])
})

test.each([
  [299, []],
  [301, ['load interstitial', 'show interstitial']],
])('who comes back after %i s finds these ads over the page: %j', async (seconds, shown) => {
  setConfig('ad_interstitial_config', interstitialConfig)
  initAdServices()
  await vi.advanceTimersByTimeAsync(0)
  const { state } = appLifecycleTracker()
  state.value = 'paused'
  await vi.advanceTimersByTimeAsync(seconds * 1000)
  state.value = 'resumed'
  await vi.advanceTimersByTimeAsync(1900)
  expect(asked).toEqual([])
  await vi.advanceTimersByTimeAsync(200)
  if (shown.length > 0) await report('interstitial', 'loadFinished')
  await vi.advanceTimersByTimeAsync(500)
  expect(asked).toEqual(shown)
})
