import { trackEvent } from '../../../core/analytics'
import { ValueNotifier } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { exitOnSecondBack } from '../../../ui/exitOnSecondBack'
import { StagedViewModel } from '../../../ui/motion/StagedViewModel'
import { FeatureCarousel } from './FeatureCarousel'
import { preGuidancePages } from './preGuidancePages'

export const firstTurnTime = 200

/** What the app can do, for somebody who has never signed in on this phone. */
export class PreGuidanceViewModel extends StagedViewModel {
  /** From the last page to the first: a first small move shows that there are more. */
  readonly carousel = new FeatureCarousel(preGuidancePages, preGuidancePages.length - 1)
  readonly autoplay = new ValueNotifier(false)

  override initViewModel(): void {
    trackEvent('guide_show')
    void this.play()
  }

  override onSystemBack(): boolean {
    exitOnSecondBack()
    return true
  }

  readonly turnTo = (position: number, isSwipe: boolean): void => {
    if (isSwipe) trackEvent('guide_sl')
    this.carousel.turnTo(position)
  }

  start(): void {
    setStoreValue(false, 'is_show_guide', commonStore())
    const seen = this.carousel.viewedPages.map(({ title }) => title)
    trackEvent('guide_ck', { finish_page: seen.join(',') })
    void appRouter().push('/login_page')
  }

  private async play(): Promise<void> {
    await this.wait(500)
    this.carousel.turnTo(this.carousel.position.value + 1)
    await this.wait(firstTurnTime)
    this.autoplay.value = true
  }
}
