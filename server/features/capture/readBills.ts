import { groupBy } from '../../../shared/groupBy'
import type { Currency } from '../match/currencies'
import { cutRefund } from './bareName'
import { isTicketChanged } from './files/replaced'
import { hidden } from './hiddenAmounts'
import { ListReader } from './ListReader'
import { isLent, maybeLoan, repaysBank } from './loans'
import { currencyOfTitle, isForeign, moneyAtEnd } from './money'
import { isInvestedAt, isKept, isOfCreditAlone, isRepaid, isToOwnBank } from './movedAtBank'
import { isPerson, namesKind, namesNothing, tells } from './names'
import { forPictures } from './naming/width'
import { fullName, isSentByOwner, maybeToSelf, namedAbove, ownerIn, senderToSelf } from './owner'
import {
  accountAlone,
  accountOrBook,
  cardOfKin,
  cardPayment,
  cashAlone,
  intoFund,
  isIncome,
  isOfCard,
  isOfHome,
  isPaidThere,
  isRefund,
  isStock,
  monthAlone,
  neverPaid,
  notYet,
  ofMoneyFund,
  ownMoney,
  paidInAll,
  paysThere,
  type Reason,
  spendsByMinus,
  sumsAlone,
  toppedUp,
  unsignedOwnMoney,
  wasPaid,
  withdrawn,
} from './payments'
import { givenBack, isNamedAs, isUndone, type ReadBill, wholeRefundsOf } from './ReadBill'
import type { Payment } from './screenPayment'
import { hasAmount } from './screenWords'

/** "我卖出的", "共收到", "今日收款8笔" */
const ofIncomes =
  /^我卖的$|^我?已?(卖|售)出的?(宝贝|商品|闲置)?(?!\p{Script=Han})|^[卖售]\p{Script=Han}{1,2}(记录|明细)$|共收到|^来自\S{1,12}的(转账|红包)$|^(20\d{2}年)?收到的?红包|^收入(明细|记录)|[每今昨][日天]收款|收款(小账本|记录|明细|统计|总额|笔数|\s?\d+笔|\s?[¥￥]\d)/u

const ofRepayments = /^(我的)?(还款|还贷)(记录|明细|历史)$/

/** "餐饮美食 38%" tells for what a month's money went. */
const isShare = /(^|[\s\p{L}])\d{1,3}(\.\d+)?%$/u

/** Behind it a bank tells all that it knows: "财付通-微信红包" has no other name below. */
const carried = /^(财付通|支付宝)\s?[-－—]\s?\p{L}{2}/u

/** Some banks show no balances. */
const ofAccount = /(储蓄|工资|借记)卡|一卡通|活期(?!宝)/

/** The payments of a list whose lines stand together in blocks. `today` is the day on which the picture was sent. */
export const readBills = (blocks: string[][], today: string, currency: Currency) =>
  forPictures(() => billsIn(blocks, today, currency))

