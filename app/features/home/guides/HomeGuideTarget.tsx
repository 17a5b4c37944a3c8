import { type ReactNode, useEffect, useRef } from 'react'
import { ChildRectReporter } from '../../../ui/ChildRectReporter'
import { scrollerOf } from '../../../ui/rowDrag'
import type { Rect } from '../../../ui/screen'
import { useObservable } from '../../../ui/useObservable'
import { assistantEntranceGuide, dueHomeGuide, type HomeGuide, homeCardGuide } from './homeGuides'

export function useDueHomeGuide(): HomeGuide | null {
  useObservable(homeCardGuide())
  useObservable(assistantEntranceGuide())
  return dueHomeGuide()
}

/** The part of the home page to which a guide leads. */
export function HomeGuideTarget({ guide, children }: { guide: HomeGuide; children: ReactNode }) {
  const isDue = useDueHomeGuide() === guide
  const own = useRef<Rect>(null)
  useEffect(
    () => () => {
      // A new home page may have told its place before the former one has gone.
      if (guide.target.value === own.current) guide.target.value = null
    },
    [guide],
  )
  const report = (rect: Rect, box: HTMLElement) => {
    own.current = scrollerOf(box).scrollTop > 0 ? null : rect
    guide.target.value = own.current
  }
  return <ChildRectReporter onRect={isDue ? report : undefined}>{children}</ChildRectReporter>
}
