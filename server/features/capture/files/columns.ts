import { simplified } from '../../../core/simplified'
import { knowsThing } from '../../category/categoryByWords'
import { currencyOfHead, moneyOf } from '../money'
import { type Column, likeNames, names, ofClaims } from './heads'
import { isPerson, isProject, namesNothing, naming, withNaming } from './namingColumns'
import {
  areReceipts,
  hasCome,
  hasDays,
  isCustomer,
  isInYuan,
  isNetPay,
  isReceiver,
  isTakings,
  mayBeHead,
  namesPaid,
  namesStudents,
  ownDayOf,
  type Places,
  placesIn,
  shareOfEach,
} from './places'
import { holds } from './plainColumns'
import { plainHeads } from './plainHeads'
import { trades } from './trades'

/** Of a word that is one: others stand in brackets too. */
export const currencyIn = (word = '') => moneyOf(`${word.trim()} 1`)?.mark ?? ''

/** And nobody who was paid. */
const namesPayers = (heads: string[]) =>
  heads.some((head) => /^付款[方人]$/.test(head)) && !heads.some((head) => head.startsWith('收款'))

const isDayThere = /^(实际)?(使用|入住|入离店?|到店|出行|[取用]车|收货|签收|送达)(日期|时间)$/
const paidThere = /^(现付|到付|\S{0,2}(到店|前台|现场|货到|到场|到院)现?(支付|付款?))$/

const namesParty = /^(商[户家](名称)?|(交易)?对[象方手])$/

/** Alipay calls whatever is paid at once, or by way of Taobao, the same. */
const isNothing = /^("?\/"?|[-—–－]+|[=+]|\*+|无(项目|商家|成员)?|即时到账交易|支付宝担保交易)?$/

/** One or two may stand before a name, as in "6228 **** **** 1111 王*军", or behind it, as "客户备付金" does. */
const withoutAccount = (name: string) =>
  name
    .replace(/^(?=[\d*]{4})[^\p{L}]{8,80}?(?=(?<!\d)\*{0,2}\p{L})|^[\d*]*\/|\/[\d*]*$/gu, '')
    .replace(/(?<=公司)(客户)?备付金$/, '')
    .replace(/(?<=\p{L})\s*([\d*]{6,40}|(尾号|\*)[\s*]?\d{4}|[(（](尾号)?[\d*]{4,40}[)）])(\s.*)?$/u, '')

/** "水  费", as on printed sheets, or "李 明 轩". */
const wideWord = /^(\p{Script=Han})\s+(\p{Script=Han})(?:\s+(\p{Script=Han}))?$/u

export const isKind =
  /^(\S{0,2}(支出|收入)(账单)?|存入|支取|[入进出]账|花[销费]|开[支销]|[支收挣赚花进出送随给]|[花付收赚]钱|expenses?|income)$/i

/** "1.2w" and "3k" */
const withWholeSum = (text: string) =>
  text
    .replace(/^(\D?\d[\d.]{0,9})w$/i, '$1万')
    .replace(/^(\d[\d.]{0,9})k$/i, (_, sum) => `${Number(sum) * 1000}`)

/** That names them. */
const isFromHome = /^(家里|父母|[爸妈]+|老公|老婆|[公婆]{2})[给交]的?(钱|家用)?$/

/** Only apps have kinds within kinds. */
const isPartOfKinds = /[小子]分?类|二级(分类|类别|类目)/

const telling: Column[] = ['goods', 'remark', 'summary', 'party', 'holder', 'category']
const isStaff = /^(姓名|名字|员工|店员|工人)(姓名)?$/

