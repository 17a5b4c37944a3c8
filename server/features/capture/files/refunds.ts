import { addDays } from '../../../../shared/dates'
import { groupBy } from '../../../../shared/groupBy'
import type { BookMarkModel } from '../../../../shared/records/billFile'
import { type Book, billsOf, isWithin } from '../../../core/book'
import type { Database } from '../../../core/database'
import { stretchesOf } from '../../bill/stretches'
import { withoutCarrier } from '../carriers'
import { ofRefund } from '../naming/nameOf'
import { shortened } from '../naming/shortened'
import { forPictures } from '../naming/width'
import { type LeftOut, ownMoney, type Reason } from '../payments'
import { type FileBill, moneyBack, notedBack, type Payment } from './filePayment'

/** So long after a purchase its money may come back. */
const longestDays = 366

/** Days within which friends pay back their share. */
const soon = 8

/** Few buy more often in one shop. To look through more for each refund would take too long. */
const mostOfShop = 500
/** Days within which a shop pays back what it didn't have. */
const daysToSort = 2

const longestOrder = 100
/** No bill is called by more. */
const longestRemark = 200

/** What refunds may be for. A file may have thousands of both. */
interface Purchases {
  byOrder: Map<string, Payment[]>
  byShopOrder: Map<string, Payment[]>
  byName: Map<string, Payment[]>
  byPartyAndAmount: Map<string, Payment[]>
  byParty: Map<string, Payment[]>
  byCall: Map<string, Payment[]>
  byFirstWord: Map<string, Payment[]>
  byAmount: Map<number, Payment[]>
  byDayAndAmount: Map<string, Payment[]>
  byPartBack: Map<number, Payment[]>
  packetsByDay: Map<string, Payment[]>
}

/** "支付宝-书亦烧仙草" may stand beside "消费" and "退款", and "舞蹈裤太长退掉" or "退了舞蹈裤" tell which one it was. */
const called = ({ bill }: Payment) =>
  withoutRefund(bill.remark).replace(/^((退[款货票掉回了]*的?|买)[-－—:：\s]*)+/, '')
const partyAndAmount = ({ party, bill }: Payment) => `${withoutRefund(party)}\n${bill.amount}`

// An order that was closed may have no sign.
const isPurchase = ({ what, bill }: Payment) =>
  what === 'unpaid' || (what !== 'refund' && bill.flow_type === 'expense')
const isSale = ({ what, bill }: Payment) => what === 'bill' && bill.flow_type === 'income'

function purchasesOf(payments: Payment[], isOne = isPurchase): Purchases {
  const bought = payments.filter(isOne)
  return {
    byOrder: groupBy(bought, ({ order }) => order),
    byShopOrder: groupBy(bought, ({ shopOrder }) => shopOrder),
    byName: groupBy(bought, (payment) => `${nameOf(payment)}\n${withoutRefund(payment.party)}`),
    byPartyAndAmount: groupBy(bought, partyAndAmount),
    byParty: groupBy(bought, ({ party }) => party),
    byCall: groupBy(bought, called),
    byFirstWord: groupBy(bought, (payment) => firstWordOf(payment) ?? ''),
    byAmount: groupBy(bought, ({ bill }) => bill.amount),
    byDayAndAmount: groupBy(bought, ({ bill }) => `${bill.datetime.slice(0, 10)} ${bill.amount}`),
    byPartBack: groupBy(bought, ({ partBack }) => partBack),
    packetsByDay: groupBy(
      bought.filter(({ what, isPacket, isUndone }) => what === 'bill' && isPacket && !isUndone),
      ({ bill }) => bill.datetime.slice(0, 10),
    ),
  }
}

interface Settled {
  what: 'bill' | Reason
  bill: FileBill
}

