import { BaseViewModel } from '../../../core/BaseViewModel'
import { isMotionReduced } from '../../../ui/motion/isMotionReduced'

/** One step of the guide, from the moment it shows until the next one takes its place. */
export class GuideStepViewModel extends BaseViewModel {
  protected startedAt = Date.now()
  private waits = new AbortController()

  override disposeViewModel(): void {
    this.waits.abort()
    super.disposeViewModel()
  }

  /** ms, for the events. */
  protected get guideDurationMs(): number {
    return Date.now() - this.startedAt
  }

  /** Has no end when the waits are ended, or the step is over: whoever waits then does nothing more. */
  protected pause(ms: number): Promise<void> {
    const { signal } = this.waits
    return new Promise((done) => setTimeout(() => signal.aborted || done(), ms))
  }

  /** While something moves: no time at all where motion is reduced. */
  protected pauseForMotion(ms: number): Promise<void> {
    return this.pause(isMotionReduced() ? 0 : ms)
  }

  protected endWaits(): void {
    this.waits.abort()
    this.waits = new AbortController()
  }
}
