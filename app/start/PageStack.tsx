import { Activity, type ComponentProps, useCallback, useRef } from 'react'
import { appRouter, type PageEntry } from '../core/router'
import { classes } from '../ui/classes'
import { ErrorBoundary } from '../ui/ErrorBoundary'
import { useLayerFocus } from '../ui/layerFocus'
import { stayPlayed } from '../ui/motion/stayPlayed'
import { pageLayer } from '../ui/OverlayHost'
import { overlayService } from '../ui/overlay'
import { PageContext } from '../ui/PageContext'
import { TouchVeil } from '../ui/TouchVeil'
import { useObservable } from '../ui/useObservable'
import { FailedPage } from './FailedPage'
import styles from './PageStack.module.css'
import { pageMoves } from './pageMoves'
import { ConnectingPicture } from './StartPicture'

/** The pages, one above the other. Those that can't be seen keep their place and rest. */
export function PageStack() {
  const stack = useObservable(appRouter())
  const prepared = useObservable(appRouter().prepared)
  const moves = useObservable(pageMoves)
  const isEntering = (page: PageEntry | undefined) =>
    moves.some((move) => move.page === page && !move.isLeaving)
  const isSeen = (index: number): boolean => {
    if (index < 0) return true
    const above = stack[index + 1]
    return above === undefined || isEntering(above) || (above.route.transparent && isSeen(index + 1))
  }
  const leaving = moves.filter(({ isLeaving }) => isLeaving)
  const shown = [
    ...stack.map((page, index) => ({ page, index, isLeaving: false })),
    ...(prepared ? [{ page: prepared, index: -1, isLeaving: false }] : []),
    ...leaving.filter(({ page }) => !stack.includes(page)),
  ]
  if (shown.length === 0) return <ConnectingPicture />
  const pages = shown
    .sort((one, other) => one.page.key - other.page.key)
    .map(({ page, index, isLeaving }) => {
      const isReplaced = isLeaving && index < stack.length
      const move = isReplaced
        ? null
        : isLeaving
          ? styles.leaving
          : isEntering(page) && index > 0 && styles.entering
      const View = page.view
      const isOut = isLeaving || index < stack.length - 1
      return (
        <Activity key={page.key} mode={isLeaving || isSeen(index) ? 'visible' : 'hidden'}>
          <PageFrame
            className={classes(styles.page, styles[page.route.transition], move)}
            style={{
              zIndex: pageLayer(index),
              animationDuration: `${isLeaving ? 300 : page.route.duration}ms`,
            }}
            isOut={isOut}
          >
            <ErrorBoundary instead={(retry) => <FailedPage retry={retry} />}>
              <PageContext value={page.viewModel}>
                <View viewModel={page.viewModel} />
              </PageContext>
            </ErrorBoundary>
          </PageFrame>
        </Activity>
      )
    })
  return (
    <>
      {pages}
      <TouchVeil key={stack.at(-1)?.key} />
    </>
  )
}

/** Nothing in it can be reached while something lies above it. */
function PageFrame({ isOut, ...frame }: ComponentProps<'div'> & { isOut: boolean }) {
  useObservable(overlayService())
  const isBelow = isOut || overlayService().isBelowDialog()
  const ref = useRef<HTMLDivElement>(null)
  const takeElement = useCallback((element: HTMLDivElement) => {
    ref.current = element
    return stayPlayed(element)
  }, [])
  useLayerFocus(ref, !isOut && !overlayService().focused)
  return <div {...frame} ref={takeElement} inert={isBelow} aria-hidden={isBelow} />
}
