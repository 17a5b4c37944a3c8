import { type MouseEvent, type PointerEvent, useEffect, useState, type WheelEvent } from 'react'
import { pointsOf } from '../screen'

export interface Point {
  x: number
  y: number
}

/** What the fingers did between two events, in points. The place is the middle between them. */
export interface FingerMove extends Point {
  fingers: number
  dx: number
  dy: number
  /** By how much they went apart. */
  spread: number
}

/** The fingers on an element, or the mouse while its button is down. */
class Fingers {
  private readonly places = new Map<number, Point>()

  get count(): number {
    return this.places.size
  }

  put(event: PointerEvent): void {
    event.currentTarget.setPointerCapture(event.pointerId)
    this.places.set(event.pointerId, placeOf(event))
  }

  lift(event: PointerEvent): void {
    this.places.delete(event.pointerId)
  }

  /** Nothing for a mouse that only passes by. */
  move(event: PointerEvent): FingerMove | null {
    if (!this.places.has(event.pointerId)) return null
    const before = this.shape()
    this.places.set(event.pointerId, placeOf(event))
    const { x, y, width } = this.shape()
    const spread = before.width > 0 ? width / before.width : 1
    return { fingers: this.count, dx: x - before.x, dy: y - before.y, spread, x, y }
  }

  private shape() {
    const places = [...this.places.values()]
    const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
    const [x, y] = [mean(places.map((place) => place.x)), mean(places.map((place) => place.y))]
    return { x, y, width: mean(places.map((place) => Math.hypot(place.x - x, place.y - y))) }
  }
}

/** Seen from the middle of the element that listens. */
function placeOf({ currentTarget, clientX, clientY }: MouseEvent): Point {
  const box = currentTarget.getBoundingClientRect()
  return {
    x: pointsOf(clientX - box.left - box.width / 2),
    y: pointsOf(clientY - box.top - box.height / 2),
  }
}

interface Touched {
  press(place: Point): void
  move(step: FingerMove): void
  /** The last finger has left, or the phone has taken the touch for itself. */
  release(isCancelled: boolean): void
  /** A touch that stayed where it was. */
  tap?(): void
}

/** Two fingers on a trackpad come as a wheel with the control key, by which browsers enlarge the whole page. */
function keepBrowserSize(event: globalThis.WheelEvent): void {
  if (event.ctrlKey) event.preventDefault()
}

/** Listeners for an element that follows the fingers. A mouse wheel counts as two fingers that spread. */
export function useFingers(touched: Touched) {
  const [fingers] = useState(() => new Fingers())
  const [isHeld, setHeld] = useState(false)
  useEffect(() => {
    window.addEventListener('wheel', keepBrowserSize, { passive: false })
    return () => window.removeEventListener('wheel', keepBrowserSize)
  }, [])
  const release = (event: PointerEvent) => {
    fingers.lift(event)
    if (fingers.count > 0) return
    setHeld(false)
    touched.release(event.type === 'pointercancel')
  }
  const listeners = {
    onPointerDown(event: PointerEvent) {
      fingers.put(event)
      setHeld(true)
      if (fingers.count === 1) touched.press(placeOf(event))
    },
    onPointerMove(event: PointerEvent) {
      const step = fingers.move(event)
      if (step) touched.move(step)
    },
    onPointerUp: release,
    onPointerCancel: release,
    onClick: () => touched.tap?.(),
    onWheel(event: WheelEvent) {
      touched.move({ fingers: 2, dx: 0, dy: 0, spread: 0.998 ** event.deltaY, ...placeOf(event) })
    },
  }
  return { isHeld, listeners }
}
