import { mayBeSame } from '../../../core/givenNameOf'
import { knowsThing } from '../../category/categoryByWords'
import { withoutCarrier } from '../carriers'
import { isLoanNamed, repaysBank } from '../loans'
import { moneyOf } from '../money'
import { isForFunds, isInvestedAt, isKept, isOfCreditAlone, isRepaid, isToOwnBank } from '../movedAtBank'
import { isPerson } from '../names'
import { isSentByOwner } from '../owner'
import {
  cardPayment,
  cashAlone,
  creditAlone,
  intoFund,
  isFee,
  isIncome,
  isInstalment,
  isOfHome,
  isRefund,
  ownMoney,
  toppedUp,
} from '../payments'
import { type BillList, whomIn } from './BillList'
import type { Kind } from './filePayment'
import type { Cell } from './heads'
import { kindNamed, kindsIn } from './kinds'
import { ofPurse } from './ListTopic'
import { isOneOfTwo, isToSomebody } from './payers'

/** Books without transfers have categories for them. */
const movedKind = new RegExp(
  `^(${[
    '还款?|还(信用卡|花呗|白条|[工农中建交招邮]行|浦发|广发|中信|平安|民生|兴业|光大|华夏)|(信用卡|花呗|白条)还款',
    '借支|预支|攒着|还入',
    '(期初|初始)(余额|资金)|余额(调整|变更|修正|校[准正])|(修正|调整|修改|校[准正])余额|平账|对账调整|盘[盈亏]',
    '转[入出存款]|(内部|账户|理财)[转互]转?[账转]|[存取][钱款现]|存取款?|攒钱|储蓄|存钱罐',
    '(基金|理财|股票)(买入|卖出|定投|申购|赎回|[入出]金)',
    "(transfer )?(to|from) '.+'|transfer (to|from) .+|(account|internal) transfers?",
    'init_amount|(initial|opening|starting|modified) bal(ance)?\\b.*|balance adjustment|credit card (re)?payment|(atm|cash) withdrawal',
    'savings|wallet top-?up|(fund|stock) purchase|stocks',
  ].join('|')})$`,
  'i',
)

/** What somebody has lent goes back to them, or a card is paid. */
const paysBack = /^还款?$/
/** Of what a list calls an income: own money comes from a wallet. */
const isEarned =
  /(?<!本金.{0,2})(收益|利息)|返现|分红|股息|^(?!.*(微信|支付宝|零钱|余额宝?|钱包)\S{0,2}提[现到]).*提现(?!到\S{0,4}[行卡])/

/** What own money has brought, but not together with it. */
const isYield = /^\S{0,12}(?<!(本金|还本|兑付)\S{0,2})(收益|分红|红利|[派付利结]息)(发放|分配|到账|入账)?$/

/** "秋收玉米款" and "摊位营业款" beside cash that was paid in, but not "存款" or "还款". */
const tellsSource = (text: string) =>
  !cashAlone.test(text) &&
  !ownMoney.test(text) &&
  (isIncome.test(text) ||
    /^卖\S|(货|工程|营业|摊位|礼)[款额金]$|[房地店]租$|工钱|结账$/.test(text) ||
    (/..[款钱]$/.test(text) && knowsThing(text.slice(0, -1))))
const isPaidIn = /(现金|ATM|CRS|柜[面台员]\S{0,2}|无[卡折])\S{0,2}存|^现存$|存现|^存款$/

/** Whoever pays back half of a dinner has eaten it. */
const isShare = /..(那顿|那次)?的?(一半|那份)$|AA制?的?钱?$/i

/** What comes out of it was earned before. */
const ownPurse = /(零钱|余额|钱包)$/

const moneyFund = /^(余[额利]宝|(微信)?零钱通?|(支付宝)?余额|理财通|小金库|小荷包)$/

/** All that was bought with a card, or on credit. */
const cardBill =
  /(信用卡|花呗|白条)\S{0,2}\s?\S{0,6}账单(?!分期)|(花呗|白条|[月分]付)分期[-－—\s]?(第\S{1,2}期|\d+\/\d+)|账单 \S{0,4}信用卡(?=\s|$)|(^|\s)交(?![行通易])\S{0,3}信用卡/

