import { parseLocalDateTime, weekdayLabel } from '../../../shared/dates'
import { type DailyFlowGroupModel, FlowType } from '../../../shared/records/bill'
import { amountText } from '../../core/amounts'
import styles from './DayFlowHeader.module.css'

const badges = new Map<FlowType, { letter: string; color: string }>([
  [FlowType.expense, { letter: '支', color: '#FFE2E4' }],
  [FlowType.income, { letter: '收', color: '#DDEEFC' }],
  [FlowType.store, { letter: '存', color: '#FDF2C7' }],
])

/** "12.9 周一" and what came in and went out that day. */
export function DayFlowHeader({ day }: { day: DailyFlowGroupModel }) {
  const date = parseLocalDateTime(day.date) ?? new Date()
  return (
    <header className={styles.header}>
      <h2 className="medium13_333333">
        {date.getMonth() + 1}.{date.getDate()} {weekdayLabel(date)}
      </h2>
      <DayTotalBadges day={day} kinds={[FlowType.expense, FlowType.income, FlowType.store]} />
    </header>
  )
}

/** A badge for each of the kinds that has a total. */
export function DayTotalBadges({ day, kinds }: { day: DailyFlowGroupModel; kinds: readonly FlowType[] }) {
  const totals: Record<string, number> = { expense: day.expense, income: day.income, store: day.store }
  return (
    <p className={styles.totals}>
      {kinds.map((kind) => {
        const total = totals[kind.value] ?? 0
        const badge = badges.get(kind)
        return (
          badge &&
          total > 0 && (
            <span key={kind.value} className="medium13_999999">
              <i style={{ background: badge.color }}>{badge.letter}</i>
              {amountText(total)}
            </span>
          )
        )
      })}
    </p>
  )
}
