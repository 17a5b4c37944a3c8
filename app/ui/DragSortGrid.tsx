import {
  type HTMLAttributes,
  type PointerEvent,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { classes } from './classes'
import styles from './DragSortGrid.module.css'
import { isMotionReduced } from './motion/isMotionReduced'
import { pointsOf } from './screen'

/** The list with two items in each other's place; the same list when there is nothing to swap. */
export function swapped<Item>(items: readonly Item[], from: number, to: number): readonly Item[] {
  const one = items[from]
  const other = items[to]
  if (from === to || one === undefined || other === undefined) return items
  return items.with(from, other).with(to, one)
}

export interface DragSortController {
  /** As a drag does: both slide, and the owner hears of it. */
  swapItems(from: number, to: number): void
}

interface Props<Item> {
  /** Shown as they are until the owner gives other ones; what is swapped meanwhile stays swapped. */
  items: readonly Item[]
  keyOf(item: Item): string | number
  itemHeight: number
  gap?: number
  /** Of sliding to another place, in ms. */
  duration?: number
  /** Without it a finger scrolls the page below. */
  canDrag?: boolean
  controller?: Ref<DragSortController>
  onReorder(from: number, to: number): void
  children(item: Item, index: number): ReactNode
}

interface Drag {
  from: number
  startY: number
  way: number
}

/** A column of equal slots. An item that is dragged onto another changes places with it. */
export function DragSortGrid<Item>({
  items: given,
  keyOf,
  itemHeight,
  gap = 20,
  duration = 440,
  canDrag = true,
  controller,
  onReorder,
  children,
}: Props<Item>) {
  const [{ last, items }, setItems] = useState({ last: given, items: given })
  if (given.length !== last.length || given.some((item, index) => item !== last[index])) {
    setItems({ last: given, items: given })
  }
  const swapItems = (from: number, to: number) => {
    const next = swapped(items, from, to)
    if (next === items) return
    setItems({ last, items: next })
    onReorder(from, to)
  }
  useImperativeHandle(controller, () => ({ swapItems }))

  const slot = itemHeight + gap
  const [drag, setDrag] = useState<Drag | null>(null)
  const wasDragged = useRef(false)
  const target = drag && Math.max(0, Math.min(items.length - 1, drag.from + Math.round(drag.way / slot)))

  const press = (from: number) => (event: PointerEvent) => {
    wasDragged.current = false
    if (canDrag) setDrag({ from, startY: event.clientY, way: 0 })
  }
  const move = (event: PointerEvent) => {
    if (!drag) return
    // The button was let go where nobody heard it.
    if (event.buttons === 0) return setDrag(null)
    const way = pointsOf(event.clientY - drag.startY)
    if (Math.abs(way) > 4 && !wasDragged.current) {
      wasDragged.current = true
      event.currentTarget.setPointerCapture(event.pointerId)
    }
    setDrag({ ...drag, way })
  }
  const release = () => {
    if (drag && target !== null) swapItems(drag.from, target)
    setDrag(null)
  }
  return (
    <div
      className={classes(styles.grid, canDrag && styles.draggable)}
      style={{ height: items.length * slot - gap }}
    >
      {items.map((item, index) => {
        const isDragged = drag?.from === index && drag.way !== 0
        return (
          <Slot
            key={keyOf(item)}
            className={classes(styles.item, isDragged && styles.dragged, target === index && styles.target)}
            top={index * slot + (isDragged ? drag.way : 0)}
            height={itemHeight}
            slideTime={isDragged ? 0 : duration}
            onPointerDown={press(index)}
            onPointerMove={move}
            onPointerUp={release}
            onPointerCancel={() => setDrag(null)}
            // Letting go isn't a tap on what the item holds.
            onClickCapture={(event) => wasDragged.current && event.stopPropagation()}
          >
            {children(item, index)}
          </Slot>
        )
      })}
    </div>
  )
}

interface SlotProps extends HTMLAttributes<HTMLDivElement> {
  top: number
  height: number
  slideTime: number
}

/** Slides to where it belongs now. A CSS transition ends when the items change places in the page. */
function Slot({ top, height, slideTime, ...slot }: SlotProps) {
  const ref = useRef<HTMLDivElement>(null)
  const last = useRef(top)
  useLayoutEffect(() => {
    const way = { top: [`${last.current}px`, `${top}px`] }
    if (top !== last.current && slideTime > 0 && !isMotionReduced()) {
      ref.current?.animate(way, { duration: slideTime, easing: 'ease-in-out' })
    }
    last.current = top
  }, [top, slideTime])
  return <div ref={ref} style={{ top, height }} {...slot} />
}
