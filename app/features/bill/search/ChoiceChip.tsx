import type { ReactNode } from 'react'
import { classes } from '../../../ui/classes'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './ChoiceChip.module.css'

/** One of several choices, yellow while it is chosen. */
export function ChoiceChip({
  isChosen,
  onTap,
  children,
}: {
  isChosen: boolean
  onTap(): unknown
  children: ReactNode
}) {
  return (
    <TapGuard
      className={classes(styles.chip, isChosen ? 'medium14_333333' : 'regular14_666666')}
      aria-pressed={isChosen}
      onTap={onTap}
    >
      {children}
    </TapGuard>
  )
}

/** Between the two ends of a range. */
export function RangeDash() {
  return <span className={classes(styles.dash, 'medium13_333333')}>-</span>
}

/** Chips that belong together, under what they choose. */
export function ChoiceGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <fieldset className={styles.group}>
      <legend className="medium15_333333">{title}</legend>
      <div>{children}</div>
    </fieldset>
  )
}