/** Where the columns of a sheet are. */
export class Columns {
  /** Only the app's own files tell whose a bill is. */
  readonly isOwnFile: boolean
  /** Only payment apps call it so, and they count in yuan. */
  readonly isPaymentApp: boolean
  /** Whom each was paid to, and what has become of it. */
  readonly listsOrders: boolean
  /** An app in which somebody books each payment, with its kind, its category and from which account. */
  readonly isOfBook: boolean
  /** Beside each stands who gets it, and nobody gets the money. */
  readonly listsParcels: boolean
  /** Somebody's own word is taken for that of the amounts. */
  readonly guessesAmount: boolean
  /** All that it lists goes from one own account to another. */
  readonly isOwnMoney: boolean
  /** A canteen's: what has come was paid into it. */
  readonly isOfLoadedCard: boolean
  readonly namesCustomers: boolean
  /** Of a list of "花费" a minus tells what has come back. */
  readonly namesCosts: boolean
  /** Of what customers have paid it gets less: its machine calls it "消费". */
  readonly isOfShop: boolean
  /** "商户名称/收款方", or beside "付款方式": whoever stands there was paid. */
  readonly namesPayees: boolean
  /** "进货" or "成本" may be all that tells what was spent. */
  readonly cost: string
  /** "谁付的" tells which of some has paid. */
  readonly payer: number
  /** Of what a car has cost there. */
  readonly isOfRoads: boolean
  /** Of what was lent or bought on credit. */
  readonly listsRepayments: boolean
  /** Of a loan, with what each has for its interest. */
  readonly listsInstalments: boolean
  /** Where each was paid, which may be no more than a city. */
  readonly namesPlaces: boolean
  /** "在哪充" and "谁家" tell what for only beside a title. */
  readonly namesWhere: boolean
  /** What an employer is to pay back, and what has come of it. */
  readonly listsClaims: boolean
  readonly listsRefunds: boolean
  /** What has come back of each purchase stands beside it. */
  readonly namesRefunds: boolean
  /** What came back of money that was lent, or went back. */
  readonly listsDebts: boolean
  readonly isPayslip: boolean
  /** As lists of presents do: whom each was for, and why. */
  readonly namesPeople: boolean
  readonly listsPresents: boolean
  /** Some lists have nothing else about what they top up. */
  readonly isOfPhones: boolean
  /** "营业额" may be all that names them. */
  readonly takings: string
  /** Books may name shops in one column, and people in another. */
  private readonly otherParty: number
  /** How customers have paid. */
  private readonly channel: number
  /** When somebody came to what they had ordered. */
  private readonly used: number
  private readonly claimed: number
  /** It has no other column for what has come back. */
  readonly namesClaims: boolean
  /** Beside what it insures. */
  private readonly insurer: number
  /** Whom somebody has paid back: what else stands there tells nothing of it. */
  private readonly repaid: number
  /** Beside a price, where no column has both. */
  private readonly shipping: number
  /** "HKD" may stand behind the name of the amounts. */
  readonly currency: string
  /** Whatever currency each was paid in. */
  readonly isInYuan: boolean
  /** Of shops, which have titles for all that they sell. */
  readonly isOfOrders: boolean
  /** "花了啥" and "买的东西" stand above what money went for. */
  readonly namesPurchases: boolean
  /** Of what other currencies were worth. */
  readonly ownCurrency: string
  /** Only banks tell when they have booked what was paid on another day. */
  readonly hasBookedDays: boolean

