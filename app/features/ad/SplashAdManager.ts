import { enumeration } from '../../../shared/enumeration'
import { trackCmgoEvent } from '../../core/analytics'
import { single } from '../../core/single'
import { adSdk } from '../../host/adSdk'
import { host } from '../../host/bridge'
import { adEventHub, adLog } from './AdEventHub'
import { AdEventReporter, MXADTypeEnum } from './AdEventReporter'
import { type AdPlacement, adHelper } from './AdHelper'
import { loadSplashAdConfig } from './adConfigs'

/** What the app does something at, with the report that tells of it. */
export const MXSplashEvent = enumeration('MXSplashEvent', {
  mXSplashEventDidshowSuccess: { report: 'splash.shown' },
})

/** ms for which the ad company looks for an ad before it reports a time-out. */
const tolerateTimeout = 5000
/** s in the background */
const leastReturnGap = 10
const usualReturnGap = 300

/** Ads over the whole screen, at the start and when somebody comes back after a while. */
export class SplashAdManager {
  /** None until the ad layer is set up. */
  placement: AdPlacement | null = null
  private mayShow = () => false
  private readonly reporter = new AdEventReporter(MXADTypeEnum.splash)
  private isLoading = false
  private returnGap = usualReturnGap
  private backgroundSince = Date.now()

  constructor() {
    const hub = adEventHub()
    const endLoading = (event: string) => () => {
      trackCmgoEvent(event)
      this.isLoading = false
    }
    hub.addListener('splash.loadFinished', endLoading('MX.Splash.L.OK'))
    hub.addListener('splash.loadFailed', endLoading('MX.Splash.L.FAIL'))
    hub.addListener('splash.showFailed', () => trackCmgoEvent('MX.Splash.S.FAIL'))
    hub.addListener(MXSplashEvent.mXSplashEventDidshowSuccess.report, (report) => {
      trackCmgoEvent('MX.Splash.S.OK')
      adHelper().lastFullScreenAdAt = Date.now()
      this.reporter.reportPlayStart(report)
    })
    hub.addListener('splash.closed', (report) => {
      trackCmgoEvent('MX.Splash.S.CL')
      this.reporter.reportPlayEnd(report)
    })
  }

  /** `mayShow` is asked before each ad, and whether one is worth loading. */
  attachSplashAdManager(placement: AdPlacement, mayShow: () => boolean): void {
    this.placement = placement
    this.mayShow = mayShow
    host.handle('mx_mid_ad', (method, isInBackground) => {
      if (method !== 'lifecycle_stop') return
      if (isInBackground === true) this.onLeave()
      if (isInBackground === false) void this.onReturn()
    })
  }

  setSplashReturnGap(seconds: number): void {
    this.returnGap = Math.max(seconds, leastReturnGap)
  }

  async loadSplashAd(): Promise<void> {
    if (this.isLoading) return adLog.info('开屏广告正在加载 不重复加载 return.')
    trackCmgoEvent('MX.Splash.L')
    this.isLoading = true
    await adSdk.load('splash', this.placementId, { tolerateTimeout })
  }

  async isSplashReady(): Promise<boolean> {
    const isReady = await adSdk.isReady('splash', this.placementId)
    adLog.info(`isSplashReady ${isReady}`)
    return isReady
  }

  async showSplashAd(scenario: string): Promise<void> {
    adLog.info('MXSplashManager showSplash')
    trackCmgoEvent('MX.Splash.S')
    this.reporter.reportRequest(scenario)
    await adSdk.show('splash', this.placementId)
  }

  private get placementId(): string {
    return this.placement?.id ?? ''
  }

  private onLeave(): void {
    const mayPreload = this.mayShow()
    adLog.info(`进入后台 业务层判断是否预加载: ${mayPreload}`)
    if (!mayPreload) return
    void this.preloadSplashInBackground()
    this.backgroundSince = Date.now()
  }

  private async preloadSplashInBackground(): Promise<void> {
    adLog.info('后台时预加载 开屏 广告.')
    if (await this.isSplashReady()) adLog.info('后台开屏广告 already.')
    else await this.loadSplashAd()
  }

  private async onReturn(): Promise<void> {
    const seconds = Math.trunc((Date.now() - this.backgroundSince) / 1000)
    const { newUserAdShowGapSeconds, hotLaunchAdShowGapSeconds } = loadSplashAdConfig()
    if (newUserAdShowGapSeconds !== 0 && hotLaunchAdShowGapSeconds !== 0)
      this.setSplashReturnGap(hotLaunchAdShowGapSeconds)
    if (seconds <= this.returnGap) adLog.info(`不展示开屏 时间间隔还未到 ${seconds} : ${this.returnGap}`)
    else if (this.mayShow()) await this.showSplashOnReturn()
  }

  private async showSplashOnReturn(): Promise<void> {
    adLog.info('后台超时 可以展示开屏广告')
    if (!(await this.isSplashReady())) return adLog.info('开屏广告 not ready.')
    this.backgroundSince = Date.now()
    adHelper().isSplashShowing = true
    await this.showSplashAd('后台进入展示').finally(() => {
      adHelper().isSplashShowing = false
    })
  }
}

export const splashAdManager = single(() => new SplashAdManager())
