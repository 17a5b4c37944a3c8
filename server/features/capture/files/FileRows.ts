import { categoryWords } from '../../../core/words'
import { idsOfPeople } from '../../bill/exportFormat'
import { knowsThing } from '../../category/categoryByWords'
import type { Currency } from '../../match/currencies'
import { type Around, spelledOut, toldIn } from '../moments'
import { isForeign, type Money, moneyAtEnd, moneyOf } from '../money'
import { goodsAndNote, isPerson, mostTellingFirst, namesKind, namesNothing, tells } from '../names'
import { nameOf, textsIn } from '../naming/nameOf'
import { fits, longestName } from '../naming/phrases'
import { shortened } from '../naming/shortened'
import {
  cardPayment,
  cashAlone,
  isIncome,
  isOfCard,
  isRefund,
  isSentByOwner,
  isSum,
  neverPaid,
  ownerIn,
  ownMoney,
  paidByOthers,
  type Reason,
  spendsByMinus,
  toppedUp,
  withoutCarrier,
  withoutNotes,
} from '../payments'
import { type Column, type Columns, currencyIn, isKind } from './columns'
import type { Table } from './tables'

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
  /** Who has paid or got it. */
  party: string
  /** What else the file tells of what it was for, what tells most first. */
  words: string[]
  /** Only the app's own files tell it. */
  ownership: Ownership | null
  /** What the file leaves open, as the person reads it. */
  doubt: string
  /** What the purchase may be called that this money comes back from. Without one in the book it doesn't count. */
  refundOf: string[] | null
}

interface Ownership {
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
  /** What has come back, as the row of its purchase says. */
  isNoted?: boolean
}

export interface Problem {
  row: number
  what: '日期' | '金额'
}

const kinds: [Kind, RegExp][] = [
  [
    'income',
    /^(已?(收入|存入|入账|进账|收款|退款|报销|收)|退货|(消费)?撤销|补[贴助]|返现|奖励|贷方?|(贷\s*)?cr|贷\s*c|income|deposit|refund|credit|退|(?!转账)\S{1,2}收入(账单)?|收入账单)$/i,
  ],
  [
    'expense',
    /^(已?(支出|消费|花费|开支|付款|[支付])|(二维码|扫码|刷卡|免密|在线|网上|线[上下]|手机|快捷)(支付|消费|付款|闪付)|乘车|(乘车|付款)码|[^退]{0,4}缴费|借方?|(借\s*)?dr|借\s*d|exp\.|expenses?|spending|withdrawal|debit|(?!转账)\S{1,2}支出(账单)?|支出账单)$/i,
  ],
]
/** Lists of presents, or of a purse, tell it so; elsewhere "送礼" is a category. */
const given: [Kind, RegExp][] = [
  ['income', /^([收受]礼金?|收到|进)$/],
  ['expense', /^([送随上还回]礼金?|送出?|发?出|发)$/],
]
/** What banks call whatever somebody pays, or may get. */
const unsureKind =
  /^((?!已).*(消费|付款|支付)|乘车|(乘车|付款)码|.*缴费|收款|退[款货]?|(消费)?撤销|补[贴助]|返现|奖励)$/
const neither =
  /^(其[他它]|[转还]|应[收付](款项?|账款)?|收回|归还|还信用卡|调整)$|不计入?收支|中性|转账|互转|转[入出]|变[更动]|还款|提现|借[入出款]|[收还]债|债权|负债|余额[调校]|修改余额|平账|transfer|balance/i
/** "生活服务" is none of a book, "保险" may be that of a car, and "订阅" that of films. */
const tellsCategory = (category: string) =>
  !/^(保险|订阅)$/.test(category) && (category in categoryWords || !namesNothing(category))
const midnight = '00:00:00'
/** Whose sums stand below a list, and that of all. */
const mostPeople = 5
const longestRemark = 200
/** No bill has a longer one. */
const longestAccount = 50
const longestWords = 100
/** Before what people write to each other. */
const written = /^(.*付款方(留言|备注)|(收款方|转账)备注)[:：]/
/** What moving the money has cost. */
const fee = /^服务费[¥￥]?[\d.]+$/
const earned = /工资|薪|津贴|奖金|提成|[夜加]班费|稿费/
/** Of a credit card. */
const gift = /返[现还]|冲销|刷卡金|减免|抵现|立减|奖励|优惠/
const wholeBack = /^(已(退货)?退款|已退货|(退货)?退款(成功|完成))$/
const hasComeBack = /^(?!.*[未待不中]).*(成功|完成|到账|已退)/
/** Books without transfers or debts have categories for them. */
const movedKind = /^(还(信用卡|花呗|白条)|(信用卡|花呗|白条)还款|借[出入]款?|收回借款|[还收]债)$/
/** But not that of a phone or a game. */
const walletMoved = /(^|[\s包付团东音])(余额|钱包)(充值|提现)/
/** A payment, whatever has become of the goods. Of "处理中" nobody knows; instead of "已改签" another ticket may count. */
const isCarriedOut =
  /成功|完成|[收发退]货|退款|评价|扣[款费]中|^(已(?!改签).+|.*已([收付].+|到账)|待.+|正常|是|免费|改签票)$/
