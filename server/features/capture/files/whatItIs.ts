import { knowsThing } from '../../category/categoryByWords'
import { withoutCarrier } from '../carriers'
import { moneyAtEnd, moneyOf } from '../money'
import { isKept, isOfCreditAlone, isRepaid } from '../movedAtBank'
import { isPerson } from '../names'
import { longestName } from '../naming/width'
import { isSentByOwner } from '../owner'
import {
  cardPayment,
  cashAlone,
  intoFund,
  isFee,
  isInstalment,
  isOfHome,
  isRefund,
  neverPaid,
  ownMoney,
  paidByOthers,
  toppedUp,
} from '../payments'
import { type BillList, whomIn } from './BillList'
import { backIn, type Kind, type Payment, partBack, wholeBack } from './filePayment'
import type { Cell } from './heads'
import { kindNamed, kindsIn, neither } from './kinds'

/** Books without transfers or debts have categories for them. */
const movedKind = new RegExp(
  `^(${[
    '还(信用卡|花呗|白条)|(信用卡|花呗|白条)还款|借[入出款钱来支][款的]?(出去)?|外借|预支|借(钱|款)?给.{1,4}|攒着|还入',
    '收回|([收追讨]回|收|归还)(借款|欠款|借出|[债账])|讨回|还([借欠]?[债钱款])?|.{0,4}还[我钱]|别人还款?|还([工农中建交招邮]行|浦发|广发|中信|平安|民生|兴业|光大|华夏)|还给(别人|他人|朋友)|[债负][务债权]',
    '(期初|初始)(余额|资金)|余额(调整|变更|修正|校[准正])|(修正|调整|修改|校[准正])余额|平账|对账调整|盘[盈亏]',
    '转[入出存款]|(内部|账户|理财)[转互]转?[账转]|[存取][钱款现]|存取款?|攒钱|储蓄|存钱罐',
    '(基金|理财|股票)(买入|卖出|定投|申购|赎回|[入出]金)',
    "(transfer )?(to|from) '.+'|transfer (to|from) .+|(account|internal) transfers?",
    'init_amount|(initial|opening|starting|modified) bal(ance)?\\b.*|balance adjustment|credit card (re)?payment|(atm|cash) withdrawal',
    'savings|lending|lent money|borrow(ed|ing)|loan repaid|wallet top-?up|(fund|stock) purchase|stocks',
  ].join('|')})$`,
  'i',
)

/** A book's category: what somebody has lent goes back to them, or a card is paid. */
export const paysBack = /^还([借欠]?[债钱款])?$/
const isToSomebody = (cell: Cell) =>
  (['subcategory', 'party', 'goods', 'remark'] as const).some((column) =>
    /[舅叔姨姑伯哥姐弟妹爸妈爷奶婆嫂]|亲戚|朋友|同[学事]/.test(cell(column)),
  )

const hasComeBack = /^(?!.*[未待不中]).*(成功|完成|到账|已退)/

/** Of what a list calls an income: own money comes from a wallet. */
const isEarned =
  /(?<!本金.{0,2})(收益|利息)|返现|分红|股息|^(?!.*(微信|支付宝|零钱|余额宝?|钱包)\S{0,2}提[现到]).*提现(?!到\S{0,4}[行卡])/

/** What own money has brought, but not together with it. */
const isYield = /^\S{0,12}(?<!本金\S{0,2})(收益|分红|红利|派息)(发放|分配|到账|入账)?$/

/** Whoever pays back half of a dinner has eaten it. */
const isShare = /..(那顿|那次)?的?(一半|那份)$|AA制?的?钱?$/i

/** What comes out of it was earned before. */
const ownPurse = /(零钱|余额|钱包)$/

const moneyFund = /^(余[额利]宝|(微信)?零钱通?|(支付宝)?余额|理财通|小金库)$/

/** All that was bought with a card, or on credit. */
const cardBill =
  /(信用卡|花呗|白条)\S{0,2}\s?\S{0,6}账单(?!分期)|(花呗|白条|[月分]付)分期[-－—\s]?(第\S{1,2}期|\d+\/\d+)|账单 \S{0,4}信用卡(?=\s|$)|(^|\s)交(?![行通易])\S{0,3}信用卡/

const isOwnType = /^(借款|放款|兑[换出入回]|(自动|单次|定时)转入|预授权(撤销|取消|解[除冻]|冻结)?)$/

/** But not that of a phone or a game. */
const walletMoved =
  /^(?!.*(steam|epic|psn|xbox|eshop|战网|游戏)).*(^|[\s包付团东音])(余额|钱包)(充值|提现(?!手续|服务))/i