function billsIn(blocks: string[][], today: string, currency: Currency): ReadBill[] {
  const { payments, cut, cutBelow, titles, hidesName } = new ListReader(blocks, today)
  const signed = payments
    .filter((payment) => !isHidden(payment))
    .map(({ money, words }) => ({ sign: money.sign, words }))
  const isOfCredit =
    titles.some((line) => /还款日|账单日|账单周期|[未已]出账单|credit card/i.test(line)) ||
    payments.some(({ words }) => /[记入]账日/.test(words)) ||
    blocks.flat().some((line) => /^[记入]账日期/.test(line))
  const [byMinus, isCard] = [spendsByMinus(signed, isOfCredit), isOfCard(signed, isOfCredit)]
  const added = payments.map(addedBy)
  const [gained, spent] = [1, -1].map((sign) =>
    payments.filter(({ money }, place) => money.sign === 0 && added[place] === sign * money.cents),
  )
  const incomes = [...incomesIn(blocks.flat(), payments), ...(gained ?? [])]
  const expenses = [...expensesIn(blocks.flat(), payments), ...(spent ?? [])]
  // Of a packet that somebody has sent it tells how many have opened it.
  const areSent = blocks.flat().some((line) => /已领(完|取)?\s?\d+\/\d+个/.test(line))
  const isSold = blocks.flat().some((line) => /^买家(昵称)?[:：\s]/.test(line))
  const haveCome = isSold || (!areSent && titles.some((line) => ofIncomes.test(line)))
  const arePaid = titles.some((line) => /^充值(记录|明细)$/.test(line))
  const areRepaid =
    titles.some((line) => ofRepayments.test(line)) && !titles.some((line) => isOfHome.test(line))
  const isOfFund = titles.some((line) => ofMoneyFund.test(line))
  // The gap behind the number of a card may be lost, or that before it.
  const title = titles
    .join(' ')
    .replace(/(?<=\d{4})(?=\p{Script=Han}{2})|(?<=户\s?名\S{3,5})(?=尾号|[账卡]号)/gu, ' ')
  // Of somebody whose name was searched for, all tell it.
  const others = payments
    .flatMap(({ words }) => words.split(/[\s:：]+/))
    .filter(
      (name) => isPerson(name) && fullName.test(name) && payments.some(({ words }) => !words.includes(name)),
    )
  const owner =
    namedAbove(title, others) || ownerIn(title) || (payments.length === 1 ? senderToSelf(blocks.flat()) : '')
  // Below "消费", as others are called too, the edge hides the rest.
  const last = payments.at(-1)
  const isHalf = payments.some(({ day, words }) => day && last && words.startsWith(`${last.name} `))
  const list = {
    unclear: unclearIn(payments) ?? pricedIn(blocks, payments),
    ...{ byMinus, isCard, isOfCredit, isOfFund, haveCome, arePaid, areRepaid },
    ...{ owner, incomes, expenses, today, currency },
    kind: titles.some((line) => /^(20\d{2}年)?收到的?红包/.test(line)) ? '红包' : '',
    marksIncomes: payments.some(({ money }) => money.sign > 0),
    half: isHalf ? last : undefined,
    isOfAccount: !isOfCredit && titles.some((line) => ofAccount.test(line)),
    held: currencyOfTitle(titles.join(' ')),
  }
  const bills = withoutChanged(
    withoutClosed(payments.map((payment) => billOf(payment, list)).map(calledAsPurchase)),
  )
  const [first, lowest] = [bills[0], bills.at(-1)]
  const isLastCut = (!last?.time && payments.at(-2)?.time) || endsAtAmount(blocks)
  if (lowest && (isLastCut || !lowest.name)) {
    lowest.isCut = true
    // Below "退款" stood whose it was.
    const isCalledSo = bills.slice(0, -1).some(({ name }) => name === lowest.name)
    const isWhole = isCalledSo || carried.test(lowest.lines ?? '')
    if (lowest.what === 'bill' && namesNothing(lowest.name) && !isWhole) lowest.doubt ||= '名称不明'
  }
  // Below the amounts of all others it says which way the money went.
  const [untold, ...above] = payments
    .map(({ words, money }) => money.sign === 0 && !/支出|收入/.test(words))
    .toReversed()
  const areTold = above.length > 1 && payments.every(({ money }) => money.sign === 0) && !above.includes(true)
  if (lowest?.what === 'bill' && untold && areTold) lowest.doubt ||= '收支不明'
  const isTop = blocks[0]?.some(moneyAtEnd)
  if (first && isTop) first.isTop = true
  if (
    first &&
    (isTop || namesNothing(first.name) || namesAccount(first.name)) &&
    isNameless(first, bills.slice(1))
  )
    Object.assign(first, { name: '', doubt: '名称不明', isTop: true, isCut: true })
  // Its category alone may be that of own money moved, or stands there as it does below the names of others.
  else if (
    first?.what === 'bill' &&
    (hidesName ||
      /^(投资理财|信用借还|账户存取)$/.test(first.name) ||
      (/^\p{Script=Han}{4}$/u.test(first.name) && namesKind(first.name) && isNameless(first, bills.slice(1))))
  )
    Object.assign(first, { doubt: first.doubt || '名称不明', isTop: true, isCut: true })
  const noted = payments.flatMap(({ refunded, isAllBack, money, lines }, index) => {
    const isBack = byMinus && !haveCome && money.sign < 0 && /退款(成功|完成)/.test(lines)
    const bill = bills[index] as ReadBill
    if (refunded === money.cents) bill.isBack = true
    if (bill.isBack && isAllBack && byMinus && !haveCome && bill.amount < 0) bill.isAllBack = true
    return (refunded !== 0 || isBack) && bill.amount < 0 && bill.what === 'bill'
      ? [{ ...bill, what: 'noted' as const, amount: refunded === 0 ? money.cents : (refunded ?? 0) }]
      : []
  })
  const told = bills.map((bill) => (isBackOfOne(bill, noted) ? { ...bill, category: '退款' } : bill))
  return [...cut, ...told, ...cutBelow, ...noted]
}

