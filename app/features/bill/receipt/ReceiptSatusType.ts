import { daysInMonth } from '../../../../shared/dates'
import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import calm from '../../../ui/pictures/receipt-calm.svg'
import celebrating from '../../../ui/pictures/receipt-celebrating.svg'
import crying from '../../../ui/pictures/receipt-crying.svg'
import smiling from '../../../ui/pictures/receipt-smiling.svg'
import { matchDayNumber } from '../../match/matchDayNumber'

/** What the mascot thinks of a day. */
export const ReceiptSatusType = enumeration('ReceiptSatusType', {
  crying: { label: '哭', picture: crying, line: () => '5555，我们的钱又花光光了' },
  smiling: { label: '笑', picture: smiling, line: () => '哦耶!我们消费没超预算哦~' },
  calm: { label: '平静', picture: calm, line: () => '把钱存下来粗去玩~' },
  celebrating: {
    label: '庆祝',
    picture: celebrating,
    line: (day: string) => `和小啾朵一起记账的第${matchDayNumber(day)}天!`,
  },
  /** Not known yet. */
  defaultImg: { label: '默认', picture: '', line: () => '' },
})
export type ReceiptSatusType = MemberOf<typeof ReceiptSatusType>

/** From what was spent on the day, and what the whole month may cost; both in cents. */
export function receiptMood(day: string, expense: number, monthTarget: number): ReceiptSatusType {
  const daysTogether = matchDayNumber(day)
  if (daysTogether !== 0 && daysTogether % 10 === 0) return ReceiptSatusType.celebrating
  const [year = 0, month = 0] = day.split('-').map(Number)
  const dailyBudget = Math.trunc(monthTarget / daysInMonth(year, month))
  if (dailyBudget === 0 || dailyBudget === expense) return ReceiptSatusType.calm
  return expense > dailyBudget ? ReceiptSatusType.crying : ReceiptSatusType.smiling
}
