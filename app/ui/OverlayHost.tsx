import { useEffect, useRef } from 'react'
import { classes } from './classes'
import { ErrorBoundary } from './ErrorBoundary'
import styles from './OverlayHost.module.css'
import { type OverlayEntry, overlayService } from './overlay'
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
    </>
  )
}

function Overlay({ entry }: { entry: OverlayEntry }) {
  const { key, view, align, animation, maskColor, maskDismiss, isNotice, belowNewPages, pages, isLeaving } =
    entry
  const ref = useRef<HTMLDivElement>(null)
  const isOut = isLeaving || overlayService().isBelowDialog(entry)
  useEffect(() => {
    const title = ref.current?.querySelector(':scope > [aria-label], h2')
    if (title) ref.current?.setAttribute('aria-label', title.ariaLabel ?? title.textContent)
  }, [])
  useEffect(() => {
    const focused = document.activeElement
    // What is inside may have taken the focus already: a text field that opens the keyboard.
    const isTaken = ref.current?.contains(focused) || (isNotice && focused?.closest('[role="dialog"]'))
    if (!isTaken) ref.current?.focus({ preventScroll: true })
    return () => {
      // A keyboard goes on where it was.
      const isFree = document.activeElement === document.body
      if (isFree && focused instanceof HTMLButtonElement) focused.focus({ preventScroll: true })
    }
  }, [isNotice])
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
        role="dialog"
        aria-modal
        tabIndex={-1}
        inert={isOut}
      >
        <ErrorBoundary onError={() => close()}>
          {typeof view === 'function' ? view(close) : view}
        </ErrorBoundary>
      </div>
      <TouchVeil />
    </div>
  )
}
