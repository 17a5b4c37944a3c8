import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

type Box = RefObject<HTMLElement | null>

/** Who reads further down in a list keeps the row in sight when others come or go above it. */
export function useHeldPlace(scroller: Box, list: Box, rows: readonly unknown[]): void {
  const read = useRef<{ row: HTMLElement; top: number } | null>(null)

  const remember = useRef(() => {
    const [page, place] = [scroller.current, list.current]
    if (!page || !place) return
    const past = page.scrollTop - place.offsetTop
    const drawn = [...(place.firstElementChild?.children ?? [])] as HTMLElement[]
    const row = past > 0 && drawn.find(({ offsetTop, offsetHeight }) => offsetTop + offsetHeight > past)
    read.current = row ? { row, top: row.offsetTop } : null
  }).current

  useEffect(() => {
    const page = scroller.current
    page?.addEventListener('scroll', remember, { passive: true })
    return () => page?.removeEventListener('scroll', remember)
  }, [scroller, remember])

  // biome-ignore lint/correctness/useExhaustiveDependencies: only other rows move the one that is read.
  useLayoutEffect(() => {
    // Who reads from the top holds nothing, and measuring takes its time.
    if (!read.current) return
    if (read.current.row.isConnected && scroller.current)
      scroller.current.scrollTop += read.current.row.offsetTop - read.current.top
    remember()
  }, [rows])
}
