import { surnames } from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'
import { withoutCarrier } from '../carriers'
import { type Sent, whoseIs } from '../keptByThem'
import { loanNamed } from '../loans'
import { currencyOfTitle, type Money, moneyOf, sumIn } from '../money'
import { tells } from '../names'
import { isBranchAlone } from '../naming/withoutBranch'
import { fullName, isName, namedAbove, namesIn, ownerIn } from '../owner'
import { isIncome, isRefund, neverPaid, ownMoney, withoutWhen } from '../payments'
import { isCollected, isGiven } from './collected'
import { type Columns, currencyIn } from './columns'
import { backIn, type Importer, isComingBack, type Kind, notedBack, withoutLater } from './filePayment'
import type { Column } from './heads'
import { isPayer, isTransferKind, kindNamed, kinds, namesKinds, neither, unsureKind } from './kinds'
import { kindsByBalance } from './kindsByBalance'
import { ListDays } from './ListDays'
import { ListSigns } from './ListSigns'
import { ListSums } from './ListSums'
import { ListTopic, longestWords } from './ListTopic'
import { areBothAmong, isToSomebody, othersAmong } from './payers'
import { areShared } from './places'
import type { Table } from './tables'
import { chainIn } from './titles'
import { trades, wasSold } from './trades'

const shortPlace = /^(\p{Script=Han}{2,3}市?)?$/u

/** Beside it stands most likely whoever has the account. */
const isOfOwner = (row: string[]) =>
  /(信用卡|贷款)\S{0,2}(还款|归还)|定期(开户|销户|存款)|结息|代发/.test(row.join(' '))

/** Who gets a wage from whoever lists it. */
const isHelper = /阿姨|保姆|月嫂|护工|育儿嫂|钟点工|家政|师傅/
const paysStaff = /(员工|店员|伙计|工人|学徒)\S{0,4}(工资|薪)|给\S{1,6}发\S{0,2}(工资|薪|奖金)/
/** "刘嫂11月工资" and "张姐工资": nobody calls their own family so. */
const isWageOfHelper = new RegExp(
  `[${surnames}][嫂姐姨婶]的?\\s?(\\S{1,3}月份?的?)?\\s?(工资|工钱|薪|奖金|过节费)`,
)

/** "微信昵称：[小雨☂]" */
const nickname = /昵称[:：]\s?[[【]?([^\s\]】,，]{1,30})/

const clauseEnd = /[\s，,。!！;；]+/

/** "不合适 已退款" beside what somebody has bought. */
const isUndone = (note: string) =>
  note
    .slice(0, longestWords)
    .split(clauseEnd)
    .some((clause) => notedBack.test(clause))

/** As people write beside what they haven't paid or bought yet: "还没给", "没定" and "到时候再买". */
const stillOwed =
  /^((还|都|一直|暂时?|先)*[没未]有?([付给交结转买定订找选约请]|下单)[清到好]?[钱款账]?|待(付款?|[买购定订]))$/
/** Of "不够再买" and "用完再买" the first one is there already. */
const isPlanned =
  /^(想[买换]|(准备|打算|计划|预[计算估]|估计)(再?[买换定订付花])?的?|(?!\S*([不没]够|好[用吃喝看穿]|[用吃喝]完|[坏没]了))\S{0,4}再[买说定])$/

/** In a column of their own, as people list what they have sold among what they have bought. */
const trade = /^([买卖][入出]?|购入)$/

/** "公司报销", "用奖金买的" and "去领奖金" beside what somebody has bought tell no income, but "报销到账" does. */
const isOfPurchase = /报销(?!款|\S{0,2}[到入]账|[下回]来)|^[用去]|[买付]的$/

/** Without clauses that end in a sum of their own, and what leads to them: "补贴后，旧的卖了60". */
function withoutOthers(note: string, cents: number): string {
  const clauses = note.slice(0, longestWords).split(/[\s，,。；;]+/)
  const isOther = (clause: string) => {
    const sum = /[^\d\s.]了(\d[\d.]*)元?$/.exec(clause)?.[1]
    return sum !== undefined && moneyOf(sum)?.cents !== cents
  }
  return clauses.some(isOther) ? clauses.filter((clause) => !isOther(clause)).join(' ') : note
}

/** "课时费" and "红包" are no things that somebody buys. */
const isMoney = /[费钱包金款]$/
const isSold = /^(转手)?卖|闲鱼|转转/