/** What becomes of purchases and of the money that has come back. */
export function settled(payments: Payment[]): Settled[] {
  const purchases = purchasesOf(payments)
  const returned = new Map<Payment, FileBill>()
  const untaken = untakenIn(payments)
  const known = new Set(untaken.flat(2))
  const others = payments.filter((payment) => !known.has(payment))
  const whole = [
    ...untaken,
    ...wholeReturns(others.filter(isMoneyBack), purchases).filter(([purchase]) => !known.has(purchase)),
    // What a customer has got back was no more earned than what came back was spent.
    ...wholeReturns(others.filter(isGivenBack), purchasesOf(others, isSale)),
  ]
  for (const [index, [purchase, refunds]] of whole.entries())
    for (const payment of [purchase, ...refunds])
      returned.set(payment, {
        ...payment.bill,
        remark: purchase.bill.remark || payment.bill.remark,
        doubt: '',
        returned: index + 1,
      })
  return payments.map((payment) => {
    const bill = returned.get(payment)
    return bill ? { what: 'bill', bill } : settleRefund(payment, purchases)
  })
}

const isMoneyBack = ({ what, isNoted, isUndone, bill }: Payment) =>
  what === 'refund' ||
  (what === 'bill' &&
    !isNoted &&
    !bill.ownership &&
    bill.flow_type === 'income' &&
    (isUndone || bill.categories.includes('退款') || /退(?![休役伍耕牧])|返还|取消/.test(bill.remark)))

const isGivenBack = ({ what, isNoted, isReturn, bill }: Payment) =>
  what === 'bill' && !isNoted && !bill.ownership && bill.flow_type === 'expense' && isReturn

/** What was bought at the same price under the same name, before that came back. */
function alikeTo(purchase: Payment, refunds: Payment[], purchases: Purchases): Payment[] {
  const name = called(purchase)
  const isNamed = name !== '' && refunds.every((refund) => called(refund).startsWith(name))
  const alike = isNamed
    ? purchases.byCall.get(name)?.filter(({ bill }) => bill.amount === purchase.bill.amount)
    : purchases.byPartyAndAmount.get(partyAndAmount(purchase))
  return (alike ?? []).filter((one) => refunds.some(({ bill }) => one.bill.datetime <= bill.datetime))
}

/** Purchases of which all has come back, in one part or several. */
function wholeReturns(refunds: Payment[], purchases: Purchases): [Payment, Payment[]][] {
  const byPurchase = new Map<Payment, Payment[]>()
  const byTime = refunds.toSorted((one, other) => one.bill.datetime.localeCompare(other.bill.datetime))
  for (const refund of byTime) {
    const first = purchaseOf(refund, purchases)
    if (!first) continue
    // What was bought once more may have come back once more.
    const isNext = byPurchase.has(first) && refund.bill.amount === first.bill.amount
    const next = isNext ? alikeTo(first, [refund], purchases).find((one) => !byPurchase.has(one)) : undefined
    const purchase = next ?? first
    const some = byPurchase.get(purchase)
    if (some) some.push(refund)
    else byPurchase.set(purchase, [refund])
  }
  const isWhole = ([purchase, some]: [Payment, Payment[]]) => {
    const sum = some.reduce((cents, { bill }) => cents + bill.amount, 0)
    const day = purchase.bill.datetime.slice(0, 10)
    // Of several alike it may have been one of another day.
    const isSure =
      purchase.isUndone ||
      purchase.what === 'unpaid' ||
      alikeTo(purchase, some, purchases).every(
        (one) => one.bill.datetime.startsWith(day) || byPurchase.has(one),
      ) ||
      some.every((refund) => takenBackBy(refund, purchases) === purchase)
    return sum === purchase.bill.amount && isSure && ['bill', 'unpaid'].includes(purchase.what)
  }
  return [...byPurchase].filter(isWhole)
}

const wholeBackElsewhere = '已全额退款'

/** Its money has come back all the same: a payment app lists that in the next file, where it counts only beside its purchase. */
const unlisted = (bill: FileBill): FileBill =>
  bill.isOfApp && bill.flow_type === 'expense' ? { ...bill, doubt: bill.doubt || wholeBackElsewhere } : bill

/**
 * Money that comes back is an income only if its purchase counts. Where the file doesn't have that, it may have been
 * bought before, and stand in the book.
 */
