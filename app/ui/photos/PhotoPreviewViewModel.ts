import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { screenHeight, screenWidth } from '../screen'
import { fitted, pannedPhoto, zoomedPhoto } from './photoPlace'
import type { Size } from './pictureFile'
import type { FingerMove, Point } from './useFingers'

export interface PreviewPhoto {
  /** An address, a picture of the app, or a file of the phone. */
  source: string | File
  /** Pairs the photo with the picture that shows it on the page below. */
  tag: string
}

const dismissDistance = 100
/** ms of the way back of a photo that was let go. */
const returnTime = 300
/** Points until a tap is a movement. */
const tapReach = 5
const turnDistance = 50
const origin: Point = { x: 0, y: 0 }

/** One finger turns to the next photo, pulls this one away, or moves one that is larger than the screen. */
type Gesture = 'turn' | 'pull' | 'pan'

export class PhotoPreviewViewModel extends BaseViewModel {
  readonly index: Observable<number>
  /** How far the photos are pushed aside. */
  readonly turned = new Observable(0)
  readonly pulled = new Observable(origin)
  readonly isReturning = new Observable(false)
  readonly place = new Observable(fitted)
  /** What an image can show. */
  readonly sources: readonly string[]
  private readonly sizes = new Map<number, Size>()
  private gesture: Gesture | null = null
  private travelled = origin
  private returning: ReturnType<typeof setTimeout> | undefined

  constructor(
    readonly photos: readonly PreviewPhoto[],
    initIndex: number,
  ) {
    super()
    this.sources = photos.map(({ source }) =>
      typeof source === 'string' ? source : URL.createObjectURL(source),
    )
    this.index = new Observable(Math.max(0, Math.min(initIndex, photos.length - 1)))
  }

  override initViewModel(): void {
    this.watchObservables([this.index, this.turned, this.pulled, this.isReturning, this.place])
    this.keep(
      () => clearTimeout(this.returning),
      () => {
        for (const [index, { source }] of this.photos.entries())
          if (source instanceof File) URL.revokeObjectURL(this.sources[index] ?? '')
      },
    )
  }

  close(): void {
    appRouter().popPageOf(this)
  }

  takeSize(index: number, size: Size): void {
    this.sizes.set(index, size)
  }

  show(index: number): void {
    if (this.sources[index] === undefined) return
    this.index.value = index
    this.place.value = fitted
  }

  press(): void {
    this.endReturn()
    // A mouse wheel leaves one behind.
    this.gesture = null
    this.travelled = origin
  }

  move(step: FingerMove): void {
    if (step.fingers > 1) {
      this.gesture ??= 'pan'
      if (this.gesture === 'pan') this.zoom(step)
    } else if (this.gesture) {
      this.follow(this.gesture, step.dx, step.dy)
    } else {
      const { x, y } = this.travelled
      this.travelled = { x: x + step.dx, y: y + step.dy }
      this.startGesture()
    }
  }

  /** The last finger has left. A touch that the phone took for itself closes nothing. */
  release(isCancelled: boolean): void {
    if (this.gesture === 'turn') this.endTurn()
    if (this.gesture !== 'pull') return
    if (isCancelled || this.pulled.value.y <= dismissDistance) this.startReturn()
    else this.close()
  }

  /** A mouse also clicks where a movement ends. */
  tap(): void {
    if (this.gesture === null) this.close()
  }

  private startGesture(): void {
    const { x, y } = this.travelled
    if (Math.hypot(x, y) < tapReach) return
    const isUpright = Math.abs(y) > Math.abs(x)
    const { place } = this
    const panned = pannedPhoto(place.value, this.photo, isUpright ? 0 : x, isUpright ? y : 0)
    const hasRoom = panned.x !== place.value.x || panned.y !== place.value.y
    this.gesture = hasRoom ? 'pan' : isUpright ? 'pull' : 'turn'
    this.follow(this.gesture, x, y)
  }

  private follow(gesture: Gesture, dx: number, dy: number): void {
    const { x, y } = this.pulled.value
    if (gesture === 'pan') this.place.value = pannedPhoto(this.place.value, this.photo, dx, dy)
    if (gesture === 'pull') this.pulled.value = { x: x + dx, y: y + dy }
    if (gesture === 'turn') this.turned.value += dx
  }

  private zoom({ dx, dy, spread, x, y }: FingerMove): void {
    const panned = pannedPhoto(this.place.value, this.photo, dx, dy)
    this.place.value = zoomedPhoto(panned, this.photo, spread, { x, y })
  }

  private endTurn(): void {
    const way = this.turned.value
    this.turned.value = 0
    if (Math.abs(way) > turnDistance) this.show(this.index.value - Math.sign(way))
  }

  private startReturn(): void {
    this.isReturning.value = true
    this.returning = setTimeout(() => this.endReturn(), returnTime)
  }

  private endReturn(): void {
    clearTimeout(this.returning)
    this.isReturning.value = false
    this.pulled.value = origin
  }

  /** Until a photo has come it counts as one that fills the screen. */
  private get photo(): Size {
    return this.sizes.get(this.index.value) ?? { width: screenWidth(), height: screenHeight() }
  }
}

/** 1 until the photo is pulled down, then smaller, down to 0.7 at the distance that closes the page. */
export function pulledScale(y: number): number {
  return 1 - 0.3 * Math.min(Math.max(y / dismissDistance, 0), 1)
}

/** At most three dots stand for all photos: the first, those between, the last. */
export function previewDots(count: number, index: number): boolean[] {
  if (count < 3) return Array.from({ length: count }, (_, dot) => dot === index)
  return [index === 0, index > 0 && index < count - 1, index === count - 1]
}
