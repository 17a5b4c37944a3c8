import { pointsOf } from './screen'
import { takeTouch } from './takeTouch'

const swipeStart = 8
/** What came before doesn't tell how fast the finger was when it let go. */
const lastMoment = 200

/**
 * Follows a press. One that goes aside tells where it ended, and how many points a second it then made to the right. On
 * its way `onMove` is given the points that it has made, and nothing once the finger has gone.
 */
export function followSwipe(
  press: PointerEvent,
  onEnd: (end: PointerEvent, velocity: number) => void,
  onMove?: (distance?: number) => void,
): void {
  const ended = new AbortController()
  const { signal } = ended
  let trail = [press]
  let isSwipe = false

  const follow = (event: PointerEvent) => {
    trail = [...trail, event].filter(({ timeStamp }) => event.timeStamp - timeStamp < lastMoment)
  }
  const move = (event: PointerEvent) => {
    if (event.pointerId !== press.pointerId) return
    follow(event)
    const x = pointsOf(event.clientX - press.clientX)
    const y = pointsOf(event.clientY - press.clientY)
    if (!isSwipe && Math.max(Math.abs(x), Math.abs(y)) < swipeStart) return
    if (isSwipe || Math.abs(x) > Math.abs(y)) {
      isSwipe = true
      onMove?.(x)
    } else ended.abort()
  }
  const release = (event: PointerEvent) => {
    if (event.pointerId !== press.pointerId) return
    ended.abort()
    if (!isSwipe) return
    // A mouse also clicks where it lets go.
    takeTouch()
    follow(event)
    const [first = event] = trail
    const time = event.timeStamp - first.timeStamp
    onEnd(event, time > 0 ? (pointsOf(event.clientX - first.clientX) / time) * 1000 : 0)
  }
  signal.addEventListener('abort', () => isSwipe && onMove?.())
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', release, { signal })
  window.addEventListener('pointercancel', () => ended.abort(), { signal })
  // A mouse would carry a picture away.
  window.addEventListener('dragstart', (event) => event.preventDefault(), { signal })
}