function settleRefund(payment: Payment, purchases: Purchases): Settled {
  const { what, kind, bill, isUndone } = payment
  // "退了" beside what somebody has bought, which stands there once.
  const isOnce = payment.isReturned && isMoneyBack(payment) && !purchaseOf(payment, purchases)
  const isGone = isUndone && (what === 'unpaid' || isOnce)
  if (what !== 'refund') return { what: isGone ? 'returned' : what, bill: isUndone ? unlisted(bill) : bill }
  const purchase = purchaseOf(payment, purchases)
  if (purchase && purchase.what !== 'bill') return { what: 'unpaid', bill }
  // It is called as that is. Of one that came back whole the rest may be in the next file.
  if (purchase) {
    const doubt = bill.doubt || (purchase.isUndone && bill.isOfApp ? wholeBackElsewhere : '')
    return { what: 'bill', bill: { ...bill, doubt, remark: purchase.bill.remark || bill.remark } }
  }
  const told = { ...bill, remark: bill.remark.replace(ofRefund, '') }
  // The file itself counts some.
  if (kind && !isUndone) return { what: 'bill', bill: told }
  const names = [nameOf(payment), payment.party].flatMap((name) => name.slice(0, longestRemark) || [])
  return {
    what: 'bill',
    bill: {
      ...told,
      // Of a purchase in another file that came back whole neither counts.
      doubt: told.doubt || (kind ? wholeBackElsewhere : ''),
      refundOf: [
        ...names,
        ...names.map(shortened),
        // Names in screenshots have less room.
        ...names.map((name) => forPictures(() => shortened(name))),
        ...names.flatMap(beginningsOf),
      ],
    },
  }
}

/** The book may have as many signs of a purchase as a row once had room for. */
const beginningsOf = (name: string) => Array.from({ length: 8 }, (_, more) => name.slice(0, 5 + more))

/** What has come back counts where that has a row of its own, which may be less than "已退款" seems to say. */
export function withReturned(payments: Payment[]): Payment[] {
  const told = payments.filter(({ isReturned, bill }) => isReturned || notedBack.test(bill.doubt))
  const purchases = purchasesOf(told)
  // "机票" came back of "去三亚 退了 机票".
  const words = told.flatMap((one) => one.bill.remark.split(' ').map((word) => ({ word, one })))
  const byWord = groupBy(words, ({ word }) => word)
  const wordOf = (refund: Payment) => {
    const { amount, datetime } = refund.bill
    const alike = (called(refund) && byWord.get(called(refund))) || []
    return alike.findLast(({ one: { bill } }) => bill.amount >= amount && bill.datetime <= datetime)?.one
  }
  const refunds = payments.filter(
    ({ bill, isNoted, isReturned }) =>
      !isNoted && !isReturned && bill.flow_type === 'income' && bill.categories.includes('退款'),
  )
  const returned = new Set(refunds.map((refund) => purchaseOf(refund, purchases) ?? wordOf(refund)))
  return payments.map((payment) => {
    if (!returned.has(payment)) return payment
    const { bill } = payment
    return { ...payment, what: 'bill', bill: notedBack.test(bill.doubt) ? { ...bill, doubt: '' } : bill }
  })
}

/** What an app counts as neither, or as an income, has come back where it has the number of an order that was paid before. */
export function withRefundsOfOrders(payments: Payment[]): Payment[] {
  const bought = payments.filter(
    ({ what, kind, bill }) => what === 'bill' && kind === 'expense' && bill.isOfApp,
  )
  const orders = [groupBy(bought, ({ order }) => order), groupBy(bought, ({ shopOrder }) => shopOrder)]
  return payments.map((payment) => {
    const { what, kind, bill, order, shopOrder, party, goods } = payment
    const hasCome = what === 'bill' && kind === 'income'
    const isOther = what === 'moved' && !kind
    if (!(hasCome || isOther) || !bill.isOfApp || ownMoney.test(`${party} ${goods}`)) return payment
    const isBack = [order, shopOrder].some(
      (number, place) =>
        number &&
        orders[place]
          ?.get(number)
          ?.some((one) => one.bill.amount >= bill.amount && one.bill.datetime <= bill.datetime),
    )
    if (!isBack) return payment
    const refund = hasCome
      ? { ...payment, bill: { ...bill, categories: ['退款'] } }
      : moneyBack(payment, bill.amount)
    return { ...refund, what: 'refund' }
  })
}

