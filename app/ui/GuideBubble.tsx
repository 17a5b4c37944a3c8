import type { ReactNode } from 'react'
import { classes } from './classes'
import { SpotlightMaskPainter } from './drawings/SpotlightMaskPainter'
import styles from './GuideBubble.module.css'
import mascot from './pictures/toast-mascot.svg'
import type { Rect } from './screen'

interface Props {
  children: ReactNode
  /** Where the bubble's tail leaves it, from its left edge. */
  tailAt: number
  tail: 'up' | 'down'
  hasMascot?: boolean
  className?: string | undefined
}

/** A friendly word to somebody who is new here. */
export function GuideBubble({ children, tailAt, tail, hasMascot, className }: Props) {
  return (
    <div className={classes(styles.bubble, styles[tail], className)}>
      {hasMascot && <img className={styles.mascot} src={mascot} alt="" width={52} />}
      <p className="medium13_333333">{children}</p>
      <svg className={styles.tail} style={{ left: tailAt }} viewBox="0 0 20 12" aria-hidden>
        <path d="M0 0 8 10.5q2 2 4 0L20 0Z" fill="white" />
      </svg>
    </div>
  )
}

/** Dims the screen around what a guide speaks of. */
export function GuideHintWidget({ highlight }: { highlight: Rect }) {
  return (
    <div className={styles.backdrop}>
      <SpotlightMaskPainter target={highlight} />
    </div>
  )
}
