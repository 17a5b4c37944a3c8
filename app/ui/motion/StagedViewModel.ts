import { BaseViewModel } from '../../core/BaseViewModel'
import { isMotionReduced } from './isMotionReduced'

/** Of what comes in part by part, or plays in steps. */
export abstract class StagedViewModel extends BaseViewModel {
  /** ms. None where motion is reduced. Never ends once the page has gone: what was to follow ends there. */
  protected wait(duration: number): Promise<void> {
    return new Promise((done) => {
      const timer = setTimeout(done, isMotionReduced() ? 0 : duration)
      this.keep(() => clearTimeout(timer))
    })
  }
}
