import { type PointerEvent, type ReactNode, type RefObject, type TouchEvent, useRef, useState } from 'react'
import { LoadingAnimation } from './motion/LoadingAnimation'
import styles from './PullToRefresh.module.css'
import { pointsOf } from './screen'
import { takeTouch } from './takeTouch'
import { useLoadMore } from './useLoadMore'

const furthest = 110
/** Of the header, below and between its words and what turns above them. */
const taken = 38
const largestSign = 32
/** Nobody taps without moving a little. */
const tapReach = 8

interface Point {
  clientX: number
  clientY: number
}

interface Props {
  /** None: the list only scrolls. */
  onRefresh: (() => Promise<unknown>) | undefined
  /** None: all of the list is there. */
  onLoadMore?: (() => Promise<unknown>) | undefined
  /** So much of the list is left by then. */
  loadsAhead?: number | undefined
  /** Of what shows above the list while it is pulled. */
  headerColor?: string
  /** Points by which it has to be pulled. */
  triggerAt?: number
  scroller: RefObject<HTMLDivElement | null>
  children: ReactNode
}

/** A scrolling list that loads anew when it is pulled down at its top, by finger or mouse. */
export function PullToRefresh({
  onRefresh,
  onLoadMore,
  loadsAhead,
  headerColor,
  triggerAt = 70,
  scroller,
  children,
}: Props) {
  const [pull, setPull] = useState(0)
  const [isRefreshing, setRefreshing] = useState(false)
  const start = useRef<Point | null>(null)
  const content = useRef<HTMLDivElement>(null)
  const end = useRef<HTMLDivElement>(null)
  useLoadMore(scroller, content, end, onLoadMore, loadsAhead)

  const press = ({ clientX, clientY }: Point) => {
    const canPull = onRefresh && !isRefreshing && scroller.current?.scrollTop === 0
    start.current = canPull ? { clientX, clientY } : null
  }
  const move = ({ clientX, clientY }: Point) => {
    if (!start.current) return
    const aside = Math.abs(pointsOf(clientX - start.current.clientX))
    const way = pointsOf(clientY - start.current.clientY)
    if (pull === 0) {
      if (Math.hypot(aside, way) < tapReach) return
      // Somebody pulls a row aside.
      if (aside > Math.abs(way)) return letGo()
    }
    // The further it is pulled, the heavier it gets.
    setPull(way <= 0 || (scroller.current?.scrollTop ?? 0) > 0 ? 0 : Math.min(furthest, way * 0.5))
  }
  const letGo = () => {
    start.current = null
    setPull(0)
  }
  const release = async () => {
    const isFarEnough = pull >= triggerAt
    // A mouse also clicks where it lets go.
    if (pull > 0) takeTouch()
    letGo()
    if (!isFarEnough || !onRefresh) return
    setRefreshing(true)
    await onRefresh().catch(() => {})
    setRefreshing(false)
  }
  const touch = (use: (point: Point) => void) => (event: TouchEvent) => {
    if (event.touches[0]) use(event.touches[0])
  }
  const mouse = (use: (point: Point) => void) => (event: PointerEvent) => {
    if (event.pointerType === 'mouse') use(event)
  }
  const height = isRefreshing ? triggerAt : pull
  return (
    <div
      ref={scroller}
      className={styles.scroller}
      onTouchStart={touch(press)}
      onTouchMove={touch(move)}
      onTouchEnd={release}
      onTouchCancel={letGo}
      onPointerDown={mouse(press)}
      onPointerMove={mouse(move)}
      onPointerUp={mouse(() => void release())}
      onPointerLeave={mouse(() => void release())}
    >
      <div
        className={styles.header}
        style={{
          height,
          background: headerColor,
          transition: start.current === null ? 'height 200ms' : 'none',
        }}
        role="status"
      >
        {height > 0 && (
          <>
            {/* It turns while the list is on its way: standing still it would look stuck. */}
            <LoadingAnimation running={isRefreshing} size={Math.min(largestSign, triggerAt - taken)} />
            <p className="medium15_666666">松开刷新</p>
          </>
        )}
      </div>
      <div ref={content}>
        {children}
        <div ref={end} />
      </div>
    </div>
  )
}
