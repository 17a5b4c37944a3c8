import { AppEventBus } from '../../core/AppEventBus'
import { single } from '../../core/single'

/** How the videos of one preview tell each other what they do. */
export const mediaEventBus = single(() => new AppEventBus())

/** This video plays now: the others rest. */
export class MediaPauseEvent {
  constructor(readonly playingId: number) {}
}

export class MediaPlayEvent {
  constructor(readonly id: number) {}
}

/** Brings a video's progress to a share of the whole, or back to where the videos before it end. */
export class MediaProgressEvent {
  constructor(
    readonly id: number,
    readonly target: number | 'preceding',
  ) {}
}
