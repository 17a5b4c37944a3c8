import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import { yuanText } from '../../../core/amounts'

/** What people earn, each with a tab of its own in the records. */
export const EarningHistoryTabType = enumeration('EarningHistoryTabType', {
  coin: { value: 'coin', label: '金币明细' },
  cash: { value: 'cash', label: '现金明细' },
})
export type EarningHistoryTabType = MemberOf<typeof EarningHistoryTabType>

export function earningTabTypeFromName(name: unknown): EarningHistoryTabType {
  return name === 'cash' ? EarningHistoryTabType.cash : EarningHistoryTabType.coin
}

/** Whole coins of hundredths. Halves are rounded away from 0, on both sides. */
export function wholeCoins(hundredths: number): number {
  return Math.sign(hundredths) * Math.round(Math.abs(hundredths) / 100)
}

const signed = (amount: number, text: string | number) => `${amount < 0 ? '' : '+'}${text}`

/** "+3金币" for 250 hundredths */
export const coinChange = (hundredths: number) => `${signed(hundredths, wholeCoins(hundredths))}金币`

/** "-0.05元" for -5 cents */
export const cashChange = (cents: number) => `${signed(cents, yuanText(cents))}元`

export const pointChange = (points: number) => signed(points, points)
