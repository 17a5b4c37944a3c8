import { idsOfPeople } from '../../bill/exportFormat'
import type { Currency } from '../../match/currencies'
import { isRefund, isSum, neverPaid, type Reason } from '../payments'
import type { Column, Columns } from './columns'
import { momentOf, moneyOf } from './values'

type Kind = 'income' | 'expense'

export interface FileBill {
  flow_type: Kind
  /** cents */
  amount: number
  /** "2026-12-05 09:07:30" */
  datetime: string
  /** As the file calls it, what tells most first. */
  categories: string[]
  remark: string
  /** All that the file tells of what it was for. */
  words: string
  /** Only the app's own files tell it. */
  ownership: Ownership | null
  /** What the purchase may be called that this money comes back from. Without one in the book it doesn't count. */
  refundOf: string[] | null
}

interface Ownership {
  /** None for a shared bill. */
  owner_id: number | null
  account: string
  isOwnAccount: boolean
}

/** Whoever imports a file, the partner, and how they count. */
export interface Importer {
  userId: number
  partnerId: number | null
  currency: Currency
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
}

export interface Problem {
  row: number
  what: '日期' | '金额'
}

const kinds: [Kind, RegExp][] = [
  ['income', /^已?(收入|入账|收)$/],
  ['expense', /^已?(支出|消费|花费|开支|支)$/],
]
const ownMoney = /不计收支|中性|转账|转入|转出|变更|还款|提现/
/** Nobody's words, or the number of an order: the payee tells more. */
const filler = /^(二维码收款|收钱码收款|微信转账|转账|收款|付款)?$|\d{10}/
const longestRemark = 200
/** As much as a row shows well: what other apps write about a payment is rarely worth more. */
const longestName = 10
const longestWords = 1000

export const shortened = (name: string) => [...name].slice(0, longestName).join('')

/** The rows below the head of a sheet. */
export class FileRows {
  readonly payments: Payment[]
  readonly problems: Problem[] = []
  /** Of each kind, how many more amounts have a minus than have none. */
  private readonly minus = { income: 0, expense: 0 }
  /** Some write a day only once, above all that has happened on it. */
  private day = ''

  constructor(
    rows: string[][],
    head: number,
    private readonly columns: Columns,
    private readonly importer: Importer,
  ) {
    const below = rows.slice(head + 1)
    for (const { kind, text } of below.flatMap((row) => this.amountsOf(row))) {
      const money = moneyOf(text)
      if (kind && money?.cents) this.minus[kind] += money.isNegative ? 1 : -1
    }
    this.payments = below.flatMap((row, index) =>
      this.amountsOf(row).flatMap(({ kind, text }) => this.paymentsOf(row, head + index + 2, kind, text)),
    )
  }

  /** One, or one for each kind that has a column of its own. */
  private amountsOf(row: string[]): { kind: Kind | null; text: string }[] {
    if (this.columns.has('kind', 'amount')) {
      const named = kinds.find(([, name]) => name.test(this.columns.cell(row, 'kind')))
      return [{ kind: named?.[0] ?? null, text: this.columns.cell(row, 'amount') }]
    }
    return kinds
      .map(([kind]) => ({ kind, text: this.columns.cell(row, kind) }))
      .filter(({ text }) => text && moneyOf(text)?.cents !== 0)
  }

  private paymentsOf(row: string[], number: number, kind: Kind | null, text: string): Payment[] {
    const cell = (column: Column) => this.columns.cell(row, column)
    const [time, clock] = [cell('time'), cell('clock')]
    // Other lines stand below the list.
    if (!time && !text) return []
    const isTotal = momentOf(time) === null && row.some((cell) => isSum.test(cell))
    const datetime = momentOf((!isTotal && time) || this.day, clock === time ? '' : clock)
    const money = moneyOf(text)
    if (datetime) this.day = datetime.slice(0, 10)
    if (!datetime || !money) {
      if (kind && !isTotal) this.problems.push({ row: number, what: datetime ? '金额' : '日期' })
      return []
    }

    const payment = this.payment(cell, kind, datetime, money.cents)
    const isBack = kind && money.cents > 0 && money.isNegative !== this.minus[kind] > 0
    if (isTotal) return [{ ...payment, what: 'sum' }]
    if (payment.what !== 'unpaid' && this.isForeign(cell('currency') || money.sign))
      return [{ ...payment, what: 'foreign' }]
    if (isBack) return [moneyBack(payment, money.cents)]
    const refunded = payment.what === 'bill' && moneyOf(cell('refunded'))
    return refunded && refunded.cents > 0 ? [payment, moneyBack(payment, refunded.cents)] : [payment]
  }