/** "转给她了" and "已还" */
const wasPaidBack = /(?<![没未待要])[转还](钱|给|了)*[他她]|^(已经?|都|后来)[转还][给清]?了?/

/** A payment, whatever has become of the goods. Of "处理中" nobody knows; instead of "已改签" another ticket may count. */
export const isCarriedOut =
  /成功|完成|[收发退]货|退款|^部分退|评价|(扣[款费]|[配派]送|运输)中|^[付结交缴还]清了?$|^(已(?!改签|变更到站|[^\s，,；;]{0,8}[定订]金).+|.*已(?!\S{0,8}[定订]金)(\S{0,2}[收付领].+|到账)|(微信|支付宝|现金|转账)已[付收转]|等?待.+|(收到|到账)了?|[收付给交]了|正常(结清|还款)?|是|免费|改签票)$/

/** A shop may be called "网银在线-京东商城", and "网银在线" where it pays back. */
export const beginningOf = (name: string) => name.slice(0, 4)

/** Beside who has paid for each thing: what one of the two gives the other stays with them. */
const betweenBoth =
  /^([他她我][转还给]了?[他她我]?|[转还]了?给?[他她我](?=$|\s|\d|一半|[钱那]|..?费|房租)|(AA制?)?转[账帐]$|AA制?结算|补差[价额]|(本[周月])?(结清|清[账帐]|平[账帐])了?$)/

/** Whom a payment went to, or came from. */
export function whomIn(cell: (column: Column) => string): string {
  const [first = ''] = withoutCarrier(cell('goods')).split(/\s/)
  return cell('holder') || cell('party') || first
}

function isOfPaymentApp(columns: Columns, rows: string[][]): boolean {
  const signed = rows.filter((row) => /^[-−+]/.test(columns.cell(row, 'amount')))
  return (
    columns.isPaymentApp ||
    rows.some((row) => columns.cell(row, 'kind') === '不计收支') ||
    (columns.listsOrders && signed.length > rows.length / 4)
  )
}

const isOfCreditCard = (columns: Columns, name: string, rows: string[][]) =>
  /信用卡(?!还款(?!日))|贷记卡|账单日(?!期)|还款日|拿去花|花呗|白条|[月信分]付账单/.test(name) ||
  (columns.hasBookedDays &&
    !columns.has('balance') &&
    rows.some((row) => /(?<![贷款卡])还款/.test(row.join(' '))))

/** Beside "收入" and "支出", "收款" and "借" are neither. */
function listsDebts({ columns, sheetTitle, rows, rowsAlike = [] }: Table): boolean {
  const isNamed = (kind: RegExp, some: string[][]) => some.some((row) => kind.test(columns.cell(row, 'kind')))
  return (
    columns.listsDebts ||
    /收款还款|借[贷还]|债务/.test(sheetTitle) ||
    isNamed(/^借[入出]$/, rows) ||
    [/^(日常)?收入?$/, /^(日常)?支出?$/].every((kind) => isNamed(kind, [...rows, ...rowsAlike]))
  )
}

/** Of a payment app that names kinds: own money has none of them. */
const sortsOwnMoney = ({ columns, sheetTitle, rows }: Table) =>
  /中性交易|不计入?收支/.test(sheetTitle) ||
  rows.some((row) => {
    const kind = columns.cell(row, 'kind')
    return !kindNamed(kind) && ownMoney.test(row.filter((cell) => cell !== kind).join(' '))
  })

