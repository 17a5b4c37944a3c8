import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'

interface SizeReporterProps {
  children: ReactNode
  onSize(size: { width: number; height: number }): void
}

/** Tells how large its child is, and each time that it has another size. */
export function SizeReporter({ children, onSize }: SizeReporterProps) {
  const box = useRef<HTMLDivElement>(null)
  const report = useEffectEvent(onSize)
  useEffect(() => {
    const element = box.current
    if (!element) return
    const sizes = new ResizeObserver(() =>
      report({ width: element.offsetWidth, height: element.offsetHeight }),
    )
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [])
  return <div ref={box}>{children}</div>
}

/** Takes so much height. A child that needs more is drawn smaller, from its top centre. */
export function FitHeightBox({ height, children }: { height: number; children: ReactNode }) {
  const [needed, setNeeded] = useState(0)
  const scale = needed === 0 ? 1 : Math.min(1, height / needed)
  return (
    <div style={{ height }}>
      <div style={{ transform: `scale(${scale})`, transformOrigin: 'top' }}>
        <SizeReporter onSize={(size) => setNeeded(size.height)}>{children}</SizeReporter>
      </div>
    </div>
  )
}
