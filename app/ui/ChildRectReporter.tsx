import { type ReactNode, useEffect, useRef } from 'react'
import { type Place, placeOnPhone } from './screen'

/** Tells where its child lies on the phone, whenever that has changed. */
export function ChildRectReporter({ children, onRect }: { children: ReactNode; onRect(rect: Place): void }) {
  const box = useRef<HTMLDivElement>(null)
  const last = useRef('')
  const report = useRef(() => {})
  useEffect(() => {
    report.current = () => {
      if (!box.current) return
      const rect = placeOnPhone(box.current)
      const text = JSON.stringify(rect)
      if (text === last.current || (rect.width === 0 && rect.height === 0)) return
      last.current = text
      onRect(rect)
    }
    report.current()
  })
  useEffect(() => {
    const watch = new ResizeObserver(() => report.current())
    if (box.current) watch.observe(box.current)
    return () => watch.disconnect()
  }, [])
  return <div ref={box}>{children}</div>
}