  private constructor(
    private readonly row: string[],
    readonly heads: string[],
    readonly places: Places,
  ) {
    const sums = [places.amount, places.expense, places.income].map((place) => row[place] ?? '')
    this.currency = sums.map((head) => currencyIn(/[(（](.{1,9})[)）]/.exec(head)?.[1])).find(Boolean) ?? ''
    this.isInYuan = isInYuan.test(row[places.amount] ?? '')
    this.ownCurrency = isInYuan.test(row[places.converted] ?? '') ? 'CNY' : ''
    this.isOfOrders =
      !this.has('kind') &&
      !this.has('way') &&
      /^店/.test(heads[places.party] ?? '') &&
      heads.some((head) => /订单|宝贝/.test(head))
    this.namesPurchases =
      this.isOfOrders ||
      /^[花买]/.test(heads[places.goods] ?? '') ||
      heads.some((head) => isReceiver.test(head))
    this.hasBookedDays = this.has('bookedTime') && places.bookedTime !== places.time
    this.isOwnFile = this.has('side', 'account', 'kind')
    this.listsOrders =
      (this.has('party') || this.has('holder')) &&
      this.has('state') &&
      !this.has('balance') &&
      heads.some((head) => /(.状态|单号|付款?方式)$/.test(head))
    this.isPaymentApp =
      (heads.some((head) => head.startsWith('收/支')) &&
        (!this.has('category') || this.has('party') || this.has('state'))) ||
      (this.listsOrders && /^收支|流向$/.test(heads[places.kind] ?? ''))
    this.isOfBook = this.has('kind', 'category') && heads.some((head) => /账[户本]|资产|成员/.test(head))
    this.listsParcels = heads[places.party] === '收件人'
    this.guessesAmount = this.has('amount') && !names.amount.includes(heads[places.amount] ?? '')
    this.isOfLoadedCard =
      heads.some((head) => /^卡内?余额$/.test(head)) &&
      !this.has('holder') &&
      !heads.some((head) => /对[方手]/.test(head))
    const namesShops = heads.some((head) => /^店/.test(head))
    this.namesCustomers =
      areReceipts(heads) ||
      namesStudents(heads) ||
      (heads.some((head) => isCustomer.test(head) && !(namesShops && head.startsWith('买家实际'))) &&
        !heads.some((head) => head.startsWith('卖家')))
    this.namesCosts = /^[^收入]*(花费|花了|花的|花销|开销|开支|支出)/.test(heads[places.amount] ?? '')
    this.namesPayees =
      naming.some((column) => heads[places[column]]?.includes('收款')) ||
      heads.some(
        (head) => isReceiver.test(head) || /^(付款|支付|扣款)((银行)?卡|方式|账户)|^交易卡$|^实付/.test(head),
      )
    this.cost = /^(进货|成本|食材|材料)/.exec(heads[places.expense] ?? '')?.[0] ?? ''
    this.payer = heads.findIndex((head) =>
      /^(paidby$|payer$|谁先?[付出花垫掏交]|谁买的?$|(付[款钱]|支付|[出交]钱|垫付)的?人|垫付)/.test(head),
    )
    this.isOfRoads = heads[places.from]?.startsWith('入口') === true
    this.listsInstalments =
      heads.some((head) => /还|期[数次]|月供/.test(head)) &&
      [/本金$/, /(利息|手续费)$/].every((part) => heads.some((head) => part.test(head)))
    this.listsRepayments = !this.listsInstalments && /^还款(金额|总额)?$/.test(heads[places.amount] ?? '')
    this.namesPlaces = /^交易(地点|城市)$/.test(heads[places.party] ?? '')
    this.namesWhere = /^[在去]?(哪|谁家)[儿里]?\S{0,2}$|^地[点方]$/.test(heads[places.goods] ?? '')
    this.listsClaims = heads.includes('已报销')
    this.listsRefunds = heads[places.amount] === '退款金额'
    this.namesRefunds = heads[places.refunded]?.includes('退') === true
    this.listsDebts = heads.some((head) => /^(收还类型|借贷(账户|人|对象))$/.test(head))
    this.namesPeople = isPerson(heads, heads[places.holder])
    this.listsPresents = this.namesPeople && this.thing === '礼金'
    const income = heads[places.income] ?? ''
    this.isOfPhones = /(^| )((充值|缴费)(手机)?号码?|机主)( |$)|充值.*手机号|手机号.*面值/.test(
      heads.join(' '),
    )
    this.isPayslip = isNetPay.test(income)
    const isPension = this.isPayslip && heads.some((head) => head.includes('养老金'))
    this.isOfShop =
      !namesPaid(heads) &&
      heads.some((head) => /^(手续费|(平台|技术)?服务费|信息费|(平台)?(佣金|抽成|扣点))$/.test(head)) &&
      (areReceipts(heads) ||
        namesPayers(heads) ||
        heads.some((head) =>
          /^((实际)?到账|结算|商家实收)(金额)?$|^平台(佣金|抽成|扣点|服务费)/.test(head),
        ) ||
        (!this.has('balance') && heads.some((head) => /^(收[银款]员|款台|终端(编?号)?)$/.test(head))))
    const takings = this.isOfShop
      ? '收款'
      : isTakings.test(income) || isFromHome.test(income) || this.isPayslip
        ? income
        : // How long somebody has worked stands beside what they got for it.
          heads.some((head) => /^加班/.test(head))
          ? '加班费'
          : ''
    // A courier's day has no other name for it.
    const piece = heads.some((head) => /底薪|工资|薪/.test(head))
      ? undefined
      : heads.find((head) => /^([派配]\S{0,2}费|提成|佣金)$/.test(head))
    this.takings = isPension ? '养老金' : takings.replace(/金额$/, '').replace(/^实[发领]$/, piece ?? '工资')
    this.channel = heads.findIndex((head) => /^(支付|付款|收款)(渠道|方式|类型)$|^卡类型$/.test(head))
    this.used = heads.findIndex((head) => isDayThere.test(head))
    this.claimed = heads.findIndex((head) => head === ofClaims || head === '已报销')
    this.namesClaims = heads[places.refunded] === ofClaims
    this.insurer = heads.some((head) => /^(险种|保单|[被投]保人?|保费)/.test(head))
      ? heads.findIndex((head) => /^(保险|承保|投保)?(公司|机构)(名称?)?$|^(哪|谁)家/.test(head))
      : -1
    this.repaid = heads.findIndex((head) => /^还(款?给)?了?谁(的?钱)?$/.test(head))
    this.otherParty = heads.findIndex(
      (head, place) => namesParty.test(head) && !Object.values(places).includes(place),
    )
    const isOfGoods = /^(价[格钱]|单价)$/.test(heads[places.amount] ?? '')
    this.shipping =
      isOfGoods && !heads.some((head) => /[总共合实]/.test(head))
        ? heads.findIndex((head) => /^[运邮]费$/.test(head))
        : -1
    this.isOwnMoney = !this.has('kind') && heads.includes('转出账户') && heads.includes('转入账户')
  }