/** "滴滴出行 +5.00" above "滴滴出行 -22.70 已退款(￥5.00)" */
const isBackOfOne = ({ what, name, amount, datetime }: ReadBill, noted: ReadBill[]) =>
  what === 'bill' &&
  amount > 0 &&
  noted.some((note) => note.name === name && note.amount === amount && note.datetime <= datetime)

/** Behind "退款-" less of a name has room than where it was bought. */
function calledAsPurchase(bill: ReadBill, _: number, bills: ReadBill[]): ReadBill {
  const [, shown = ''] = cutRefund.exec(bill.lines ?? '') ?? []
  const purchase = shown && bills.find(({ amount, lines }) => amount < 0 && lines?.startsWith(shown))
  return purchase ? { ...bill, name: purchase.name } : bill
}

/** Below the amounts of others, which stand alone or beside "消费", it says who has got them. */
function endsAtAmount(blocks: string[][]): boolean {
  const paid = blocks.filter((block) => block.some(hasAmount))
  const ends = paid.map((block) => block.findIndex(hasAmount) === block.length - 1)
  const unnamed = paid.filter((block) => namesNothing(moneyAtEnd(block.find(hasAmount) ?? '')?.before ?? ''))
  return paid.length > 1 && unnamed.length > paid.length / 2 && ends.indexOf(true) === paid.length - 1
}

/** Where the upper edge or a bar hides its name, what stands below the names of others may seem to be one. */
const isNameless = ({ what, name, doubt, lines: own = '' }: ReadBill, others: ReadBill[]) =>
  what === 'bill' &&
  !doubt &&
  (name === ''
    ? others.some((other) => other.name !== '')
    : others.length > 1 &&
      // One of them may be misread.
      others.filter((other) => {
        const [first = '', ...below] = (other.lines ?? '').split(' ')
        const last = below.at(-1) ?? ''
        const isBelow = [namesCategory, namesAccount].some((names) => [name, last].every(names))
        const isShorter = own.split(' ').length <= below.length
        return other.name !== name && first !== '' && isShorter && (last === name || isBelow)
      }).length >=
        others.length * 0.8)

/** "餐饮美食" */
const namesCategory = (text: string) => text !== '' && namesKind(text)
/** "工商银行(4417)" */
const namesAccount = (text: string) => [accountAlone, accountOrBook].some((form) => form.test(text))

/**
 * What has come back of an order that is listed as closed was never spent. The edge may hide "交易关闭" below one that has
 * no sign.
 */
