import { appEventBus } from '../../core/AppEventBus'
import { getLogger } from '../../core/log'
import { BottomNavigatorType } from '../home/BottomNavigatorType'
import { HomeTabChangedEvent } from '../home/events'
import { adEventHub } from './AdEventHub'
import { adHelper } from './AdHelper'
import { loadInterstitialAdConfig } from './adConfigs'
import { interstitialAdManager } from './InterstitialAdManager'
import { interstitialRule } from './interstitialRule'
import { splashAdManager } from './SplashAdManager'
import { SplashAdViewModel } from './SplashAdViewModel'
import { showHomeInterstitialAd } from './showHomeInterstitialAd'
import { checkSplashAdRule, shouldShowSplashAd } from './splashRule'

const log = getLogger('AppLog')

/** Sets up the ads that show by themselves. */
export function initAdServices(): void {
  for (const kind of ['splash', 'native', 'banner'] as const) adEventHub().follow(kind)
  const { splashPlacement, interstitialPlacement, interstitialHomeScene } = adHelper()
  splashAdManager().attachSplashAdManager(splashPlacement, checkSplashAdRule)
  const placements = { placement: interstitialPlacement, scene: interstitialHomeScene }
  interstitialAdManager().initInterstitialAdManager(placements, interstitialRule)
  appEventBus().subscribeEvent(HomeTabChangedEvent, onHomeTabSwitchForAd, 'AdUtilsHomeTabChangedEvent')
}

/** None when the start goes on without one. */
export const splashAdOfStart = (goHome: () => void) =>
  shouldShowSplashAd() ? new SplashAdViewModel(goHome) : null

function onHomeTabSwitchForAd({ tab }: HomeTabChangedEvent): void {
  const { chart, wish } = BottomNavigatorType
  if (loadInterstitialAdConfig().dayLimitCount <= 0) log.info('插屏广告被禁用')
  else if (tab === chart || tab === wish) {
    log.info('切换tab，请求显示插屏广告')
    void showHomeInterstitialAd(adHelper().interstitialHomeScene)
  }
}
