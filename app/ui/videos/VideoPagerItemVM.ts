import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { MediaPauseEvent, MediaPlayEvent, MediaProgressEvent, mediaEventBus } from './mediaEvents'

export interface PagerVideo {
  id: number
  source: string
  /** The share of the whole at which its progress ends. */
  target: number
  /** The share at which the videos before it end. */
  preceding: number
  isBackwards?: boolean
}

/** One video of a row of which a single one plays. */
export class VideoPagerItemVM extends BaseViewModel {
  readonly isPlaying = new Observable(false)
  readonly isDone = new Observable(false)
  /** Below 0 it grows from the right. */
  readonly progress = new Observable(0)
  private isMovedByEvent = false

  constructor(
    private readonly video: PagerVideo,
    /** Of this very item: a video may show twice. */
    private readonly key: string,
  ) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.isPlaying, this.isDone, this.progress])
    const { id } = this.video
    const bus = mediaEventBus()
    this.keep(
      bus.subscribeEvent(
        MediaPauseEvent,
        (event) => event.playingId !== id && this.pause(),
        `${this.key} pause`,
      ),
      bus.subscribeEvent(MediaPlayEvent, (event) => event.id === id && this.play(), `${this.key} play`),
      bus.subscribeEvent(
        MediaProgressEvent,
        (event) => event.id === id && this.moveProgress(event.target),
        `${this.key} progress`,
      ),
    )
  }

  toggle(): void {
    if (this.isPlaying.value) {
      this.pause()
    } else {
      mediaEventBus().fireEvent(new MediaPauseEvent(this.video.id))
      this.play()
    }
  }

  /** The drawn progress has arrived. */
  endProgress(): void {
    if (this.isMovedByEvent) this.isDone.value = true
  }

  private play(): void {
    const { target, isBackwards } = this.video
    this.isMovedByEvent = false
    this.isPlaying.value = true
    this.progress.value = isBackwards ? -target : target
  }

  private pause(): void {
    this.isPlaying.value = false
  }

  private moveProgress(target: number | 'preceding'): void {
    const share = target === 'preceding' ? this.video.preceding : target
    this.isMovedByEvent = true
    if (share === this.progress.value) this.endProgress()
    else this.progress.value = share
  }
}
