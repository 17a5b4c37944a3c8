import { type RefObject, useEffect, useRef } from 'react'

/** Tells each time at least half of the element has come into sight. */
export function useSeen(element: RefObject<HTMLElement | null>, onSeen: () => void): void {
  const tell = useRef(onSeen)
  useEffect(() => {
    tell.current = onSeen
  })
  useEffect(() => {
    if (!element.current) return
    const sight = new IntersectionObserver(([entry]) => entry?.isIntersecting && tell.current(), {
      threshold: 0.5,
    })
    sight.observe(element.current)
    return () => sight.disconnect()
  }, [element])
}
