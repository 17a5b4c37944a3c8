import type { CSSProperties } from 'react'
import { formatDate } from '../../../../shared/dates'
import { type BelongType, FlowType } from '../../../../shared/records/bill'
import { commonStore } from '../../../core/stores'
import { classes } from '../../../ui/classes'
import { WeekdayNames } from '../../../ui/WeekdayNames'
import styles from './CalendarGridView.module.css'
import {
  type CalendarCell,
  cellAmountText,
  heatLevel,
  monthCells,
  weekCells,
  yearCells,
} from './calendarCells'

interface Props {
  period: 'week' | 'month' | 'year'
  /** A day of the period; of a month that of the calendar in which it begins. */
  anchor: string
  /** A day; in a year any day of the month. */
  selected: string | null
  flowType: FlowType
  /** Whose amounts these are. */
  scope: BelongType
  /** Cents by day, in a year by the first day of each month. */
  amounts: ReadonlyMap<string, number>
  onSelect(day: string): void
}

/** The strongest colour first, and the frame of the selected cell. */
const palettes = new Map<FlowType, { heat: readonly [string, string, string]; frame: string }>([
  [FlowType.income, { heat: ['#ffa0a8', '#ffcbcf', '#ffe7e9'], frame: 'var(--income)' }],
  [FlowType.expense, { heat: ['#8fc9f6', '#bcdffa', '#e3f1fd'], frame: 'var(--expense)' }],
  [FlowType.store, { heat: ['#fbde73', '#fdedb2', '#fef8e3'], frame: 'var(--gold)' }],
])

/** A calendar whose days, or months, take their colour from the amount. */
export function CalendarGridView(props: Props) {
  const { period, anchor } = props
  if (period === 'year') {
    return (
      <div className={styles.months}>
        {yearCells(anchor).map((cell) => (
          <Cell key={cell.day} cell={cell} {...props} />
        ))}
      </div>
    )
  }
  const cells = period === 'week' ? weekCells(anchor) : monthCells(anchor, commonStore().startDay)
  return (
    <div className={styles.days}>
      <WeekdayNames className="medium13_999999" />
      {cells.map((cell) => (
        <Cell key={cell.day} cell={cell} {...props} />
      ))}
    </div>
  )
}

function Cell({
  cell: { day, isOutside },
  period,
  anchor,
  selected,
  flowType,
  scope,
  amounts,
  onSelect,
}: Props & { cell: CalendarCell }) {
  const isMonth = period === 'year'
  const length = isMonth ? 7 : 10
  const isSame = (other: string | null) => day.slice(0, length) === other?.slice(0, length)
  const isNow = isSame(formatDate(new Date()))
  const [, month = 0, date = 0] = day.split('-').map(Number)
  const cents = amounts.get(day) ?? 0
  const palette = palettes.get(flowType)
  const amount =
    cents !== 0 && !(isOutside && day.slice(0, 7) !== anchor.slice(0, 7))
      ? `${flowType.sign}${cellAmountText(cents, isMonth)}`
      : ''
  const heat = cents === 0 ? '#fafafa' : palette?.heat[heatLevel(cents, scope, isMonth)]
  return (
    <button
      type="button"
      className={classes(styles.cell, isOutside && styles.outside)}
      style={{
        background: isOutside ? 'white' : heat,
        boxShadow: isSame(selected) ? `inset 0 0 0 ${isMonth ? 1 : 2}px ${palette?.frame}` : undefined,
      }}
      aria-label={`${month}月${isMonth ? '' : `${date}日`} ${amount}`.trimEnd()}
      aria-pressed={isSame(selected)}
      onClick={() => onSelect(day)}
    >
      {isNow ? (
        <strong>{isMonth ? '本月' : '今'}</strong>
      ) : (
        <span className="figure">{isMonth ? `${month}月` : date}</span>
      )}
      <small className="figure" style={{ '--letters': amount.length || 1 } as CSSProperties}>
        {amount}
      </small>
    </button>
  )
}
