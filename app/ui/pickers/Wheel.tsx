import {
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  useEffect,
  useRef,
  useState,
} from 'react'
import { classes } from '../classes'
import { pointsOf } from '../screen'
import styles from './Wheel.module.css'

interface Props {
  label: string
  items: readonly string[]
  index: number
  onTurn(index: number): void
  isLarge?: boolean | undefined
  rowHeight?: number
}

/** A turning wheel. A finger scrolls it, a mouse drags it, a tap chooses, the arrow keys step through it. */
export function Wheel({ label, items, index, onTurn, isLarge, rowHeight = 40 }: Props) {
  const ref = useRef<HTMLDivElement>(null)
  const [drag, setDrag] = useState<{ y: number; top: number } | null>(null)
  const wasDragged = useRef(false)
  const last = items.length - 1
  const nearest = () => Math.round((ref.current?.scrollTop ?? 0) / rowHeight)

  // Follows what the owner says: the day moves when its month has become shorter.
  useEffect(() => {
    const wheel = ref.current
    if (wheel && Math.round(wheel.scrollTop / rowHeight) !== index) {
      wheel.scrollTop = index * rowHeight
    }
  }, [index, rowHeight])

  const turnTo = (position: number) => {
    const turned = Math.max(0, Math.min(last, position))
    if (turned !== index) onTurn(turned)
  }
  const settle = () => !drag && turnTo(nearest())
  // Whoever touches something else while the wheel still rolls means what it shows.
  useEffect(() => {
    document.addEventListener('pointerdown', settle, true)
    return () => document.removeEventListener('pointerdown', settle, true)
  })
  const press = (event: PointerEvent<HTMLDivElement>) => {
    wasDragged.current = false
    if (event.pointerType !== 'mouse') return
    setDrag({ y: event.clientY, top: event.currentTarget.scrollTop })
    event.currentTarget.setPointerCapture(event.pointerId)
  }
  const move = (event: PointerEvent<HTMLDivElement>) => {
    if (!drag) return
    const way = pointsOf(drag.y - event.clientY)
    if (Math.abs(way) > 3) wasDragged.current = true
    event.currentTarget.scrollTop = drag.top + way
  }
  const release = (event: PointerEvent<HTMLDivElement>) => {
    if (!drag) return
    setDrag(null)
    if (!wasDragged.current) return
    turnTo(nearest())
    event.currentTarget.scrollTo({ top: nearest() * rowHeight, behavior: 'smooth' })
  }
  const choose = (event: MouseEvent) => {
    if (wasDragged.current) return
    const box = event.currentTarget.getBoundingClientRect()
    const way = pointsOf(event.clientY - box.top - box.height / 2)
    turnTo(nearest() + Math.round(way / rowHeight))
  }
  const step = (event: KeyboardEvent) => {
    const by = { ArrowDown: 1, ArrowUp: -1, PageDown: 5, PageUp: -5, End: last, Home: -last }[event.key]
    if (by === undefined) return
    event.preventDefault()
    turnTo(index + by)
  }

  return (
    <div
      ref={ref}
      className={classes(styles.wheel, isLarge && styles.large, drag && styles.dragged)}
      style={{ '--row': `${rowHeight}px` } as CSSProperties}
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
      onClick={choose}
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