/** What friends have never taken, and the same money as it came back. */
function untakenIn(payments: Payment[]): [Payment, Payment[]][] {
  const untaken = payments.filter(({ isUntaken }) => isUntaken)
  const sent = groupBy(
    untaken.filter(({ kind }) => kind === 'expense'),
    ({ bill }) => bill.amount,
  )
  return untaken
    .filter(({ kind }) => kind !== 'expense')
    .flatMap((refund) => {
      const some = sent.get(refund.bill.amount) ?? []
      const place = some.findIndex(({ bill }) => bill.datetime <= refund.bill.datetime)
      return place < 0 ? [] : some.splice(place, 1).map((one): [Payment, Payment[]] => [one, [refund]])
    })
}

/** Some files list what has come back beside its purchase, and once more in a row of its own, which may be called "报销". */
export function listedOnce(payments: Payment[]): Payment[] {
  // What has come back of several things is called by one of them, and may have come in parts.
  const keysOf = (payment: Payment) =>
    [`${nameOf(payment)}\n${payment.party}\n${payment.bill.amount}`, payment.order, payment.shopOrder].filter(
      (key) => /\d/.test(key),
    )
  const listed = new Set(payments.filter(({ what }) => what === 'refund').flatMap(keysOf))
  const isClaim = ({ isNoted, bill }: Payment) =>
    !isNoted && bill.flow_type === 'income' && bill.words.some((text) => text.includes('报销'))
  const isListed = (payment: Payment) =>
    isClaim(payment) || (!payment.isNoted && !payment.bill.isOfApp && isMoneyBack(payment))
  const claims = new Set(payments.filter(isListed).map(({ bill }) => bill.amount))
  const paidTogether = notedBefore(payments, isClaim)
  const keyOf = (amount: number, day: string) => `${amount} ${day}`
  const gains = new Set(
    payments
      .filter(({ isNoted, what, bill }) => !isNoted && what === 'bill' && bill.flow_type === 'income')
      .map(({ bill }) => keyOf(bill.amount, bill.datetime.slice(0, 10))),
  )
  // "周姐AA" below "火锅 AA回来105" is the same money, whatever it is called there.
  const cameSoon = ({ isShared, bill }: Payment) =>
    isShared &&
    bill.flow_type === 'income' &&
    Array.from({ length: soon }, (_, days) => addDays(bill.datetime.slice(0, 10), days)).some((day) =>
      gains.has(keyOf(bill.amount, day)),
    )
  const listsClaims = payments.some(isClaim)
  // "退差价" of a shop: what a customer got back may be noted beside the sale as well.
  const givenBack = new Set(
    payments
      .filter(
        ({ isNoted, bill, goods }) => !isNoted && bill.flow_type === 'expense' && goods.startsWith('退'),
      )
      .map(({ bill }) => bill.amount),
  )
  return payments.filter(
    (payment) =>
      !payment.isNoted ||
      !(
        keysOf(payment).some((key) => listed.has(key)) ||
        (payment.isClaimed && listsClaims) ||
        claims.has(payment.bill.amount) ||
        (payment.bill.flow_type === 'expense' && givenBack.has(payment.bill.amount)) ||
        paidTogether.has(payment) ||
        cameSoon(payment)
      ),
  )
}

/** An office may pay back at once what several purchases since the last time have cost. */
function notedBefore(payments: Payment[], isClaim: (payment: Payment) => boolean): Set<Payment> {
  const found = new Set<Payment>()
  let open: Payment[] = []
  const byTime = payments.toSorted((one, other) => one.bill.datetime.localeCompare(other.bill.datetime))
  for (const payment of byTime) {
    if (payment.isNoted) open.push(payment)
    if (!isClaim(payment)) continue
    const sum = open.reduce((cents, { bill }) => cents + bill.amount, 0)
    if (sum === payment.bill.amount) for (const one of open) found.add(one)
    open = []
  }
  return found
}