  /** Nothing for a row that isn't the head of the bills: other lines stand before it. */
  static of(row: string[]): Columns | null {
    if (!mayBeHead(row)) return null
    const heads = plainHeads(row)
    const places = placesIn(row, heads)
    // Beside categories and accounts it is what a payment belongs to, such as "日常", not what it was for.
    const isOfApp =
      Math.max(places.category, places.subcategory) >= 0 &&
      heads.some((head) => /账[户本]|资产/.test(head) || isPartOfKinds.test(head))
    const known = isOfApp ? heads.map((head) => (isProject.test(head) ? '' : head)) : heads
    for (const column of ['goods', 'summary'] as const) if (!known[places[column]]) places[column] = -1
    if (isOfApp && places.label < 0) places.label = heads.findIndex((head) => isProject.test(head))
    const columns = new Columns(row, known, places)
    return columns.has('time') && (columns.has('amount') || columns.hasSides) ? columns : null
  }

  /** By what stands in them. */
  withNames(rows: string[][]): Columns {
    if (this.isPayslip) {
      // Of both the list may tell; of more than two somebody keeps it who pays them.
      const holder = this.heads.findIndex((head) => isStaff.test(head))
      const isOfStaff = new Set(rows.flatMap((row) => (row[0] && row[holder]) || [])).size > 2
      return isOfStaff ? new Columns(this.row, this.heads, { ...this.places, holder }) : this
    }
    const { expense, income, goods: bought } = this.places
    // "干啥花的" and "进货明细" tell nothing of what has come, unless "工资" stands there.
    const isOfCosts =
      this.hasSides &&
      !this.has('expenseGoods') &&
      /[花买]|进货|成本/.test(this.heads[bought] ?? '') &&
      (this.takings !== '' ||
        (this.cost !== '' && !this.heads[expense]?.endsWith('价')) ||
        // What somebody buys and sells again stands in each row.
        rows.some((row) => row[income] && !row[bought] && row[this.places.time])) &&
      rows.some((row) => row[income] && row[expense]) &&
      !rows.some((row) => row[income] && !row[expense] && row[bought])
    if (isOfCosts)
      return new Columns(this.row, this.heads, { ...this.places, goods: -1, expenseGoods: bought }).withNames(
        rows,
      )
    // A canteen's machine tells what was eaten, that of a shop nothing.
    const told = this.isOfShop ? this.heads.map((head) => (/终端/.test(head) ? '' : head)) : this.heads
    const { heads, places } = withNaming({ heads: told, places: this.places }, rows, this.isPaymentApp)
    return new Columns(this.row, heads, places)
  }

