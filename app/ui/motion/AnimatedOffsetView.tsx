import type { ReactNode } from 'react'

interface Props {
  children: ReactNode
  x?: number
  y?: number
  /** ms, of the way to a new offset. */
  duration?: number
}

export function AnimatedOffsetView({ children, x = 0, y = 0, duration = 240 }: Props) {
  const transform = `translate(${x}px, ${y}px)`
  return <div style={{ transform, transition: `transform ${duration}ms ease-out` }}>{children}</div>
}