/** What has come back was one of "牛奶等3件商品", or only "大米-价保", "退款-价保-大米", "雨靴（部分退款）" or "酒店 押金退回". */
const nameOf = ({ goods }: Payment) => withoutRefund(goods)
const withoutRefund = (text: string) =>
  text.replace(
    /^(([一-龥]{0,4}退([款票货回还]|运费)|价格?保护?|保价|退?补?差价|[火汽]?车票|高铁票|机票|船票)[-－—:：\s]+)+|^退款|[-－—\s(（]*(价保|保价|价格保护|退?补?差价|运费|缺货|少[件发]|破损|部分|售后)(退款)?[)）]?$|[-－—\s(（]*退[款货回还][)）]?$|[(（]已?退[款货了掉]+[)）]$|\s*等(多|\d+)件(商品|宝贝)?$/g,
    '',
  )

/** "开衫太大退了" is told of "针织开衫". */
const isShorter = (refund: string, purchase: string) =>
  [2, 3, 4].some((length) => purchase.length > length && refund.startsWith(purchase.slice(-length)))

/** "美团-海底捞火锅退款" is told of "海底捞火锅代金券". */
function isOfSame(refund: string, purchase: string): boolean {
  const whoseOf = (text: string) =>
    withoutCarrier(text)
      .split(/[-－—–·:：\s]+/)
      .findLast((part) => part.length > 3) ?? ''
  const [whose, bought] = [whoseOf(refund), whoseOf(purchase)]
  return whose !== '' && bought !== '' && (bought.startsWith(whose) || whose.startsWith(bought))
}

/** "重庆", "昆明" of "机票改签退差-重庆-昆明", or "火车票" of "退票-火车票". */
function wordsOf({ goods }: Payment): string[] {
  const words = goods
    .slice(0, longestRemark)
    .split(/[^\p{L}\p{N}]+/u)
    .filter((word) => /\p{L}{2}/u.test(word))
  const told = words.filter((word) => !howBack.test(word))
  return told.length > 0 ? told : words.map((word) => word.replace(howBack, '')).filter(Boolean)
}
const howBack = /(订单)?(部分|全额|申请)?(退[票款货订改差]?|改签|取消|[差保]价|价保)+[一-龥]?$/

/** "插画 取消 退还定金" is told of "插画 定金". */
const firstWordOf = (payment: Payment) => /^\S{2,20}(?=\s)/.exec(withoutCarrier(called(payment)))?.[0]

/** What a bank has taken back on its day or the next one, whatever it is called beside that: as much was paid for it. */
function takenBackBy(refund: Payment, { byDayAndAmount }: Purchases): Payment | undefined {
  if (!refund.isReversal) return undefined
  const { amount, datetime } = refund.bill
  const day = datetime.slice(0, 10)
  const before = [day, addDays(day, -1)]
    .flatMap((one) => byDayAndAmount.get(`${one} ${amount}`) ?? [])
    .filter(({ bill }) => bill.datetime <= datetime)
  return before.find(({ party }) => party === refund.party) ?? before[0]
}

/** The red packet of which nobody has taken all or the rest: that comes back after a day, beside nobody's name. */
function packetOf(
  { isPacket, party, goods, bill }: Payment,
  { packetsByDay }: Purchases,
): Payment | undefined {
  if (!isPacket || party || goods) return undefined
  const { amount, datetime } = bill
  const sent = [0, -1, -2]
    .flatMap((days) => packetsByDay.get(addDays(datetime.slice(0, 10), days)) ?? [])
    .filter(
      ({ partBack, bill: { amount: whole, datetime: start } }) =>
        partBack === 0 &&
        whole >= amount &&
        start <= datetime &&
        `${addDays(start.slice(0, 10), 2)}${start.slice(10)}` >= datetime,
    )
    .toSorted((one, other) => one.bill.datetime.localeCompare(other.bill.datetime))
  return sent.findLast((one) => one.bill.amount === amount) ?? sent.at(-1)
}

