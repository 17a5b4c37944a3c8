import { moneyAtEnd, moneyOf } from '../money'
import { cardOfKin, isRefund, neverPaid, paidByOthers } from '../payments'
import type { BillList } from './BillList'
import { backIn, hidesCharge, isWholeBack, type Kind, type Payment, partBack } from './filePayment'
import type { Cell } from './heads'
import { neither } from './kinds'
import { OwnMoney } from './OwnMoney'

const hasComeBack = /^(?!.*[未待不中]).*(成功|完成|到账|已退)/

/** "原路退回" tells of money that has come back, and "已退回" of what was paid. */
export const hasReturned = /^(原路|资金|押金|款项)?退[回还票]/

/** What has become of it since: "退款" may stand above how much has come back, and above "退了50" or "全退了". */
export function sinceThen({ columns }: BillList, cell: Cell): string {
  const told = columns.namesRefunds && !moneyOf(cell('refunded')) ? cell('refunded') : ''
  return cell('afterSale') || told
}

/** "二维码收款" that is "已全额退款" has gone back to whoever had paid it. */
export const isSaleReturned = (cell: Cell) => /收款$/.test(cell('way')) && cell('state').startsWith('已')

/** How much of what was paid has come back, in cents, as its own row tells in one place or another. */
export function refundedIn(list: BillList, cell: Cell, paid: number): number {
  const back = moneyOf(cell('refunded'))
  if (back) return back.cents
  const states = [cell('state'), sinceThen(list, cell)]
  // Payment apps list it once more.
  const noted =
    /已退款([\d.,]+)/.exec(cell('amount')) ??
    (list.isPaymentApp ? /退款金额[:：¥￥]*([\d.,]+)/.exec(states.join(' ')) : null)
  if (noted || list.isPaymentApp) return moneyOf(noted?.[1] ?? '')?.cents ?? 0
  const told = states.map((state) => backIn(state, paid)).find(Boolean)
  // What was booked there is what it has cost in the end.
  if (told || !list.notesRefunds || list.columns.isOfBook) return told ?? 0
  const notes = [cell('remark'), list.isByHand ? cell('goods') : '', `${cell('state')} ${cell('remark')}`]
  return list.isFromPayer(cell('remark')) ? 0 : (notes.map((note) => partBack(note, paid)).find(Boolean) ?? 0)
}

/** Beside "已退款" may stand that it was a part, and a ticket that was given back has cost the rest. */
function isPartBack(list: BillList, cell: Cell): boolean {
  const paid = moneyOf(cell('amount'))?.cents ?? 0
  const refunded = refundedIn(list, cell, paid)
  return refunded > 0 && refunded < paid
}

/** Somebody has kept a part of what has come back, which may be any. */
export const keepsSome = (list: BillList, cell: Cell) =>
  list.notesRefunds && /退|取消/.test(cell('state')) && hidesCharge(`${cell('state')} ${cell('remark')}`)

/** Payment apps list what has come back once more, and others may do so with a minus. */
export function isReturned(list: BillList, cell: Cell, kind: Kind | null): boolean {
  const paid = moneyOf(cell('amount'))
  // "退款成功 ¥16" of 16 is all of it.
  const withoutPaid = (text: string) => {
    const told = moneyAtEnd(text)
    return told && told.money.cents === paid?.cents ? told.before : text
  }
  const since = sinceThen(list, cell)
  const isWhole =
    [cell('state'), since].some(
      (text) => isWholeBack(withoutPaid(text)) || (paid?.cents && backIn(text, paid.cents) === paid.cents),
    ) || since === '是'
  if (!isWhole || list.isPaymentApp || (kind === 'income' && !list.columns.namesCustomers)) return false
  return (
    !isPartBack(list, cell) &&
    !keepsSome(list, cell) &&
    (paid?.sign !== -1 || list.hasMinus(kind ?? 'expense'))
  )
}

/** All of it, as its own row tells. */
export function isBack(list: BillList, cell: Cell, kind: Kind | null): boolean {
  // Of a purchase that counts no more, as much has come back as was paid.
  const paid = moneyOf(cell('amount'))?.cents ?? 0
  const isUndone =
    (list.isPaymentApp || list.columns.namesRefunds) &&
    kind !== 'income' &&
    !isRefund.test(cell('goods')) &&
    paid > 0 &&
    moneyOf(cell('refunded'))?.cents === paid
  return isUndone || cell('amount').includes('全额退款') || isReturned(list, cell, kind)
}

export function whatItIs(list: BillList, cell: Cell, kind: Kind | null, told: string[]): Payment['what'] {
  const state = cell('state')
  if (state === paidByOthers) return 'others'
  if (list.columns.listsRefunds) return state && !hasComeBack.test(state) ? 'unpaid' : 'bill'
  const listsRefund =
    list.isPaymentApp &&
    kind !== 'expense' &&
    isRefund.test([cell('category'), cell('way'), cell('goods')].join(' '))
  // Without a column for it, a note tells so: beside a refund it tells why that has come.
  const outcome = state || (list.isPaymentApp && !listsRefund ? cell('remark') : '')
  const isComing = list.columns.listsInstalments && /^[未没待](还|到期|扣)/.test(state)
  if (isComing) return 'unpaid'
  const isUnpaid = neverPaid.test(outcome) && !isPartBack(list, cell) && !keepsSome(list, cell)
  if (isUnpaid || isBack(list, cell, kind)) return 'unpaid'
  // Its purchase may be listed as undone.
  const isUndoing = [cell('kind'), cell('way')].some((text) =>
    /^(消费|支付|付款|POS|预授权完成)?撤销$/i.test(text),
  )
  if (kind === 'income' && isUndoing) return 'refund'
  if (list.isPaymentApp && kind !== 'expense') {
    if (listsRefund) return 'refund'
    // "退款成功" is what has come back, and "已退款" what was paid.
    if ([cell('way'), kind ? '' : cell('goods'), outcome].some((text) => hasReturned.test(text)))
      return 'refund'
    if (isRefund.test(outcome) && !isSaleReturned(cell))
      return !kind && outcome.startsWith('已') ? 'unpaid' : 'refund'
  }
  if (!kind && cardOfKin.test(cell('way'))) {
    // Whoever has given the card pays for it from their own.
    const isOwn = cell('paidWith') !== '' && !cardOfKin.test(cell('paidWith'))
    return isOwn ? 'bill' : 'others'
  }
  if (new OwnMoney(list, cell, kind, told).isMoved()) return 'moved'
  if (kind) return 'bill'
  const isNeither = cell('kind')
    ? neither.test(cell('kind')) || list.isRepaid(cell('kind'))
    : list.isPaymentApp
  return isNeither ? 'moved' : 'unknown'
}
