import { knowsThing } from '../../category/categoryByWords'
import { withoutCarrier } from '../carriers'
import { isForeign, moneyOf } from '../money'
import { namesNothing } from '../names'
import {
  isIncome,
  isSum,
  maybeTakenOff,
  neverPaid,
  notYet,
  paidByOthers,
  wasPaid,
  wasSold,
  withoutNotes,
} from '../payments'
import { BillList, beginningOf } from './BillList'
import {
  giverIn,
  hidesCharge,
  type Importer,
  isEvenShare,
  type Kind,
  moneyBack,
  neverCame,
  notedBack,
  type Payment,
  wholeBack,
} from './filePayment'
import type { Column } from './heads'
import { longestWords } from './ListTopic'
import { isLoan } from './OwnMoney'
import { ofDeposit, paymentOf } from './paymentOf'
import { isParted } from './replaced'
import type { Table } from './tables'
import { refundedIn } from './whatItIs'

export interface Problem {
  row: number
  what: '日期' | '金额'
}

/** In whatever column: "退了", or "退了，没去成", but not how much of it. */
function hasComeBack(text: string): boolean {
  const [first = '', ...others] = text.split(/[，,。！!；;]/)
  return (
    notedBack.test(text) ||
    (notedBack.test(first) && !others.some((other) => /\d/.test(other) || hidesCharge(other)))
  )
}

/** "支出" and "9笔" beside the second sum of two */
const isOfSums = /^(支出|收入|\d+[笔条])$/

/** "5.32" may be a misspelt day. */
const sumAlone = /^[-+]?([¥￥]\s?[-+]?\d[\d,]*|\d{1,3}(,\d{3})+|\d{3,})\.\d{2}$/

/** "待定", "?" or a bank's stamp where an amount should stand, but not "二十". */
const isInWords = /^[?？]+$|^(?!.*[\d一二两三四五六七八九十百千壹贰叁肆伍陆柒捌玖拾佰仟]).*\p{Script=Han}/u

/** "1800(未付)": what stands behind a sum may say that nobody has paid it. */
const behindSum = /^[¥￥]?[\d,.]+[元块]?\s?[(（]?(\D+?)[)）]?$/
const isSumOwed = (text: string) => neverPaid.test(behindSum.exec(text)?.[1] ?? '')
const isPlannedSum = /^(预[计算估]|计划|打算)/
/** Below all that has a day "约1200" may be what something is going to cost. */
const isEstimate = /^(大?约|大概|差不多)|左右$/

/** "没给！催了两次" and "坏的 已退": somebody's note may say that the money never came, or has come back. */
const wasUndone = new RegExp(
  `${notedBack.source}|^(后来|临时|已经?)?取消了?(全退)?$|^全[额部]退款?了?$|^(不合[适身脚]|太[大小长短]|[坏破错]了)?退[掉货]?$`,
)
/** Beside it "未发" tells of the goods. */
const hasPaid = /^(微信|支付宝|现金|转账)?(已经?|都|全部?)?([付收][清了过]?款?|到账|结清)了?$/
function undoneIn(row: string[], kind: Kind | null): string {
  const clauses = row.flatMap((text) => text.slice(0, longestWords).split(/[\s，,。!！;；()（）【】[\]]+/))
  if (kind === 'income' && clauses.some((clause) => hasPaid.test(clause))) return ''
  return clauses.find((clause) => (kind === 'income' ? neverCame : wasUndone).test(clause)) ?? ''
}

/** Of a credit card. */
const gift = /[返退]还|返现|冲[销回]|撤销|调[账整]|积分|刷卡金|减免|抵现|立减|奖励|优惠/

/** What it has cost to move own money counts, as "服务费¥0.50" beside a withdrawal. */
function feeOf(payment: Payment, cell: (column: Column) => string): Payment[] {
  const told = /服务费[¥￥]?([\d.]+)/.exec(cell('remark'))?.[1] ?? cell('fee')
  const amount = moneyOf(told)?.cents ?? 0
  if (amount === 0) return []
  const deed =
    /提现|还款|转账/.exec(`${cell('way')} ${payment.goods} ${payment.party} ${payment.bill.remark}`)?.[0] ??
    ''
  const remark = `${deed}服务费`
  const bill = { ...payment.bill, amount, remark, flow_type: 'expense' as const, categories: [] }
  return [{ ...payment, what: 'bill', kind: 'expense', bill: { ...bill, words: ['手续费'], doubt: '' } }]
}