/** A shop may be called "网银在线-京东商城", and "网银在线" where it pays back. */
const beginningOf = (name: string) => name.slice(0, 4)
/** The rows of a list. */
export class FileRows {
  readonly payments: Payment[]
  readonly problems: Problem[] = []
  /** Also where somebody has shortened its list. */
  private readonly isPaymentApp: boolean
  /** A column says of some which kind they are. */
  private readonly namesKinds: boolean
  /** It tells only how each was paid. */
  private readonly namesWays: boolean
  /** Only signs tell it, and a minus stands before what was spent. */
  private readonly spendsByMinus: boolean
  private readonly isOfCard: boolean
  /** Some write a plus before incomes, a minus before some expenses, and nothing before others. */
  private readonly hasAllSigns: boolean
  private readonly kindsByBalance: Map<string[], Kind>
  private readonly listsDebts: boolean
  private readonly isMostlyPlain: boolean
  /** As its title says. */
  private readonly holdsIncomes: boolean
  private readonly holdsExpenses: boolean
  /** Whose account a bank lists, and how that counts. */
  private readonly owner: string
  private readonly currency: string
  private readonly isOfCreditCard: boolean
  private readonly takings: string
  /** Others write words of their own there. */
  private readonly tellsStates: boolean
  /** What has come back has a row of its own. */
  private readonly hasRefunds: boolean
  /** A shop lists its own name beside all that it has sold. */
  private readonly hasOneParty: boolean
  /** How the names of purchases begin. */
  private readonly spentFor: Set<string>
  private readonly lostZeros: Set<string[]>
  private readonly sumsOfPeople: Set<string[]>
  /** Of each kind, how many more amounts have a minus than have none. */
  private readonly minus = { income: 0, expense: 0 }
  /** What all of it was for, where no row tells it. */
  private readonly purpose: string
  private readonly columns: Columns
  private readonly isGuessed: boolean
  private readonly around: Around
  /** Some write a day only once, above all that has happened on it. */
  private day = ''
  private isBelowTotal = false

