import { type MouseEvent, type PointerEvent, useRef, useState } from 'react'
import { pointsOf } from '../../ui/screen'

const dragStart = 8
const longPressTime = 500

/** A thing that is dragged about and can be pressed long; what it holds is then not clicked. */
export function useMovable(onLongPress: () => void) {
  const [offset, setOffset] = useState({ x: 0, y: 0 })
  const press = useRef<{ x: number; y: number; timer: ReturnType<typeof setTimeout> } | null>(null)
  const isClick = useRef(true)

  const end = () => {
    clearTimeout(press.current?.timer)
    press.current = null
  }
  const listeners = {
    onPointerDown({ clientX: x, clientY: y }: PointerEvent) {
      isClick.current = true
      const timer = setTimeout(() => {
        isClick.current = false
        onLongPress()
      }, longPressTime)
      press.current = { x, y, timer }
    },
    onPointerMove({ clientX, clientY, currentTarget, pointerId }: PointerEvent) {
      const from = press.current
      if (!from) return
      const [x, y] = [pointsOf(clientX - from.x), pointsOf(clientY - from.y)]
      if (isClick.current && Math.hypot(x, y) < dragStart) return
      isClick.current = false
      clearTimeout(from.timer)
      currentTarget.setPointerCapture(pointerId)
      press.current = { ...from, x: clientX, y: clientY }
      setOffset((old) => ({ x: old.x + x, y: old.y + y }))
    },
    onPointerUp: end,
    onPointerCancel: end,
    onClickCapture(event: MouseEvent) {
      if (!isClick.current) event.stopPropagation()
    },
  }
  return { offset, listeners }
}
