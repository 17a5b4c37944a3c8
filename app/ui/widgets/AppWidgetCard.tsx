import type { CSSProperties, ReactNode } from 'react'
import type { AppWidgetType } from '../../../shared/records/widget'
import { classes } from '../classes'
import middle from '../pictures/widget-middle.svg'
import smallOne from '../pictures/widget-small-1.svg'
import smallTwo from '../pictures/widget-small-2.svg'
import styles from './AppWidgetCard.module.css'

const pictures: Record<string, string> = { mid: middle, small1: smallOne, small2: smallTwo }

interface Props {
  type: AppWidgetType
  /** Today's expense, as it is written. */
  amount: string
  /** The categories, in their order. */
  children: ReactNode
}

/** A widget as it lies on the phone's home screen, and as the app shows it before. */
export function AppWidgetCard({ type, amount, children }: Props) {
  return (
    <div className={classes(styles.card, styles[type.name])}>
      <span className={styles.label}>今日支出</span>
      <span className={styles.amount} style={{ '--length': amount.length } as CSSProperties}>
        {amount}
      </span>
      <img className={styles.picture} src={pictures[type.name]} alt="" />
      <div className={styles.slots}>{children}</div>
    </div>
  )
}