  constructor(
    { columns, title, sheetTitle, numbers, rows, isGuessed = false }: Table,
    private readonly importer: Importer,
  ) {
    this.columns = columns
    this.isGuessed = isGuessed
    this.isPaymentApp = columns.isPaymentApp || rows.some((row) => columns.cell(row, 'kind') === '不计收支')
    const isDayFirst = rows.some((row) =>
      /^(1[3-9]|2\d|3[01])[-/]\d+[-/]\d{4}/.test(columns.cell(row, 'time')),
    )
    this.around = { ...aroundOf(`${title} ${sheetTitle}`, importer), isDayFirst }
    const isTold =
      columns.isPaymentApp ||
      columns.has('balance') ||
      columns.isPayslip ||
      columns.has('from') ||
      rows.some((row) => knowsThing(row.join(' ').slice(0, longestWords)))
    const about = `${title} ${importer.fileName}`
    const purpose = columns.thing || isTold ? columns.thing : thingIn(`${about} ${columns.nameOfTime}`)
    this.purpose = columns.isOfPhones ? '话费充值' : purpose
    this.takings = columns.takings || (/营业额|营收/.exec(about)?.[0] ?? '')
    const [namesIncomes, namesExpenses] = [columns.has('incomeGoods'), columns.has('expenseGoods')]
    this.holdsIncomes =
      columns.namesCustomers ||
      columns.listsRefunds ||
      earned.test(columns.thing) ||
      (namesIncomes && !namesExpenses) ||
      ((this.takings !== '' || /收入|进账|收的钱|收礼|还款、.*返还|礼金?簿|[酒宴礼]礼金/.test(about)) &&
        !/支出|开支|花费|消费|花的钱/.test(about))
    this.holdsExpenses = /支出|花费/.test(about) && !/收入|收支|进账/.test(about)
    this.owner = ownerIn(sheetTitle)
    // Payment apps name one in their notices.
    this.isOfCreditCard =
      !this.isPaymentApp && /信用卡|贷记卡|账单日|还款日/.test(`${sheetTitle} ${importer.fileName}`)
    const told = /(?:币种|currency)[\s:：,]{0,3}(\p{L}{2,5})/iu.exec(sheetTitle)?.[1]
    this.currency = columns.currency || currencyIn(told)
    const days = rows.flatMap((row) => this.momentOf(columns.cell(row, 'time')) ?? [])
    const steps = days.map((day, index) => Math.sign(day.localeCompare(days[index - 1] ?? day)))
    const order = steps.reduce((sum, step) => sum + step, 0)
    const rising = order > 0 ? rows : order < 0 ? rows.toReversed() : []
    this.lostZeros = new Set(this.rowsWithLostZero(rising))
    this.sumsOfPeople = new Set(this.sumsBelow(rows))
    const paid = rows.filter((row) => !this.isTotal(row))
    const parties = paid.filter((row) => row.some(Boolean)).map((row) => columns.cell(row, 'party'))
    const states = rows.map((row) => columns.cell(row, 'state')).filter(Boolean)
    this.tellsStates = states.filter((state) => isCarriedOut.test(state)).length > states.length / 2
    this.hasRefunds = rows.some((row) =>
      /^退[款货]$/.test(columns.cell(row, 'kind') || columns.cell(row, 'way')),
    )
    this.hasOneParty = !this.isPaymentApp && parties.length > 2 && new Set(parties).size === 1
    const amounts = paid.flatMap((row) => {
      const money = moneyOf(columns.cell(row, 'amount'))
      return money ? { sign: money.sign, words: row.join(' ') } : []
    })
    // A list of few purchases tells less than its title, and the minus before what was paid for them.
    const repaid = amounts.filter(({ words }) => cardPayment.test(words))
    const isTitled =
      this.isOfCreditCard &&
      repaid.length > 0 &&
      repaid.every(({ sign }) => sign < 0) &&
      amounts.filter(({ sign }) => sign === 0).length >= amounts.length / 2
    this.spendsByMinus = !isTitled && spendsByMinus(amounts)
    this.isOfCard = isTitled || isOfCard(amounts)
    this.kindsByBalance = kindsByBalance(paid, columns)
    this.hasAllSigns = [-1, 0, 1].every((sign) => amounts.some((amount) => amount.sign === sign))
    this.isMostlyPlain = amounts.filter(({ sign }) => sign === 0).length > amounts.length / 2
    this.listsDebts = columns.listsDebts || rows.some((row) => /^借[入出]$/.test(columns.cell(row, 'kind')))
    const named = rows.map((row) => columns.cell(row, 'kind')).filter(Boolean)
    this.namesWays =
      named.some((text) => unsureKind.test(text)) &&
      named.every((text) => unsureKind.test(text) || !kindNamed(text))
    this.namesKinds = namesKinds(
      named,
      amounts.some(({ sign }) => sign !== 0),
      columns.has('holder'),
    )
    for (const { kind, text } of paid.flatMap((row) => this.amountsOf(row))) {
      const money = moneyOf(text)
      if (kind && money?.cents) this.minus[kind] += money.sign < 0 ? 1 : -1
    }
    const purchases = paid.filter((row) =>
      this.amountsOf(row).some(({ kind, text }) => kind === 'expense' && moneyOf(text)?.sign !== -1),
    )
    this.spentFor = new Set(purchases.map((row) => beginningOf(columns.cell(row, 'goods'))))
    this.payments = rows.flatMap((row, index) => {
      const amounts = this.amountsOf(row)
      if (amounts.length === 0) return this.withoutAmount(row)
      return amounts
        .flatMap(({ kind, text }) => this.paymentsOf(row, numbers[index] ?? 0, kind, text))
        .filter(({ what }, place) => what !== 'sum' || place === 0)
    })
  }

  /** A day may stand alone, above all that has happened on it. What has a name was forgotten, or isn't paid yet. */
  private withoutAmount(row: string[]): Payment[] {
    const datetime = this.momentOf(this.columns.cell(row, 'time') + (this.lostZeros.has(row) ? '0' : ''))
    if (!datetime) return []
    this.day = datetime.slice(0, 10)
    const payment = this.payment((column) => this.columns.cell(row, column), null, datetime, 0)
    // What was spent and got on that day may stand beside it.
    const hasName = row.some((cell) => cell !== this.columns.cell(row, 'time') && withoutNotes(cell))
    return payment.bill.remark && hasName && !this.isTotal(row) ? [{ ...payment, what: 'cut' }] : []
  }

