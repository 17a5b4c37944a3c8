import { trackCmgoEvent } from '../../core/analytics'
import { pause } from '../../core/pause'
import { single } from '../../core/single'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { type AdReport, type AdStatus, adSdk } from '../../host/adSdk'
import { adEventHub, adLog } from './AdEventHub'
import { AdEventReporter, MXADTypeEnum } from './AdEventReporter'
import type { AdPlacement } from './AdHelper'

interface Placements {
  placement: AdPlacement
  scene: AdPlacement
}

/** s in the background, after which somebody who comes back sees an ad. */
const returnGap = 300
/** ms until somebody who came back has found the way again. */
const returnDelay = 2000
/** ms for an ad that wasn't loaded in time. */
const loadWait = 500
/** ms after which an ad counts as closed. */
const longestShow = 300_000

/** Ads over a page. One is kept loaded. */
export class InterstitialAdManager {
  private readonly reporter = new AdEventReporter(MXADTypeEnum.interstitial)
  private placements: Placements | null = null
  private mayShow = () => false
  /** While an ad is shown. */
  private busyTimer: ReturnType<typeof setTimeout> | null = null
  /** ms since the epoch, from the first time that somebody left until an ad was asked for on return. */
  private backgroundSince: number | null = null
  private isSplashShown = false
  /** Somebody came back to a splash ad: the next one waits for its end. */
  private isPending = false

  /** `mayShow` is asked before each ad. */
  initInterstitialAdManager(placements: Placements, mayShow: () => boolean): void {
    this.placements = placements
    this.mayShow = mayShow
    const hub = adEventHub()
    hub.follow('interstitial')
    hub.addListener('splash.shown', () => {
      this.isSplashShown = true
      adLog.info('后台时预加载 插屏 广告.')
      void this.preloadInterstitialAd()
    })
    hub.addListener('splash.closed', () => {
      this.isSplashShown = false
      if (this.isPending) this.showAfterReturn('开屏结束')
    })
    appLifecycleTracker().addLifecycleListener(() => this.onLifecycleChange(), false)

    const on = (status: AdStatus, take: (report: AdReport) => void) =>
      hub.addListener(`interstitial.${status}`, take)
    on('loadFinished', () => trackCmgoEvent('AD.CPAD.FinishLoading'))
    on('shown', (report) => {
      trackCmgoEvent('AD.CPAD.Play.SUC')
      this.reporter.reportPlayStart(report)
    })
    on('clicked', () => trackCmgoEvent('AD.CPAD.Play.CK'))
    on('closed', (report) => {
      this.reporter.reportPlayEnd(report)
      this.stopAdTimer()
    })
    adLog.info('MXInterstitialMan init')
  }

  async preloadInterstitialAd(): Promise<void> {
    if (!this.placements) return
    const { placement, scene } = this.placements
    if (await this.interstitialHasCache()) return adLog.info('无需预加载插屏广告.')
    adLog.info(`预加载插屏广告 PID[${placement.id}] SID[${scene.id}]`)
    trackCmgoEvent('AD.CP.QQ')
    await adSdk.load('interstitial', placement.id, { sid: scene.id })
  }

  /** True when an ad was asked for. The scenario is the reason, for the analytics. */
  async showInterstitialAd(scenario: string): Promise<boolean> {
    if (!this.placements || !this.mayShow()) {
      adLog.info('业务层判断，不展示插屏')
      return false
    }
    this.reporter.reportRequest(scenario)
    if (!(await this.interstitialHasCache())) {
      adLog.info(`没有插屏广告缓存 开始预加载并且等待:${loadWait}毫秒后检查`)
      await this.preloadInterstitialAd()
      await pause(loadWait)
    }
    if (!(await this.interstitialHasCache())) {
      adLog.info('依然没有准备好的插屏广告 return')
      return false
    }
    const { placement, scene } = this.placements
    adLog.info(`展示插屏广告 PID[${placement.id}] SID[${scene.id}]`)
    await adSdk.show('interstitial', placement.id, scene.id)
    this.startAdBusyTimer()
    return true
  }

  /** Also while one is still loading. */
  private async interstitialHasCache(): Promise<boolean> {
    const status = await adSdk.loadStatus('interstitial', this.placements?.placement.id ?? '')
    adLog.info(`isInterstitialReady ${JSON.stringify(status)}`)
    return status.isLoading || status.isReady
  }

  private startAdBusyTimer(): void {
    this.stopAdTimer()
    this.busyTimer = setTimeout(() => {
      this.stopAdTimer()
      adLog.info('插屏广告 超过5分钟未关闭，标记为未展示')
    }, longestShow)
  }

  private stopAdTimer(): void {
    if (this.busyTimer) clearTimeout(this.busyTimer)
    this.busyTimer = null
  }

  private onLifecycleChange(): void {
    if (appLifecycleTracker().state.value === 'paused') this.backgroundSince ??= Date.now()
    else if (this.backgroundSince !== null) this.onReturn(this.backgroundSince)
  }

  private onReturn(since: number): void {
    const seconds = Math.trunc((Date.now() - since) / 1000)
    adLog.info(`插屏时间间隔  ${seconds} : ${returnGap}`)
    if (seconds <= returnGap) return
    setTimeout(() => {
      if (this.isSplashShown) this.isPending = true
      else this.showAfterReturn('从后台进入前台')
    }, returnDelay)
  }

  private showAfterReturn(reason: string): void {
    this.isPending = false
    this.backgroundSince = null
    if (!this.busyTimer) void this.showInterstitialAd(reason)
  }
}

export const interstitialAdManager = single(() => new InterstitialAdManager())
