import type { Currency } from '../../match/currencies'
import type { Sent } from '../keptByThem'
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
  sent: Required<Sent>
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
  /** The bank has taken a payment back soon after it, as "冲正" beside whatever that was called. */
  isReversal: boolean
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
const sum = String.raw`(?:\d{1,3}(?:,\d{3})+|\d+)(?:\.\d+)?`
const end = String.raw`(?=$|[元块，,。；;)）\s])`
/** "退了20", "退一半", "退小白菜¥3.20" */
const givenBack = new RegExp(
  `(?<![不没未无可能])退(?![休伍役]|改)(?:(?!票费|手续)[^\\d\\s，,。扣收]){0,6}?[\\s¥￥]*(一半|${sum})${end}`,
)
/** "已退票 手续费15" and "取消，扣首晚344" */
const keptOfIt = new RegExp(
  `(?:退(?![休伍役])|取消).*?(?:(?<!抵)扣(?!减)|(?:手续|退票|改签)费|违约金)[^\\d，,。；;]{0,6}(${sum})${end}`,
)

/** How much of what was paid has come back, in cents, as is told beside it: a part, or all but what it has cost. */
export function backIn(text: string, paid: number): number {
  const [, part = ''] = givenBack.exec(text) ?? paidByFriend.exec(text) ?? []
  const kept = part ? '' : (keptOfIt.exec(text)?.[1] ?? '')
  if (kept) return Math.max(paid - (moneyOf(kept)?.cents ?? paid), 0)
  return part === '一半' ? Math.round(paid / 2) : (moneyOf(part)?.cents ?? 0)
}

export function partBack(note: string, paid: number): number {
  const back = backIn(note, paid)
  return back < paid ? back : 0
}
