import { type RefObject, useEffect, useState } from 'react'
import { getLogger } from '../../core/log'
import { DotsIndicatorPainter } from './DotsIndicatorPainter'

/** Follows two pages that lie side by side in a scrolling element. */
export function TwoDotFlipIndicator({ pages }: { pages: RefObject<HTMLElement | null> }) {
  const [progress, setProgress] = useState(0)
  useEffect(() => {
    const scroller = pages.current
    if (!scroller) return getLogger('TwoDotFlipIndicator').severe('attach page listener failed')
    const follow = () => {
      const page = scroller.scrollLeft / (scroller.clientWidth || 1)
      setProgress(Math.round(Math.max(0, Math.min(1, page)) * 10_000) / 10_000)
    }
    follow()
    scroller.addEventListener('scroll', follow)
    return () => scroller.removeEventListener('scroll', follow)
  }, [pages])
  return <DotsIndicatorPainter count={2} position={progress} activeSize={12} idleSize={8} step={32} />
}