/** By the number of its order, which begins that of the refund, else by name: where several are called so, the one that cost as much. */
function purchaseOf(refund: Payment, purchases: Purchases): Payment | undefined {
  const {
    byOrder,
    byShopOrder,
    byName,
    byPartyAndAmount,
    byParty,
    byCall,
    byFirstWord,
    byAmount,
    byPartBack,
  } = purchases
  const { amount, datetime } = refund.bill
  const fits = ({ bill }: Payment) => bill.amount >= amount && bill.datetime <= datetime
  const known =
    beginningOf(refund.order, byOrder, fits) ??
    takenBackBy(refund, purchases) ??
    // Beside what a group has left of a red packet stands nobody's name.
    byPartBack.get(amount)?.findLast((one) => [one.party, ''].includes(refund.party) && fits(one)) ??
    packetOf(refund, purchases)
  if (known) return known
  // A friend who sends money back doesn't repeat what was written beside it.
  const sent = nameOf(refund) || !refund.party ? [] : byPartyAndAmount.get(partyAndAmount(refund))
  const isNamed = refund.goods || refund.party
  const word = firstWordOf(refund)
  const alike = isNamed ? byName.get(`${nameOf(refund)}\n${withoutRefund(refund.party)}`) : []
  return (
    (refund.shopOrder && byShopOrder.get(refund.shopOrder)?.find(fits)) ||
    sent?.find((one) => one.what === 'unpaid' && fits(one)) ||
    alike?.find((one) => one.bill.amount === amount && one.isUndone && fits(one)) ||
    beginningOf(called(refund), byCall, (one) => one.bill.amount === amount && fits(one)) ||
    sent?.find(fits) ||
    alike?.find((one) => one.bill.amount === amount && fits(one)) ||
    alike?.find((one) => one.what === 'bill' && fits(one)) ||
    alike?.find(fits) ||
    beginningOf(called(refund), byCall, (one) => one.what === 'bill' && fits(one)) ||
    // "火车票购买" of "火车票购买 G1017 长沙南-深圳北"
    (called(refund) && byFirstWord.get(called(refund))?.find((one) => one.what === 'bill' && fits(one))) ||
    byAmount
      .get(amount)
      ?.find((one) => (one.isUndone || isShorter(called(refund), called(one))) && fits(one)) ||
    byAmount.get(amount)?.findLast((one) => isOfSame(called(refund), called(one)) && fits(one)) ||
    (word ? byAmount.get(amount)?.findLast((one) => called(one).startsWith(word) && fits(one)) : undefined) ||
    (refund.party && !nameOf(refund)
      ? byParty.get(refund.party)?.find((one) => one.what === 'bill' && fits(one))
      : undefined) ||
    soldByParty(refund, purchases, fits)
  )
}

/** "缺斤少两补偿" and "部分缺货" tell why a shop has paid something back, and not for what. */
const isMadeUp =
  /^.{0,8}(补偿|赔[付偿款]|补差价?|差价|[缺少漏](货|发货?|件|斤|[斤称]少两)|破损|损坏|变质)(退?款|金)?$/
/** Days within which it does so. */
const daysToClaim = 15

const lastOf = (sold: Payment[], { bill }: Payment) =>
  sold
    .filter(
      (one) =>
        one.what === 'bill' &&
        addDays(one.bill.datetime.slice(0, 10), daysToClaim) >= bill.datetime.slice(0, 10),
    )
    .toSorted((one, other) => one.bill.datetime.localeCompare(other.bill.datetime))
    .at(-1)

/** What the same shop has sold before, where its title has all that the refund names of it. */
function soldByParty(
  refund: Payment,
  { byParty }: Purchases,
  fits: (payment: Payment) => boolean,
): Payment | undefined {
  const words = refund.what === 'refund' && refund.party ? wordsOf(refund) : []
  if (words.length === 0) return undefined
  const all = byParty.get(refund.party) ?? []
  const sold = all.length > mostOfShop ? [] : all.filter(fits)
  if (words.every((word) => isMadeUp.test(word))) return lastOf(sold, refund)
  const named = sold.filter(({ goods }) => words.every((word) => goods.includes(word)))
  return (
    named.find(({ bill }) => bill.amount === refund.bill.amount) ??
    named.find(({ what }) => what === 'bill') ??
    // "香菜" of "优鲜订单", which may have had anything.
    sold.find(
      ({ what, goods, bill }) =>
        what === 'bill' &&
        goods.endsWith('订单') &&
        addDays(bill.datetime.slice(0, 10), daysToSort) >= refund.bill.datetime.slice(0, 10),
    )
  )
}

