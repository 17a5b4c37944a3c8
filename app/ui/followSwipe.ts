import { pointsOf } from './screen'
import { takeTouch } from './takeTouch'

const swipeStart = 8
/** What came before doesn't tell how fast the finger was when it let go. */
const lastMoment = 200

/** Follows a press. One that goes aside tells where it ended, and how many points a second it then made to the right. */
export function followSwipe(press: PointerEvent, onEnd: (end: PointerEvent, velocity: number) => void): void {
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
    const x = Math.abs(pointsOf(event.clientX - press.clientX))
    const y = Math.abs(pointsOf(event.clientY - press.clientY))
    if (isSwipe || Math.max(x, y) < swipeStart) return
    if (x > y) isSwipe = true
    else ended.abort()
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
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', release, { signal })
  window.addEventListener('pointercancel', () => ended.abort(), { signal })
  // A mouse would carry a picture away.
  window.addEventListener('dragstart', (event) => event.preventDefault(), { signal })
}
