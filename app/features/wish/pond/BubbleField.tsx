import { type CSSProperties, type ReactNode, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { classes } from '../../../ui/classes'
import { animateValue } from '../../../ui/motion/animateValue'
import { adaptHeight, screenWidth } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import type { SavingsPlanForm } from '../../plan/SavingsPlanForm'
import { openWishEditor } from '../openWishEditor'
import styles from './BubbleField.module.css'
import { between, bubbleSize, placeBubbles, rowLength, type Spot, smallBubble } from './bubblePlaces'
import { usePondDrag } from './usePondDrag'
import { WishBubble } from './WishBubble'
import type { WishPondViewModel } from './WishPondViewModel'

const margin = 100
const gapStays = 1000
const closing = { duration: 1000, easing: 'cubic-bezier(0.4, 0, 0.2, 1)' }

const addPlace = (height: number): Spot => ({
  x: screenWidth() - 110 + smallBubble / 2,
  y: height - adaptHeight(220) + smallBubble / 2,
})

/** Away from the tabs, the arrow and the bubble that adds another one. */
function placesFor(count: number, height: number, header: number) {
  const middle = screenWidth() / 2
  const taken = [{ x: middle, y: header - 125 }, { x: middle, y: height - 88 }, addPlace(height)]
  return placeBubbles(
    count,
    height - header,
    taken.map(({ x, y }) => ({ x: x - middle, y: y - height / 2 })),
  )
}

/** How high a bubble floats that is pulled past another one. */
function besides(other: Spot, { x, y }: Spot, distance: number): number {
  const way = Math.sqrt(Math.max(0, distance ** 2 - (x - other.x) ** 2))
  return y < other.y ? Math.min(y, other.y - way) : Math.max(y, other.y + way)
}

interface Props {
  viewModel: WishPondViewModel
  wishes: readonly SavingsPlanForm[]
  hasAddBubble: boolean
}

/** Bubbles in a spiral; four of them, for which there is no plan yet, stay in sight when the pond closes. */
export function BubbleField({ viewModel, wishes, hasAddBubble }: Props) {
  const { scroll } = viewModel
  const height = useObservable(scroll.pondHeight)
  const isOpen = useObservable(scroll.pondExpanded)
  const width = screenWidth()
  const header = scroll.pondHeaderHeight
  const add = addPlace(height)
  const slots = useMemo(() => placesFor(wishes.length, height, header), [wishes.length, height, header])
  const placed = slots.flatMap((slot) => slot ?? [])
  const drag = usePondDrag(
    {
      min: Math.min(0, width / 2 - margin - Math.max(0, ...placed.map(({ x }) => x))),
      max: Math.max(0, margin - width / 2 - Math.min(0, ...placed.map(({ x }) => x))),
    },
    scroll,
  )
  const newest = wishes.findLastIndex(({ isAppearing }) => isAppearing)
  const showNewest = useEffectEvent(() => {
    const slot = slots[newest]
    if (slot) drag.bringIntoView(slot.x)
  })
  const newestId = wishes[newest]?.id
  useEffect(() => {
    if (newestId) showNewest()
  }, [newestId])
  const glide = useGlide(wishes.some(({ isLeaving }) => isLeaving))

  const rowPlace = (index: number): Spot => ({
    x: ((2 * index + 1) * width) / (2 * rowLength),
    y: header / 2 + ((index % 2 === 1 ? 1 : -1) * smallBubble) / 8,
  })
  const bubbles: ReactNode[] = []
  // Where each will be once those that leave are gone.
  let [place, row, rowAfter] = [0, 0, 0]
  for (const [index, wish] of wishes.entries()) {
    const [slot, next] = [slots[index], slots[wish.isLeaving ? index : place++]]
    if (!slot || !next) continue
    const spot = between(slot, next, glide)
    const size = bubbleSize(wish)
    const x = spot.x + width / 2
    const y = hasAddBubble
      ? besides(add, { x: x + drag.shift, y: spot.y + height / 2 }, (size + smallBubble) / 2)
      : spot.y + height / 2
    const isInRow = wish.plan_id === null && row < rowLength
    if (!isInRow && Math.abs(spot.x + drag.shift) > width / 2 + margin) continue
    const now = rowPlace(row)
    const later = wish.isLeaving ? now : rowPlace(rowAfter)
    const style = {
      '--size': `${size}px`,
      '--x': `${x}px`,
      '--y': `${y}px`,
      ...(isInRow && {
        '--row-x': `${now.x + glide * (later.x - now.x)}px`,
        '--row-y': `${now.y + glide * (later.y - now.y)}px`,
        '--row-scale': smallBubble / size,
      }),
    }
    if (isInRow) row += 1
    if (isInRow && !wish.isLeaving) rowAfter += 1
    bubbles.push(
      <div
        key={wish.id}
        ref={scroll.follow}
        className={classes(styles.place, !isInRow && styles.deep)}
        style={style as CSSProperties}
        inert={!isInRow && !isOpen}
      >
        <WishBubble wish={wish} onTap={() => viewModel.openWish(wish)} />
      </div>,
    )
  }
  const addInRow = row < rowLength ? rowPlace(row) : add
  return (
    <div
      className={styles.field}
      style={{ height, '--shift': `${drag.shift}px` } as CSSProperties}
      onPointerDown={drag.press}
    >
      {height > 0 && bubbles}
      {hasAddBubble && (
        <div
          ref={scroll.follow}
          className={classes(styles.place, styles.add)}
          style={
            {
              '--size': `${smallBubble}px`,
              '--x': `${add.x}px`,
              '--y': `${add.y}px`,
              '--row-x': `${addInRow.x}px`,
              '--row-y': `${addInRow.y}px`,
            } as CSSProperties
          }
        >
          <TapGuard aria-label="许个心愿" onTap={openWishEditor} />
        </div>
      )}
    </div>
  )
}

/** From 0 to 1 while the others close the gap that a bubble has left. */
function useGlide(hasGap: boolean): number {
  const [progress, setProgress] = useState(0)
  useEffect(() => {
    if (!hasGap) return
    let stop = () => {}
    const start = setTimeout(() => {
      stop = animateValue(closing, setProgress)
    }, gapStays)
    return () => {
      clearTimeout(start)
      stop()
      setProgress(0)
    }
  }, [hasGap])
  return hasGap ? progress : 0
}
