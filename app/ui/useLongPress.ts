import { type MouseEvent, type PointerEvent, useRef } from 'react'
import { lightHaptic } from '../host/device'
import { pointsOf } from './screen'
import { takeTouch } from './takeTouch'

const holdTime = 500
/** A finger never lies quite still. */
const reach = 8

/** For an element that does something else when it is held, or clicked with the other mouse button. */
export function useLongPress<Held extends HTMLElement>(onHold: ((element: Held) => void) | undefined) {
  const press = useRef<{ at: number; x: number; y: number; timer: ReturnType<typeof setTimeout> } | null>(
    null,
  )
  const wasHeld = useRef(false)
  if (!onHold) return {}

  const end = () => {
    clearTimeout(press.current?.timer)
    press.current = null
  }
  const hold = (element: Held) => {
    end()
    wasHeld.current = true
    // Letting go is no tap, neither here nor on what has opened under the finger.
    takeTouch()
    lightHaptic()
    onHold(element)
  }
  return {
    onPointerDown(event: PointerEvent<Held>) {
      wasHeld.current = false
      if (event.button !== 0) return
      const element = event.currentTarget
      press.current = {
        at: event.timeStamp,
        x: event.clientX,
        y: event.clientY,
        timer: setTimeout(() => hold(element), holdTime),
      }
    },
    onPointerMove({ clientX, clientY }: PointerEvent<Held>) {
      const { x, y } = press.current ?? { x: clientX, y: clientY }
      if (pointsOf(Math.hypot(clientX - x, clientY - y)) > reach) end()
    },
    onPointerUp({ timeStamp, currentTarget }: PointerEvent<Held>) {
      // A busy phone comes to the timer only when the finger has gone.
      if (press.current && timeStamp - press.current.at >= holdTime) hold(currentTarget)
      else end()
    },
    onPointerCancel: end,
    onContextMenu(event: MouseEvent<Held>) {
      event.preventDefault()
      if (!wasHeld.current) hold(event.currentTarget)
      wasHeld.current = false
    },
  }
}
