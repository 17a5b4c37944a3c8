import { single } from '../core/single'
import { pointsOf } from './screen'

/** ms that people need to see that something has come or gone. */
const noticedAfter = 700
/** A tap that lies further from the last one is meant for something else. */
const sameSpot = 30

interface Touch {
  at: number
  x: number
  y: number
  on: unknown
}

/**
 * The second tap of an impatient finger is meant for what it saw before the first. When a layer of the screen has come
 * or gone in between, it presses nothing: a finger counts for 700 ms on the same spot, a mouse for as long as the
 * computer takes two clicks for one. Times are those of the touches, however late a busy phone comes to them.
 */
class SecondTaps {
  private changedAt = Number.NEGATIVE_INFINITY
  private last: Touch | null = null
  private firstClickAt = 0
  /** The touch that is under way is such a second one. */
  isUnderWay = false

  noteChange(): void {
    this.changedAt = performance.now()
  }

  press({ pointerType, target, timeStamp: at, clientX: x, clientY: y }: PointerEvent): void {
    // What stays under the finger may be tapped again: an arrow that leads on by a month.
    const on = (target instanceof Element && target.closest('button, a')) || target
    const touch = { at, x, y, on }
    this.isUnderWay = pointerType !== 'mouse' && this.isSecond(touch)
    if (!this.isUnderWay) this.last = touch
  }

  click(event: MouseEvent): void {
    const { detail, timeStamp } = event
    // The keyboard clicks without a touch.
    if (detail === 0) return
    if (detail === 1) this.firstClickAt = timeStamp
    const isCounted = detail > 1 && this.changedAt > this.firstClickAt
    if (!this.isUnderWay && !isCounted) return
    event.stopPropagation()
    event.preventDefault()
  }

  private isSecond({ at, x, y, on }: Touch): boolean {
    const { last, changedAt } = this
    if (!last || last.on === on || last.at > changedAt || at > changedAt + noticedAfter) return false
    return pointsOf(Math.hypot(x - last.x, y - last.y)) < sameSpot
  }
}

export const secondTaps = single(() => new SecondTaps())

export function dropSecondTaps(): void {
  window.addEventListener('pointerdown', (event) => secondTaps().press(event), true)
  window.addEventListener('click', (event) => secondTaps().click(event), true)
}
