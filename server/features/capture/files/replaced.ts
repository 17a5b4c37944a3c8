import { groupBy } from '../../../../shared/groupBy'
import type { Payment } from './filePayment'

/* Purchases in whose place others stand in the same file: only those count. */

/** A card gives back what was bought, as "消费转分期 琴行" does, and takes it again month by month. */
export const isParted = (text: string) =>
  /分期/.test(text) && !/(手续|服务)费|利息|返|减免|优惠|奖励|退/.test(text)

/** Of the bill of a whole month all purchases count, and not what is left to pay of it. */
const isOfMonth = /账单\S{0,2}分期/

/** Another one was paid with it. */
export const isTicketChanged = (state: string) => /^已?(改[签期]|变更到站)(?![票费])/.test(state)

const isPurchase = ({ what, bill }: Payment) => what === 'bill' && bill.flow_type === 'expense'

/** They may be called differently, but have a part of their names in common. */
const areAlike = ({ goods }: Payment, other: Payment) =>
  [...goods].some((_, place) => {
    const part = goods.slice(place, place + 2)
    return /^\p{L}{2}$/u.test(part) && other.goods.includes(part)
  })

/** What was bought at once before it was to be paid in parts. */
function partedIn(payments: Payment[]): Payment[] {
  const purchases = groupBy(payments.filter(isPurchase), ({ bill }) => bill.amount)
  return payments
    .filter(({ what, goods }) => what === 'parted' && !isOfMonth.test(goods))
    .flatMap((parted) => {
      const alike = purchases.get(parted.bill.amount) ?? []
      const isBefore = ({ bill }: Payment) => bill.datetime <= parted.bill.datetime
      const named = alike.findIndex((one) => isBefore(one) && areAlike(parted, one))
      const place = named < 0 ? alike.findIndex(isBefore) : named
      return place < 0 ? [] : alike.splice(place, 1)
    })
}

/** Tickets instead of which somebody has taken a later one from the same town. */
function changedIn(payments: Payment[]): Payment[] {
  const townOf = ({ bill }: Payment) => bill.remark.slice(0, 2)
  const tickets = payments.filter(isPurchase)
  const latest = new Map<string, string>()
  for (const ticket of tickets.filter(({ bill }) => !isTicketChanged(bill.doubt))) {
    const [town, { datetime }] = [townOf(ticket), ticket.bill]
    if (datetime > (latest.get(town) ?? '')) latest.set(town, datetime)
  }
  return tickets.filter(
    (ticket) =>
      isTicketChanged(ticket.bill.doubt) && ticket.bill.datetime <= (latest.get(townOf(ticket)) ?? ''),
  )
}

export function withoutReplaced(payments: Payment[]): Payment[] {
  const [parted, changed] = [new Set(partedIn(payments)), new Set(changedIn(payments))]
  return payments.map((payment) =>
    parted.has(payment)
      ? { ...payment, what: 'parted' }
      : changed.has(payment)
        ? { ...payment, what: 'changed' }
        : payment,
  )
}