/** The one whose number or name is the longest part that `text` begins with. */
function beginningOf(
  text: string,
  purchases: Map<string, Payment[]>,
  fits: (payment: Payment) => boolean,
): Payment | undefined {
  for (let length = Math.min(text.length, longestOrder); length > 0; length -= 1) {
    const found = purchases.get(text.slice(0, length))?.find(fits)
    if (found) return found
  }
  return undefined
}

/** Those whose purchase the file doesn't have count where the book has it. */
export async function countRefundsOfBook<
  Bill extends Pick<FileBill, 'refundOf' | 'flow_type' | 'amount' | 'datetime' | 'remark' | 'doubt'>,
>(
  db: Database,
  book: Book,
  { bills, leftOut }: { bills: Bill[]; leftOut: LeftOut[] },
): Promise<{ bills: Bill[]; leftOut: LeftOut[] }> {
  const isWholeAlone = ({ flow_type, doubt }: Bill) => flow_type === 'income' && doubt === wholeBackElsewhere
  const refunds = bills.filter((bill) => bill.refundOf || isWholeAlone(bill))
  const days = refunds.map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return { bills, leftOut }
  const names = new Set(refunds.flatMap(({ refundOf }) => refundOf ?? []))
  /** The largest amount that was paid for each, and the first day of one. */
  const byName = new Map<string, { amount: number; day: string }>()
  /** The first day on which as much was paid as has come back whole. */
  const byAmount = new Map(refunds.filter(isWholeAlone).map(({ amount }) => [amount, '']))
  const bought = billsOf(db, book).where('flow_type', '=', 'expense')
  const period = { from: addDays(first, -longestDays), until: addDays(last, 1) }
  for await (const stretch of stretchesOf(bought, period)) {
    const some = await bought.where(isWithin(stretch)).select(['remark', 'amount', 'day']).execute()
    for (const { remark, amount, day } of some) {
      const first = byAmount.get(amount)
      if (first !== undefined && (!first || day < first)) byAmount.set(amount, day)
      if (!names.has(remark)) continue
      const before = byName.get(remark) ?? { amount, day }
      const isEarlier = day < before.day
      byName.set(remark, { amount: Math.max(amount, before.amount), day: isEarlier ? day : before.day })
    }
  }
  const isBought = ({ refundOf, amount, datetime }: Bill) => {
    const day = datetime.slice(0, 10)
    const named = (refundOf ?? []).flatMap((name) => byName.get(name) ?? [])
    const first = byAmount.get(amount)
    return named.some((one) => one.amount >= amount && one.day <= day) || (first ? first <= day : false)
  }
  const counts = (bill: Bill) => !bill.refundOf || isWholeAlone(bill) || isBought(bill)
  const others = bills.filter((bill) => !counts(bill))
  return {
    bills: bills
      .filter(counts)
      .map((bill) => (isWholeAlone(bill) && isBought(bill) ? { ...bill, doubt: '' } : bill)),
    leftOut: [...leftOut, ...others.map(({ remark }) => ({ reason: 'loneRefund' as const, name: remark }))],
  }
}

type Marked = Pick<FileBill, 'returned' | 'flow_type'> &
  BookMarkModel & {
    /** What it is called in a file, or in a picture. */
    remark?: string
    name?: string
  }

const mayBeBooked = ({ in_book, maybe_in_book }: BookMarkModel) => in_book || maybe_in_book !== ''

/** What has come back whole was never spent. Where the book may have the purchase or what came back, all of it counts. */
export function withoutReturned<Bill extends Marked>(marked: Bill[]): { bills: Bill[]; leftOut: LeftOut[] } {
  const orders = groupBy(
    marked.filter(({ returned }) => returned),
    ({ returned }) => returned,
  )
  const bills = marked.flatMap((bill) => {
    const order = orders.get(bill.returned)
    if (!order || bill.in_book) return bill
    const booked = order.find(mayBeBooked)
    return booked ? { ...bill, maybe_in_book: bill.maybe_in_book || booked.maybe_in_book } : []
  })
  const purchases = [...orders.values()]
    .filter((order) => !order.some(mayBeBooked))
    .flatMap((order) => order.find(({ flow_type }) => flow_type === 'expense') ?? [])
  return { bills, leftOut: purchases.map(({ remark = '', name = remark }) => ({ reason: 'returned', name })) }
}
