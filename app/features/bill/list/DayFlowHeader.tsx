import { formatDate, parseLocalDateTime, weekdayLabel } from '../../../../shared/dates'
import { type DailyFlowGroupModel, FlowType } from '../../../../shared/records/bill'
import { amountText } from '../../../core/amounts'
import { trackEvent } from '../../../core/analytics'
import { classes } from '../../../ui/classes'
import receipt from '../../../ui/icons/receipt.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { trackHomeClick } from '../../home/trackHomeClick'
import styles from './DayFlowHeader.module.css'

const badges = new Map<FlowType, { letter: string; color: string }>([
  [FlowType.expense, { letter: '支', color: '#FFE2E4' }],
  [FlowType.income, { letter: '收', color: '#DDEEFC' }],
  [FlowType.store, { letter: '存', color: '#FDF2C7' }],
])

const allKinds = [FlowType.expense, FlowType.income, FlowType.store]

interface Props {
  day: DailyFlowGroupModel
  /** Whose totals are shown, in that order. */
  kinds?: readonly FlowType[]
  isHome?: boolean
  isLarge?: boolean
}

/** "12.9 周一", the way to the day's receipt, and what came in and went out that day. */
export function DayFlowHeader({ day, kinds = allKinds, isHome, isLarge }: Props) {
  const date = parseLocalDateTime(day.date) ?? new Date()
  const openReceipt = async () => {
    if (isHome) trackHomeClick('小票')
    trackEvent('bill_daily_show', { from: '流水列表的icon点击' })
    const { openHomeReceiptDialog } = await import('../receipt/HomeReceiptDialog')
    openHomeReceiptDialog(formatDate(date))
  }
  return (
    <header className={classes(styles.header, isHome && styles.home, isLarge && styles.large)}>
      <h2>{formatDate(date, `M.d ${weekdayLabel(date)}`)}</h2>
      <TapGuard className={styles.receipt} aria-label={formatDate(date, 'M月d日小票')} onTap={openReceipt}>
        <img src={receipt} alt="" width={14} height={16} />
      </TapGuard>
      <DayTotalBadges day={day} kinds={kinds} />
    </header>
  )
}

/** The header over the bills of a day that stand beside a chat. */
export function DayBillsHeader({ day }: { day: DailyFlowGroupModel }) {
  return day.list?.length ? <DayFlowHeader day={day} isHome isLarge /> : null
}

/** A badge for each of the kinds that has a total. */
export function DayTotalBadges({
  day,
  kinds,
}: {
  day: Pick<DailyFlowGroupModel, 'income' | 'expense' | 'store'>
  kinds: readonly FlowType[]
}) {
  const totals: Record<string, number> = { expense: day.expense, income: day.income, store: day.store }
  return (
    <p className={styles.totals}>
      {kinds.map((kind) => {
        const total = totals[kind.value] ?? 0
        const badge = badges.get(kind)
        return (
          badge &&
          total > 0 && (
            <span key={kind.value}>
              <i style={{ background: badge.color }}>{badge.letter}</i>
              {amountText(total)}
            </span>
          )
        )
      })}
    </p>
  )
}
