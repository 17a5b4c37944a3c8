import type { Currency } from '../../match/currencies'
import { moneyOf } from '../money'
import type { Reason } from '../payments'

export type Kind = 'income' | 'expense'

export interface FileBill {
  flow_type: Kind
  /** cents */
  amount: number
  /** "2026-12-05 09:07:30" */
  datetime: string
  /** As the file calls it, what tells most first. */
  categories: string[]
  /** A payment app has chosen them, and not the person. */
  isOfApp: boolean
  remark: string
  /** Who has paid or got it. */
  party: string
  /** From one person to another, or between accounts. */
  isTransfer: boolean
  /** What else the file tells of what it was for, what tells most first. */
  words: string[]
  /** What the list is about, as its title says. None where it isn't somebody's own. */
  subject: string | null
  /** Only the app's own files tell it. */
  ownership: Ownership | null
  /** What the file leaves open, as the person reads it. */
  doubt: string
  /** What the purchase may be called that this money comes back from. Without one in the book it doesn't count. */
  refundOf: string[] | null
  /** Which of the file's purchases that came back whole it belongs to. */
  returned: number | null
}

export interface Ownership {
  /** None for a shared bill. */
  owner_id: number | null
  account: string
  isOwnAccount: boolean
}

/** Whoever imports a file, the partner, how they count, and the day. */
export interface Importer {
  userId: number
  /** What the importer is called. */
  names: string[]
  partnerId: number | null
  currency: Currency
  today: string
  /** It may tell the year where no sheet does. */
  fileName: string
}

/** A payment in a file, and what tells it from others. */
export interface Payment {
  /** Whether a refund counts depends on its purchase. */
  what: 'bill' | 'refund' | Reason
  /** None where the file counts it as neither. */
  kind: Kind | null
  bill: FileBill
  goods: string
  party: string
  order: string
  shopOrder: string
  /** All of it has come back, as its state says. */
  isReturned: boolean
  /** Its state says so, whatever else the file lists. */
  isUndone: boolean
  /** Sent to a friend who hasn't taken it, or the same money as it comes back. */
  isUntaken: boolean
  /** What has come back, as the row of its purchase says. */
  isNoted?: boolean
}

/** Beside the purchase, or in place of a negative one. */
export function moneyBack(payment: Payment, amount: number): Payment {
  const { bill } = payment
  const isIncome = bill.flow_type === 'expense'
  const flow_type = isIncome ? 'income' : 'expense'
  const categories = isIncome ? ['退款'] : bill.categories.filter((name) => name !== '退款')
  return { ...payment, bill: { ...bill, flow_type, amount, categories } }
}

export const wholeBack =
  /^((?!部分)\S{2,6}[，,/]\s?)?([买卖商店]家|对方|钱)?(已(退货|全[额部])?退款?|已退货|(退货)?退款(成功|完成)|全退|(后来|最后|又|都|也|已经?)*全?退([掉货款]|回来?)?了)$/

/** "小李转我70" and "小李转了70给我" */
const paidByFriend =
  /^[^\s我]{1,4}[转给还]了?(?:我了?\s?(?=(?:一半|[\d.]+)(?:$|[元块，,。\s]))|(?=(?:一半|[\d.]+)[元块]?钱?给我))(一半|[\d.]+)/

/** "退了20", "退了一半" or "退小白菜¥3.20" beside what somebody has bought tells how much of it has come back. */
export function partBack(note: string, paid: number): string {
  const [, part = ''] =
    /(?<![不没未无可能])退(?![休伍役]|票费|改|\S{0,6}手续)[^\d\s，,。扣收]{0,6}?[\s¥￥]*(一半|[\d.]+)(?=$|[元块，,。\s])/.exec(
      note,
    ) ??
    paidByFriend.exec(note) ??
    []
  const cents = part === '一半' ? Math.round(paid / 2) : (moneyOf(part)?.cents ?? 0)
  return cents > 0 && cents < paid ? String(cents / 100) : ''
}
