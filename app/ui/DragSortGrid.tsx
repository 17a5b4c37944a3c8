import { type PointerEvent, type ReactNode, useRef, useState } from 'react'
import { classes } from './classes'
import styles from './DragSortGrid.module.css'
import { pointsOf } from './screen'

/** The list with two items in each other's place; the same list when there is nothing to swap. */
export function swapItems<Item>(items: readonly Item[], from: number, to: number): readonly Item[] {
  const one = items[from]
  const other = items[to]
  if (from === to || one === undefined || other === undefined) return items
  return items.with(from, other).with(to, one)
}

interface Props<Item> {
  items: readonly Item[]
  keyOf(item: Item): string | number
  itemHeight: number
  gap?: number
  /** Without it a finger scrolls the page below. */
  canDrag?: boolean
  /** The owner swaps them in its list, and both slide. */
  onReorder(from: number, to: number): void
  children(item: Item): ReactNode
}

interface Drag {
  from: number
  startY: number
  way: number
}

/** A column of equal slots. An item that is dragged onto another changes places with it. */
export function DragSortGrid<Item>({
  items,
  keyOf,
  itemHeight,
  gap = 20,
  canDrag = true,
  onReorder,
  children,
}: Props<Item>) {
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
    const way = pointsOf(event.clientY - drag.startY)
    if (Math.abs(way) > 4 && !wasDragged.current) {
      wasDragged.current = true
      event.currentTarget.setPointerCapture(event.pointerId)
    }
    setDrag({ ...drag, way })
  }
  const release = () => {
    if (drag && target !== null && target !== drag.from) onReorder(drag.from, target)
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
          <div
            key={keyOf(item)}
            className={classes(styles.item, isDragged && styles.dragged, target === index && styles.target)}
            style={{ top: index * slot + (isDragged ? drag.way : 0), height: itemHeight }}
            onPointerDown={press(index)}
            onPointerMove={move}
            onPointerUp={release}
            onPointerCancel={() => setDrag(null)}
            // Letting go isn't a tap on what the item holds.
            onClickCapture={(event) => wasDragged.current && event.stopPropagation()}
          >
            {children(item)}
          </div>
        )
      })}
    </div>
  )
}