  /** Whatever a column is called that has "支出" or "收入" in most rows, it tells them apart. */
  withKinds(rows: string[][]): Columns {
    const tellsKinds = (place: number) => {
      if (this.heads[place] === trades) return false
      const cells = rows.flatMap((row) => row[place] || [])
      return cells.filter((cell) => isKind.test(cell)).length > cells.length / 2
    }
    if (this.hasSides || tellsKinds(this.places.kind)) return this
    // "工资收入" and "理财收入" are what somebody has earned, and "总支出" may stand below a list.
    const isWhole = (place: number) => {
      const cells = rows.flatMap((row) => row[place] || [])
      const areSorted = place === this.places.category && cells.every((cell) => /..收入$/.test(cell))
      return cells.length > rows.filter((row) => row.some(Boolean)).length / 2 && !areSorted
    }
    // A card may write no more than "存入" behind some, below no head.
    const tellsGains = (place: number) => {
      const cells = this.heads[place] ? [] : rows.flatMap((row) => row[place] || [])
      return cells.length > 0 && cells.every((cell) => /^(存入|贷方?|cr)$/i.test(cell))
    }
    const kind = this.heads.findIndex(
      (_, place) => (tellsKinds(place) && isWhole(place)) || tellsGains(place),
    )
    if (kind < 0) return this
    // "交易类别" beside "收支分类"
    const other = this.heads.findIndex((head, place) => place !== kind && likeNames.category?.test(head))
    // "吃饭" below "类型" beside "支出" tells what for.
    const former = this.heads[this.places.kind] === '类型' ? this.places.kind : -1
    const named = this.places.category >= 0 ? this.places.category : former
    const category = named === kind ? other : named
    return new Columns(this.row, this.heads, { ...this.places, kind, category })
  }

  /** What all have paid together, where a column tells the share of each of them. */
  withWhole(rows: string[][]): Columns {
    const sumOf = (place: number) =>
      rows.reduce((sum, row) => sum + (moneyOf(row[place] ?? '')?.cents ?? 0), 0)
    const [whole] = this.heads
      .flatMap((head, place) => (head === '原价' ? [place] : []))
      .toSorted((one, other) => sumOf(other) - sumOf(one))
    const isOfEach = this.row[this.places.amount] === shareOfEach
    return isOfEach && whole !== undefined
      ? new Columns(this.row, this.heads, { ...this.places, amount: whole })
      : this
  }

  /** Of what a flat's tiles cost only a part may have been paid, and of a fee less may have come. */
  withPaid(rows: string[][]): Columns {
    const side = this.has('amount') ? 'amount' : this.has('income') && !this.has('expense') ? 'income' : null
    const paid = this.heads.findIndex((head) => /^(已[付收]|到账|税后)$/.test(head))
    const cells = rows.flatMap((row) => row[paid] || [])
    const areAmounts = cells.length > rows.length / 2 && cells.every((cell) => moneyOf(cell))
    if (!side || !areAmounts) return this
    const state = this.places.state === paid ? -1 : this.places.state
    return new Columns(this.row, this.heads, { ...this.places, state, [side]: paid })
  }

  /** A bank takes "借方" from what is left; in somebody's own ledger of cash it has come, and adds to that. */
  withSides(rows: string[][]): Columns {
    const { expense, income } = this.places
    const balance = this.heads.findIndex((head) => /余|结存/.test(head))
    if (!this.heads[expense]?.startsWith('借') || balance < 0) return this
    const centsAt = (row: string[] | undefined, place: number) => moneyOf(row?.[place] ?? '')?.cents ?? 0
    const leftAt = (row: string[] | undefined) =>
      centsAt(row, balance) * (moneyOf(row?.[balance] ?? '')?.sign || 1)
    const countOf = (sign: 1 | -1) =>
      rows.filter((row, index) => {
        const change = sign * (centsAt(row, expense) - centsAt(row, income))
        const others = [rows[index - 1], rows[index + 1]]
        return change !== 0 && others.some((other) => leftAt(other) === leftAt(row) - change)
      }).length
    if (countOf(1) <= countOf(-1)) return this
    return new Columns(this.row, this.heads, { ...this.places, expense: income, income: expense })
  }

  get head(): string {
    return this.row.join(' ')
  }

  /** "运费" above the amounts tells what all of them were for. */
  get thing(): string {
    const isAlone = this.has('income') && !this.has('expense') && !this.isPayslip
    const side = isAlone ? this.places.income : -1
    const head = this.heads[Math.max(this.places.amount, side)] ?? ''
    return (knowsThing(head) && !head.includes('多少')) || head === '工钱' ? head.replace(/金额$/, '') : ''
  }