const isOwnType = /^(借款|放款|兑[换出入回]|(自动|单次|定时)转入|预授权(撤销|取消|解[除冻]|冻结)?)$/

/** "还款-拉卡拉" on the list of a card, whatever sign stands before it. */
const paidToCard = /^还款(?!返现|奖励|立减|违约金|手续费)/

/** But not that of a phone or a game. */
const walletMoved =
  /^(?!.*(steam|epic|psn|xbox|eshop|战网|游戏)).*(^|[\s包付团东音])(余额|钱包)(充值|提现(?!手续|服务))/i

/** Where a fee was paid tells less than which. */
export const ofBank = /银行$|^[工农中建交招]行$|[分支]行|ATM|^\S{0,2}现金$|清算/

/** What is topped up there is still one's own. */
const ownWallet =
  /^((微信|支付宝|云闪付|银联|财付通|(京东|美团|抖音|百度)(?=.*[包钱额户]))(支付)?)?(红包|电子|数字人民币)?(零钱|余额宝?|钱包|账户)?(充值)?$|^[^(（]*([工农中建交招]行|银行)(\S{0,3}卡)?(\W*\d{4}\W*)?$/

/** "小鱼存入", "小川放500" and "晴晴又补了200" */
const putIntoPurse = /^(\S{0,6}?)[又也再各]?([放存]|[转打充补加投凑])[入进了来去钱值]*(\d+[元块]?)?$/

/** "周*芳(150****3345)" */
const accountBehind = /[(（][^()（）]*[\d*@][^()（）]*[)）]$/

/** Beside who has got it: a bank may have what for where others have a shop. */
export const notesIn = (cell: Cell) => [cell('goods'), cell('remark'), cell('holder') && cell('party')]

const namedIn = (cell: Cell) =>
  (['party', 'holder', 'goods', 'remark'] as const).flatMap((column) => cell(column) || [])

/** "余额充值" beside "叮咚买菜" is spent there, but not beside "京东支付". */
const isStored = /^(余额|钱包|账户)充值$/
const keepsWallets =
  /支付|财付通|微信|京东|美团|抖音|百度|钱包|银行|网银|wallet|wechat|alipay|pay(pal|me|hk)?\b|revolut|\bwise\b|account|balance|bank/i

/** Of these no card keeps a list. */
const isSoldAhead = /手机(?!银行)|话费|流量|宽带|中国(移动|联通|电信|广电)|[水电气]费|游戏|点券/

/** What comes onto a canteen's card that is listed, or into a wallet. What a bus card or a game gets is spent. */
export function isLoaded(list: BillList, cell: Cell, kind: Kind | null): boolean {
  const { columns } = list
  const loaded = columns.isOfLoadedCard ? /充值|圈存|转账/ : /^(充值|圈存)$/
  const way =
    cell('way') ||
    (columns.isOfLoadedCard || (columns.has('balance') && !list.namesKinds) ? cell('kind') : '')
  if (list.isPaymentApp || !loaded.test(way)) return false
  const named = namedIn(cell)
  const isSold =
    !named.every((text) => ownWallet.test(text)) && (columns.namesPayees || isSoldAhead.test(named.join(' ')))
  if (isSold && !columns.has('balance')) return false
  const isSpent = columns.hasSides
    ? kind === 'expense'
    : list.namesKinds
      ? kindNamed(cell('kind')) === 'expense'
      : list.signs.minusIsSpent && moneyOf(cell('amount'))?.sign === -1
  return !isSpent
}

const longestCategory = 40

/** Without a column for the second one, "餐饮-午餐" may name both; beside one "交通/车辆" is a single category. */
export function categoriesIn(list: BillList, cell: Cell): [string, string] {
  const whole = cell('category')
    .slice(0, longestCategory)
    // "🍜 餐饮"
    .replace(/^(\p{Extended_Pictographic}|\u200D|\uFE0F)+\s*(?=\p{L})/u, '')
  const [category = '', ...others] = list.columns.has('subcategory') ? [whole] : kindsIn(whole)
  return [cell('subcategory') || (others.at(-1) ?? ''), category]
}

/** A book may have a kind or a category of its own for what was lent or paid back. */
const namesLoan = (list: BillList, cell: Cell) =>
  (list.isBook || list.isByHand) &&
  !list.columns.isOwnFile &&
  [cell('kind'), cell('way'), ...categoriesIn(list, cell)].some(
    (name) =>
      isLoanNamed(name) ||
      list.isRepaid(name) ||
      // No card pays anything to whoever keeps the book.
      (paysBack.test(name) && (kindNamed(cell('kind')) === 'income' || isToSomebody(cell))),
  )
/** Not by somebody, but by a card or its like. */
const isOfCredit = (cell: Cell) => namedIn(cell).some((text) => ownMoney.test(text) || creditAlone.test(text))

export const isLoan = (list: BillList, cell: Cell) =>
  namesLoan(list, cell) &&
  !isOfCredit(cell) &&
  !namedIn(cell).some((text) => isInstalment.test(text) || isOfHome.test(text))

/** What a row tells of own money that went from one place to another, or of what was owed. */
export class OwnMoney {
  /** What has happened, in the words of a bank. */
  private readonly deeds: string
  private readonly words: string
  private readonly whom: string
  /** Whatever else tells what it was for. */
  private readonly texts: string[]
  private readonly type: string
  /** It was spent or earned, though its words are those of own money. */
  private readonly isCounted: boolean

  constructor(
    private readonly list: BillList,
    private readonly cell: Cell,
    private readonly kind: Kind | null,
    private readonly told: string[],
  ) {
    this.deeds = [...told, cell('summary'), cell('way')].join(' ')
    this.words = `${this.deeds} ${cell('kind')}`
    this.whom = whomIn(cell)
    this.texts = (['category', 'subcategory', 'way', 'summary', 'goods', 'remark'] as const).flatMap(
      (column) => cell(column) || [],
    )
    this.type = list.columns.listsRepayments ? '还款' : cell('way') || (list.namesKinds ? '' : cell('kind'))
    this.isCounted = kind === 'expense' ? this.isSpent() : kind === 'income' && this.isGained()
  }

  isMoved(): boolean {
    const { list, cell, kind } = this
    if (list.columns.isOfOrders || this.isStoredAtShop()) return false
    if (list.isPaymentApp && this.isOwed()) return true
    if (kind && !this.isCounted && namesLoan(list, cell)) return isOfCredit(cell)
    // Its own word for it tells more than a book's title on funds, but what was owed may be called an expense.
    if (list.sortsOwnMoney && kind && !this.words.includes('还款'))
      return (
        this.isOwners() ||
        isOwnType.test(this.type) ||
        this.isPaidOut() ||
        this.isPutAside() ||
        (kind === 'expense' && isInvestedAt(this.whom, this.texts))
      )
    return (
      this.isMarked() ||
      list.topic.isOwnMoney ||
      list.topic.isOfSavings ||
      (list.topic.isOfFund && [...this.told, this.type].some((text) => intoFund.test(text))) ||
      this.isPutIntoPurse() ||
      isLoaded(list, cell, kind) ||
      this.isOfOwnType() ||
      this.isOfOwnCategory() ||
      this.isOfWallet() ||
      (!this.isCounted && (this.isCalledOwn() || (list.countsAll && this.isMovedAtBank()))) ||
      ((list.countsAll || list.isPaymentApp || /转[账帐]|汇款/.test(this.words)) && this.isOwners())
    )
  }

  /** What one of the two has put into a purse that they share, however their list counts it. */
  private isPutIntoPurse(): boolean {
    const { list, kind, cell } = this
    const { names } = list.importer
    const texts = [...this.texts, cell('kind')]
    if (!list.topic.isOfPurse && !texts.some((text) => ofPurse.test(text))) return false
    return texts.some((text) => {
      const [, whose = '', deed = ''] = putIntoPurse.exec(text) ?? []
      return deed
        ? kind === 'income' || /[放存]/.test(deed) || isOneOfTwo(names, whose)
        : kind === 'income' && isOneOfTwo(names, text.replace(/\d{1,2}月份?的?$/, ''))
    })
  }

  private isSpent(): boolean {
    const { list, texts } = this
    const all = texts.join(' ')
    return (
      // A card may have it where shops stand.
      isFee.test(this.cell('party')) ||
      texts.some((text) => isFee.test(text) || isOfHome.test(text)) ||
      (list.topic.paysForHome && texts.some((text) => /^提前还款/.test(text)) && !creditAlone.test(all)) ||
      // What a phone or a game gets is spent.
      (list.isBook && /\btop.?up\b/i.test(all) && !keepsWallets.test(`${this.whom} ${all}`)) ||
      ((list.isBook || list.isByHand) && isInstalment.test(all)) ||
      repaysBank(`${this.whom} ${all}`)
    )
  }

  private isGained(): boolean {
    const { list, texts } = this
    return (
      (texts.some((text) => isPaidIn.test(text)) && texts.some(tellsSource)) ||
      texts.some((text) => isYield.test(text) || isShare.test(text)) ||
      ((list.isPaymentApp || list.isBook) && !ownPurse.test(this.whom) && isEarned.test(texts.join(' ')))
    )
  }

  private isStoredAtShop(): boolean {
    const seller = this.cell('party') || this.cell('holder')
    return (
      this.kind === 'expense' &&
      this.told.some((text) => isStored.test(text)) &&
      knowsThing(seller) &&
      !keepsWallets.test(seller)
    )
  }

  /** Whoever keeps the list has sent it, or got it. */
  private isOwners(): boolean {
    const { list, cell, words, whom } = this
    const named = cell('holder') || cell('party')
    // Of a passbook.
    const note = named ? '' : cell('remark')
    const mayBeOwner = list.likelyOwners.has(whom) || mayBeSame(list.importer.names[0], whom)
    return (
      (mayBeOwner && notesIn(cell).some(isToOwnBank)) ||
      [whom, withoutCarrier(whom), named || cell('goods'), note].some((name) =>
        [list.owner, '本人'].some((owner) => isSentByOwner(owner, name, words, this.kind === 'income')),
      ) ||
      (/^[A-Z]+ [A-Z ]+$/.test(list.owner) &&
        /\b(transfer|(received|sent) money)\b/i.test(words) &&
        words.includes(list.owner))
    )
  }

  /** Alipay has a category for what was lent and paid back, and what that has cost. */
  private isOwed(): boolean {
    const told = `${this.whom} ${this.texts.join(' ')}`
    const isPrice = this.kind === 'expense' && (repaysBank(told) || isOfHome.test(told))
    return this.cell('category') === '信用借还' && !isPrice && !this.texts.some((text) => isFee.test(text))
  }

  /** "转入小荷包" beside "小荷包(我们的家)", from which the two pay later. */
  private isPutAside(): boolean {
    return (
      moneyFund.test(this.whom.replace(/[(（].*/, '')) && /[转存攒][入出]|取出/.test(this.texts.join(' '))
    )
  }

  private isPaidOut(): boolean {
    const texts = [this.type, this.cell('goods')]
    return this.kind === 'expense' && texts.some((text) => /^(\S{0,4}(余额|零钱))?提现$/.test(text))
  }

  /** A column of its own tells so. */
  private isMarked(): boolean {
    const { cell } = this
    return (
      /^(1|true|yes|是)$|不计入?收支/i.test(cell('uncounted')) ||
      /^(0|false|no|否)$/i.test(cell('counted')) ||
      !/^(|0|false|no|否)$/i.test(cell('transfer')) ||
      (cell('movedFrom') !== '' && cell('movedTo') !== '')
    )
  }

  private isOfOwnType(): boolean {
    const { kind, type } = this
    if (isOwnType.test(type)) return true
    // What was bought on credit is listed too.
    return kind === 'income'
      ? /^\S{0,3}充值$/.test(type)
      : !this.isCounted && (ownMoney.test(type) || type === '还款')
  }

  private isOfOwnCategory(): boolean {
    const { list, cell, kind, words } = this
    const category = cell('subcategory') || cell('category')
    if (kind === 'expense' && /^(基金|股票|炒股)$/.test(category)) return true
    const isInvested =
      kind !== 'income' &&
      [this.type, cell('category')].some((name) => /^(投资)?理财$|^投资$/.test(name)) &&
      (ownMoney.test(words) || /[宝盈利](\s|$)|(^|\s)(基金|股票|国债)(\s|$)/.test(words))
    if (isInvested || list.columns.isOwnFile || this.isCounted) return isInvested
    return [category || (list.isBook ? cell('goods') : ''), ...categoriesIn(list, cell)].some(
      (name) =>
        movedKind.test(name) || isLoanNamed(name) || (kind === 'income' && /^(银行)?贷款$/.test(name)),
    )
  }

  /** What went into a wallet of one's own, or came out of it. */
  private isOfWallet(): boolean {
    const { list, cell, kind, type, words } = this
    const named = namedIn(cell)
    const isCalledSo =
      type === '充值' ||
      cell('category') === '提现' ||
      (kind === 'expense' && /^(充值|转账)$/.test(cell('category')))
    if (isCalledSo && named.length > 0 && named.every((text) => ownWallet.test(text))) return true
    return (
      (list.isPaymentApp || type.endsWith('充值')) &&
      walletMoved.test(words) &&
      (kind !== 'income' || !words.includes('提现'))
    )
  }

  private isCalledOwn(): boolean {
    const { list, cell, told, words, texts } = this
    return (
      !list.columns.isOwnFile &&
      // "美团月付" and "还款"
      [
        list.countsAll ? words : told.join(' '),
        `${this.whom} ${cell('goods')}`,
        texts.join(' '),
        // "支付宝-还款" beside whoever has carried it.
        cell('holder') && cell('party'),
      ].some((text) => ownMoney.test(text) || cardBill.test(text))
    )
  }

  private isMovedAtBank(): boolean {
    // What an app pays out is earned where it comes, and leaves a wallet there.
    const isWithdrawn = this.kind === 'expense' && /提现(?!手续|服务)/.test(this.words)
    const hasBalance = this.list.columns.has('balance')
    return isWithdrawn || this.isCardPaid() || this.isCash() || (hasBalance && this.isMovedFromAccount())
  }

  private isCardPaid(): boolean {
    const { list, cell, kind } = this
    const isPayment =
      cardPayment.test(this.words) ||
      (list.isOfCreditCard &&
        !isRefund.test(this.deeds) &&
        /(^|\s)(\S{0,4}转([账帐][存转]?)?入|存入|现金存款)(\s|$)/.test(this.deeds))
    const isPaidBack = !list.signs.minusIsSpent && moneyOf(cell('amount'))?.sign === -1
    // A bank says so of a card only: what others pay back has their name.
    const isOfCard = list.isOfCreditCard || (list.columns.has('currency') && cell('summary') === '还款')
    const isNamedSo = list.isOfCreditCard && this.told.some((text) => paidToCard.test(text))
    return isNamedSo || (isPayment && (isPaidBack || (kind === 'income' && isOfCard)))
  }

  /** Not what somebody else got, or gave. */
  private isOfBank(): boolean {
    return !this.cell('holder') || ofBank.test(this.cell('holder'))
  }

  private isCash(): boolean {
    const { cell } = this
    const { columns } = this.list
    const happened = [cell('goods'), cell('summary'), cell('remark'), cell('way')].find(
      (text) => text && (cashAlone.test(text) || !ofBank.test(text)),
    )
    return (
      this.isOfBank() &&
      (cashAlone.test(happened ?? '') || (cell('way') === '现金' && columns.has('balance', 'holder'))) &&
      // Beside "微信收入" it was earned.
      (columns.has('balance') || cell('goods') !== '现金收入')
    )
  }

  /** Beside it stands what is left there. */
  private isMovedFromAccount(): boolean {
    const { cell, kind, told, whom } = this
    const isPutAside = !cell('holder') && told.some((text) => isKept(text, kind !== 'expense'))
    const isOwed =
      kind === 'expense' &&
      [...told, cell('way')].some((text) => isOfCreditAlone(text) || (this.isOfBank() && isRepaid(text)))
    const isToppedUp =
      kind === 'income' &&
      toppedUp.test(this.words) &&
      // A customer of whoever lists it.
      (!isPerson(whom.replace(accountBehind, '')) || this.isOwners())
    const isInvested =
      [cell('summary'), cell('way')].some((text) =>
        /^(\S{0,4}理财(产品)?|(银行|个人|快捷|账户)?(基金|国债|黄金|贵金属|定期))$/.test(text),
      ) ||
      isInvestedAt(whom, this.texts) ||
      (!isPerson(whom) && [cell('goods'), cell('remark')].some((text) => isForFunds.test(text)))
    return isPutAside || isOwed || isToppedUp || isInvested || moneyFund.test(whom)
  }
}
