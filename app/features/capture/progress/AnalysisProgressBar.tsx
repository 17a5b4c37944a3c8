import { type CSSProperties, useEffect, useEffectEvent, useState } from 'react'
import { BillAnalysisState } from '../../../../shared/records/billChoices'
import { classes } from '../../../ui/classes'
import styles from './AnalysisProgressBar.module.css'

/** ms, as in the style sheet. */
const cycleTime = 3000

interface Props {
  state: BillAnalysisState
  /** `isLast` when the bar is full: nothing is read any more. */
  onCycleEnd(isLast: boolean): void
  segment?: number
  height?: number
  radius?: number
}

/** A segment crosses the track again and again; the first one after the end of the reading fills it. */
export function AnalysisProgressBar({ state, onCycleEnd, segment = 110, height = 12, radius = 4 }: Props) {
  const isOver = state !== BillAnalysisState.doing
  const [cycle, setCycle] = useState({ number: 0, isLast: isOver })
  const endCycle = useEffectEvent(() => {
    onCycleEnd(cycle.isLast)
    if (!cycle.isLast) setCycle({ number: cycle.number + 1, isLast: isOver })
  })
  // By the clock, because an animation's end doesn't come where motion isn't wanted.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each cycle has its own end
  useEffect(() => {
    const end = setTimeout(() => endCycle(), cycleTime)
    return () => clearTimeout(end)
  }, [cycle.number])
  return (
    <div
      className={styles.track}
      role="progressbar"
      aria-label="解析进度"
      style={{ height, borderRadius: radius, '--segment': `${segment}px` } as CSSProperties}
    >
      <div
        key={cycle.number}
        className={classes(styles.way, cycle.isLast && styles.last)}
        style={{ borderRadius: radius }}
      >
        <div />
      </div>
    </div>
  )
}
