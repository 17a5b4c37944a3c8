import { useLayoutEffect, useRef, useState } from 'react'

const mostLines = 2

/** A little smaller when it would need a third line. */
export function FittedTitleText({ children }: { children: string }) {
  const [isLong, setLong] = useState(false)
  const text = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    setLong((text.current?.getClientRects().length ?? 0) > mostLines)
  }, [])
  return (
    <span ref={text} className={isLong ? 'medium13_333333' : 'medium14_333333'}>
      {children}
    </span>
  )
}
