import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { classes } from './classes'
import dragHandle from './icons/drag-handle.svg'
import styles from './ReorderList.module.css'
import { startRowDrag } from './rowDrag'
import { speak } from './speak'
import { UnseenButton } from './UnseenButton'

/** The list with one item in another place. `to` counts the places as they are before: the length is the end. */
export function moved<Item>(items: readonly Item[], from: number, to: number): readonly Item[] {
  const rest = items.toSpliced(from, 1)
  return rest.toSpliced(from < to ? to - 1 : to, 0, ...items.slice(from, from + 1))
}

interface Props<Item> {
  items: readonly Item[]
  keyOf(item: Item): string | number
  /** Both places as `moved` takes them. */
  onMove(from: number, to: number): void
  /** A row, with the room below it as its padding. */
  children(item: Item, index: number): ReactNode
}

/**
 * Rows that are dragged to another place: by their handle or with a mouse at once, else by a finger that holds them
 * first, because a finger also scrolls. Behind each row a keyboard finds two buttons that do the same.
 */
export function ReorderList<Item>({ items, keyOf, onMove, children }: Props<Item>) {
  const [drag, setDrag] = useState<{ from: number; to: number; height: number } | null>(null)
  const endDrag = useRef<() => void>(undefined)
  // Rows that come, go or change places meanwhile would be counted wrong.
  const order = items.map(keyOf).join()
  // biome-ignore lint/correctness/useExhaustiveDependencies: it ends with the order that it began in.
  useEffect(() => () => endDrag.current?.(), [order])

  const press = (from: number) => (event: PointerEvent<HTMLDivElement>) => {
    if (event.button !== 0 || !event.isPrimary) return
    const height = event.currentTarget.offsetHeight
    endDrag.current = startRowDrag(event.nativeEvent, event.currentTarget, {
      startsAtOnce: event.pointerType === 'mouse' || (event.target as Element).matches(`.${styles.handle}`),
      onPlace: (to) => setDrag({ from, to, height }),
      onDrop: (to) => to !== from && onMove(from, from < to ? to + 1 : to),
      onEnd: () => setDrag(null),
    })
  }
  /** For a keyboard, and for who can't see where a row is dragged. */
  const step = (from: number, way: -1 | 1) => {
    const place = Math.max(0, Math.min(items.length - 1, from + way))
    if (place !== from) onMove(from, way > 0 ? place + 1 : place)
    speak(`第${place + 1}位，共${items.length}位`)
  }
  /** The rows between make room. */
  const shiftOf = (index: number) => {
    if (!drag || index === drag.from) return undefined
    if (index > drag.from && index <= drag.to) return `0 ${-drag.height}px`
    if (index < drag.from && index >= drag.to) return `0 ${drag.height}px`
    return undefined
  }
  return (
    <div className={drag ? styles.dragging : undefined}>
      {items.map((item, index) => (
        <div
          key={keyOf(item)}
          className={classes(styles.row, drag?.from === index && styles.dragged)}
          style={{ translate: shiftOf(index) }}
          onPointerDown={press(index)}
        >
          {children(item, index)}
          <UnseenButton onTap={() => step(index, -1)}>上移</UnseenButton>
          <UnseenButton onTap={() => step(index, 1)}>下移</UnseenButton>
        </div>
      ))}
    </div>
  )
}

/** Stands in a row. */
export function DragHandle() {
  return <img className={styles.handle} src={dragHandle} alt="" width={24} height={24} draggable={false} />
}
