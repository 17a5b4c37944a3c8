import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { animateValue } from './animateValue'

interface Props {
  /** A whole number. */
  value: number
  /** ms */
  duration?: number
  onEnd?(): void
  children(shown: number): ReactNode
}

/** Counts to each new value from the one before. */
export function CountingNumber({ value, duration = 700, onEnd, children }: Props) {
  const [shown, setShown] = useState(value)
  const way = useRef({ from: value, to: value })
  const count = useEffectEvent((to: number) => {
    if (to !== way.current.to) way.current = { from: way.current.to, to }
    const { from } = way.current
    return animateValue({ duration, easing: 'ease-out' }, (progress) => {
      setShown(Math.round(from + (to - from) * progress))
      if (progress < 1) return
      // A page that was covered doesn't count anew.
      way.current.from = to
      onEnd?.()
    })
  })
  useEffect(() => count(value), [value])
  return children(shown)
}
