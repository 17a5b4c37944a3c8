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
  private mayShow = () => true
  private onClose: ((placementId: string, sceneId: string) => void) | undefined
  /** The scene of the ad that was asked for last. */
  private shownSceneId: string | null = null
  /** While an ad is shown. */
  private busyTimer: ReturnType<typeof setTimeout> | null = null
  /** ms since the epoch, from the first time that somebody left until an ad was asked for on return. */
  private backgroundSince: number | null = null
  private isSplashShown = false
  /** Somebody came back to a splash ad: the next one waits for its end. */
  private isPending = false

  /** `mayShow` is asked before each ad, and `onClose` hears of its end. */
  initInterstitialAdManager(
    placements: Placements,
    mayShow: () => boolean,
    onClose?: (placementId: string, sceneId: string) => void,
  ): void {
    this.placements = placements
    this.mayShow = mayShow
    this.onClose = onClose
    const hub = adEventHub()
    hub.follow('interstitial')
    hub.addListener('splash.shown', () => {
      this.isSplashShown = true
      void this.preloadInBackground()
    })
    hub.addListener('splash.closed', () => {
      this.isSplashShown = false
      if (this.isPending) this.showAfterReturn('开屏结束')
    })
    appLifecycleTracker().addLifecycleListener(() => this.onLifecycleChange(), false)

    const on = (status: AdStatus, take: (report: AdReport) => void) =>
      hub.addListener(`interstitial.${status}`, take)
    on('loadFinished', (report) => {
      trackCmgoEvent('AD.CPAD.FinishLoading')
      adLog.info(`插屏广告加载完成 ${JSON.stringify(report)}`)
    })
    on('shown', (report) => {
      trackCmgoEvent('AD.CPAD.Play.SUC')
      this.reporter.reportPlayStart(report)
      adLog.info(`插屏广告展示成功 ${JSON.stringify(report)}`)
    })
    on('deepLink', () => adLog.info('插屏广告链接 '))
    on('showFailed', () => adLog.info('插屏广告显示失败 '))
    on('clicked', () => {
      trackCmgoEvent('AD.CPAD.Play.CK')
      adLog.info('插屏广告点击 ')
    })
    on('closed', (report) => {
      this.tellClosed(report)
      this.reporter.reportPlayEnd(report)
      adLog.info('插屏广告关闭 ')
      this.stopAdTimer()
    })
    adLog.info('MXInterstitialMan init')
  }

  private tellClosed({ placement, extra }: AdReport): void {
    const scene = this.shownSceneId
    if (scene === null || extra.scenario_id !== scene) return
    this.onClose?.(placement, scene)
    this.shownSceneId = null
  }

  private async preloadInBackground(): Promise<void> {
    adLog.info('后台时预加载 插屏 广告.')
    const isReady = await adSdk.isReady('interstitial', this.placements?.placement.id ?? '')
    adLog.info(`isInterstitialReady ${isReady}`)
    if (isReady) adLog.info('后台插屏广告 already.')
    else await this.preloadInterstitialAd()
  }

  async preloadInterstitialAd(
    placement = this.placements?.placement,
    scene = this.placements?.scene,
  ): Promise<void> {
    if (!placement || !scene) return
    if (await this.interstitialHasCache(placement)) return adLog.info('无需预加载插屏广告.')
    adLog.info(`预加载插屏广告 PID[${placement.id}] SID[${scene.id}]`)
    trackCmgoEvent('AD.CP.QQ')
    await adSdk.load('interstitial', placement.id, { sid: scene.id })
  }

  /** True when an ad was asked for. The label is the reason, for the analytics. */
  showInterstitialForScene(placement: AdPlacement, scene: AdPlacement, label: string): Promise<boolean> {
    return this.show({ placement, scene }, label, 2)
  }

  /** The same in the place of the set-up. */
  async showInterstitialOnTrigger(reason: string): Promise<boolean> {
    if (this.placements) return this.show(this.placements, reason, 1)
    adLog.info('插屏广告 pID,sIS 为null')
    return false
  }

  /** The log numbers the ways that lead here. */
  private async show({ placement, scene }: Placements, scenario: string, way: 1 | 2): Promise<boolean> {
    if (!this.mayShow()) {
      adLog.info('业务层判断，不展示插屏')
      return false
    }
    this.reporter.reportRequest(scenario)
    if (!(await this.interstitialHasCache(placement))) {
      adLog.info(`没有插屏广告缓存 开始预加载并且等待:${loadWait}毫秒后检查`)
      await this.preloadInterstitialAd(placement, scene)
      await pause(loadWait)
    }
    if (!(await this.interstitialHasCache(placement))) {
      adLog.info('依然没有准备好的插屏广告 return')
      return false
    }
    this.shownSceneId = scene.id
    adLog.info(`展示插屏广告${way} PID[${placement.id}] SID[${scene.id}]`)
    await adSdk.show('interstitial', placement.id, scene.id)
    adLog.info(`插屏广告展示完成${way}`)
    this.startAdBusyTimer()
    return true
  }

  /** Also while one is still loading. */
  private async interstitialHasCache({ id }: AdPlacement): Promise<boolean> {
    adLog.info(`validInterstitialAds ${JSON.stringify(await adSdk.validAds('interstitial', id))}`)
    adLog.info(`isInterstitialReady ${await adSdk.isReady('interstitial', id)}`)
    const status = await adSdk.loadStatus('interstitial', id)
    adLog.info(`interstitialLoadStatus ${JSON.stringify(status)}`)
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
    setTimeout(() => {
      adLog.info(`插屏时间间隔  ${seconds} : ${returnGap}`)
      if (seconds <= returnGap) return
      if (this.isSplashShown) this.isPending = true
      else this.showAfterReturn('从后台进入前台')
    }, returnDelay)
  }

  private showAfterReturn(reason: string): void {
    this.isPending = false
    this.backgroundSince = null
    if (!this.busyTimer) void this.showInterstitialOnTrigger(reason)
  }
}

export const interstitialAdManager = single(() => new InterstitialAdManager())