/** What the whole list tells of its rows. */
export class BillList {
  readonly columns: Columns
  readonly isGuessed: boolean
  readonly days: ListDays
  private readonly sums: ListSums
  readonly topic: ListTopic
  readonly signs: ListSigns
  /** Also where somebody has shortened its list. */
  readonly isPaymentApp: boolean
  /** It has only what people write in lists of their own. */
  readonly isByHand: boolean
  readonly isOfCreditCard: boolean
  readonly currency: string
  /** Whose account a bank lists, and how that counts. */
  readonly owner: string
  /** What a payment app calls whoever has exported it. */
  private readonly nickname: string
  /** Which of the two that is, or whose wallet it lists. */
  readonly whose: Sent['whose']
  /** Where nothing says so, most likely whoever's credit card is paid from it. */
  readonly likelyOwners: Set<string>
  /** A shop lists its own name beside all that it has sold. */
  readonly hasOneParty: boolean
  /** Whose branches it lists, where only the title tells. */
  private readonly chain: string
  /** Each was paid in one of them. */
  private readonly listsCities: boolean
  /** Others write words of their own there. */
  readonly tellsStates: boolean
  /** What the state of an income tells. */
  private readonly hasCome: RegExp
  /** A column says of some which kind they are. */
  readonly namesKinds: boolean
  /** It tells only how each was paid. */
  readonly namesWays: boolean
  /** Some write nothing beside what they have spent. */
  private readonly namesOnlyIncomes: boolean
  private readonly listsDebts: boolean
  /** A payment app that tells own money from what was spent and got. */
  readonly sortsOwnMoney: boolean
  readonly kindsByBalance: Map<string[], Kind>
  /** "保姆工资" lists what somebody pays, and not what they get. */
  private readonly paysHelper: boolean
  /** Of each kind, how many more amounts have a minus than have none. */
  private readonly minus = { income: 0, expense: 0 }
  private readonly trades: number
  /** Who has paid for some of it, where a column tells that. */
  private readonly payers: string[]
  /** Those who aren't one of the two. */
  private readonly otherPayers: Set<string>
  /** How the names of purchases begin. */
  readonly spentFor: Set<string>

  constructor(
    table: Table,
    readonly importer: Importer,
  ) {
    const { title, sheetTitle, rows, rowsAlike = [], isGuessed = false } = table
    this.payers = [...new Set(rows.flatMap((row) => row[table.columns.payer] || []))]
    // The share of each is only a half of what the two have spent.
    const columns = areBothAmong(this.payers, importer.names) ? table.columns.withWhole(rows) : table.columns
    const cellsOf = (column: Column) => rows.map((row) => columns.cell(row, column)).filter(Boolean)
    this.columns = columns
    this.isGuessed = isGuessed
    this.days = new ListDays(columns, `${title} ${sheetTitle}`, rows, importer, rowsAlike)
    this.sums = new ListSums(columns, this.days, rows)
    const paid = rows.filter((row) => !this.isTotal(row))

    this.isPaymentApp = isOfPaymentApp(columns, rows)
    const ofOthers = ['category', 'kind', 'state', 'balance', 'order'] as const
    this.isByHand = !this.isPaymentApp && !ofOthers.some((column) => columns.has(column))

    const name = `${sheetTitle} ${importer.fileName}`
    this.paysHelper =
      columns.paysStaff ||
      (columns.isPayslip && isHelper.test(name)) ||
      (!columns.has('expense') && paysStaff.test(name))
    // Payment apps name one in their notices.
    this.isOfCreditCard = !this.isPaymentApp && isOfCreditCard(columns, name, rows)
    // Whatever a card has paid is about nothing.
    const isOwn = this.isByHand && !this.isOfCreditCard && !columns.hasBookedDays
    this.topic = new ListTopic(table, importer.fileName, this.days, isOwn)
    const told = /(?:币种|currency)[\s:：,]{0,3}(\p{L}{2,5})/iu.exec(sheetTitle)?.[1]
    this.currency = columns.currency || currencyIn(told) || (this.isOfCreditCard ? '' : currencyOfTitle(name))
    this.owner = this.ownerOf(table, paid)
    this.nickname = nickname.exec(sheetTitle)?.[1] ?? ''
    this.whose = whoseIs(this.owner || this.nickname, importer.names)
    const likely = this.owner ? [] : paid.filter(isOfOwner).map((row) => this.whomOf(row))
    this.likelyOwners = new Set(likely.filter(isName))

    const parties = paid.filter((row) => row.some(Boolean)).map((row) => columns.cell(row, 'party'))
    this.hasOneParty = !this.isPaymentApp && parties.length > 2 && new Set(parties).size === 1
    const shops = parties.filter(Boolean)
    const areBranches =
      /店|站|校区/.test(columns.heads[columns.places.party] ?? '') &&
      shops.filter(isBranchAlone).length > shops.length / 2
    this.chain = areBranches ? chainIn(`${title} ${importer.fileName}`.slice(0, longestWords)) : ''
    this.listsCities = columns.namesPlaces && parties.every((party) => shortPlace.test(party))
    const states = cellsOf('state')
    const known = states.filter((state) => isCarriedOut.test(state) || neverPaid.test(state))
    this.tellsStates = known.length > states.length / 2
    // Of a card whatever is booked is "已入账".
    this.hasCome = states.every((state) => /入账/.test(state)) ? /到账/ : /[到入]账/

    this.signs = new ListSigns(
      columns,
      [...paid, ...rowsAlike],
      this.isOfCreditCard,
      this.topic.holdsExpenses,
    )
    this.kindsByBalance = kindsByBalance(paid, columns)
    const named = cellsOf('kind')
    this.namesKinds = namesKinds(named, this.signs.areThere, columns.has('holder') || columns.namesPayees)
    this.namesWays =
      named.some((text) => unsureKind.test(text)) &&
      named.every((text) => unsureKind.test(text) || !kindNamed(text))
    this.namesOnlyIncomes = !this.isPaymentApp && named.every((text) => kindNamed(text) !== 'expense')
    this.listsDebts = listsDebts(table)
    this.sortsOwnMoney = this.isPaymentApp && this.namesKinds && sortsOwnMoney(table)

    this.trades = columns.heads.indexOf(trades)
    this.otherPayers = columns.hasOwnShare ? new Set() : othersAmong(this.payers, importer.names)
    this.countMinus(paid)
    const purchases = paid.filter((row) =>
      this.amountsOf(row).some(({ kind, text }) => kind === 'expense' && moneyOf(text)?.sign !== -1),
    )
    this.spentFor = new Set(purchases.map((row) => beginningOf(columns.cell(row, 'goods'))))
  }

