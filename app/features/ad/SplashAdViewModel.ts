import { BaseViewModel } from '../../core/BaseViewModel'
import { adEventHub, adLog } from './AdEventHub'
import { adHelper } from './AdHelper'
import { interstitialAdManager } from './InterstitialAdManager'
import { MXSplashEvent, splashAdManager } from './SplashAdManager'
import { checkSplashAdRule } from './splashRule'

/** ms */
const leastWait = 2500
const longestWait = 10_000

const endings = [
  ['closed', 'splashDidClose'],
  ['showFailed', 'splashDidShowFailed'],
  ['timeout', 'splashDidTimeout'],
  ['loadFailed', 'splashDidFailToLoad'],
  ['unknown', 'splashUnknown'],
] as const

/** Shows an ad over the start picture when one comes in time, and goes on when it is over. */
export class SplashAdViewModel extends BaseViewModel {
  constructor(private readonly goHome: () => void) {
    super()
  }

  override initViewModel(): void {
    adLog.info('MXSplash init.')
    const latest = setTimeout(() => this.dismissSplash('maxLoadTimeOn'), longestWait)
    const earliest = setTimeout(() => void this.showWhenReady(), leastWait)
    this.keep(
      () => clearTimeout(latest),
      () => clearTimeout(earliest),
    )
    adLog.info('MXInterstitialMan 开屏预加载')
    void interstitialAdManager().preloadInterstitialAd()
    for (const [status, reason] of endings)
      this.keep(adEventHub().addListener(`splash.${status}`, () => this.dismissSplash(reason)))
    this.keep(
      adEventHub().addListener(MXSplashEvent.mXSplashEventDidshowSuccess.report, () => {
        adLog.info('开屏广告展示成功')
        adHelper().splashSuppressed = true
      }),
    )
    adLog.info('开始加载开屏广告')
    void splashAdManager().loadSplashAd()
  }

  private async showWhenReady(): Promise<void> {
    adLog.info('开屏最短加载时间到')
    const mayShow = checkSplashAdRule()
    adLog.info(`showAd call ${mayShow}`)
    const isReady = await splashAdManager().isSplashReady()
    adLog.info(`开屏广告 Ready = ${isReady}`)
    if (!mayShow || !isReady) {
      adLog.info('showAd false.')
      return this.dismissSplash(`showAd = ${mayShow}, ready = ${isReady}`)
    }
    adLog.info('will show splash.')
    adLog.info('开屏广告展示')
    await splashAdManager().showSplashAd('开屏展示')
  }

  private dismissSplash(reason: string): void {
    adLog.info(`dismissSplash ${reason}`)
    this.disposeViewModel()
    this.goHome()
  }
}
