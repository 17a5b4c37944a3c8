import type { ReactNode } from 'react'
import type { SavingsPlanModel } from '../../../../shared/records/plan'
import { RoundBackButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import complete from '../../../ui/pictures/plan-complete.svg'
import { planDateRangeText, planSummaryRows } from '../planSummary'
import { PlanBookCard } from './PlanBookCard'
import styles from './PlanResultView.module.css'

interface Props {
  plan: SavingsPlanModel
  title: string
  actions: ReactNode
  /** Its parts come in one after the other. */
  isAnimated?: boolean
  /** It is done. */
  isStamped?: boolean
  onClose(): void
  /** Plays over it, and comes with the title. */
  children?: ReactNode
}

/** A whole screen about one plan. */
export function PlanResultView({ plan, title, actions, isAnimated, isStamped, onClose, children }: Props) {
  return (
    <main className={classes(styles.page, isAnimated && styles.animated)} aria-label={title || plan.name}>
      <div className={styles.close}>
        <RoundBackButton onTap={onClose} />
      </div>
      <h1 className="medium17_333333">{title}</h1>
      <div className={styles.card}>
        <PlanBookCard
          title={plan.name}
          cover={plan.cover}
          footer={planDateRangeText(plan)}
          rows={planSummaryRows(plan)}
        />
        {isStamped && <img src={complete} alt="已完成" width={83} height={83} className={styles.stamp} />}
      </div>
      <footer className={styles.actions}>{actions}</footer>
      {children}
    </main>
  )
}