  /** "收到没" asks about money that is to come, and whoever has "兼职内容" is paid for it. */
  get listsGains(): boolean {
    return (
      (this.guessesAmount && hasCome.test((this.heads[this.places.amount] ?? '').replace(/^收款/, ''))) ||
      (this.heads.some((head) => /^(收到?|到账)了?(吗|没)/.test(head)) && !namesPaid(this.heads)) ||
      this.heads.some((head) => /^(兼职|副业)|^(谁|哪[里儿]?)发的$|^养老金(?!.*缴)/.test(head))
    )
  }

  /** Only what was bought has a column for that. */
  get namesOnlyCosts(): boolean {
    return this.hasSides && this.has('expenseGoods') && !this.has('incomeGoods') && !this.has('goods')
  }

  /** What several others have got of whoever lists it. */
  get paysStaff(): boolean {
    return this.isPayslip && isStaff.test(this.heads[this.places.holder] ?? '')
  }

  /** "唱片" above their names tells what all of them are. */
  get kindOfGoods(): string {
    const head = this.heads[this.places.goods] ?? ''
    return knowsThing(head) ? head : ''
  }

  /** "加油日期" or "充电度数" may tell it too, but not what came on top. */
  get allNames(): string {
    return this.heads
      .filter((head) => !/^(钱包|[收退]款[笔金]\S*|\S{0,2}利息|[运邮]费|小费|税[费额]?)$/.test(head))
      .join(' ')
  }

  /** Beside it may stand what has been paid for each thing. */
  get hasOneSide(): boolean {
    return this.hasSides && this.has('expense') !== this.has('income')
  }

  /** "其他支出" or "其他" beside "进货" and "卖货" */
  hasMoreSides(rows: string[][]): boolean {
    const isOther =
      /^(?!.*([总净]|[合累共]计|[本当上][年月日])).{2,4}(支出|收入|收款|开支|花费)$|^(?!手续|服务|信息)\S{1,3}费$/
    const used = Object.values(this.places)
    if (this.heads.includes('到手')) return false
    const isThing = (head: string, place: number) =>
      (knowsThing(head) || /^其[他它]$/.test(head)) && holds(rows, place, (text) => moneyOf(text) !== null)
    return (
      this.hasSides &&
      this.heads.some((head, place) => !used.includes(place) && (isOther.test(head) || isThing(head, place)))
    )
  }

  /** How each was paid, and from which account, tells nothing of what for. */
  namingCells(row: string[]): string[] {
    return row.filter((_, place) => !namesNothing.test(this.heads[place] ?? ''))
  }

  /** Of each column that is for one, where something stands in it. */
  currenciesIn(row: string[]): string[] {
    return this.row.flatMap((head, place) => (moneyOf(row[place] ?? '')?.cents ? currencyOfHead(head) : []))
  }

  /** Up to an empty column behind days and amounts: sums of all may stand beside a list. */
  get width(): number {
    const last = Math.max(this.places.time, this.places.amount, this.places.income, this.places.expense)
    const gap = this.row.indexOf('', last + 1)
    return gap < 0 ? this.row.length : gap
  }

  has(...columns: Column[]): boolean {
    return columns.every((column) => this.places[column] >= 0)
  }

  /** Beside each payment a bank may write whose account it is, and who has the other one. */
  ownerIn(rows: string[][]): string {
    const own = this.heads.findIndex(
      (head, place) =>
        /^(本方|我方|客户)?(户名|姓名)$|^cardholder(full)?name$/.test(head) &&
        !Object.values(this.places).includes(place),
    )
    const [name = ''] = new Set(rows.flatMap((row) => row[own] || []))
    return name && (/^[a-z]/i.test(name) ? `Account Name: ${name.toUpperCase()}` : `户名：${name}`)
  }

  /** A column for incomes, one for expenses, or both. */
  get hasSides(): boolean {
    return !this.has('kind', 'amount') && (this.has('expense') || this.has('income'))
  }

  /** "到账户/到类别" tells what was paid for, and what has come stands where other payments have their account. */
  private isFromCategory(row: string[]): boolean {
    return (
      /到类别|tocategory/.test(this.heads[this.places.category] ?? '') &&
      /^(收入|income)$/i.test(row[this.places.kind] ?? '')
    )
  }