  private payment(
    cell: (column: Column) => string,
    kind: Kind | null,
    datetime: string,
    amount: number,
  ): Payment {
    const goods = cell('goods').replace(/^(收款方|转账)备注[:：]/, '')
    const [remark, party] = [cell('remark'), cell('party')]
    const told = filler.test(goods) ? [remark, party, goods] : [remark, goods, party]
    const name = told.find(Boolean) ?? ''
    const { isOwnFile } = this.columns
    const what = this.whatItIs(cell, kind)
    return {
      what,
      kind,
      bill: {
        flow_type: kind ?? (what === 'refund' ? 'income' : 'expense'),
        amount,
        datetime,
        categories: [cell('subcategory'), cell('category')].filter(Boolean),
        remark: isOwnFile ? name.slice(0, longestRemark) : shortened(name),
        words: [...told, cell('way')].join(' ').slice(0, longestWords),
        ownership: isOwnFile ? ownershipOf(cell, this.importer) : null,
        refundOf: null,
      },
      goods,
      party,
      order: cell('order'),
      shopOrder: cell('shopOrder'),
    }
  }

  private whatItIs(cell: (column: Column) => string, kind: Kind | null): Payment['what'] {
    const state = cell('state')
    if (neverPaid.test(state)) return 'unpaid'
    const tellsRefund = isRefund.test([cell('category'), cell('way'), cell('goods'), state].join(' '))
    if (this.columns.isPaymentApp && tellsRefund && kind !== 'expense') return 'refund'
    if (kind) return 'bill'
    const isOwnMoney = cell('kind') ? ownMoney.test(cell('kind')) : this.columns.isPaymentApp
    return isOwnMoney ? 'moved' : 'unknown'
  }

  private isForeign(sign: string): boolean {
    const { code, symbol } = this.importer.currency
    const isYuan = /^(RMB|元|￥|¥)?$/.test(sign)
    if (isYuan && this.columns.isPaymentApp) return !code.includes('CNY')
    const mark = isYuan ? '¥' : sign
    return sign !== '' && !code.includes(mark) && !symbol.endsWith(mark) && mark !== `US${symbol}`
  }
}

/** Beside the purchase, or in place of a negative one. */
function moneyBack(payment: Payment, amount: number): Payment {
  const { bill } = payment
  const isIncome = bill.flow_type === 'expense'
  const flow_type = isIncome ? 'income' : 'expense'
  const categories = isIncome ? ['退款'] : bill.categories
  return { ...payment, bill: { ...bill, flow_type, amount, categories } }
}

/**
 * What somebody who isn't in the book has owned comes as the importer's. A file that names nobody is their own export,
 * and its accounts are those of whoever owns the bill.
 */
function ownershipOf(cell: (column: Column) => string, { userId, partnerId }: Importer): Ownership {
  const named = idsOfPeople(cell('people'))
  const [self, other] = named.length > 0 ? named : [userId, partnerId]
  const accountSide = cell(named.length > 0 ? 'accountSide' : 'side')
  const idOf = (side: string) => (side === '对方' ? other : self)
  const isPartners = partnerId !== null && idOf(cell('side')) === partnerId
  return {
    owner_id: cell('side') === '共同' ? null : isPartners ? partnerId : userId,
    account: cell('account'),
    isOwnAccount: accountSide !== '' && idOf(accountSide) === userId,
  }
}
