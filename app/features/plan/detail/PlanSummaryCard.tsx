import { daysBetween, formatDate, parseLocalDateTime } from '../../../../shared/dates'
import type { SavingsPlanModel } from '../../../../shared/records/plan'
import { formatCompactAmount } from '../../../core/amounts'
import { today } from '../../../host/today'
import { RoundProgressBar } from '../../../ui/marks'
import { useObservable } from '../../../ui/useObservable'
import { planTargetText } from '../planSummary'
import styles from './PlanSummaryCard.module.css'

export function PlanSummaryCard({ plan }: { plan: SavingsPlanModel }) {
  const { current, target } = plan
  const leftDays = daysBetween(useObservable(today), plan.end_time)
  const share = current / (target || 1)
  // The last yuan is still to come.
  const percent = share < 1 ? Math.min(99, Math.round(100 * share)) : Math.round(100 * share)
  const isOverdue = leftDays < 0
  return (
    <section className={styles.card} aria-label="存钱进度">
      <p className={styles.amounts}>
        <strong>{formatCompactAmount(current / 100)}</strong>
        {planTargetText(plan)}
      </p>
      <div className={styles.progress}>
        <RoundProgressBar label="已存入" value={share} height={12} radius="4px" />
        <span className="regular13_999999">{percent}%</span>
      </div>
      <p className={styles.days}>
        {detailDateRangeText(plan)}
        <span className={isOverdue ? styles.overdue : undefined}>
          {isOverdue ? '逾期' : '剩余'}
          {Math.abs(leftDays)}天
        </span>
      </p>
    </section>
  )
}

/** "03.01 / 12.31"; with the years unless both days lie in this one. */
export function detailDateRangeText({ start_time, end_time }: SavingsPlanModel): string {
  const days = [start_time, end_time]
  const thisYear = String(new Date().getFullYear())
  const pattern = days.every((day) => day.startsWith(thisYear)) ? 'MM.dd' : 'yyyy.MM.dd'
  const textOf = (day: string) => {
    const date = parseLocalDateTime(day)
    return date ? formatDate(date, pattern) : ''
  }
  return days.map(textOf).join(' / ')
}