/** Where a fee was paid tells less than which. */
export const ofBank = /银行$|^[工农中建交招]行$|[分支]行|ATM|^\S{0,2}现金$|清算/

/** What is topped up there is still one's own. */
const ownWallet =
  /^((微信|支付宝|云闪付|银联|财付通|(京东|美团|抖音|百度)(?=.*[包钱额户]))(支付)?)?(红包|电子|数字人民币)?(零钱|余额宝?|钱包|账户)?(充值)?$|^[^(（]*([工农中建交招]行|银行)(\S{0,3}卡)?(\W*\d{4}\W*)?$/

/** "周*芳(150****3345)" */
const accountBehind = /[(（][^()（）]*[\d*@][^()（）]*[)）]$/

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

/** "原路退回" tells of money that has come back, and "已退回" of what was paid. */
export const hasReturned = /^(原路|资金|押金|款项)?退[回还票]/

/** How much of what was paid has come back, in cents, as its own row tells in one place or another. */
export function refundedIn(list: BillList, cell: Cell, paid: number): number {
  if (cell('refunded')) return moneyOf(cell('refunded'))?.cents ?? 0
  const states = [cell('state'), cell('afterSale')]
  // Payment apps list it once more.
  const noted =
    /已退款([\d.,]+)/.exec(cell('amount')) ??
    (list.isPaymentApp ? /退款金额[:：¥￥]*([\d.,]+)/.exec(states.join(' ')) : null)
  if (noted || list.isPaymentApp) return moneyOf(noted?.[1] ?? '')?.cents ?? 0
  const told = states.map((state) => backIn(state, paid)).find(Boolean)
  if (told || !list.notesRefunds) return told ?? 0
  const notes = [cell('remark'), list.isByHand ? cell('goods') : '', `${cell('state')} ${cell('remark')}`]
  return notes.map((note) => partBack(note, paid)).find(Boolean) ?? 0
}

/** Beside "已退款" may stand that it was a part, and a ticket that was given back has cost the rest. */
function isPartBack(list: BillList, cell: Cell): boolean {
  const paid = moneyOf(cell('amount'))?.cents ?? 0
  const refunded = refundedIn(list, cell, paid)
  return refunded > 0 && refunded < paid
}

/** Payment apps list what has come back once more, and others may do so with a minus. */
export function isReturned(list: BillList, cell: Cell, kind: Kind | null): boolean {
  const paid = moneyOf(cell('amount'))
  // "退款成功 ¥16" of 16 is all of it.
  const withoutPaid = (text: string) => {
    const told = moneyAtEnd(text)
    return told && told.money.cents === paid?.cents ? told.before : text
  }
  const isWhole =
    [cell('state'), cell('afterSale')].some(
      (text) => wholeBack.test(withoutPaid(text)) || (paid?.cents && backIn(text, paid.cents) === paid.cents),
    ) || cell('afterSale') === '是'
  if (!isWhole || list.isPaymentApp || (kind === 'income' && !list.columns.namesCustomers)) return false
  return !isPartBack(list, cell) && (paid?.sign !== -1 || list.hasMinus(kind ?? 'expense'))
}

/** All of it, as its own row tells. */
export function isBack(list: BillList, cell: Cell, kind: Kind | null): boolean {
  // Of a purchase that counts no more, as much has come back as was paid.
  const paid = moneyOf(cell('amount'))?.cents
  const isUndone =
    (list.isPaymentApp || list.columns.namesRefunds) &&
    kind !== 'income' &&
    !isRefund.test(cell('goods')) &&
    paid !== undefined &&
    moneyOf(cell('refunded'))?.cents === paid
  return isUndone || cell('amount').includes('全额退款') || isReturned(list, cell, kind)
}

/** As people write beside it. */
const stillOwed = /^还?[没未]([给交结]|付款?)$/

export function whatItIs(list: BillList, cell: Cell, kind: Kind | null, told: string[]): Payment['what'] {
  const state = cell('state')
  if (state === paidByOthers) return 'others'
  if (list.columns.listsRefunds) return state && !hasComeBack.test(state) ? 'unpaid' : 'bill'
  // Without a column for it, a note tells so.
  const isNoted = list.isPaymentApp || (list.isByHand && stillOwed.test(cell('remark')))
  const outcome = state || (isNoted ? cell('remark') : '')
  if ((neverPaid.test(outcome) && !isPartBack(list, cell)) || isBack(list, cell, kind)) return 'unpaid'
  // Its purchase may be listed as undone.
  const isUndoing = [cell('kind'), cell('way')].some((text) =>
    /^(消费|支付|付款|POS|预授权完成)?撤销$/i.test(text),
  )
  if (kind === 'income' && isUndoing) return 'refund'
  if (list.isPaymentApp && kind !== 'expense') {
    if (isRefund.test([cell('category'), cell('way'), cell('goods')].join(' '))) return 'refund'
    // "退款成功" is what has come back, and "已退款" what was paid.
    if ([cell('way'), kind ? '' : cell('goods'), outcome].some((text) => hasReturned.test(text)))
      return 'refund'
    if (isRefund.test(outcome)) return !kind && outcome.startsWith('已') ? 'unpaid' : 'refund'
  }
  if (isMoved(list, cell, kind, told)) return 'moved'
  if (kind) return 'bill'
  const isNeither = cell('kind')
    ? neither.test(cell('kind')) || list.isRepaid(cell('kind'))
    : list.isPaymentApp
  return isNeither ? 'moved' : 'unknown'
}

/** Own money that went from one place to another, or what was owed. */
function isMoved(list: BillList, cell: Cell, kind: Kind | null, told: string[]): boolean {
  // A bank counts whatever comes and goes.
  const hasBalance = list.columns.has('balance')
  const isBank =
    !list.namesKinds ||
    list.columns.hasSides ||
    hasBalance ||
    list.columns.has('holder') ||
    list.columns.hasBookedDays ||
    list.isOfCreditCard
  const deeds = [...told, cell('summary'), cell('way')].join(' ')
  const words = `${deeds} ${cell('kind')}`
  const isPaidBack = !list.signs.minusIsSpent && moneyOf(cell('amount'))?.sign === -1
  const isCardPaid =
    (cardPayment.test(words) ||
      (list.isOfCreditCard && /(^|\s)(\S{0,4}转([账帐][存转]?)?入|存入|现金存款)(\s|$)/.test(deeds))) &&
    (isPaidBack ||
      // A bank says so of a card only: what others pay back has their name.
      (kind === 'income' && list.columns.has('currency') && cell('summary') === '还款') ||
      (list.isOfCreditCard && kind === 'income'))
  const whom = whomIn(cell)
  // Of a passbook.
  const note = cell('holder') || cell('party') ? '' : cell('remark')
  const isOwner =
    [whom, withoutCarrier(whom), cell('holder') || cell('party') || cell('goods'), note].some((name) =>
      [list.owner, '本人'].some((owner) => isSentByOwner(owner, name, words, kind === 'income')),
    ) ||
    (/^[A-Z]+ [A-Z ]+$/.test(list.owner) && /\btransfer\b/i.test(words) && words.includes(list.owner))
  const isPutAside = hasBalance && !cell('holder') && told.some((text) => isKept(text, kind !== 'expense'))
  const isOfBank = !cell('holder') || ofBank.test(cell('holder'))
  const isOwed =
    hasBalance &&
    kind === 'expense' &&
    [...told, cell('way')].some((text) => isOfCreditAlone(text) || (isOfBank && isRepaid(text)))
  const isInFund = hasBalance && moneyFund.test(whom)
  const happened = [cell('goods'), cell('summary'), cell('remark'), cell('way')].find(
    (text) => text && (cashAlone.test(text) || !ofBank.test(text)),
  )
  const isCash =
    isOfBank &&
    (cashAlone.test(happened ?? '') || (cell('way') === '现金' && list.columns.has('balance', 'holder'))) &&
    // Beside "微信收入" it was earned.
    (hasBalance || cell('goods') !== '现金收入')
  const isToppedUp =
    hasBalance &&
    kind === 'income' &&
    toppedUp.test(`${words} ${cell('kind')}`) &&
    // A customer of whoever lists it.
    !(isPerson(whom.replace(accountBehind, '')) && !isOwner)
  // What an app pays out is earned where it comes, and leaves a wallet there.
  const isWithdrawn = kind === 'expense' && /提现(?!手续|服务)/.test(words)
  const isInvested =
    hasBalance &&
    [cell('summary'), cell('way')].some((text) =>
      /^(\S{0,4}理财|(银行|个人|快捷|账户)?(基金|国债|黄金|贵金属|定期))$/.test(text),
    )
  const texts = (['category', 'subcategory', 'way', 'summary', 'goods', 'remark'] as const).flatMap(
    (column) => cell(column) || [],
  )
  const isOfBook =
    !list.isPaymentApp &&
    !hasBalance &&
    !list.columns.has('holder') &&
    (list.columns.has('category') || list.namesKinds)
  const isCounted =
    kind === 'expense'
      ? texts.some((text) => isFee.test(text) || isOfHome.test(text)) ||
        // What a phone or a game gets is spent.
        (isOfBook &&
          /\btop.?up\b/i.test(texts.join(' ')) &&
          !keepsWallets.test([whom, ...texts].join(' '))) ||
        ((isOfBook || list.isByHand) && isInstalment.test(texts.join(' ')))
      : kind === 'income' &&
        (texts.some((text) => isYield.test(text) || isShare.test(text)) ||
          ((list.isPaymentApp || isOfBook) && !ownPurse.test(whom) && isEarned.test(texts.join(' '))))
  const isMovedAtBank = [
    isCardPaid,
    isPutAside,
    isOwed,
    isInFund,
    isCash,
    isToppedUp,
    isInvested,
    isWithdrawn,
  ].some(Boolean)
  const isOwnMoney =
    !list.columns.isOwnFile &&
    !isCounted &&
    // "美团月付" and "还款"
    [isBank ? words : told.join(' '), `${whom} ${cell('goods')}`, texts.join(' ')].some(
      (text) => ownMoney.test(text) || cardBill.test(text),
    )
  const type = list.columns.listsRepayments ? '还款' : cell('way') || (list.namesKinds ? '' : cell('kind'))
  const seller = cell('party') || cell('holder')
  const isOfShop =
    kind === 'expense' &&
    told.some((text) => isStored.test(text)) &&
    knowsThing(seller) &&
    !keepsWallets.test(seller)
  if (list.columns.isOfOrders || isOfShop) return false
  // Its own word for it tells more than a book's title on funds, but what was owed may be called an expense.
  if (list.sortsOwnMoney && kind && !words.includes('还款'))
    return (
      isOwner ||
      isOwnType.test(type) ||
      (kind === 'expense' && [type, cell('goods')].some((text) => /^(\S{0,4}(余额|零钱))?提现$/.test(text)))
    )
  const isMovedByType =
    // What was bought on credit is listed too.
    (kind !== 'income' && !isCounted && (ownMoney.test(type) || type === '还款')) ||
    (kind === 'expense' && /^(基金|股票|炒股)$/.test(cell('subcategory') || cell('category'))) ||
    (kind !== 'income' &&
      [type, cell('category')].some((name) => /^(投资)?理财$|^投资$/.test(name)) &&
      (ownMoney.test(words) || /[宝盈利](\s|$)|(^|\s)(基金|股票|国债)(\s|$)/.test(words))) ||
    (!list.columns.isOwnFile &&
      !isCounted &&
      [
        cell('subcategory') || cell('category') || (isOfBook ? cell('goods') : ''),
        ...categoriesIn(list, cell),
      ].some((name) =>
        kind === 'income'
          ? /^(银行)?贷款$/.test(name) || (movedKind.test(name) && name !== '还钱')
          : movedKind.test(name) && !(paysBack.test(name) && isToSomebody(cell)),
      )) ||
    isOwnType.test(type) ||
    (kind === 'income' && /^\S{0,3}充值$/.test(type)) ||
    ((type === '充值' ||
      /^提现$/.test(cell('category')) ||
      (kind === 'expense' && /^(充值|转账)$/.test(cell('category')))) &&
      namedIn(cell).length > 0 &&
      namedIn(cell).every((text) => ownWallet.test(text))) ||
    ((list.isPaymentApp || type.endsWith('充值')) &&
      walletMoved.test(words) &&
      (kind !== 'income' || !words.includes('提现')))
  const isTransfer = !/^(|0|false|no|否)$/i.test(cell('transfer')) || (cell('movedFrom') && cell('movedTo'))
  const isUncounted =
    /^(1|true|yes|是)$|不计入?收支/i.test(cell('uncounted')) || /^(0|false|no|否)$/i.test(cell('counted'))
  return [
    isUncounted,
    list.topic.isOwnMoney,
    list.topic.isOfSavings,
    list.topic.isOfFund && [...told, type].some((text) => intoFund.test(text)),
    isTransfer,
    isLoaded(list, cell, kind),
    isMovedByType,
    isOwnMoney,
    isBank && isMovedAtBank && !isCounted,
    isOwner && (isBank || list.isPaymentApp || /转[账帐]|汇款/.test(words)),
  ].some(Boolean)
}

/** Without a column for the second one, "餐饮-午餐" may name both; beside one "交通/车辆" is a single category. */
export function categoriesIn(list: BillList, cell: Cell): [string, string] {
  const whole = cell('category')
    .slice(0, longestName * 4)
    // "🍜 餐饮"
    .replace(/^(\p{Extended_Pictographic}|\u200D|\uFE0F)+\s*(?=\p{L})/u, '')
  const [category = '', ...others] = list.columns.has('subcategory') ? [whole] : kindsIn(whole)
  return [cell('subcategory') || (others.at(-1) ?? ''), category]
}
