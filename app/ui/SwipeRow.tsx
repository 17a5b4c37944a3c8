import { type PointerEvent, type ReactNode, useRef, useState } from 'react'
import { classes } from './classes'
import styles from './SwipeRow.module.css'
import { pointsOf } from './screen'

const actionWidth = 80
const dragStart = 8

interface Props {
  children: ReactNode
  /** Behind the row, at its right end. */
  action: ReactNode
  actionClass?: string | undefined
  onAction(): void
}

/** A row that a finger or a mouse pulls to the left to show what can be done with it. */
export function SwipeRow({ children, action, actionClass, onAction }: Props) {
  const [offset, setOffset] = useState(0)
  const [isDragged, setDragged] = useState(false)
  const start = useRef<{ x: number; y: number; offset: number } | null>(null)

  const press = (event: PointerEvent) => {
    start.current = { x: event.clientX, y: event.clientY, offset }
  }
  const move = (event: PointerEvent<HTMLDivElement>) => {
    if (!start.current) return
    const x = pointsOf(event.clientX - start.current.x)
    if (!isDragged) {
      if (Math.abs(x) < dragStart || Math.abs(x) < Math.abs(pointsOf(event.clientY - start.current.y))) return
      event.currentTarget.setPointerCapture(event.pointerId)
      setDragged(true)
    }
    setOffset(Math.max(-actionWidth, Math.min(0, start.current.offset + x)))
  }
  const release = () => {
    start.current = null
    if (!isDragged) return
    setDragged(false)
    setOffset(offset < -actionWidth / 2 ? -actionWidth : 0)
  }
  const act = () => {
    setOffset(0)
    onAction()
  }
  return (
    <div className={styles.row}>
      <button
        type="button"
        className={classes(styles.action, actionClass)}
        onClick={act}
        onFocus={(event) => event.target.matches(':focus-visible') && setOffset(-actionWidth)}
        onBlur={() => setOffset(0)}
      >
        {action}
      </button>
      <div
        className={classes(styles.content, isDragged && styles.dragged)}
        style={{ transform: `translateX(${offset}px)` }}
        onPointerDown={press}
        onPointerMove={move}
        onPointerUp={release}
        onPointerCancel={release}
        // The tap that ends a pull, or puts the row back, opens nothing.
        onClickCapture={(event) => {
          if (offset === 0) return
          event.stopPropagation()
          setOffset(0)
        }}
      >
        {children}
      </div>
    </div>
  )
}
