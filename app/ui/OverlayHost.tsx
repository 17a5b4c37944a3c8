import { useEffect, useRef } from 'react'
import { appRouter } from '../core/router'
import { classes } from './classes'
import { ErrorBoundary } from './ErrorBoundary'
import { keepTabInside, useLayerFocus } from './layerFocus'
import styles from './OverlayHost.module.css'
import { type OverlayEntry, overlayService } from './overlay'
import { SpokenText } from './speak'
import { TouchVeil } from './TouchVeil'
import { ToastView } from './toast'
import { useObservable } from './useObservable'

/** Each page lies ten above the one below it; between two of them is room for a dialog. */
export const pageLayer = (index: number) => index * 10

export function OverlayHost() {
  const entries = useObservable(overlayService())
  return (
    <>
      {entries.map((entry) => (
        <Overlay key={entry.key} entry={entry} />
      ))}
      <ToastView />
      <SpokenText />
    </>
  )
}

function Overlay({ entry }: { entry: OverlayEntry }) {
  const { key, view, align, animation, enterTime, maskColor, maskDismiss, belowNewPages, pages, isLeaving } =
    entry
  const ref = useRef<HTMLDivElement>(null)
  const isOut = isLeaving || overlayService().isBelowDialog(entry)
  useEffect(() => {
    const title = ref.current?.querySelector(':scope > [aria-label], h2')
    if (title) ref.current?.setAttribute('aria-label', title.ariaLabel ?? title.textContent)
  }, [])
  // A page that covers it comes and goes.
  useObservable(appRouter())
  useLayerFocus(ref, overlayService().focused === entry)
  const close = (result?: unknown) => overlayService().close(key, result)
  return (
    <div
      className={classes(styles.layer, styles[align], isLeaving && styles.leaving)}
      style={{ zIndex: belowNewPages ? pageLayer(pages) - 5 : 1000 + key }}
      // Until it is gone it keeps touches away from what lies below.
      aria-hidden={isLeaving}
    >
      <div
        className={styles.mask}
        style={{ background: maskColor }}
        onClick={maskDismiss ? () => close() : undefined}
        aria-hidden
      />
      <div
        ref={ref}
        className={classes(styles.content, styles[animation])}
        style={{ animationDuration: `${enterTime}ms` }}
        role="dialog"
        aria-modal
        tabIndex={-1}
        inert={isOut}
        onKeyDown={keepTabInside}
      >
        <ErrorBoundary onError={() => close()}>
          {typeof view === 'function' ? view(close) : view}
        </ErrorBoundary>
      </div>
      <TouchVeil />
    </div>
  )
}