/** The payments of a list, from top to bottom. */
export class FileRows {
  readonly payments: Payment[]
  readonly problems: Problem[] = []
  private readonly list: BillList
  /** Some write a day only once, above all that has happened on it. */
  private day = ''
  private isBelowTotal = false

  constructor(table: Table, importer: Importer) {
    this.list = new BillList(table, importer)
    const { rows, numbers } = table
    this.payments = rows.flatMap((row, index) => {
      const amounts = this.list.amountsOf(row).filter(({ text }) => text && !isInWords.test(text))
      if (amounts.length === 0) return this.withoutAmount(row)
      return amounts
        .flatMap(({ kind, text }) => this.paymentsOf(row, numbers[index] ?? 0, kind, text))
        .filter(({ what }, place) => what !== 'sum' || place === 0)
    })
  }

  /** A day may stand alone, above all that has happened on it. What has a name was forgotten, or isn't paid yet. */
  private withoutAmount(row: string[]): Payment[] {
    const { list } = this
    const told = list.days.momentOf(list.days.withLostZero(row, list.columns.cell(row, 'time')))
    // "烟酒" beside "待定" has neither.
    const isOpen =
      list.isByHand &&
      list.columns.cell(row, 'time') !== '' &&
      knowsThing(list.columns.cell(row, 'goods')) &&
      !row.some((cell) => isSum.test(cell))
    if (!told && !isOpen) return []
    if (told) this.day = told.slice(0, 10)
    const datetime = told ?? ''
    const payment = paymentOf(list, (column) => list.columns.cell(row, column), null, datetime, 0)
    // What was spent and got on that day may stand beside it.
    const hasName = row.some((cell) => cell !== list.columns.cell(row, 'time') && withoutNotes(cell))
    const isForeignOnly = list.columns
      .currenciesIn(row)
      .some((mark) => isForeign(mark, list.importer.currency))
    const isUnpaid = payment.what === 'unpaid'
    const isZero = (['expense', 'income'] as const).some(
      (column) => moneyOf(list.columns.cell(row, column))?.cents === 0,
    )
    const reason = isUnpaid ? 'unpaid' : isZero ? 'nothing' : 'unpriced'
    const what = told && list.isTotal(row) ? 'sum' : isForeignOnly ? 'foreign' : reason
    return payment.bill.remark && hasName ? [{ ...payment, what }] : []
  }