function withoutClosed(bills: ReadBill[]): ReadBill[] {
  const refunds = bills.filter(({ name, category }) => isRefund.test(name) || category === '退款')
  const isClosed = (bill: ReadBill) =>
    isUndone(bill) || (bill.doubtWithDay === '收支不明' && wholeRefundsOf(bill, refunds).length > 0)
  const closed = bills.filter(isClosed)
  const isOfOther = (refund: ReadBill) => bills.some((bill) => bill.amount < 0 && isNamedAs(refund, bill))
  const refundsOf = (order: ReadBill) => {
    const named = wholeRefundsOf(order, refunds)
    // It may be called by the shop, and the order by what was bought there.
    const alike = refunds.filter(
      (refund) => refund.amount === -order.amount && refund.datetime >= order.datetime && !isOfOther(refund),
    )
    return named.length > 0 || alike.length > 1 ? named : alike
  }
  const unpaid = new Map(
    closed.flatMap((order) => {
      const what = order.what === 'returned' ? order.what : 'unpaid'
      return [order, ...refundsOf(order)].map((bill) => [bill, what] as const)
    }),
  )
  return bills.map((bill) => ({ ...bill, what: unpaid.get(bill) ?? bill.what }))
}

/** Another ticket was paid with it: on the same way, or from the same town on that day. */
function withoutChanged(bills: ReadBill[]): ReadBill[] {
  const isChanged = ({ what, lines = '' }: ReadBill) =>
    what === 'bill' && lines.split(' ').some(isTicketChanged)
  const tickets = bills.filter((bill) => bill.what === 'bill' && !isChanged(bill))
  const isInstead = (old: ReadBill, { name, datetime }: ReadBill) =>
    name === old.name ||
    (name.slice(0, 2) === old.name.slice(0, 2) && datetime.slice(0, 10) === old.datetime.slice(0, 10))
  return bills.map((bill) => {
    if (!isChanged(bill)) return bill
    return tickets.some((ticket) => isInstead(bill, ticket))
      ? { ...bill, what: 'changed' }
      : { ...bill, doubt: bill.doubt || '已改签' }
  })
}

const incomeOfDay = /(?:(?<!\p{L})入|收入|received|income)[:：\s]*[¥￥]?\s*([\d,，]+(?:\.\d+)?)(?![\d月])/giu

/** "收入：800" above a day tells that its only payment of 800 without a sign is one. */
function incomesIn(lines: string[], payments: Payment[]): Payment[] {
  const told = lines.flatMap((line) => Array.from(line.matchAll(incomeOfDay), ([, amount]) => amount))
  return told.flatMap((amount) => {
    const cents = moneyAtEnd(`¥${amount}`)?.money.cents
    const found = payments.filter(({ money }) => money.sign >= 0 && money.cents === cents)
    return found.length === 1 && found[0]?.money.sign === 0 ? found : []
  })
}

const isHidden = ({ money }: Payment) => money.cents === 0 && money.decimals === hidden.split('.')[1]?.length

const fewestExact = 5

/** Where all others have two decimals, also "12.00", something lies on the only one that has not, such as a round button. */
function unclearIn(payments: Payment[]): Payment | undefined {
  const shown = payments.filter((payment) => !isHidden(payment))
  const [odd, ...more] = shown.filter(({ money }) => money.decimals !== 2)
  const others = shown.filter((payment) => payment !== odd)
  const areExact = others.length >= fewestExact && others.some(({ money }) => money.cents % 100 === 0)
  return more.length === 0 && areExact ? odd : undefined
}

/** Of a last order the edge may hide what was paid: others have cost less than the price that shows. */
function pricedIn(blocks: string[][], payments: Payment[]): Payment | undefined {
  const [paid, prices] = [true, false].map((isPaid) =>
    blocks.map((block) =>
      block.flatMap((line) => (paidInAll.test(line) === isPaid ? (moneyAtEnd(line)?.money.cents ?? []) : [])),
    ),
  ) as [number[][], number[][]]
  const isReduced = prices.some((own, place) => own.length === 1 && (paid[place]?.[0] ?? own[0]) !== own[0])
  return isReduced && paid.at(-1)?.length === 0 && prices.at(-1)?.length === 1 ? payments.at(-1) : undefined
}

/** What a payment has added to the account, which held less or more after the one below. */
function addedBy({ balance }: Payment, place: number, payments: Payment[]): number {
  const before = payments[place + 1]?.balance ?? null
  return balance === null || before === null ? 0 : balance - before
}

