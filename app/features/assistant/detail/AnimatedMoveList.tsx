import { type ReactNode, type RefObject, useEffect, useImperativeHandle, useState } from 'react'
import { classes } from '../../../ui/classes'
import styles from './tasks.module.css'

export interface AnimatedMoveListState {
  moveItem(from: number, to: number): void
}

interface Props<Item> {
  items: readonly Item[]
  keyOf(item: Item): string | number
  /** How they stand in the document, where none changes places: what moves there loses the animation that plays in it. */
  compare(one: Item, other: Item): number
  itemExtent: number
  gap: number
  /** ms */
  moveDuration: number
  easing: string
  clips: boolean
  /** The item has slid to its new place, and the owner puts it there. */
  onMoved(from: number, to: number): void
  /** By which the owner reaches the list, while it is shown. */
  controller: RefObject<AnimatedMoveListState | null>
  children(item: Item): ReactNode
}

/** Items of one height, of which one can slide to another place. */
export function AnimatedMoveList<Item>(props: Props<Item>) {
  const { items, keyOf, compare, itemExtent, gap, moveDuration, easing, clips, onMoved, controller } = props
  const [move, setMove] = useState<{ from: number; to: number; order: string } | null>(null)
  const order = items.map(keyOf).join()
  // Other items may have come meanwhile.
  const current = move?.order === order ? move : null
  const step = itemExtent + gap

  useImperativeHandle(controller, () => ({
    moveItem(from, to) {
      if (from !== to && items[from] && items[to]) setMove({ from, to, order })
    },
  }))
  useEffect(() => {
    if (!current) return
    const timer = setTimeout(() => {
      setMove(null)
      onMoved(current.from, current.to)
    }, moveDuration)
    return () => clearTimeout(timer)
  }, [current, moveDuration, onMoved])

  return (
    <ul
      className={classes(styles.list, clips && styles.clipped)}
      style={{ height: Math.max(0, items.length * step - gap) }}
    >
      {items
        .map((item, index) => ({ item, place: index + (current ? stepsAside(index, current) : 0) }))
        .sort((one, other) => compare(one.item, other.item))
        .map(({ item, place }) => (
          <li
            key={keyOf(item)}
            style={{
              height: itemExtent,
              transform: `translateY(${place * step}px)`,
              transitionDuration: `${moveDuration}ms`,
              transitionTimingFunction: easing,
            }}
          >
            {props.children(item)}
          </li>
        ))}
    </ul>
  )
}

/** How many places an item slides while one moves. */
export function stepsAside(index: number, { from, to }: { from: number; to: number }): number {
  if (index === from) return to - from
  if (index > from && index <= to) return -1
  return index < from && index >= to ? 1 : 0
}
