import { flushSync } from 'react-dom'
import { lightHaptic } from '../host/device'
import { isMotionReduced } from './motion/isMotionReduced'
import { pointsOf } from './screen'
import { takeTouch } from './takeTouch'

const holdTime = 400
/** A finger never lies quite still. */
const reach = 6
/** So near to the edge of its list a dragged row scrolls it. */
const edge = 60

interface RowDrag {
  /** Without it a finger has to hold the row first. */
  startsAtOnce: boolean
  /** At the start, and whenever the row lies over another place. */
  onPlace(to: number): void
  onDrop(to: number): void
  /** Whatever became of it. */
  onEnd(): void
}

/** Follows a press on one of several rows below each other until it ends; gives what ends it before. */
export function startRowDrag(press: PointerEvent, row: HTMLElement, drag: RowDrag): () => void {
  const ended = new AbortController()
  const { signal } = ended
  const scroller = scrollerOf(row)
  const startScroll = scroller.scrollTop
  const rows = [...(row.parentElement?.children ?? [])] as HTMLElement[]
  const from = rows.indexOf(row)
  const middles = rows.map(({ offsetTop, offsetHeight }) => offsetTop + offsetHeight / 2)
  let y = press.clientY
  let to: number | null = null
  let frame = 0

  const follow = () => {
    const { top, bottom } = scroller.getBoundingClientRect()
    const over = Math.min(0, pointsOf(y - top) - edge) + Math.max(0, edge - pointsOf(bottom - y))
    // A row that was taken near the edge stays there until it is moved outwards.
    if (over * (y - press.clientY) > 0) scroller.scrollTop += Math.max(-edge, Math.min(edge, over)) / 5
    const way = pointsOf(y - press.clientY) + scroller.scrollTop - startScroll
    row.style.translate = `0 ${way}px`

    const upper = row.offsetTop + way
    const lower = upper + row.offsetHeight
    const place =
      from +
      middles.filter((middle, index) => index > from && middle < lower).length -
      middles.filter((middle, index) => index < from && middle > upper).length
    if (place !== to) drag.onPlace(place)
    to = place
    frame = requestAnimationFrame(follow)
  }
  const lift = () => {
    takeTouch()
    lightHaptic()
    follow()
  }
  const hold = drag.startsAtOnce ? undefined : setTimeout(lift, holdTime)

  const end = () => {
    if (signal.aborted) return
    ended.abort()
    clearTimeout(hold)
    cancelAnimationFrame(frame)
    row.style.translate = ''
    drag.onEnd()
  }
  const drop = () => {
    if (to === null) return end()
    const place = to
    const { top } = row.getBoundingClientRect()
    flushSync(() => {
      end()
      drag.onDrop(place)
    })
    const way = pointsOf(top - row.getBoundingClientRect().top)
    if (isMotionReduced()) return
    row.animate({ translate: [`0 ${way}px`, '0 0'], zIndex: [1, 1] }, { duration: 200, easing: 'ease-out' })
  }
  const move = ({ pointerId, clientX, clientY }: PointerEvent) => {
    if (pointerId !== press.pointerId) return
    y = clientY
    if (to !== null || pointsOf(Math.hypot(clientX - press.clientX, y - press.clientY)) < reach) return
    if (drag.startsAtOnce) lift()
    else end()
  }
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', drop, { signal })
  window.addEventListener('pointercancel', end, { signal })
  // While it is dragged, the finger neither scrolls nor opens the browser's menu.
  const keep = (event: Event) => to !== null && event.preventDefault()
  window.addEventListener('touchmove', keep, { signal, passive: false })
  window.addEventListener('contextmenu', keep, { signal })
  return end
}

/** What scrolls it. */
export function scrollerOf(element: HTMLElement): HTMLElement {
  const above = element.parentElement
  if (!above) return element
  return /auto|scroll/.test(getComputedStyle(above).overflowY) ? above : scrollerOf(above)
}
