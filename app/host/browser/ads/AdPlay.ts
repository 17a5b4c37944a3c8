import { ValueNotifier } from '../../../core/Observable'
import type { AdKind, AdStatus } from '../../adSdk'

export type FullScreenAd = Exclude<AdKind, 'native' | 'banner'>

/** An ad on the screen, and what it reports meanwhile. */
export class AdPlay {
  /** s until a splash ad closes, or a video pays. */
  readonly remaining = new ValueNotifier(5)
  private readonly timer: ReturnType<typeof setInterval> | undefined

  constructor(
    readonly kind: FullScreenAd,
    private readonly report: (status: AdStatus) => void,
  ) {
    report(kind === 'rewarded' ? 'playStarted' : 'shown')
    if (kind !== 'interstitial') this.timer = setInterval(() => this.countDown(), 1000)
  }

  click(): void {
    this.report('clicked')
  }

  close(): void {
    clearInterval(this.timer)
    if (this.kind === 'splash') this.report('willClose')
    this.report('closed')
  }

  private countDown(): void {
    this.remaining.value -= 1
    if (this.remaining.value > 0) return
    clearInterval(this.timer)
    if (this.kind === 'splash') this.close()
    else {
      this.report('playEnded')
      this.report('rewardGranted')
    }
  }
}