const expenseOfDay = /(?:(?<!\p{L})[支出]|支出)[:：\s]*[¥￥]?\s*([\d,，]+(?:\.\d+)?)/gu

/** "支 623.50" above a day tells what those are whose minus is too thin to be read, where it is the sum of all. */
function expensesIn(lines: string[], payments: Payment[]): Payment[] {
  const told = lines.flatMap((line) =>
    Array.from(line.matchAll(expenseOfDay), ([, amount]) => moneyAtEnd(`¥${amount}`)?.money.cents),
  )
  const spent = payments.filter(({ money, day }) => day && money.sign <= 0)
  return [...groupBy(spent, ({ day }) => day).values()]
    .filter((some) => told.includes(some.reduce((cents, { money }) => cents + money.cents, 0)))
    .flat()
}

/** "已到账" tells below that whoever was meant has got it. */
const sentTo = /(^|\s)向\s?(?![你您我])\S{2,12}?\s?(转账|付款|汇款)(?=\s|$)/
const isSentTo = (words: string) =>
  sentTo.test(words) || (/(^|\s)收款(人(?!民)|方(?!式|备注))/.test(words) && !/付款[人方]/.test(words))

/** Of money that nobody has taken a wallet lists both ways. */
const sentBack = /(过期|超时|未领取?|对方)(已|自动){0,2}退[还回]/

/** "年费减免" and "退违约金" of a bank */
const feeBack = new RegExp(
  `(费|息|违约金|滞纳金)${givenBack.source}|^退(回|还)?\\S{0,6}(费|息|违约金|滞纳金)$`,
)

interface List {
  /** A minus stands before what was spent. */
  byMinus: boolean
  isCard: boolean
  /** Above it stands when to pay for it. */
  isOfCredit: boolean
  /** Where own money lies. */
  isOfFund: boolean
  /** To whoever lists them. */
  haveCome: boolean
  /** "收到的红包" above tells what all of them are. */
  kind: string
  /** "已到账" tells there that a game has what was paid for. */
  arePaid: boolean
  /** Perhaps for what was bought with it, which counts already. */
  areRepaid: boolean
  /** With a plus. */
  marksIncomes: boolean
  /** Whose account it is. */
  owner: string
  incomes: Payment[]
  expenses: Payment[]
  /** Its amount isn't whole. */
  unclear: Payment | undefined
  /** A bank lists what has gone from it, and what has come. */
  isOfAccount: boolean
  /** The edge has cut it. */
  half: Payment | undefined
  today: string
  currency: Currency
  /** That of the account. */
  held: string
}

