import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { classes } from './classes'
import styles from './SwipeRow.module.css'
import { pointsOf } from './screen'
import { takeTouch } from './takeTouch'

const dragStart = 8
const slideTime = 200

interface Props {
  children: ReactNode
  /** Behind the row, at its right end, while the row is pulled or the keyboard is on it. */
  action: ReactNode
  actionClass?: string | undefined
  /** In points. */
  actionWidth?: number
  /** Tells the actions of several rows apart for those who can't see them. */
  label: string
  /** No page of the row offers the action: who can't pull it finds its button at any time. */
  isOnlyWay?: boolean
  onAction(): void
}

/** A row that a finger or a mouse pulls to the left to show what can be done with it. */
export function SwipeRow({
  children,
  action,
  actionClass,
  actionWidth = 80,
  label,
  isOnlyWay = false,
  onAction,
}: Props) {
  const [offset, setOffset] = useState(0)
  const [isDragged, setDragged] = useState(false)
  const start = useRef<{ x: number; y: number; offset: number } | null>(null)
  /** A mouse also clicks where it lets go. */
  const wasPull = useRef(false)
  const row = useRef<HTMLDivElement>(null)
  const isOpen = offset !== 0 && !isDragged
  const [wasTouched, setTouched] = useState(false)
  const hasAction = isOnlyWay || wasTouched
  const [isFocused, setFocused] = useState(false)
  const isAtRest = offset === 0 && !isDragged && !isFocused

  useEffect(() => {
    if (!wasTouched || !isAtRest) return
    const timer = setTimeout(() => setTouched(false), slideTime)
    return () => clearTimeout(timer)
  }, [wasTouched, isAtRest])

  // Whoever turns to something else is done with this row.
  useEffect(() => {
    if (!isOpen) return
    const close = ({ type, target }: Event) => {
      if (type !== 'scroll' && row.current?.contains(target as Node)) return
      // The touch that closes it does nothing else.
      if (type === 'pointerdown') takeTouch()
      setOffset(0)
    }
    for (const type of ['pointerdown', 'scroll']) document.addEventListener(type, close, true)
    return () => {
      for (const type of ['pointerdown', 'scroll']) document.removeEventListener(type, close, true)
    }
  }, [isOpen])

  const press = (event: PointerEvent) => {
    wasPull.current = false
    start.current = { x: event.clientX, y: event.clientY, offset }
  }
  const move = (event: PointerEvent<HTMLDivElement>) => {
    // Let go elsewhere: over the sheet that a long press has opened.
    if (event.buttons === 0) start.current = null
    if (!start.current) return
    const x = pointsOf(event.clientX - start.current.x)
    if (!isDragged) {
      if (Math.abs(x) < dragStart || Math.abs(x) < Math.abs(pointsOf(event.clientY - start.current.y))) return
      event.currentTarget.setPointerCapture(event.pointerId)
      setDragged(true)
      setTouched(true)
    }
    setOffset(Math.max(-actionWidth, Math.min(0, start.current.offset + x)))
  }
  const release = () => {
    start.current = null
    if (!isDragged) return
    setDragged(false)
    wasPull.current = true
    setOffset(offset < -actionWidth / 2 ? -actionWidth : 0)
  }
  const act = () => {
    setOffset(0)
    onAction()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notices where the keyboard is
    <div
      ref={row}
      className={hasAction ? styles.row : undefined}
      onFocus={(event) => {
        if (!event.target.matches(':focus-visible')) return
        setFocused(true)
        setTouched(true)
      }}
      onBlur={() => setFocused(false)}
    >
      <div
        className={classes(styles.content, hasAction && styles.above, isDragged && styles.dragged)}
        style={{ transform: offset === 0 ? undefined : `translateX(${offset}px)` }}
        onPointerDown={press}
        onPointerMove={move}
        onPointerUp={release}
        onPointerCancel={release}
        // A pull opens nothing, and neither does the tap that puts the row back.
        onClickCapture={(event) => {
          if (offset === 0 && !wasPull.current) return
          event.stopPropagation()
          if (!wasPull.current) setOffset(0)
        }}
      >
        {children}
      </div>
      {hasAction && (
        <button
          type="button"
          className={classes(styles.action, isAtRest && styles.resting, actionClass)}
          style={{ width: actionWidth }}
          aria-label={label}
          onClick={act}
          onFocus={(event) => event.target.matches(':focus-visible') && setOffset(-actionWidth)}
          onBlur={() => setOffset(0)}
        >
          {action}
        </button>
      )}
    </div>
  )
}
