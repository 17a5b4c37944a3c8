import { ValueNotifier } from '../../../core/Observable'
import type { AdKind, AdStatus } from '../../adSdk'
import { PanelSetting } from '../../PanelSetting'

export type FullScreenAd = Exclude<AdKind, 'native' | 'banner'>

/** s that somebody has to watch for the reward. */
export const videoTime = new PanelSetting<number>('rewardedAdTime', 5)
const splashTime = 5

/** An ad on the screen, and what it reports meanwhile. */
export class AdPlay {
  /** s until a splash ad closes, or a video pays. */
  readonly remaining: ValueNotifier<number>
  private readonly timer: ReturnType<typeof setInterval> | undefined

  constructor(
    readonly kind: FullScreenAd,
    private readonly report: (status: AdStatus) => void,
  ) {
    this.remaining = new ValueNotifier(kind === 'rewarded' ? videoTime.value : splashTime)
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
