import type { ReactNode } from 'react'
import { ValueNotifier } from '../../../core/Observable'
import { pause } from '../../../core/pause'
import { single } from '../../../core/single'
import { type AdKind, type AdLoadStatus, type AdStatus, adReportsChannelName } from '../../adSdk'
import { type ChannelMethods, host } from '../../bridge'
import { hasExited } from '../../exitApp'
import { PanelSetting } from '../../PanelSetting'

/** Over everything else. The app stays in the foreground. */
export const shownAd = single(() => new ValueNotifier<ReactNode>(null))
/** The back key does nothing then. */
export const isAdShown = () => shownAd().value !== null

export const loadEnds = ['ad', 'failure', 'timeout'] as const
type LoadEnd = (typeof loadEnds)[number]

const switchesOf = (kind: AdKind) => ({
  /** ms */
  loadingTime: new PanelSetting<number>(`${kind}AdLoadingTime`, 300),
  /** After a time-out the ad still comes, as late again. */
  loadEnd: new PanelSetting<LoadEnd>(`${kind}AdLoadEnd`, 'ad'),
  playFails: new PanelSetting<boolean>(`${kind}AdPlayFails`, false),
})
export const adSwitches = {
  splash: switchesOf('splash'),
  interstitial: switchesOf('interstitial'),
  rewarded: switchesOf('rewarded'),
}

interface Request {
  kind: keyof typeof adSwitches
  placement: string
}

const statuses = new Map<string, AdLoadStatus>()

function statusOf({ kind, placement }: Request): AdLoadStatus {
  const key = `${kind}/${placement}`
  const status = statuses.get(key) ?? { isLoading: false, isReady: false }
  statuses.set(key, status)
  return status
}

function report({ kind, placement }: Request, status: AdStatus, extra = {}, error = ''): void {
  void host.call(adReportsChannelName(kind), 'report', { status, placement, error, extra })
}

async function loadAd(request: Request): Promise<void> {
  const status = statusOf(request)
  if (status.isLoading) return
  status.isLoading = true
  const { loadingTime, loadEnd } = adSwitches[request.kind]
  await pause(loadingTime.value)
  if (loadEnd.value === 'timeout') {
    report(request, 'timeout')
    await pause(loadingTime.value)
  }
  status.isLoading = false
  status.isReady = loadEnd.value !== 'failure'
  if (status.isReady) report(request, 'loadFinished')
  else report(request, 'loadFailed', {}, 'no ad for this phone')
}

async function showAd({ scene, ...request }: Request & { scene: string }): Promise<void> {
  const { kind } = request
  const status = statusOf(request)
  const isReady = status.isReady && !adSwitches[kind].playFails.value
  status.isReady = false
  // Asked for without an ad too: the reports come later than the answer.
  const code = await import('./playAd').catch(() => null)
  if (!code || !isReady || isAdShown() || hasExited.value) {
    return report(request, kind === 'rewarded' ? 'playFailed' : 'showFailed', {}, 'the ad does not play')
  }
  shownAd().value = code.playAd(kind, (status, adInfo) => {
    if (status === 'closed') shownAd().value = null
    report(request, status, { ...adInfo, scenario_id: scene })
  })
}

/** Plays the ad company, with ads for things that nobody can buy. */
export const adSdkChannel: ChannelMethods = {
  start: () => 'ready',
  load: (request: Request) => void loadAd(request),
  loadStatus: (request: Request) => ({ ...statusOf(request) }),
  validAds: (request: Request) => (statusOf(request).isReady ? [{ placement: request.placement }] : []),
  isReady: (request: Request) => statusOf(request).isReady,
  show: (request: Request & { scene: string }) => void showAd(request),
}
