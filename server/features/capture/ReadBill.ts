import type { Reason } from './payments'

/** A payment as a list shows it. */
export interface ReadBill {
  what: 'bill' | Reason
  name: string
  /** What another book calls its category, where a note below tells its name. */
  category?: string
  /** What stands beside and below its name, such as "餐饮美食". */
  lines?: string
  /** Beside it stands what a bank's account held then. */
  isOfAccount?: boolean
  /** cents; an income is above 0 */
  amount: number
  /** "2026-12-08 09:12:00" */
  datetime: string
  /** What the picture doesn't tell, as the person reads it. */
  doubt: string
  /** What remains in doubt once another picture has told its day. */
  doubtWithDay?: string
  /** The edge of the picture has cut off its time or its day. */
  isCut: boolean
  /** And what stands at its top. */
  isTop?: boolean
  /** Something lies on its amount. */
  isUnclear?: boolean
  /** Beside it stands that all of it has come back. */
  isBack?: boolean
  /** And that tells how much: "已全额退款". */
  isAllBack?: boolean
  /** What has come back of something that no picture shows. */
  isLone?: boolean
  /** Which of the purchases that came back whole it belongs to. */
  returned?: number
}

/** Nobody has paid for it, or has all of it back. */
export const isUndone = ({ what }: ReadBill) => what === 'unpaid' || what === 'returned'

export const cutRow = (datetime: string): ReadBill => ({
  what: 'cut',
  name: datetime.slice(0, 16),
  amount: 0,
  datetime,
  doubt: '',
  isCut: true,
})

export const withoutGaps = (name: string) => name.replace(/\s/g, '')

/** Of what nobody has taken "微信红包-退款" and "红包退款" tell only how it was sent. */
const wayBack = /^(?:微信)?(红包|转账)(?=[-－—]?退款$)/
const isSentBack = (refund: ReadBill, { lines = '' }: ReadBill) => {
  const [shown = ''] = (refund.lines ?? '').split(' ')
  const way = (wayBack.exec(refund.name) ?? wayBack.exec(shown))?.[1]
  return way !== undefined && lines.replace(/^微信/, '').startsWith(way)
}

/** What a bank writes behind a fee that it doesn't ask for after all. */
export const givenBack = /(?<=.{2})(减免|返还|退[还回费]|冲[销回])$/

/** The shop may stand before it, a gap may be lost, before the name "退款" leaves less room, and "退款" alone may have the name below. */
export const isNamedAs = (refund: ReadBill, purchase: ReadBill) =>
  isSentBack(refund, purchase) || isCalledAs(refund, purchase) || isFromPayee(refund, purchase)

/** "转账退款-来自小苏" and "转账过期退还-转给小苏" bring back "转账-转给小苏". */
const whomIn = ({ lines, name }: ReadBill) =>
  /(?:^|[-－—])(?:转给|发给|给|来自)(\S+)/.exec(lines || name)?.[1]
const isFromPayee = (refund: ReadBill, purchase: ReadBill) =>
  whomIn(refund) !== undefined && whomIn(refund) === whomIn(purchase)

const isCalledAs = (refund: ReadBill, { name }: ReadBill) =>
  withoutGaps(`${refund.name} ${(refund.name === '退款' && refund.lines) || ''}`).includes(
    withoutGaps(name),
  ) ||
  withoutGaps(name).includes(
    withoutGaps(refund.name)
      // "退款-价保电热毯"
      .replace(/^(退[款货]?[-－—:：]*)?((价保|补?差价|部分退款|运费(?!险))[-－—:：]*)?(?=.{2})/, '')
      .replace(givenBack, ''),
  )

/** Those that have brought back all of a purchase, at once or in parts. */
export function wholeRefundsOf(purchase: ReadBill, refunds: ReadBill[]): ReadBill[] {
  const paid = Math.abs(purchase.amount)
  const named = refunds.filter(
    (refund) =>
      refund.amount <= paid && (isNamedAs(refund, purchase) || (purchase.isBack && refund.amount === paid)),
  )
  const whole = named.filter(({ amount }) => amount === paid)
  if (whole.length > 0) return whole
  return named.reduce((cents, { amount }) => cents + amount, 0) === paid ? named : []
}