  private paymentsOf(row: string[], number: number, kind: Kind | null, text: string): Payment[] {
    const { list } = this
    const cell = (column: Column) => list.columns.cell(row, column)
    const ownDay = kind ? list.columns.ownDay(row, kind) : ''
    const [time, clock] = [ownDay || cell('time') || cell('bookedTime'), ownDay ? '' : cell('clock')]
    // Other lines stand below the list.
    if (!time && !text) return []
    // Of incomes and expenses each may have one.
    const isTotal =
      list.isTotal(row) ||
      (this.isBelowTotal && !time && row.filter((cell) => cell && !isOfSums.test(cell)).length <= 2)
    this.isBelowTotal = isTotal
    const otherDay =
      time || isTotal ? undefined : list.columns.otherDays(row).find((text) => list.days.momentOf(text))
    const day = ((!isTotal || !this.day) && time && list.days.withLostZero(row, time)) || otherDay || this.day
    const told = list.days.momentOf(day, clock === time ? '' : clock)
    // Where a list tells no day, or "不记得了", somebody has to choose it.
    const isForgotten = list.isByHand && !told && /^(\D*|(每个?月)?\d{1,2}[日号])$/.test(time)
    const isUndated = (!day || isForgotten) && kind !== null && !isTotal && row.filter(Boolean).length > 1
    const datetime = isUndated ? `${this.day || list.importer.today} 00:00:00` : told
    const own = moneyOf(text)
    const isInYuan =
      list.columns.isInYuan || (list.isPaymentApp && !cell('currency') && !own?.mark && !list.currency)
    const mark = isInYuan ? 'CNY' : cell('currency') || own?.mark || list.currency
    const { currency } = list.importer
    const converted = isForeign(mark, currency) ? moneyOf(cell('converted')) : null
    const isConverted =
      own &&
      converted &&
      ![0, own.cents].includes(converted.cents) &&
      !isForeign(list.columns.ownCurrency, currency)
    const money = isConverted ? { ...own, cents: converted.cents } : own
    if (told) this.day = told.slice(0, 10)
    // What nobody has paid has no day, and what an account held at first one of the year 1010.
    const undated = !datetime && money && paymentOf(list, cell, kind, '', money.cents)
    if (undated && (undated.what === 'moved' || neverPaid.test(cell('state')))) return [undated]
    // "¥ 4,888.20" where a day should stand: a line of sums at the foot has one in each column.
    if (!datetime && sumAlone.test(time)) return undated ? [{ ...undated, what: 'sum' }] : []
    if (datetime && !money && isSumOwed(text))
      return [{ ...paymentOf(list, cell, kind, datetime, 0), what: 'unpaid' }]
    if (!datetime || !money) {
      // The number of a page stands alone, and a stamp has neither.
      const isPayment = kind && !isTotal && (/\d/.test(time) || money) && row.filter(Boolean).length > 1
      if (isPayment) this.problems.push({ row: number, what: datetime ? '金额' : '日期' })
      return []
    }

    const payment = paymentOf(list, cell, kind, datetime, money.cents)
    const isBySign = list.signs.areMixed && !list.namesKinds && !list.columns.hasSides && !list.isPaymentApp
    // "返现 -50" of a credit card: what it gives lowers what is owed.
    const isCredited = list.isOfCreditCard && kind === 'income' && money.sign < 0
    const isBack =
      kind &&
      money.cents > 0 &&
      !isBySign &&
      !isCredited &&
      !isLoan(list, cell) &&
      money.sign < 0 !== list.hasMinus(kind)
    // "已退" beside "-640" tells that this has come, and not that it has gone back.
    const isRefunded = isBack && money.sign < 0
    const isLater = datetime.slice(0, 10) > list.importer.today
    const isComingThere = isLater && (list.columns.listsInstalments || list.columns.isPaidThere(row))
    if (list.isOwed(row) || isComingThere || isPlannedSum.test(cell('amount'))) payment.what = 'unpaid'
    else if (list.isByHand && !isRefunded && row.some(hasComeBack))
      Object.assign(payment, { isUndone: true, isReturned: true }, kind === 'expense' && { what: 'unpaid' })
    else if (!isRefunded && !list.isPaymentApp && !list.columns.has('balance') && !list.columns.isOwnFile) {
      const undone = undoneIn(row, kind)
      payment.bill.doubt ||= undone
      payment.isUndone ||= wholeBack.test(undone) && kind === 'expense'
    }
    const isMeant = isEstimate.test(cell('amount')) && list.isBelowDays(row)
    if (isUndated) payment.bill.doubt = '日期不明'
    if (!time && (otherDay || isMeant || !list.days.areInTurn)) payment.bill.doubt ||= '日期不明'
    if (isBySign && !list.signs.areRare && money.sign === 0) payment.bill.doubt = '收支不明'
    if (list.isUnsure(row, kind)) payment.bill.doubt ||= '收支不明'
    if (kind === 'expense' && list.isPaidByOthers(row)) payment.bill.doubt ||= paidByOthers
    if (isLater && !list.listsPaid && !row.some((text) => wasPaid.test(text))) payment.bill.doubt ||= notYet
    // Of an instalment that is still to come only the day of its payment is missing.
    const isComing = list.columns.listsInstalments && payment.what === 'unpaid'
    if (isTotal && !isComing) return [{ ...payment, what: 'sum' }]
    if (list.isSettling(row)) return [{ ...payment, what: 'moved' }]
    const { remark } = payment.bill
    const takings = list.columns.takingsIn(row) || list.topic.dayTakings
    const isUnnamed =
      namesNothing(remark) || (takings !== list.topic.dayTakings && remark === list.topic.purpose)
    if (kind === 'income' && takings && isUnnamed) payment.bill.remark = takings
    if (payment.what !== 'unpaid' && !isConverted && isForeign(mark, currency))
      return [{ ...payment, what: 'foreign' }]
    if (payment.what === 'moved') return [payment, ...feeOf(payment, cell)]
    if (payment.what !== 'bill') return [payment]
    if (money.cents === 0 && !list.columns.isOwnFile) return [{ ...payment, what: 'nothing' }]
    if (isBack) {
      const back = moneyBack(payment, money.cents)
      // Among costs "卖车" has a minus, too.
      const isSold = back.bill.flow_type === 'income' && !list.isPaymentApp && wasSold.test(cell('goods'))
      return [isSold ? { ...back, bill: { ...back.bill, categories: [] } } : this.checkedGain(back)]
    }
    // Some write no more than that an office has paid it.
    const isClaimPaid = list.columns.listsClaims && /^(已报销|是|√|1|yes|true)$/i.test(cell('refunded'))
    const refunded = isClaimPaid ? money.cents : refundedIn(list, cell, money.cents)
    // "退一半" tells how much of a price such a refund is.
    // "实收" of a shop is what was left when that had gone back: all that had come stands beside it.
    const notes = `${cell('goods')} ${cell('remark')}`
    const giver = giverIn(notes)
    const isShared = giver !== '' || /aa/i.test(notes)
    const isTakenOff =
      kind === 'income' &&
      (giver !== '' || row.some((text) => moneyOf(text)?.cents === money.cents + refunded))
    const claimed = kind === 'expense' ? list.columns.claimedIn(row) : 0
    const claims = claimed > 0 ? [{ ...moneyBack(payment, claimed), isNoted: true, isClaimed: true }] : []
    if (refunded <= 0 || isTakenOff || payment.bill.categories.includes('退款'))
      return [this.checkedGain(payment), ...claims]
    // "退款成功 ¥10" beside a price of 35.90 tells how much of it.
    const isPart = refunded < money.cents && payment.bill.doubt === undoneIn(row, kind)
    if (isPart) payment.bill.doubt = ''
    const back = moneyBack(payment, refunded)
    const cameAt = list.days.momentOf(cell('refundedTime')) ?? datetime
    // What is left of a deposit comes back, whatever it has paid for.
    const ownDoubt = back.bill.doubt === ofDeposit ? '' : back.bill.doubt
    // "姐给了218" beside 386 may be taken off already.
    const doubt = ownDoubt || (giver && !isEvenShare(refunded, money.cents) ? maybeTakenOff : '')
    // One of the two may have given it.
    const sent = giver ? { party: giver, isTransfer: true } : back.bill.sent
    const noted = { ...back, bill: { ...back.bill, datetime: cameAt, doubt, sent }, isNoted: true }
    return [payment, { ...noted, isShared, isClaimed: list.columns.namesClaims }, ...claims]
  }

  /** What comes to a credit card from nobody who was paid by it may be what its owner has paid back. */
  private checkedGain(payment: Payment): Payment {
    const { list } = this
    const { bill, goods } = payment
    const isOfCard = list.isOfCreditCard || (list.columns.hasBookedDays && !list.columns.has('balance'))
    if (isOfCard && bill.flow_type === 'income' && isParted([goods, ...bill.words].join(' ')))
      return { ...payment, what: 'parted' }
    const isTold = [isIncome, gift].some((form) => form.test([goods, ...bill.words].join(' ')))
    const isKnown =
      isTold || list.spentFor.has(beginningOf(goods)) || withoutCarrier(goods) !== goods || knowsThing(goods)
    if (!list.isOfCreditCard || bill.flow_type !== 'income' || isKnown) return payment
    return { ...payment, bill: { ...bill, doubt: '收支不明' } }
  }
}
