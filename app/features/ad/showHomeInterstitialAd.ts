import { getLogger } from '../../core/log'
import { type AdPlacement, adHelper } from './AdHelper'
import { interstitialAdManager } from './InterstitialAdManager'
import { countInterstitialShown } from './interstitialRule'

/** Over the home page, so often a day. Ads on return to the app aren't counted. */
export async function showHomeInterstitialAd(scene: AdPlacement): Promise<void> {
  if (adHelper().isSplashShowing) return getLogger('AppLog').info('开屏广告正在展示，插屏广告不展示')
  const { interstitialPlacement } = adHelper()
  if (await interstitialAdManager().showInterstitialForScene(interstitialPlacement, scene, '插屏-首页'))
    countInterstitialShown()
}
