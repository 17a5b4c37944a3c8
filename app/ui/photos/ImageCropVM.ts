import { getLogger } from '../../core/log'
import { ValueNotifier } from '../../core/Observable'
import { showToast } from '../toast'
import { largestArea, movedArea, zoomedArea } from './cropArea'
import { encodeJpeg, type PictureArea, type Size, sizeOf } from './pictureFile'
import type { FingerMove, Point } from './useFingers'

const quality = 0.95
/** Points around a corner of the frame that belong to it. */
const cornerReach = 20
const smallestPull = 0.25

/** A corner of the frame that a finger pulls inwards. */
interface Pull {
  x: 0 | 1
  y: 0 | 1
  /** What is left of the frame's width. */
  share: number
}

/** Which part of the picture lies in the frame. */
export class ImageCropVM {
  readonly area: ValueNotifier<PictureArea>
  readonly pull = new ValueNotifier<Pull | null>(null)
  private isBusy = false
  private readonly size: Size

  constructor(
    readonly picture: HTMLImageElement,
    readonly frame: Size,
    /** Ends the page. */
    private readonly close: (file: File) => void,
  ) {
    this.size = sizeOf(picture)
    this.area = new ValueNotifier(largestArea(this.size, frame.width / frame.height))
    const note = () =>
      getLogger('AppLog').info(`crop area: ${JSON.stringify([this.area.value, this.pull.value])}`)
    for (const source of [this.area, this.pull]) source.subscribe(note)
  }

  /** Places are told from the middle of the frame. */
  press({ x, y }: Point): void {
    const { width, height } = this.frame
    const distance = Math.hypot(Math.abs(x) - width / 2, Math.abs(y) - height / 2)
    if (distance <= cornerReach) this.pull.value = { x: x < 0 ? 0 : 1, y: y < 0 ? 0 : 1, share: 1 }
  }

  move({ dx, dy, spread, x, y }: FingerMove): void {
    const { width, height } = this.frame
    const place = { x: x / width + 0.5, y: y / height + 0.5 }
    const pull = this.pull.value
    if (pull) {
      const share = Math.max(Math.abs(place.x - 1 + pull.x), Math.abs(place.y - 1 + pull.y))
      this.pull.value = { ...pull, share: Math.min(Math.max(share, smallestPull), 1) }
    } else {
      const moved = movedArea(this.area.value, this.size, -dx / width, -dy / height)
      this.area.value = zoomedArea(moved, this.size, spread, place)
    }
  }

  /** What a pulled corner has left over fills the frame. */
  release(): void {
    const pull = this.pull.value
    this.pull.value = null
    if (pull) {
      const opposite = { x: 1 - pull.x, y: 1 - pull.y }
      this.area.value = zoomedArea(this.area.value, this.size, 1 / pull.share, opposite)
    }
  }

  async finish(): Promise<void> {
    if (this.isBusy) return
    this.isBusy = true
    try {
      const image = await encodeJpeg(this.picture, quality, this.area.value)
      this.close(new File([image], `image_${Date.now()}.jpg`, { type: image.type }))
    } catch (error) {
      showToast('图片处理失败，请重试')
      throw error
    } finally {
      this.isBusy = false
    }
  }
}
