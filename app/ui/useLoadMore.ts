import { type RefObject, useEffect, useRef } from 'react'

/** Loads more whenever the end of a scrolling list comes near; once at a time, and never in a circle. */
export function useLoadMore(
  scroller: RefObject<HTMLElement | null>,
  content: RefObject<HTMLElement | null>,
  end: RefObject<HTMLElement | null>,
  onLoadMore: (() => Promise<unknown>) | undefined,
  /** So much is left outside the screen by then. */
  ahead = 70,
): void {
  const load = useRef(onLoadMore)
  useEffect(() => {
    load.current = onLoadMore
  })
  const hasMore = onLoadMore !== undefined
  useEffect(() => {
    const mark = end.current
    if (!hasMore || !mark || !content.current) return
    let isLoading = false
    const sight = new IntersectionObserver(
      async ([entry]) => {
        if (!entry?.isIntersecting || isLoading) return
        isLoading = true
        await load.current?.().catch(() => {})
        isLoading = false
      },
      { root: scroller.current, rootMargin: `${ahead}px 0px` },
    )
    // What has come may not fill the screen yet. After a failure nothing has grown, and the person scrolls again.
    const growth = new ResizeObserver(() => {
      sight.unobserve(mark)
      sight.observe(mark)
    })
    growth.observe(content.current)
    return () => {
      sight.disconnect()
      growth.disconnect()
    }
  }, [hasMore, scroller, content, end, ahead])
}