function billOf(payment: Payment, list: List): ReadBill {
  const { byMinus, isCard, isOfCredit, isOfFund, haveCome, arePaid, owner, incomes, expenses } = list
  const { today, currency, held } = list
  const { category, words, lines, money, day, time } = payment
  // Beside a name it tells how a packet was shared.
  const name = list.kind === '红包' ? payment.name.replace(/(?<=\S\S)\s?拼$/, '') : payment.name
  const { sign, cents, mark } = money
  const tellsIncome =
    isRefund.test(words) ||
    (!isCard &&
      !isOfCredit &&
      (haveCome || incomes.includes(payment) || (!arePaid && !isSentTo(words) && isIncome.test(words))))
  const isGain = sign === 0 ? tellsIncome : sign > 0 || !byMinus
  const isMoved =
    (ownMoney.test(words) && (isGain || !(isOfHome.test(words) || repaysBank(words)))) ||
    (isOfFund && intoFund.test(words)) ||
    (tells(owner) && isSentByOwner(owner, name, words, isGain)) ||
    (sign === 0 && unsignedOwnMoney.test(words) && !isOfHome.test(words)) ||
    (!isGain && withdrawn.test(words)) ||
    cashAlone.test(words.trim()) ||
    ((payment.balance !== null || list.isOfAccount) &&
      (isKept(name, isGain) ||
        isInvestedAt(name, [words]) ||
        (!isGain && (isOfCreditAlone(name) || isRepaid(name))))) ||
    (sign > 0 && toppedUp.test(words)) ||
    (((!byMinus && sign < 0) || (isOfCredit && sign > 0)) && cardPayment.test(words))
  // What a card lists with a minus has come back, whatever stands beside it.
  const hasReturned = sign > 0 && byMinus && sentBack.test(words)
  const isBack =
    hasReturned ||
    payment.refunded !== 0 ||
    isRefund.test(words) ||
    feeBack.test(name) ||
    (!byMinus && sign < 0)
  const kind = isGain && isBack ? '退款' : category || list.kind
  // In a conversation only its side tells who has sent it.
  const isSent = /\s微信转账$/.test(words)
  // Without a plus, where others have one, "转入" tells of a purse that nobody knows.
  const isPut = list.marksIncomes && !incomes.includes(payment) && /转入/.test(words)
  const isUnsure = sign === 0 && (byMinus || isSent) && (!tellsIncome || isPut) && !expenses.includes(payment)
  const reasons: [Reason, boolean][] = [
    ['cut', isHidden(payment) && !neverPaid.test(words)],
    // Where it has no sign, the list doesn't count what has all come back.
    [
      'returned',
      (isUnsure && payment.refunded === cents) ||
        // Whoever has sold it has given the money back.
        (haveCome && sign >= 0 && (payment.refunded === cents || /退款(成功|完成)/.test(lines))) ||
        // As has whoever got "转账-来自小苏", which isn't what came back itself.
        (byMinus && sign > 0 && payment.isAllBack && isIncome.test(words) && !isRefund.test(words)),
    ],
    ['unpaid', neverPaid.test(words) && !hasReturned],
    ['others', isUnsure && cardOfKin.test(words)],
    ['moved', isMoved],
    ['foreign', isForeign(mark || held, currency)],
    // Of a bill, what stands above its first payment isn't told of that; a month's sum has nothing about it at all.
    [
      'sum',
      isStock.test(lines || words) ||
        (!day &&
          !time &&
          payment !== list.half &&
          (namesAccount(name) ||
            isShare.test(lines) ||
            sumsAlone.test(name) ||
            monthAlone.test(name) ||
            (isUnsure && !/\p{L}/u.test(lines)))),
    ],
    ['nothing', cents === 0],
  ]
  const what = reasons.find(([, holds]) => holds)?.[0] ?? 'bill'
  const [first = ''] = words.split(' ')
  // "现金支取" tells more than "ATM" below it.
  const isMovedFirst =
    what === 'moved' && ownMoney.test(first) && !ownMoney.test(name) && !first.includes(name)
  const isUnclear = what === 'bill' && payment === list.unclear
  const doubts: [string, boolean][] = [
    ['金额不明', isUnclear],
    ['收支不明', isUnsure],
    [maybeLoan, isLent(words) || (list.areRepaid && !isOfHome.test(words))],
    [maybeToSelf, isToOwnBank(name)],
    [paysThere, isPaidThere(words)],
    // Where somebody is, the day of a payment that has a time may not have begun.
    [notYet, day > today && !time && !wasPaid.test(words)],
  ]
  const [doubt = ''] = (what === 'bill' && doubts.find(([, holds]) => holds)) || []
  return {
    what,
    name: isMovedFirst ? first : what === 'sum' && sumsAlone.test(name) ? '' : name,
    ...(kind && { category: kind }),
    lines,
    ...((payment.balance !== null || list.isOfAccount) && { isOfAccount: true }),
    amount: isGain ? cents : -cents,
    datetime: what === 'cut' && !day ? time.slice(0, 5) : `${day || today} ${time || '00:00:00'}`,
    doubt: what === 'bill' && !day ? '日期不明' : doubt,
    ...(!day && { doubtWithDay: doubt }),
    isCut: !day || isUnclear || isHidden(payment),
    ...(isUnclear && { isUnclear }),
  }
}