  /** What an office has paid back, beside a column for what a shop has, in cents. */
  claimedIn(row: string[]): number {
    const isOther = this.has('refunded') && this.claimed !== this.places.refunded
    return (isOther && moneyOf(row[this.claimed] ?? '')?.cents) || 0
  }

  /** "微信收款" of a shop that lists how each customer has paid. */
  takingsIn(row: string[]): string {
    const channel = ((this.isOfShop && row[this.channel]) || '').replace(/(?<=..)支付$/, '')
    return /^\p{Script=Han}{2,3}$/u.test(channel) ? `${channel}收款` : ''
  }

  /** Beside what others have paid stands what one has to pay oneself. */
  get hasOwnShare(): boolean {
    return this.heads[this.places.amount] === '自费'
  }

  isPaidThere(row: string[]): boolean {
    return this.used >= 0 && row.some((text) => paidThere.test(text))
  }

  /** When something has come, or gone, where a list has a column for the days of each. A room may be paid at the hotel. */
  ownDay(row: string[], side: 'income' | 'expense'): string {
    if (this.isPaidThere(row)) return (row[this.used] ?? '').replace(/(?<=\d日?)\s?[至到~].*/, '')
    return this.hasSides ? (row[ownDayOf(this.heads, this.places[side])] ?? '') : ''
  }

  /** When something was ordered or finished that has no day of its payment. */
  otherDays(row: string[]): string[] {
    return this.heads.flatMap((head, place) =>
      hasDays.test(head) && place !== this.places.time ? row[place] || [] : [],
    )
  }

  /** "寄到深圳" */
  private goalOfParcel(row: string[]): string {
    const goal =
      row[this.heads.findIndex((head) => /^(收件|目的|到达|寄[往达])(城市|省市|地[址区]?)$/.test(head))]
    const [, town = ''] = /(?:^|[省区])(\p{Script=Han}{2,4}?)(?:市|$)/u.exec(goal ?? '') ?? []
    return town && `寄到${town}`
  }

  /** "重疾险" may be anybody's: a family has several, each with another company. */
  private policyIn(row: string[]): string {
    const [company = '', policy = ''] = [row[this.insurer], row[this.places.goods]]
    return company && policy && !policy.includes(company) ? `${company} ${policy}` : ''
  }

  get listsPaidBack(): boolean {
    return this.repaid >= 0
  }

  /** In files of payment apps and banks a "/" or "--" stands for nothing. */
  cell(row: string[], column: Column): string {
    if (this.listsPaidBack && telling.includes(column))
      return column === 'goods' && row[this.repaid] ? `还${row[this.repaid]}` : ''
    const policy = column === 'goods' || column === 'party' ? this.policyIn(row) : ''
    if (policy) return column === 'goods' ? policy : ''
    const isElsewhere = column === 'party' && isNothing.test(row[this.places.party] ?? '')
    const place =
      isElsewhere && this.otherParty >= 0
        ? this.otherParty
        : this.places[column === 'category' && this.isFromCategory(row) ? 'movedFrom' : column]
    const first = row[place] ?? ''
    // One head may stand above "CNY" and the amount beside it.
    const isMark = column === 'amount' && /^([A-Z]{3}|人民币)$/.test(first) && !this.heads[place + 1]
    const sent = column === 'amount' ? (row[this.shipping] ?? '') : ''
    // A shop's own name stands beside all that it has sold.
    if (column === 'party' && this.isOfShop && /^([门商]店|店铺|商[户家])/.test(this.heads[place] ?? ''))
      return ''
    // Nobody knows again who "谢**" was.
    if (column === 'party' && this.listsParcels && first.includes('*')) return this.goalOfParcel(row)
    const text = isMark
      ? `${first} ${row[place + 1] ?? ''}`
      : moneyOf(sent)?.cents
        ? `${first}+${sent}`
        : // Where it was too long for a printed column.
          column === 'holder' || column === 'party'
          ? first.replace(/(?<=\p{Script=Han})\n/gu, '')
          : first
    if (isNothing.test(text) && !this.isOwnFile) return ''
    if (column === 'kind') return simplified(text)
    if (column === 'amount' || column === 'expense' || column === 'income') return withWholeSum(text)
    return (column === 'holder' ? withoutAccount(text) : text).replace(wideWord, '$1$2$3')
  }
}
