import { trackEvent } from '../../../core/analytics'
import { Observable } from '../../../core/Observable'
import { animateValue } from '../../../ui/motion/animateValue'
import { topSafeInset } from '../../../ui/screen'

type Point = readonly [x: number, y: number]

function cubic([from, one, two, to]: readonly [Point, Point, Point, Point]): string[] {
  return Array.from({ length: 20 }, (_, index) => {
    const t = (index + 1) / 20
    const at = (axis: 0 | 1) =>
      (1 - t) ** 3 * from[axis] +
      3 * (1 - t) ** 2 * t * one[axis] +
      3 * (1 - t) * t ** 2 * two[axis] +
      t ** 3 * to[axis]
    return `${at(1).toFixed(4)} ${(100 * at(0)).toFixed(2)}%`
  })
}

const middle = [0.198, 0.541] as const
/** Nearly there after a third of the time. */
const easing = `linear(0, ${[
  ...cubic([[0, 0], [0.056, 0.024], [0.108, 0.3085], middle]),
  ...cubic([middle, [0.3655, 1], [0.5465, 0.989], [1, 1]]),
]})`

/** What stays of the pond when it is closed, below the phone's own bar. */
const closedHeight = 156
const longestWay = 1000
const closesAfter = 1000
const restsAfter = 80
const almostOpen = 10

/**
 * The plans are pulled over the pond. Whoever lets go on the way finds it open or closed, whichever was nearer. All
 * lengths are points; only what is in front has any.
 */
export class PondScroll {
  /** Whether it is more than half open. */
  readonly pondExpanded = new Observable(true)
  /** 0 until the pond has been in front. */
  readonly pondHeight = new Observable(0)
  pondHeaderHeight = closedHeight
  private pondOffset = 0
  private scroller: HTMLElement | null = null
  private openness = 1
  private readonly followers = new Set<HTMLElement>()
  private isTouched = false
  private hasClosed = false
  private snapTimer: ReturnType<typeof setTimeout> | undefined
  private stop = () => {}
  private isMoving = false

  /** React's `ref` of what scrolls. It is let go whenever something else is in front. */
  readonly attach = (scroller: HTMLElement | null): (() => void) | undefined => {
    if (!scroller) return
    this.scroller = scroller
    const gone = new AbortController()
    const { signal } = gone
    const touch = (isTouched: boolean) => () => {
      this.isTouched = isTouched
      if (isTouched) this.stop()
    }
    scroller.addEventListener('scroll', () => this.onPondScroll(scroller.scrollTop), { signal })
    scroller.addEventListener('wheel', () => this.stop(), { signal, passive: true })
    scroller.addEventListener('touchstart', touch(true), { signal, passive: true })
    for (const type of ['touchend', 'touchcancel']) scroller.addEventListener(type, touch(false), { signal })
    const sizes = new ResizeObserver(() => this.measure(scroller))
    sizes.observe(scroller)
    this.measure(scroller)
    const closing = setTimeout(() => this.closeFirst(), this.hasClosed ? 0 : closesAfter)
    return () => {
      gone.abort()
      sizes.disconnect()
      clearTimeout(closing)
      clearTimeout(this.snapTimer)
      this.stop()
      this.isTouched = false
      // Whoever has gone to write a wish finds it in the open pond.
      this.hasClosed = true
      this.scroller = null
    }
  }

  /**
   * React's `ref` of what looks different in the closed pond: its `--open` is 1 while the pond is open, and 0 when it is
   * closed. Only these few hear of it: in each frame the style of everything that does is worked out anew.
   */
  readonly follow = (follower: HTMLElement | null): (() => void) | undefined => {
    if (!follower) return
    this.followers.add(follower)
    this.tell(follower)
    return () => void this.followers.delete(follower)
  }

  expandPond(): void {
    this.moveTo(0)
  }

  collapsePond(): void {
    // Behind another page nothing moves: it is closed when it shows again.
    if (!this.scroller) this.pondExpanded.value = false
    this.moveTo(this.closingDistance)
  }

  togglePond(): void {
    if (this.pondExpanded.value) this.collapsePond()
    else this.expandPond()
  }

  /** A mouse pulls the page as a finger does. */
  hold(): { pull(way: number): void; release(): void } {
    this.stop()
    this.isTouched = true
    const from = this.pondOffset
    return {
      pull: (way) => this.scroller?.scrollTo({ top: from - way }),
      release: () => {
        this.isTouched = false
      },
    }
  }

  private tell({ style }: HTMLElement): void {
    style.setProperty('--open', this.openness.toFixed(4))
  }

  private get closingDistance(): number {
    return this.pondHeight.value - this.pondHeaderHeight
  }

  /** The first sight is the open pond. */
  private closeFirst(): void {
    if (this.hasClosed) this.snap()
    else if (!this.isTouched) this.collapsePond()
    this.hasClosed = true
  }

  private measure(scroller: HTMLElement): void {
    const { clientHeight } = scroller
    if (clientHeight === 0) return
    this.pondHeaderHeight = topSafeInset() + closedHeight
    if (clientHeight !== this.pondHeight.value) this.pondHeight.value = clientHeight
    scroller.scrollTop = this.pondExpanded.value ? this.pondOffset : this.closingDistance
    this.onPondScroll(scroller.scrollTop)
  }

  private onPondScroll(offset: number): void {
    if (offset > this.pondHeight.value) return
    if (offset === 0 && this.pondOffset !== 0) trackEvent('wishpond_show')
    this.pondOffset = offset
    this.openness = Math.min(1, Math.max(0, 1 - offset / this.closingDistance))
    for (const follower of this.followers) this.tell(follower)
    const isExpanded = offset < this.closingDistance / 2
    if (isExpanded !== this.pondExpanded.value) this.pondExpanded.value = isExpanded
    // Whoever opens it after that keeps it open.
    if (!isExpanded) this.hasClosed = true
    this.waitForRest()
  }

  private waitForRest(): void {
    clearTimeout(this.snapTimer)
    this.snapTimer = setTimeout(() => {
      if (this.isTouched || this.isMoving) this.waitForRest()
      else this.snap()
    }, restsAfter)
  }

  private snap(): void {
    if (this.pondOffset > this.closingDistance - 1) return
    if (this.pondOffset < almostOpen || this.pondExpanded.value) this.expandPond()
    else this.collapsePond()
  }

  /** The farther, the longer it takes. */
  private moveTo(to: number): void {
    this.stop()
    const { scroller, pondOffset: from } = this
    if (!scroller || from === to) return
    this.isMoving = true
    const duration = Math.min(longestWay, (longestWay * Math.abs(to - from)) / this.closingDistance)
    const stop = animateValue({ duration: Math.max(1, duration), easing }, (progress) => {
      scroller.scrollTop = from + progress * (to - from)
      if (progress === 1) this.isMoving = false
    })
    this.stop = () => {
      stop()
      this.isMoving = false
    }
  }
}
