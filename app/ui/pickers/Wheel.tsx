import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from 'react'
import { classes } from '../classes'
import { pointsOf } from '../screen'
import styles from './Wheel.module.css'

const rowHeight = 40

interface Props {
  label: string
  items: readonly string[]
  index: number
  onTurn(index: number): void
  isLarge?: boolean | undefined
}

/** A turning wheel. The finger scrolls it, a mouse drags it, the arrow keys step through it. */
export function Wheel({ label, items, index, onTurn, isLarge }: Props) {
  const ref = useRef<HTMLDivElement>(null)
  const [drag, setDrag] = useState<{ y: number; top: number } | null>(null)
  const last = items.length - 1
  const nearest = () => Math.max(0, Math.min(last, Math.round((ref.current?.scrollTop ?? 0) / rowHeight)))

  // Follows what the owner says: the day moves when its month has become shorter.
  useEffect(() => {
    const wheel = ref.current
    if (wheel && Math.round(wheel.scrollTop / rowHeight) !== index) {
      wheel.scrollTop = index * rowHeight
    }
  }, [index])

  const settle = () => {
    const turned = nearest()
    if (!drag && turned !== index) onTurn(turned)
  }
  // Whoever touches something else while the wheel still rolls means what it shows.
  useEffect(() => {
    document.addEventListener('pointerdown', settle, true)
    return () => document.removeEventListener('pointerdown', settle, true)
  })
  const press = (event: PointerEvent<HTMLDivElement>) => {
    if (event.pointerType !== 'mouse') return
    setDrag({ y: event.clientY, top: event.currentTarget.scrollTop })
    event.currentTarget.setPointerCapture(event.pointerId)
  }
  const move = (event: PointerEvent<HTMLDivElement>) => {
    if (drag) event.currentTarget.scrollTop = drag.top + pointsOf(drag.y - event.clientY)
  }
  const release = (event: PointerEvent<HTMLDivElement>) => {
    if (!drag) return
    setDrag(null)
    const wasTap = Math.abs(event.clientY - drag.y) < 4
    const box = event.currentTarget.getBoundingClientRect()
    const rows = wasTap ? Math.round(pointsOf(event.clientY - box.top - box.height / 2) / rowHeight) : 0
    onTurn(Math.max(0, Math.min(last, nearest() + rows)))
    event.currentTarget.scrollTo({ top: (nearest() + rows) * rowHeight, behavior: 'smooth' })
  }
  const step = (event: KeyboardEvent) => {
    const by = { ArrowDown: 1, ArrowUp: -1, PageDown: 5, PageUp: -5, End: last, Home: -last }[event.key]
    if (by === undefined) return
    event.preventDefault()
    onTurn(Math.max(0, Math.min(last, index + by)))
  }

  return (
    <div
      ref={ref}
      className={classes(styles.wheel, isLarge && styles.large, drag && styles.dragged)}
      role="spinbutton"
      tabIndex={0}
      aria-label={label}
      aria-valuenow={index}
      aria-valuemin={0}
      aria-valuemax={last}
      aria-valuetext={items[index] ?? ''}
      onScrollEnd={settle}
      onPointerDown={press}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={release}
      onKeyDown={step}
    >
      {items.map((item, position) => (
        <div key={item} className={classes(styles.item, position === index && styles.chosen)}>
          {item}
        </div>
      ))}
    </div>
  )
}
