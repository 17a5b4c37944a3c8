import { type PointerEvent as Press, useRef, useState } from 'react'
import { followSwipe } from '../../../ui/followSwipe'
import { animateValue } from '../../../ui/motion/animateValue'
import { pointsOf, screenWidth } from '../../../ui/screen'
import { takeTouch } from '../../../ui/takeTouch'
import type { PondScroll } from './PondScroll'

const dragStart = 8
/** A bubble nearer to the rim is cut off. */
const edge = 50
/** A quick pull goes on for so many seconds. */
const coasting = 0.25
const course = { duration: 600, easing: 'cubic-bezier(0, 0, 0.2, 1)' }

/**
 * A pull aside moves the bubbles, between these limits; one up or down moves the page. A finger does that by itself, for a
 * mouse it is done here.
 */
export function usePondDrag(limits: { min: number; max: number }, scroll: PondScroll) {
  const [shift, setShift] = useState(0)
  const stop = useRef(() => {})
  const within = (shift: number) => Math.min(limits.max, Math.max(limits.min, shift))
  const glide = (from: number, wanted: number) => {
    const to = within(wanted)
    stop.current = animateValue(course, (progress) => setShift(from + progress * (to - from)))
  }

  const press = (press: Press) => {
    if (press.button !== 0) return
    stop.current()
    const ended = new AbortController()
    const { signal } = ended
    let way: 'aside' | 'along' | null = null
    let page: ReturnType<PondScroll['hold']> | null = null
    const move = (event: PointerEvent) => {
      const [x, y] = [pointsOf(event.clientX - press.clientX), pointsOf(event.clientY - press.clientY)]
      if (!way && Math.max(Math.abs(x), Math.abs(y)) < dragStart) return
      way ??= Math.abs(x) >= Math.abs(y) ? 'aside' : 'along'
      if (way === 'aside') return setShift(within(shift + x))
      if (press.pointerType !== 'mouse') return
      page ??= scroll.hold()
      page.pull(y)
    }
    const release = () => {
      ended.abort()
      page?.release()
      // It also clicks where it lets go.
      if (page) takeTouch()
    }
    window.addEventListener('pointermove', move, { signal })
    for (const type of ['pointerup', 'pointercancel']) window.addEventListener(type, release, { signal })
    followSwipe(press.nativeEvent, (end, velocity) => {
      const from = within(shift + pointsOf(end.clientX - press.clientX))
      glide(from, from + coasting * velocity)
    })
  }
  const bringIntoView = (x: number) => {
    if (Math.abs(x + shift) > screenWidth() / 2 - edge) glide(shift, -x)
  }
  return { shift: within(shift), press, bringIntoView }
}
