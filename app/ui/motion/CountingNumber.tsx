import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { animateValue } from './animateValue'

interface Props {
  /** A whole number. */
  value: number
  /** What it begins with; without it the first value stands still. */
  from?: number
  /** ms */
  duration?: number
  onEnd?(): void
  children(shown: number): ReactNode
}

/** Counts to each new value from the one that shows. */
export function CountingNumber({ value, from = value, duration = 700, onEnd, children }: Props) {
  const [shown, setShown] = useState(from)
  const count = useEffectEvent((end: number) =>
    animateValue({ duration, easing: 'ease-out' }, (progress) => {
      setShown(Math.round(shown + (end - shown) * progress))
      if (progress === 1) onEnd?.()
    }),
  )
  useEffect(() => count(value), [value])
  return children(shown)
}
