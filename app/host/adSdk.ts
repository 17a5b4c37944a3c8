import type { JsonObject } from '../../shared/json'
import { host } from './bridge'

export type AdKind = 'splash' | 'interstitial' | 'rewarded' | 'native' | 'banner'

export type AdStatus =
  | 'loadFinished'
  | 'loadFailed'
  | 'timeout'
  | 'shown'
  | 'showFailed'
  | 'playStarted'
  | 'playEnded'
  | 'playFailed'
  | 'rewardGranted'
  | 'clicked'
  | 'deepLink'
  | 'willClose'
  | 'closed'
  | 'unknown'
  /** The same of a second video that follows at once. */
  | `again.${'playStarted' | 'playEnded' | 'playFailed' | 'rewardGranted' | 'clicked'}`

/** What the ad company tells of an ad, some time after it was asked to load or show one. */
export interface AdReport {
  status: AdStatus
  placement: string
  error: string
  /** Whose ad it was, and where it was shown. */
  extra: JsonObject
  /** Of a deep link: whether it led somewhere. */
  isSuccess?: boolean
}

export interface AdLoadStatus {
  isLoading: boolean
  isReady: boolean
}

export const adSdkChannelName = 'ad_sdk'
/** Each kind of ad reports on a channel of its own. */
export const adReportsChannelName = (kind: AdKind) => `${adSdkChannelName}/${kind}`

/** The ad company. Loading and showing return at once. */
export const adSdk = {
  start: (appId: string, appKey: string) => host.invoke<string>(adSdkChannelName, 'start', { appId, appKey }),
  load: (kind: AdKind, placement: string, settings: JsonObject) =>
    host.invoke<void>(adSdkChannelName, 'load', { kind, placement, settings }),
  loadStatus: (kind: AdKind, placement: string) =>
    host.invoke<AdLoadStatus>(adSdkChannelName, 'loadStatus', { kind, placement }),
  /** The ads that have been loaded and can still be shown. */
  validAds: (kind: AdKind, placement: string) =>
    host.invoke<JsonObject[]>(adSdkChannelName, 'validAds', { kind, placement }),
  isReady: (kind: AdKind, placement: string) =>
    host.invoke<boolean>(adSdkChannelName, 'isReady', { kind, placement }),
  show: (kind: AdKind, placement: string, scene = '') =>
    host.invoke<void>(adSdkChannelName, 'show', { kind, placement, scene }),
  onReport: (kind: AdKind, take: (report: AdReport) => void) =>
    host.handle(adReportsChannelName(kind), (_method, report) => take(report as AdReport)),
}