  private countMinus(rows: string[][]): void {
    // Of a shop the amounts themselves depend on what was counted.
    for (const { kind, text } of rows.flatMap((row) => this.amountsOf(row))) {
      const money = moneyOf(text)
      if (kind && money?.cents) this.minus[kind] += money.sign < 0 ? 1 : -1
    }
  }

  /** Whom a bank names above or below its list, or in the name of the file. */
  private ownerOf({ columns, sheetTitle, rows }: Table, paid: string[][]): string {
    const head = `${sheetTitle} ${columns.ownerIn(rows)}`
    const others = paid.map((row) => this.whomOf(row))
    const isOfBank = columns.has('balance') || columns.has('holder')
    const ownerAmong = (names: string[]) =>
      isOfBank ? namedAbove(`${this.importer.fileName} ${head}`, names) : ''
    return (
      ownerAmong(others) ||
      ownerIn(head) ||
      ownerIn(this.sums.below.flat().join(' ')) ||
      ownerAmong(others.flatMap(namesIn).filter((name) => fullName.test(name)))
    )
  }

  private whomOf(row: string[]): string {
    return whomIn((column) => this.columns.cell(row, column))
  }

  /** One, or one for each kind that has a column of its own. */
  amountsOf(row: string[]): { kind: Kind | null; text: string }[] {
    if (this.topic.isOwnMoney)
      return [
        {
          kind: null,
          text:
            (['expense', 'income', 'amount'] as const)
              .map((column) => this.columns.cell(row, column))
              .find(Boolean) ?? '',
        },
      ]
    if (this.columns.hasSides)
      return kinds
        .map(([side]) => {
          const text = this.sumOf(row, this.columns.cell(row, side))
          if (side === 'income' && this.paysHelper) return { kind: 'expense' as const, text }
          return { kind: this.isBackAmongCosts(row, text) ? ('income' as const) : side, text }
        })
        .filter(({ text }) => text && moneyOf(text)?.cents !== 0)
    // Some write behind it what has come back.
    const text = this.sumOf(row, this.columns.cell(row, 'amount').replace(/(?<=\d)[(（](?!存入|支出).*/, ''))
    const named = this.columns.cell(row, 'kind')
    if (this.columns.isOfShop && /^(消费|收款|退[款货])$/.test(named))
      return [
        {
          kind: named.startsWith('退') ? 'expense' : 'income',
          text: this.hasMinus('expense') ? text : text.replace('-', ''),
        },
      ]
    const sent = this.namesKinds && this.kindOfTransfer(row)
    if (sent) return [{ kind: sent, text }]
    if (this.namesKinds) {
      const lent = this.kindOfLoan(row, moneyOf(text))
      const kind = (this.listsDebts && named === '借' ? null : this.kindOf(named, row)) ?? lent
      // "红包" beside "消费" and "提现", or "利息" where only expenses have a sign.
      const isSigned =
        (this.signs.areOnAll || this.signs.minusIsSpent) &&
        named !== '' &&
        !neither.test(named) &&
        !this.isRepaid(named) &&
        !ownMoney.test(named)
      // "吃" beside "赚" is what was spent.
      const isUntold =
        this.namesOnlyIncomes &&
        !neither.test(named) &&
        !this.isRepaid(named) &&
        this.days.isDay(this.columns.cell(row, 'time'))
      return [{ kind: kind ?? (isSigned || isUntold ? this.kindBySign(row, moneyOf(text)) : null), text }]
    }
    if (!text) return []
    const money = moneyOf(text)
    // Of a payment app: own money.
    const isNeither = this.isPaymentApp && this.signs.areMixed && money?.sign === 0
    return [{ kind: isNeither ? null : this.kindBySign(row, money), text }]
  }

  /** "京东退款" where a list has a column for nothing but what was spent. */
  private isBackAmongCosts(row: string[], sum: string): boolean {
    const { columns } = this
    return !columns.has('income') && isRefund.test(columns.cell(row, 'goods')) && moneyOf(sum)?.sign !== -1
  }

  /** Below the payments of a bank words and numbers tell other things. */
  private sumOf(row: string[], text: string): string {
    const time = this.columns.cell(row, 'time')
    return (time ? this.days.momentOf(time) : this.isByHand) ? sumIn(text) : text
  }

  /** Beside "消费" and "缴费" also "公益捐款" was spent. */
  private kindOf(text: string, row: string[]): Kind | null {
    if (this.columns.listsClaims && text === '报销') return 'expense'
    // What has "已到账" beside it has come.
    const hasCome = this.hasCome.test(this.columns.cell(row, 'state'))
    const words = [text, this.columns.cell(row, 'party'), hasCome && '到账'].join(' ')
    const isOther = !this.namesWays || !text || neither.test(text) || ownMoney.test(text)
    return kindNamed(text) ?? (isOther ? null : this.tellsIncome(words) ? 'income' : 'expense')
  }

  /** "应付款项" is what was borrowed, and what was paid back of it: its sign tells, or its category. */
  private kindOfLoan(row: string[], money: Money | null): Kind | null {
    const cells = (['kind', 'category', 'subcategory'] as const).map((column) =>
      this.columns.cell(row, column),
    )
    const lent = cells.map(loanNamed).find(Boolean)
    if (!lent) {
      const paysBack = cells[0] === '还款' && isToSomebody((column) => this.columns.cell(row, column))
      if (!this.listsDebts || !paysBack) return null
      return row.some(isCollected) ? 'income' : 'expense'
    }
    if (!cells.some((cell) => /^应[收付]/.test(cell))) return lent
    if (this.signs.minusIsSpent) return money?.sign === -1 ? 'expense' : 'income'
    return cells.some((cell) => /^还/.test(cell))
      ? 'expense'
      : cells.some((cell) => /^收/.test(cell))
        ? 'income'
        : lent
  }

  /** "转账" beside somebody, most likely by whoever lists it. */
  private kindOfTransfer(row: string[]): Kind | null {
    const whom =
      (['party', 'holder', 'goods'] as const).map((column) => this.columns.cell(row, column)).find(Boolean) ??
      ''
    const isTransfer = this.namesWays && isTransferKind.test(this.columns.cell(row, 'kind'))
    if (!isTransfer || !tells(whom) || /^[^(（]*银行|本人/.test(whom)) return null
    return isPayer.test(whom) ? 'income' : 'expense'
  }

  /** As a bank does, whatever comes and goes. */
  get countsAll(): boolean {
    const { columns } = this
    return (
      !this.namesKinds ||
      columns.hasSides ||
      columns.has('balance') ||
      columns.has('holder') ||
      columns.hasBookedDays ||
      this.isOfCreditCard
    )
  }

  /** Not before it has happened, whatever the day is here; people also book ahead. */
  get listsPaid(): boolean {
    const { columns } = this
    return this.isPaymentApp || columns.has('balance') || columns.hasBookedDays || columns.isOwnFile
  }

  /** Somebody's own, with a category or kind for each. */
  get isBook(): boolean {
    const { columns } = this
    const isOfOthers = this.isPaymentApp || columns.has('balance') || columns.has('holder')
    return !isOfOthers && (columns.has('category') || this.namesKinds)
  }

  /** How much of a purchase has come back may be noted beside it, as in lists of orders. */
  get notesRefunds(): boolean {
    const { columns } = this
    const isNoted = this.isByHand || this.isBook || columns.has('state')
    return isNoted && !this.isPaymentApp && !columns.isOwnFile
  }

  /** Beside what was lent, "收款" is what came back of it, and "借" no word of a bank. */
  isRepaid(kind: string): boolean {
    return this.listsDebts && /^(收款|借)$/.test(kind)
  }

  /** A payment app names them where friends have paid what they asked for. */
  isExporter(party: string): boolean {
    return party !== '' && party === this.nickname
  }

  /** "家家悦" instead of "海滨北路店" */
  shopNamed(party: string): string {
    if (this.isExporter(party)) return ''
    return this.chain && isBranchAlone(party) ? this.chain : party
  }

  /** "青岛市", or "保定" where the others are cities too, names no shop. */
  isCity(party: string): boolean {
    return (this.columns.namesPlaces && this.listsCities) || /^\p{Script=Han}{2,3}(?<!超)市$/u.test(party)
  }

  /** Some write a minus before all that was spent. */
  hasMinus(kind: Kind): boolean {
    const isTold = this.namesKinds || this.columns.hasSides
    return isTold ? this.minus[kind] > 0 : kind === 'expense' && this.signs.minusIsSpent
  }

  private kindBySign(row: string[], money: Money | null): Kind {
    const told = this.kindsByBalance.get(row)
    if (told) return told
    const sign = money?.sign ?? 0
    if (this.signs.minusIsSpent && (sign !== 0 || !this.signs.areMixed))
      return sign < 0 ? 'expense' : 'income'
    if (this.signs.areOfCard || this.columns.listsPaidBack) return 'expense'
    const traded = row[this.trades] || row.find((cell) => trade.test(cell))
    if (traded && sign === 0) return wasSold.test(traded) ? 'income' : 'expense'
    const wasReturned =
      this.notesRefunds && !this.topic.holdsIncomes && isUndone(this.columns.cell(row, 'remark'))
    if (wasReturned && sign === 0) return 'expense'
    const what = (['goods', 'party', 'category'] as const).map((column) => this.columns.cell(row, column))
    const isAside = (cell: string) =>
      (isOfPurchase.test(cell) && what.some(Boolean) && !what.includes(cell)) ||
      (this.notesRefunds && backIn(cell, money?.cents ?? 0) > 0 && !what.includes(cell))
    const beside = row.filter((cell) => !isAside(cell))
    // "旧的卖了60" beside a new one for 2039 tells of other money.
    const own = this.isByHand
      ? beside.map((cell) => (what.includes(cell) ? cell : withoutOthers(cell, money?.cents ?? 0)))
      : beside
    const words = withoutWhen(this.withoutState(own))
    const paysHelper = (/工资|工钱|薪/.test(words) && isHelper.test(words)) || isWageOfHelper.test(words)
    // "年终奖留的" beside it tells what it was paid with.
    const paysLoan = this.topic.paysForHome && /^提前还[款贷]/.test(this.columns.cell(row, 'goods'))
    if (sign === 0 && (paysHelper || paysLoan)) return 'expense'
    const tellsIncome =
      (this.topic.holdsIncomes && !this.wasBought(row)) ||
      (this.isByHand && (row.some(isCollected) || isGiven(this.columns.cell(row, 'goods')))) ||
      (this.topic.holdsNoIncomes
        ? isRefund.test(words) ||
          /^卖(?![场家萌])/.test(this.columns.cell(row, 'goods')) ||
          (/^[收退]/.test(this.columns.cell(row, 'goods')) && isIncome.test(words))
        : this.tellsIncome(words))
    // Among incomes "-500" has gone back to whoever had paid it.
    return sign > 0 || (sign === 0 ? tellsIncome : this.topic.holdsIncomes) ? 'income' : 'expense'
  }

  /**
   * Where only words tell whether money has come or gone: "奶奶给的钱" beside "奶粉" may be what paid for it, but beside a
   * "红包" it is the same money.
   */
  isUnsure(row: string[], kind: Kind | null): boolean {
    const isTold = this.namesKinds || this.columns.hasSides || this.topic.holdsIncomes || this.signs.areOfCard
    const [goods, amount] = [this.columns.cell(row, 'goods'), this.columns.cell(row, 'amount')]
    if (!this.isByHand || isTold || kind !== 'income' || moneyOf(amount)?.sign) return false
    const notes = row.filter((cell) => cell !== goods)
    const isThing = knowsThing(goods) && !isMoney.test(goods) && !isIncome.test(goods)
    return isThing && notes.some((note) => isIncome.test(note)) && !notes.some((note) => isSold.test(note))
  }

  /** "买烟" among wages and "进货" among sales, but not where it tells what they were for. */
  private wasBought(row: string[]): boolean {
    const { heads, places } = this.columns
    return (
      /^([买付]|[进补]货|(摊位|材料|包装|快递|手续|油)费|(原)?材料$|成本)/.test(
        this.columns.cell(row, 'goods'),
      ) && !/用|为/.test(heads[places.goods] ?? '')
    )
  }

  /** A credit card asks for interest. */
  private tellsIncome(text: string): boolean {
    return this.isOfCreditCard
      ? /返现|刷卡金|减免/.test(text) || isIncome.test(text.replace(/利息/g, ''))
      : isIncome.test(text)
  }

  /** "退款中" tells what becomes of an order, not that it is an income. */
  private withoutState(row: string[]): string {
    const states = (['state', 'afterSale', 'refunded'] as const).map((column) =>
      this.columns.cell(row, column),
    )
    return withoutLater(row.filter((cell) => !states.includes(cell)).join(' ')).replace(isComingBack, '')
  }

  /** "未付" in whatever column, but not in one for what is left to pay of it. */
  isOwed(row: string[]): boolean {
    const { heads } = this.columns
    const isOpen = (clause: string) => stillOwed.test(clause) || isPlanned.test(clause)
    return (
      this.isByHand &&
      !areShared(heads) &&
      row.some(
        (text, place) =>
          text.slice(0, longestWords).split(clauseEnd).some(isOpen) &&
          !/[尾余]款|剩/.test(heads[place] ?? ''),
      )
    )
  }

  isTotal(row: string[]): boolean {
    return this.sums.isTotal(row)
  }

  isBelowDays(row: string[]): boolean {
    return this.sums.below.includes(row)
  }

  /** Unless whoever that was got it back. */
  isPaidByOthers(row: string[]): boolean {
    return this.otherPayers.has(row[this.columns.payer] ?? '') && !row.some((cell) => wasPaidBack.test(cell))
  }

  /** "小川转我一半" where he has paid for other things: that stays with those who keep the list. */
  isFromPayer(note: string): boolean {
    const clauses = note.slice(0, longestWords).split(/[\s，,。；;]+/)
    return this.payers.some((name) =>
      clauses.some((clause) => clause.startsWith(name) && /^[转给还]/.test(clause.slice(name.length))),
    )
  }

  /** "小米3000 小川2000" tells nothing of what for. */
  tellsShares(note: string): boolean {
    const isShare = (part: string) =>
      this.payers.some((name) => part.startsWith(name) && /^[付出]?\d+元?$/.test(part.slice(name.length)))
    return note.split(/[\s，,、+＋]+/).every(isShare)
  }

  /** Beside each cost stands who is to get how much of it, and from whom: a "Payment" goes from one of them to another. */
  private isBetweenFriends(row: string[]): boolean {
    const { columns } = this
    const used = Object.values(columns.places)
    const paid = moneyOf(columns.cell(row, 'amount'))?.cents ?? 0
    const shares = row.flatMap((text, place) => {
      const money = used.includes(place) ? null : moneyOf(text)
      return money?.cents ? [{ ...money, name: columns.heads[place] ?? '' }] : []
    })
    const [one, other, ...others] = shares
    const goods = columns.cell(row, 'goods').toLowerCase()
    return (
      one !== undefined &&
      other !== undefined &&
      others.length === 0 &&
      one.sign < 0 !== other.sign < 0 &&
      [one, other].every(({ cents }) => cents === paid) &&
      (/^(payment|付款|支付|还款|结[算清])$/i.test(columns.cell(row, 'category')) ||
        shares.every(({ name }) => name !== '' && goods.includes(name)))
    )
  }

  isSettling(row: string[]): boolean {
    if (this.isBetweenFriends(row)) return true
    const isBetween = this.columns.payer >= 0 && betweenBoth.test(this.columns.cell(row, 'goods'))
    return this.isByHand && (isBetween || this.sums.isSettling(row))
  }
}
