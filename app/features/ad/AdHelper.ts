import { manifestValue } from '../../core/manifest'
import { single } from '../../core/single'

/** A placement for ads, or a scene in which one is shown, as the ad company knows it. */
export interface AdPlacement {
  readonly id: string
}

const setting = (name: string): AdPlacement => ({ id: manifestValue(`ad/${name}`) })

/** What all kinds of ads have in common. */
export class AdHelper {
  readonly splashPlacement = setting('splash')
  readonly interstitialPlacement = setting('interstitial')
  readonly interstitialHomeScene = setting('interstitialHomeScene')
  readonly rewardedPlacement = setting('rewarded')
  readonly rewardedDefaultScene = setting('rewardedDefaultScene')
  readonly rewardedSamplePlacement = setting('rewardedSample')
  /** Where a rewarded video is watched. */
  readonly rewardedPointsScene = setting('rewardedPointsScene')
  readonly rewardedWelfareScene = setting('rewardedWelfareScene')
  readonly rewardedHabitScene = setting('rewardedHabitScene')

  /** ms since the epoch. Every rule looks at it; the first ad of a run waits for no other. */
  lastFullScreenAdAt = new Date(1999, 0, 1).getTime()
  /** While the person returns to the app. */
  isSplashShowing = false
  /** One start in a run shows an ad. */
  splashSuppressed = false
}

export const adHelper = single(() => new AdHelper())
