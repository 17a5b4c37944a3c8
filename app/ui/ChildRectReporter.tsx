import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { type Rect, rectOnPhone } from './screen'

interface Props {
  children: ReactNode
  /** Without it nobody asks. */
  onRect: ((rect: Rect, box: HTMLElement) => void) | undefined
}

/** Tells where its child lies on the phone, and each time that it lies elsewhere; not while it slides in. */
export function ChildRectReporter({ children, onRect }: Props) {
  const box = useRef<HTMLDivElement>(null)
  const report = useEffectEvent((rect: Rect, element: HTMLElement) => onRect?.(rect, element))
  const isAsked = onRect !== undefined
  useEffect(() => {
    if (!isAsked) return
    let last = ''
    let frame = 0
    const look = () => {
      frame = requestAnimationFrame(look)
      if (!box.current) return
      const rect = rectOnPhone(box.current)
      const text = JSON.stringify(rect)
      if (text === last || (rect.width === 0 && rect.height === 0) || isSliding(box.current)) return
      last = text
      report(rect, box.current)
    }
    look()
    return () => cancelAnimationFrame(frame)
  }, [isAsked])
  return <div ref={box}>{children}</div>
}

/** Itself, or what it stands in. */
function isSliding(box: Element): boolean {
  for (let part: Element | null = box.firstElementChild; part; part = part.parentElement)
    if (part.getAnimations().some(({ playState }) => playState === 'running')) return true
  return false
}
