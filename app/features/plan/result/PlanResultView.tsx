import type { ReactNode } from 'react'
import type { SavingsPlanModel } from '../../../../shared/records/plan'
import { RoundBackButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { planDateRangeText, planSummaryRows } from '../planSummary'
import { PlanBookCard } from './PlanBookCard'
import styles from './PlanResultView.module.css'

interface Props {
  plan: SavingsPlanModel
  title: string
  actions: ReactNode
  /** Its parts come in one after the other. */
  isAnimated?: boolean
  onClose(): void
}

/** A whole screen about one plan. */
export function PlanResultView({ plan, title, actions, isAnimated, onClose }: Props) {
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
      </div>
      <footer className={styles.actions}>{actions}</footer>
    </main>
  )
}
