import {
  type CSSProperties,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import styles from './Carousel.module.css'
import { classes } from './classes'
import { pointsOf } from './screen'
import { speak } from './speak'
import { takeTouch } from './takeTouch'
import { UnseenButton } from './UnseenButton'

/** Points; a shorter pull lets go of the page. */
const turnAfter = 50
/** Nobody taps without moving a little. */
const tapReach = 8

interface Props<Item> {
  items: readonly Item[]
  /** Goes on beyond the last one, and below the first. */
  position: number
  /** It stops there instead. */
  hasEnds?: boolean
  onTurn(position: number, isSwipe: boolean): void
  /** ms; it stands still without it. */
  turnEvery?: number | undefined
  /** ms, of one turn. */
  turnTime?: number
  /** How far a turn may go: so many pages are drawn on each side. */
  reach?: number
  /** The owner has buttons that turn it. */
  hasButtons?: boolean
  label: string
  className?: string | undefined
  children(item: Item): ReactNode
}

/** Pages that take turns, mostly round and round. A finger or a mouse holds and moves them. */
export function Carousel<Item>({
  items,
  position,
  hasEnds = false,
  onTurn,
  turnEvery,
  turnTime = 800,
  reach = 1,
  hasButtons = false,
  label,
  className,
  children,
}: Props<Item>) {
  const [pull, setPull] = useState(0)
  const [isHeld, setHeld] = useState(false)
  const start = useRef(0)
  const turnOn = useEffectEvent(() => onTurn(position + 1, false))
  const isTurning = !isHeld && items.length > 1
  useEffect(() => {
    if (!isTurning || !turnEvery) return
    const turn = setInterval(() => turnOn(), turnEvery)
    return () => clearInterval(turn)
  }, [isTurning, turnEvery])

  const isThere = (place: number) => !hasEnds || place in items
  const press = (event: PointerEvent) => {
    start.current = event.clientX
    setHeld(true)
  }
  const move = (event: PointerEvent) => {
    const way = pointsOf(event.clientX - start.current)
    if (!isHeld || items.length < 2 || (pull === 0 && Math.abs(way) < tapReach)) return
    event.currentTarget.setPointerCapture(event.pointerId)
    setPull(way)
  }
  const release = () => {
    // A mouse also clicks where it lets go.
    if (pull !== 0) takeTouch()
    const next = position - Math.sign(pull)
    if (Math.abs(pull) > turnAfter && isThere(next)) onTurn(next, true)
    setPull(0)
    setHeld(false)
  }
  /** For a keyboard, and for who has to be told where they are. */
  const step = (next: number) => {
    if (!isThere(next)) return
    onTurn(next, true)
    const { length } = items
    speak(`第${(((next % length) + length) % length) + 1}页，共${length}页`)
  }
  return (
    <section
      className={classes(styles.carousel, className)}
      aria-label={label}
      style={{ '--position': position, '--pull': `${pull}px` } as CSSProperties}
      onPointerDown={press}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={release}
      onPointerLeave={release}
      onDragStart={(event) => event.preventDefault()}
    >
      {!hasButtons && items.length > 1 && (
        <>
          <UnseenButton onTap={() => step(position - 1)}>上一页</UnseenButton>
          <UnseenButton onTap={() => step(position + 1)}>下一页</UnseenButton>
        </>
      )}
      <div className={styles.strip} style={{ transitionDuration: pull === 0 ? `${turnTime}ms` : '0s' }}>
        {Array.from({ length: 2 * reach + 1 }, (_, index) => position - reach + index).map((place) => {
          const item = isThere(place) && items.at(place % items.length)
          return (
            item && (
              <div key={place} style={{ left: `${place * 100}%` }} inert={place !== position}>
                {children(item)}
              </div>
            )
          )
        })}
      </div>
    </section>
  )
}
