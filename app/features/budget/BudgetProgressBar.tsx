import { classes } from '../../ui/classes'
import { RoundProgressBar } from '../../ui/marks'
import styles from './BudgetProgressBar.module.css'
import { usageRatio } from './budgetFigures'

interface Props {
  /** cents */
  spent: number
  target: number
  height: number
  /** Grows from nothing when it first shows. Without a word only later changes glide, with false none does. */
  animate?: boolean
}

/** How much of a budget is used. Red when little is left. */
export function BudgetProgressBar({ spent, target, height, animate }: Props) {
  const ratio = usageRatio(spent, target)
  return (
    <div className={classes(styles.bar, animate && styles.growing, animate === false && styles.still)}>
      <RoundProgressBar
        label="已使用的预算"
        value={ratio}
        height={height}
        fill={ratio < 0.9 ? 'var(--yellow)' : 'var(--alarm)'}
      />
    </div>
  )
}
