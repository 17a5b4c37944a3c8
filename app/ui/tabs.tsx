import {
  Activity,
  type CSSProperties,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from 'react'
import { classes } from './classes'
import { followSwipe } from './followSwipe'
import { pointsOf } from './screen'
import styles from './tabs.module.css'

interface Props<Name extends string> {
  tabs: readonly Name[]
  chosen: NoInfer<Name>
  onChoose(tab: NoInfer<Name>): void
  /** Marks the chosen one. */
  indicator?: ReactNode
  height?: number
}

export function TabBar<Name extends string>({
  tabs,
  chosen,
  onChoose,
  indicator = <RoundedTabIndicator />,
  height,
}: Props<Name>) {
  return (
    <div className={styles.bar} role="tablist">
      {tabs.map((tab) => (
        <button
          key={tab}
          type="button"
          role="tab"
          aria-selected={tab === chosen}
          className={classes(styles.tab, tab === chosen && styles.chosen)}
          style={{ height }}
          onClick={() => onChoose(tab)}
        >
          {tab === chosen && indicator}
          <span>{tab}</span>
        </button>
      ))}
    </div>
  )
}

interface SegmentedTabsProps<Tab> {
  tabs: readonly Tab[]
  chosen: NoInfer<Tab>
  onChoose(tab: NoInfer<Tab>): void
  className?: string | undefined
}

/** Equally wide tabs in a strip; a highlight slides to the chosen one. */
export function SegmentedTabs<Tab extends { label: string }>({
  tabs,
  chosen,
  onChoose,
  className,
}: SegmentedTabsProps<Tab>) {
  const place = { '--tabs': tabs.length, '--chosen': tabs.indexOf(chosen) } as CSSProperties
  return (
    <div className={classes(styles.segments, className)} style={place} role="tablist">
      {tabs.map((tab) => (
        <button
          key={tab.label}
          type="button"
          role="tab"
          aria-selected={tab === chosen}
          onClick={() => onChoose(tab)}
        >
          {tab.label}
        </button>
      ))}
    </div>
  )
}

/** A short bar below the middle of the tab. */
export function RoundedTabIndicator({ color, height = 2 }: { color?: string; height?: number }) {
  return <i className={styles.short} style={{ height, background: color }} />
}

/** A broad stroke behind the tab's text, as of a marker. */
export function TabHighlightBar({ color, height = 8 }: { color: string; height?: number }) {
  return <i className={styles.broad} style={{ height, background: color }} />
}

/** One of several pages in a place: drawn when it is first shown, and kept as it was left from then on. */
export function KeepAliveWrapper({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  const [wasShown, setWasShown] = useState(isShown)
  if (isShown && !wasShown) setWasShown(true)
  return wasShown && <Activity mode={isShown ? 'visible' : 'hidden'}>{children}</Activity>
}

interface SlidingPagesProps<Tab> {
  /** In the order of their tabs. */
  tabs: readonly Tab[]
  chosen: NoInfer<Tab>
  children(tab: Tab): ReactNode
}

/** The pages below a bar of tabs: the chosen one comes in from its side. */
export function SlidingPages<Tab extends { name: string }>({
  tabs,
  chosen,
  children,
}: SlidingPagesProps<Tab>) {
  const [move, setMove] = useState({ from: chosen, to: chosen })
  if (move.to !== chosen) setMove({ from: move.to, to: chosen })
  const way = Math.sign(tabs.indexOf(move.to) - tabs.indexOf(move.from))
  return tabs.map((tab) => (
    <KeepAliveWrapper key={tab.name} isShown={tab === chosen}>
      <div
        className={styles.sliding}
        style={{ '--way': way } as CSSProperties}
        // Or it would come in again with the whole page, after another one has covered it.
        onAnimationEnd={({ target, currentTarget }) =>
          target === currentTarget && setMove({ from: chosen, to: chosen })
        }
      >
        {children(tab)}
      </div>
    </KeepAliveWrapper>
  ))
}

/** ms */
const turnTime = 500
/** Points a second: as fast as a finger that means the next page. */
const fastSwipe = 200

interface SwipedPagesProps<Tab> extends SlidingPagesProps<Tab> {
  onChoose(tab: Tab): void
  /** The finger brings a part of one into sight; told as long as it moves. */
  onPeek?(tab: Tab): void
}

/** They lie side by side, and go with the finger. Those that a turn passes by show until it has ended. */
export function SwipedPages<Tab extends { name: string }>({
  tabs,
  chosen,
  onChoose,
  onPeek,
  children,
}: SwipedPagesProps<Tab>) {
  const row = useRef<HTMLDivElement>(null)
  const place = tabs.indexOf(chosen)
  const [seen, setSeen] = useState([place])
  if (!seen.includes(place)) setSeen([...seen, place])
  const isSeen = (index: number) => Math.min(...seen) <= index && index <= Math.max(...seen)
  const isAtRest = seen.length === 1
  const [isHeld, setHeld] = useState(false)
  useEffect(() => {
    if (isHeld || isAtRest) return
    const timer = setTimeout(() => setSeen([place]), turnTime)
    return () => clearTimeout(timer)
  }, [isHeld, isAtRest, place])

  const follow = (distance?: number) => {
    const beside = distance ? place - Math.sign(distance) : place
    const tab = tabs[beside]
    setHeld(distance !== undefined)
    row.current?.style.setProperty('translate', distance && tab ? `${distance}px` : '')
    if (!tab) return
    onPeek?.(tab)
    setSeen((seen) => (seen.includes(beside) ? seen : [...seen, beside]))
  }
  const turn = (press: PointerEvent) => {
    const width = press.currentTarget.clientWidth
    const end = ({ clientX }: { clientX: number }, velocity: number) => {
      const distance = pointsOf(clientX - press.clientX)
      const isFast = Math.abs(velocity) > fastSwipe
      const next = tabs[place - Math.sign(isFast ? velocity : distance)]
      if (next && (isFast || Math.abs(distance) > width / 2)) onChoose(next)
    }
    followSwipe(press.nativeEvent, end, follow)
  }
  return (
    <div className={styles.swiped} onPointerDown={turn}>
      <div
        ref={row}
        className={classes(styles.row, isHeld && styles.held)}
        style={{ '--place': place } as CSSProperties}
      >
        {tabs.map((tab, index) => (
          <KeepAliveWrapper key={tab.name} isShown={isSeen(index)}>
            <div className={styles.page} style={{ '--place': index } as CSSProperties}>
              {children(tab)}
            </div>
          </KeepAliveWrapper>
        ))}
      </div>
    </div>
  )
}
