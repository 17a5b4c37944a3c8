import type { ReceiptModel } from '../../../../shared/records/receipt'
import { formatSignedAmount } from '../../../core/amounts'
import { commonStore } from '../../../core/stores'
import { classes } from '../../../ui/classes'
import styles from './ReceiptHeader.module.css'
import { ReceiptSatusType } from './ReceiptSatusType'

const totals = [
  ['收', '#FFE2E4', '今日收入：', 'total_income'],
  ['支', '#DDEEFC', '今日支出：', 'total_expense'],
  ['余', '#DDF2D6', '今日结余：', 'total_balance'],
  ['存', '#FDF2C7', '今日存款：', 'total_store'],
] as const

interface Props {
  receipt: ReceiptModel | null
  mood: ReceiptSatusType
  day: string
  compact: boolean
}

/** What the day came to, and what the mascot says to it. */
export function ReceiptHeader({ receipt, mood, day, compact }: Props) {
  return (
    <header className={classes(styles.header, compact && styles.compact)}>
      <dl>
        {totals.map(([letter, color, label, key]) => (
          <div key={key}>
            <dt>
              <i style={{ background: color }}>{letter}</i>
              {label}
            </dt>
            <dd>{receipt ? totalText(receipt[key]) : '—'}</dd>
          </div>
        ))}
      </dl>
      <div className={styles.mood}>
        {mood !== ReceiptSatusType.defaultImg && (
          <>
            <img src={mood.picture} alt="" />
            <p className="medium13_999999">{mood.line(day)}</p>
          </>
        )}
      </div>
    </header>
  )
}

/** From ten thousand yuan on without decimals: the mascot needs its room. */
export function totalText(cents: number): string {
  if (Math.abs(cents) < 1_000_000) return formatSignedAmount(cents, { showPlus: false })
  const yuan = Math.round(Math.abs(cents) / 100)
  return `${cents < 0 ? '-' : ''}${commonStore().currencySymbol}${yuan}`
}