  /** One, or one for each kind that has a column of its own. */
  private amountsOf(row: string[]): { kind: Kind | null; text: string }[] {
    if (this.columns.isOwnMoney)
      return [{ kind: null, text: this.columns.cell(row, 'expense') || this.columns.cell(row, 'amount') }]
    if (this.columns.hasSides)
      return kinds
        .map(([kind]) => ({ kind, text: this.columns.cell(row, kind) }))
        .filter(({ text }) => text && moneyOf(text)?.cents !== 0)
    // Some write behind it what has come back.
    const text = this.columns.cell(row, 'amount').replace(/(?<=\d)[(（](?!存入|支出).*/, '')
    const named = this.columns.cell(row, 'kind')
    if (this.columns.isOfShop && /^(消费|退[款货])$/.test(named))
      return [{ kind: named === '消费' ? 'income' : 'expense', text: text.replace('-', '') }]
    if (this.namesKinds && this.isSent(row)) return [{ kind: 'expense', text }]
    if (this.namesKinds)
      return [
        { kind: this.isRepaid(named) ? null : this.kindOf(named, this.columns.cell(row, 'party')), text },
      ]
    return text ? [{ kind: this.kindBySign(row, moneyOf(text)), text }] : []
  }

  /** Beside "消费" and "缴费" also "公益捐款" was spent. */
  private kindOf(text: string, party: string): Kind | null {
    if (this.columns.listsClaims && text === '报销') return 'expense'
    const isOther = !this.namesWays || !text || neither.test(text) || ownMoney.test(text)
    return kindNamed(text) ?? (isOther ? null : this.tellsIncome(`${text} ${party}`) ? 'income' : 'expense')
  }

  /** "转账" to somebody, most likely by whoever lists it. */
  private isSent(row: string[]): boolean {
    const whom = this.columns.cell(row, 'party') || this.columns.cell(row, 'goods')
    return (
      this.namesWays && this.columns.cell(row, 'kind') === '转账' && tells(whom) && !/银行|本人/.test(whom)
    )
  }

  /** Beside what was lent, "收款" is what came back of it. */
  private isRepaid(kind: string): boolean {
    return this.listsDebts && kind === '收款'
  }

  /** Some write a minus before all that was spent. */
  private hasMinus(kind: Kind): boolean {
    const isTold = this.namesKinds || this.columns.hasSides
    return isTold ? this.minus[kind] > 0 : kind === 'expense' && this.spendsByMinus
  }

  private kindBySign(row: string[], money: Money | null): Kind {
    const told = this.kindsByBalance.get(row)
    if (told) return told
    const sign = money?.sign ?? 0
    if (this.spendsByMinus && (sign !== 0 || !this.hasAllSigns)) return sign < 0 ? 'expense' : 'income'
    if (this.isOfCard) return 'expense'
    const words = this.withoutState(row)
    const tellsIncome =
      this.holdsIncomes || (this.holdsExpenses ? isRefund.test(words) : this.tellsIncome(words))
    return sign > 0 || (sign === 0 && tellsIncome) ? 'income' : 'expense'
  }

  /** A credit card asks for interest. */
  private tellsIncome(text: string): boolean {
    return this.isOfCreditCard
      ? /返现|刷卡金|减免/.test(text) || isIncome.test(text.replace(/利息/g, ''))
      : isIncome.test(text)
  }

  /** "退款中" tells what becomes of an order, not that it is an income. */
  private withoutState(row: string[]): string {
    const states = [this.columns.cell(row, 'state'), this.columns.cell(row, 'afterSale')]
    return row.filter((cell) => !states.includes(cell)).join(' ')
  }

  private paymentsOf(row: string[], number: number, kind: Kind | null, text: string): Payment[] {
    const cell = (column: Column) => this.columns.cell(row, column)
    const [time, clock] = [cell('time') || cell('bookedTime'), cell('clock')]
    // Other lines stand below the list.
    if (!time && !text) return []
    // Of incomes and expenses each may have one.
    const isTotal = this.isTotal(row) || (this.isBelowTotal && !time && row.filter(Boolean).length <= 2)
    this.isBelowTotal = isTotal
    const day = (!isTotal && time && `${time}${this.lostZeros.has(row) ? '0' : ''}`) || this.day
    const datetime = this.momentOf(day, clock === time ? '' : clock)
    const money = moneyOf(text)
    if (datetime) this.day = datetime.slice(0, 10)
    // What nobody has paid has no day.
    if (!datetime && money && neverPaid.test(cell('state')))
      return [this.payment(cell, kind, '', money.cents)]
    if (!datetime || !money) {
      if (kind && !isTotal) this.problems.push({ row: number, what: datetime ? '金额' : '日期' })
      return []
    }

    const payment = this.payment(cell, kind, datetime, money.cents)
    const isBySign = this.hasAllSigns && !this.namesKinds && !this.columns.hasSides
    const isBack = kind && money.cents > 0 && !isBySign && money.sign < 0 !== this.hasMinus(kind)
    if (isBySign && !this.isMostlyPlain && money.sign === 0) payment.bill.doubt = '收支不明'
    if (isTotal) return [{ ...payment, what: 'sum' }]
    if (kind === 'income' && this.takings && namesNothing(payment.bill.remark))
      payment.bill.remark = this.takings
    const mark = cell('currency') || money.mark || this.currency || (this.isPaymentApp ? 'CNY' : '')
    if (payment.what !== 'unpaid' && isForeign(mark, this.importer.currency))
      return [{ ...payment, what: 'foreign' }]
    if (payment.what !== 'bill') return [payment]
    if (money.cents === 0 && !this.columns.isOwnFile) return [{ ...payment, what: 'nothing' }]
    if (isBack) return [this.checkedGain(moneyBack(payment, money.cents))]
    // Payment apps list it once more.
    const back = this.isPaymentApp ? /退款金额[:：¥￥]*([\d.]+)/ : /退款?[^\d,，]{0,6}([\d.]+)/
    const noted = /已退款([\d.]+)/.exec(cell('amount')) ?? back.exec(cell('state'))
    // Some write no more than that an office has paid it.
    const isClaimPaid = this.columns.listsClaims && /^(已报销|是|√|1|yes|true)$/i.test(cell('refunded'))
    const refunded = isClaimPaid ? money : moneyOf(cell('refunded') || (noted?.[1] ?? ''))
    return refunded && refunded.cents > 0
      ? [payment, { ...moneyBack(payment, refunded.cents), isNoted: true }]
      : [this.checkedGain(payment)]
  }

  /** What comes to a credit card from nobody who was paid by it may be what its owner has paid back. */
  private checkedGain(payment: Payment): Payment {
    const { bill, goods } = payment
    const isTold = [isIncome, gift].some((form) => form.test([goods, ...bill.words].join(' ')))
    const isKnown =
      isTold || this.spentFor.has(beginningOf(goods)) || withoutCarrier(goods) !== goods || knowsThing(goods)
    if (!this.isOfCreditCard || bill.flow_type !== 'income' || isKnown) return payment
    return { ...payment, bill: { ...bill, doubt: '收支不明' } }
  }

  /** Spreadsheets take "11.10" for a number, and show "11.1" between "11.9" and "11.11". */
  private *rowsWithLostZero(rows: string[][]): Generator<string[]> {
    let last = ''
    for (const row of rows) {
      const time = this.columns.cell(row, 'time')
      const told = this.momentOf(time)?.slice(0, 10)
      if (!told) continue
      const whole = /^\d{1,2}\.[123]$/.test(time) && this.momentOf(`${time}0`)?.slice(0, 10)
      const isLost = whole && told < last && told.slice(0, 7) === last.slice(0, 7) && whole >= last
      if (isLost) yield row
      last = isLost ? whole : told
    }
  }

  /** What each of the two has paid in all may stand beside no more than their name. */
  private sumsBelow(rows: string[][]): string[][] {
    const centsOf = (row: string[]) => moneyOf(this.columns.cell(row, 'amount'))?.cents ?? 0
    const goodsOrNote = (row: string[]) => this.columns.cell(row, 'goods') || this.columns.cell(row, 'remark')
    const end = rows.findLastIndex((row) => this.columns.cell(row, 'time')) + 1
    const unnamed = rows
      .slice(end)
      .slice(-mostPeople)
      .filter((row) => this.columns.has('goods') && !goodsOrNote(row))
    return unnamed.filter((row) => {
      const names = row.filter((cell) => cell && !moneyOf(cell))
      const own = rows.slice(0, end).filter((other) => names.every((name) => other.includes(name)))
      return own.length > 0 && own.reduce((sum, other) => sum + centsOf(other), 0) === centsOf(row)
    })
  }

  /** Also "本月工资" or "剩余" below the list, with nothing but an amount, or "汇总收入金额：98.00". */
  private isTotal(row: string[]): boolean {
    if (this.sumsOfPeople.has(row)) return true
    const time = this.columns.cell(row, 'time')
    const isLabel =
      /^(#|\p{L}+[:：])/u.test(time) ||
      (/(^|\p{L})[\p{L}Σ]$/u.test(time) && row.filter((cell) => cell && !currencyIn(cell)).length === 2)
    const isNote = isLabel && !toldIn(time, this.around).day
    const isSummed = row.some((cell) => isSum.test(cell))
    return this.momentOf(time) ? isSummed && !this.columns.isOwnFile : isSummed || isNote
  }

  /** "2026-12-05 09:07:30". The day may have its time of day in another cell, which may tell both. */
  private momentOf(day: string, clock = ''): string | null {
    const read = (text: string) =>
      toldIn(
        spelledOut(text)
          // "2026-12-05-09.07.30.000000" of a mainframe, and "0605" of a credit card.
          .replace(/^(\d{4}-\d{2}-\d{2})-(\d{2})\.(\d{2})\.(\d{2})(\.\d+)?$/, '$1 $2:$3:$4')
          .replace(/^(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])$/, '$1/$2')
          .replace(/(?<=^|\d{8}\s?)(\d{1,2})(\d{2})(\d{2})$/, ' $1:$2:$3')
          .replace(/^(\d{1,2})[.-](\d{1,2})$/, '$1/$2')
          .replace(/^(\d{1,2})号?$/, '$1日')
          .replace(/(早上|上午|中午|下午|傍晚|晚上)$/, ''),
        this.around,
      )
    // "0812"
    const other = read(clock.replace(/^(\d{2})(\d{2})$/, '$1:$2'))
    // "260105" of a credit card.
    const told = other.day ? other : read(day.replace(/^(2[1-9])(\d{2})(\d{2})$/, '20$1-$2-$3'))
    // "昨天" tells nothing in a file that may be old.
    const hasDate = /\d/.test(`${day} ${clock}`.replace(/\d{1,2}[:：][\d:：]+/g, ''))
    if (!hasDate || !told.day || told.rest || other.rest) return null
    // A spreadsheet's days begin at midnight.
    const time = [told.time, other.time].find((time) => time && time !== midnight)
    return `${told.day} ${time ?? midnight}`
  }

  private payment(
    cell: (column: Column) => string,
    kind: Kind | null,
    datetime: string,
    amount: number,
  ): Payment {
    const { isPaymentApp } = this
    const { isOwnFile } = this.columns
    const ownGoods = `${kind ?? 'expense'}Goods` as const
    const allGoods = cell(this.columns.has(ownGoods) ? ownGoods : 'goods')
    const withoutSum = (text: string) => {
      const told = moneyAtEnd(text)
      const isAlone = told?.money.cents === amount && /[^了过共花]$/.test(told.before)
      return told && isAlone ? told.before : text
    }
    const goods = withoutSum(allGoods.replace(written, ''))
    const note = withoutSum(cell('remark').slice(0, longestWords).replace(fee, ''))
    const holder = holderIn(cell)
    const summary = cell('summary') || this.purpose
    const party = cell('party') || holder
    const bothEnds = [cell('from'), cell('to')].filter(Boolean).join('-')
    // Where it went tells more than half of that.
    const journey = bothEnds.length > longestName ? cell('to') || bothEnds : bothEnds
    // "代发工资" of a bank, but not "网联协议支付".
    const happened = !isPaymentApp && !kindNamed(cell('way')) && knowsThing(cell('way')) ? cell('way') : ''
    const texts = [...goodsAndNote(goods, note), journey, cell('party'), holder, summary, happened]
      .filter((text) => text && text !== '合计')
      .map(withoutCarrier)
    const told = mostTellingFirst(texts)
    const what = this.whatItIs(cell, kind, told)
    const [subcategory, ownCategory] = isOwnFile ? ['', cell('category')] : categoriesIn(cell)
    // "类型" may tell what was paid for.
    const category = ownCategory || (this.namesKinds ? presentIn(cell('kind')) : cell('kind'))
    const categories = [subcategory, category, this.columns.isPayslip && '工资'].flatMap((name) => name || [])
    const isBank = this.columns.has('holder') || (happened !== '' && !this.namesKinds)
    const why = withoutCarrier(goods || note)
    const whoAndWhy = `${holder} ${why}`
    const isSent =
      /转[账帐入出存支]|汇/.test(`${summary} ${cell('way')}`) && isPerson(holder) && tellsWhy(why)
    const areBoth = (isSent || this.columns.namesPeople) && holder !== '' && why !== '' && fits(whoAndWhy)
    const nameBeside = (party: string) =>
      nameOf({
        writer: isPaymentApp ? 'app' : isBank ? 'bank' : 'book',
        isIncome: kind === 'income',
        texts: textsIn({
          party,
          holder,
          [written.test(allGoods) ? 'message' : 'goods']: areBoth ? whoAndWhy : goods,
          remark: note,
          summary,
          journey,
          way: isKind.test(cell('way')) ? '' : cell('way'),
          subcategory,
          category,
        }),
      })
    const nameAlone = this.hasOneParty ? nameBeside('') : ''
    const name = tells(nameAlone) ? nameAlone : nameBeside(cell('party'))
    // A cash machine's place doesn't tell what has happened there.
    const moved =
      (isPaymentApp && !namesNothing(cell('way')) && cell('way')) ||
      [...told, cell('way'), cell('category')].find(
        (text) => ownMoney.test(text) || cardPayment.test(text),
      ) ||
      (this.isLoaded(cell) && cell('way'))
    const called =
      (what === 'moved' && (shortened(moved || '') || name || cell('kind'))) ||
      // Its purchase was called so.
      (what === 'refund' && tells(goods) && shortened(goods)) ||
      name ||
      // "理财分红" tells more than a category.
      (ownCategory || kindNamed(cell('kind')) || namesKind(cell('kind')) ? '' : shortened(cell('kind')))
    const isMoneyBack =
      what === 'refund' ||
      /^(退[款货]|refund)$/i.test(cell('kind')) ||
      this.columns.listsRefunds ||
      (kind === 'income' && !ownCategory && isRefund.test(`${goods} ${cell('summary')}`))
    return {
      what,
      kind,
      bill: {
        flow_type: kind ?? (what === 'refund' ? 'income' : 'expense'),
        amount,
        datetime,
        categories: isMoneyBack ? ['退款'] : categories.filter(tellsCategory),
        remark: isOwnFile ? (told[0] ?? '').slice(0, longestRemark) : called,
        party: party.slice(0, longestRemark),
        words: [
          told.slice(0, 1),
          told,
          [cell('way'), cell('summary'), ...categories, journey && '出行', this.columns.thing],
        ].map((texts) => texts.join(' ').slice(0, longestWords)),
        ownership: isOwnFile ? ownershipOf(cell, this.importer) : null,
        doubt: this.doubtOf(cell),
        refundOf: null,
      },
      goods,
      party,
      order: cell('order'),
      shopOrder: cell('shopOrder'),
    }
  }

  private doubtOf(cell: (column: Column) => string): string {
    if (this.isGuessed) return '不一定是账单'
    const state = cell('state')
    if (this.tellsStates && state && !isCarriedOut.test(state)) return state.slice(0, longestName)
    const isSigned = moneyOf(cell('amount'))?.sign !== 0 || this.kindsByBalance.size > 0
    const isUnsure =
      (cell('kind') === '报销' && !this.columns.listsClaims) ||
      (this.namesWays && !isSigned && !this.columns.namesPayees && cell('kind') === '转账')
    return isUnsure ? '收支不明' : ''
  }

  /** What comes onto a canteen's card. */
  private isLoaded(cell: (column: Column) => string): boolean {
    const loaded = this.columns.isOfLoadedCard ? /充值|圈存|转账/ : /^(充值|圈存)$/
    return !this.isPaymentApp && loaded.test(cell('way'))
  }

  private whatItIs(cell: (column: Column) => string, kind: Kind | null, told: string[]): Payment['what'] {
    const state = cell('state')
    if (state === paidByOthers) return 'others'
    if (this.columns.listsRefunds) return state && !hasComeBack.test(state) ? 'unpaid' : 'bill'
    // Some list what has come back once more.
    const isOrderBack =
      !(this.isPaymentApp || this.hasRefunds) &&
      (kind !== 'income' || this.columns.namesCustomers) &&
      // Beside a column for what has come back it may be a part.
      [state, cell('refunded') ? '' : cell('afterSale')].some((text) => wholeBack.test(text))
    const isBack = cell('amount').includes('全额退款') || isOrderBack
    if (neverPaid.test(state) || isBack) return 'unpaid'
    // Its purchase may be listed as undone.
    if (kind === 'income' && /^(消费)?撤销$/.test(cell('kind') || cell('way'))) return 'refund'
    const tellsRefund = isRefund.test([cell('category'), cell('way'), cell('goods'), state].join(' '))
    if (this.isPaymentApp && tellsRefund && kind !== 'expense') return 'refund'
    // A bank counts whatever comes and goes.
    const hasBalance = this.columns.has('balance')
    const isBank =
      !this.namesKinds ||
      this.columns.hasSides ||
      hasBalance ||
      this.columns.has('holder') ||
      this.isOfCreditCard
    const words = [...told, cell('summary'), cell('way'), cell('kind')].join(' ')
    const isPaidBack = !this.spendsByMinus && moneyOf(cell('amount'))?.sign === -1
    const isCardPaid =
      cardPayment.test(words) &&
      (isPaidBack ||
        // A bank says so of a card only: what others pay back has their name.
        (kind === 'income' && this.columns.has('currency') && cell('summary') === '还款') ||
        (this.isOfCreditCard && kind === 'income'))
    const [first = ''] = withoutCarrier(cell('goods')).split(/\s/)
    const whom = holderIn(cell) || cell('party') || first
    const isOwner = isSentByOwner(this.owner, whom, words)
    const isCash = !holderIn(cell) && cashAlone.test(cell('goods') || cell('summary') || cell('remark'))
    const isToppedUp = hasBalance && kind === 'income' && toppedUp.test(`${words} ${cell('kind')}`)
    const isInvested = hasBalance && /^(理财|基金|国债|黄金)$/.test(cell('summary'))
    const isMoved =
      [isCardPaid, isOwner, isCash, isToppedUp, isInvested].some(Boolean) ||
      // "美团月付" and "还款"
      [words, `${whom} ${cell('goods')}`].some((text) => ownMoney.test(text))
    const type = cell('way') || (this.namesKinds ? '' : cell('kind'))
    const isMovedByType =
      // What was bought on credit is listed too.
      (kind !== 'income' && (ownMoney.test(type) || (type === '还款' && !/[房车]贷|按揭/.test(words)))) ||
      (kind !== 'income' && type === '理财' && ownMoney.test(words)) ||
      (!this.columns.isOwnFile && movedKind.test(cell('subcategory') || cell('category'))) ||
      /^(借款|放款|(自动|单次|定时)转入)$/.test(type) ||
      ((this.isPaymentApp || type.endsWith('充值')) &&
        walletMoved.test(words) &&
        (kind !== 'income' || !words.includes('提现')))
    const isOwed = this.isPaymentApp && cardPayment.test(cell('goods')) && ownMoney.test(cell('goods'))
    const isTransfer = !/^(|0|false|no|否)$/i.test(cell('transfer')) || (cell('movedFrom') && cell('movedTo'))
    if (
      this.columns.isOwnMoney ||
      isTransfer ||
      isOwed ||
      this.isLoaded(cell) ||
      isMovedByType ||
      (isBank && isMoved)
    )
      return 'moved'
    if (kind) return 'bill'
    const isOwnMoney = cell('kind')
      ? neither.test(cell('kind')) || this.isRepaid(cell('kind'))
      : this.isPaymentApp
    return isOwnMoney ? 'moved' : 'unknown'
  }
}

/** "水费" of "2026年水费缴费记录.xls" */
const thingIn = (title: string) =>
  (title.replace(/\d+[年月日]?/g, ' ').match(/\p{Script=Han}+/gu) ?? [])
    .map((word) =>
      word.replace(/(缴费|支付|消费|交易|充值)?(记录|明细|账单|清单|流水|统计|导出|登记|表|日期|时间)+$/, ''),
    )
    .find(knowsThing) ?? ''

/** The year may stand only in the name of a file, or the day on which it was written. */
function aroundOf(title: string, { today, fileName }: Importer): Around {
  if (/20\d{2}/.test(title)) return toldByTitle(title, today)
  const days = [...fileName.matchAll(/(?<!\d)20\d{2}\D?\d{2}\D?\d{2}(?!\d)/g)]
  const day = toldIn(days.at(-1)?.[0] ?? '', { today }).day
  const name = fileName.replace(/\d{5,}/g, '').replace(/(?<!\d)2\d年/, '20$&')
  return day ? toldByTitle(title, day < today ? day : today) : toldByTitle(`${title} ${name}`, today)
}

/** The month that a title names, or the days: those of a credit card may go on into the next year. */
function toldByTitle(title: string, today: string): Around {
  const days = [...title.matchAll(/20\d{2}\D\d{1,2}\D\d{1,2}/g)]
    .flatMap(([day]) => toldIn(day, { today }).day || [])
    .sort()
  const [first = '', last = ''] = [days[0], days.at(-1)]
  if (first.slice(0, 4) !== last.slice(0, 4) || /(账单|还款)日/.test(title)) return { today: last || today }
  const year = /20\d{2}/.exec(title)?.[0]
  const month = (/20\d{2}年(\d{1,2})月/.exec(title) ?? /(?<!\d)(\d{1,2})月/.exec(title))?.[1]
  return { today, ...(year && { year: Number(year) }), ...(month && { month: Number(month) }) }
}

/** Without a column for the second one, "餐饮-午餐" may name both. */
function categoriesIn(cell: (column: Column) => string): [string, string] {
  const [category = '', ...others] = cell('category')
    .slice(0, longestName * 4)
    .split(/\s*[-–—/>＞:：·|]\s*/)
  return [cell('subcategory') || (others.at(-1) ?? ''), category]
}

/** "买药" beside a name tells more than "转账" does. */
const tellsWhy = (text: string) => tells(text) || (knowsThing(text) && !(text in categoryWords))

/** The account may stand before the name, as in "6228****1111/王建军", or behind it. */
const holderIn = (cell: (column: Column) => string) =>
  cell('holder')
    .replace(/^[\d*]*\/|\/[\d*]*$/g, '')
    .replace(/(?<=\p{L})\s*[\d*]{6,40}(\s.*)?$/u, '')

/** What is left after each payment tells which way it went, whatever words and signs stand beside it. */
function kindsByBalance(rows: string[][], columns: Columns): Map<string[], Kind> {
  const listed = rows.flatMap((row) => {
    const [money, left] = [moneyOf(columns.cell(row, 'amount')), moneyOf(columns.cell(row, 'balance'))]
    return money && left ? { row, cents: money.cents, left: left.cents * (left.sign || 1) } : []
  })
  // The newest may stand above.
  const [one = [], other = []] = [-1, 1].map((step) =>
    listed.flatMap(({ row, cents, left }, index): [string[], Kind][] => {
      const change = left - (listed[index + step]?.left ?? left)
      return change !== 0 && Math.abs(change) === cents ? [[row, change > 0 ? 'income' : 'expense']] : []
    }),
  )
  const most = one.length > other.length ? one : other
  return new Map(most.length > listed.length / 2 ? most : [])
}

/** Whether a column tells incomes from expenses. A bank has the way of each payment there, and signs before its amounts. */
function namesKinds(named: string[], isSigned: boolean, isBank: boolean): boolean {
  const known = named.filter((text) => kindIn(kinds, text))
  if (known.some((text) => !unsureKind.test(text))) return true
  if (!isSigned && (known.length > 0 || (named.length > 0 && named.every(kindNamed)))) return true
  return !(isSigned && isBank) && named.length > 0 && named.every((text) => neither.test(text))
}

const kindIn = (all: [Kind, RegExp][], text: string) => all.find(([, name]) => name.test(text))?.[0] ?? null
/** "收礼" tells what it was, too. */
const presentIn = (kind: string) => (kindIn(given, kind) && kind.includes('礼') ? '礼金' : '')
const kindNamed = (text: string) => kindIn(kinds, text) ?? kindIn(given, text)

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
    account: cell('account').slice(0, longestAccount),
    isOwnAccount: accountSide !== '' && idOf(accountSide) === userId,
  }
}
