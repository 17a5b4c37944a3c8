import { type RefObject, useEffect, useRef } from 'react'

/** Tells each time that much of the element has come into sight: half of it unless told, 0 for any of it. */
export function useSeen(element: RefObject<HTMLElement | null>, onSeen: () => void, threshold = 0.5): void {
  const tell = useRef(onSeen)
  useEffect(() => {
    tell.current = onSeen
  })
  useEffect(() => {
    if (!element.current) return
    const sight = new IntersectionObserver(([entry]) => entry?.isIntersecting && tell.current(), {
      threshold,
    })
    sight.observe(element.current)
    return () => sight.disconnect()
  }, [element, threshold])
}
