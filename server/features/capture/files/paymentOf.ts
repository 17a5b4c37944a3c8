import { categoryWords } from '../../../core/words'
import { idsOfPeople } from '../../bill/exportFormat'
import { areAlike, knowsThing } from '../../category/categoryByWords'
import { withoutCarrier } from '../carriers'
import { isLent, isLentTo, maybeLoan } from '../loans'
import { moneyOf } from '../money'
import { isToOwnBank } from '../movedAtBank'
import { appBeside, namesNothing } from '../names'
import { shortened } from '../naming/shortened'
import { forPictures } from '../naming/width'
import { thingSold } from '../naming/wordsIn'
import { isTransfer, mayBeOwner, maybeToSelf } from '../owner'
import { creditAlone, isFee, isInstalment, isOfHome, isRefund } from '../payments'
import { type BillList, isCarriedOut, whomIn } from './BillList'
import { chargeIn, costIn, nameIn, thingOrSeller, withCost } from './billName'
import {
  type Importer,
  isComingBack,
  isWholeBack,
  type Kind,
  type Ownership,
  type Payment,
} from './filePayment'
import type { Cell } from './heads'
import { isPayee, isPayer, isTransferKind } from './kinds'
import { longestWords } from './ListTopic'
import { categoriesIn, isLoan, notesIn } from './OwnMoney'
import { cardAlone, RowTexts, written } from './RowTexts'
import { isTicketChanged } from './replaced'
import { sentIn } from './sentIn'
import {
  hasReturned,
  isBack,
  isReturned,
  isSaleReturned,
  keepsSome,
  refundedIn,
  sinceThen,
  whatItIs,
} from './whatItIs'

/** "生活服务" is none of a book, "住" and "住宿" may be in a hotel or at home, "保险" may be that of a car, "订阅" that of films, pens are among "文教娱乐", guitars among "玩具乐器", and "送礼请客", "饮料酒水", "旅游出行" and "家具家电" are two. */
const tellsCategory = (category: string) =>
  !/^(住(宿费?)?|还[款贷]|保险|(会员)?订阅|送礼请客|化妆饰品|水果生鲜|玩具乐器|饮料酒水|酒水饮料|旅[游行](出行|交通)|家[具居]家电|文[化教体](休闲|娱乐))$/.test(
    category,
  ) &&
  (category in categoryWords || category === '日常用品' || !namesNothing(category))

/** As much of it as stands beside a bill that isn't ticked. */
const longestState = 10

/** Above titles, whose words tell nothing: no "Blue Train" is paid for a journey. */
const ofTitles = /^(书|唱片|专辑|电影|[影片剧]|演出|剧目)[片名]?$/

const longestRemark = 200

/** "《茶馆》" is a book where books are sold, and a play in a theatre. */
const isTitle = /^《[^《》]+》(?=\s|$)/

/** What a restaurant is called tells more of a meal. */
const isFood = /^(蔬菜|零食|餐饮)$/

/** No bill has a longer one. */
const longestAccount = 50

/** "《冬日信箱》" is no letter box, "充值60钻石" buys no jewels, "鱼线两盘" no plates, a toothbrush as "情侣装" no clothes, and a car of bricks is a toy. */
const isSoldOtherwise = /《|充值|外卖|\d钻石|[\d一两二三四五六七八九十]盘$|.{3}情侣装$|乐高|积木|拼装/

export function paymentOf(
  list: BillList,
  ownCell: Cell,
  kind: Kind | null,
  datetime: string,
  amount: number,
): Payment {
  const row = new RowTexts(list, ownCell, kind, datetime, amount)
  const { cell, goods, party, told } = row
  const { isOwnFile } = list.columns
  const what = whatItIs(list, cell, kind, told)
  const name = nameIn(row)
  const thing = thingOrSeller(row, what, name)
  // Who rides to a hospital pays for the way.
  const isWhere = thing !== '' && thing === shortened(row.journey)
  const sold = thingSold(isWhere || isSoldOtherwise.test(thing) ? '' : forPictures(() => shortened(thing)))
  const cost = what === 'bill' && kind === 'expense' ? costIn(row) : ''
  const called = withCost(cost, thing, sold.thing)
  const costAlone = costAloneIn(row, called, cost)
  const categories = [row.subcategory, row.category, list.columns.isPayslip ? '工资' : '']
    .filter(Boolean)
    .map((category) => (row.journey && vans.test(category) ? '货运' : category))
  // Cars are charged anywhere.
  const isCharged = /充电(终端|桩|枪|量)/.test(list.columns.allNames)
  const partBack = moneyOf(/^已退款[(（]?[¥￥]?([\d.,]+)/.exec(cell('state'))?.[1] ?? '')?.cents ?? 0
  const isPacket = row.isOfApp && /^\S{0,2}红包/.test(cell('way'))
  // Of a red packet it is mostly the rest that comes back.
  const isRest = isPacket && kind === 'income' && cell('state') === '已退款'
  return {
    what,
    kind,
    bill: {
      flow_type: kind ?? (what === 'refund' ? 'income' : 'expense'),
      amount,
      datetime,
      categories: what === 'refund' || isMoneyBack(row) ? ['退款'] : categories.filter(tellsCategory),
      isOfApp: row.isOfApp,
      subject: list.topic.subject,
      hasName: list.topic.hasName,
      remark: isOwnFile ? cell('remark').slice(0, longestRemark) : called,
      note: isOwnFile
        ? withOwnCategory(cell, called)
        : shortened(list.isBook || list.isByHand ? row.note : payerIn(row)),
      sent: sentIn(list, cell, kind, {
        party,
        isFee: costAlone !== '',
        isForThing: [goods, row.note, cell('summary')].some(knowsThing),
      }),
      words: [
        ...(isCharged ? ['充电'] : []),
        ...(costAlone ? [costAlone] : wordsIn(row, categories, isWhere ? '' : called, sold)),
      ],
      ownership: isOwnFile ? ownershipOf(cell, list.importer) : null,
      doubt: doubtOf(list, cell, kind, name),
      refundOf: null,
      returned: null,
    },
    goods,
    party,
    order: withoutRounded(cell('order')),
    shopOrder: withoutRounded(cell('shopOrder')),
    partBack,
    isReturned: isReturned(list, cell, kind),
    isUndone:
      (isWholeBack(cell('state')) && !isRest) ||
      isBack(list, cell, kind) ||
      (row.isOfApp && kind === 'expense' && partBack === amount && amount > 0),
    isReturn:
      (['way', 'kind', 'summary', 'goods', 'remark'] as const).some((column) =>
        /^退(?![休役伍耕牧])|[-－—\s易]退款/.test(cell(column)),
      ) || [cell('way'), cell('kind')].some((text) => /(?<!全额|部分)退款$/.test(text)),
    // A till doesn't tell whose money went back.
    isReversal: (['way', 'kind', 'summary', 'goods', 'remark'] as const).some((column) =>
      (list.columns.isOfShop ? /冲正|撤销|退[款货]$/ : /冲正|撤销/).test(cell(column)),
    ),
    isPacket,
    isUntaken:
      row.isOfApp &&
      /^(转账|\S{0,2}红包)/.test(cell('way')) &&
      (kind !== 'expense' ? /退款/.test(cell('way')) : /全额退|^对方已退/.test(cell('state'))),
  }
}

/** "房租 12月": of what somebody has written nothing is lost. */
function withOwnCategory(cell: Cell, called: string): string {
  const note = cell('remark').slice(0, longestRemark)
  return note && !called.includes(note) ? note : called || cell('category')
}

/** "小鹿绘本馆" beside "工资" */
const payerIn = ({ kind, whom, list }: RowTexts) =>
  kind === 'income' && whom !== list.owner && !namesNothing(withoutCarrier(whom)) ? whom : ''

/** Of a "手续费" nothing was sent to anybody, and a "短信服务费" beside "一卡通账务" pays for no bus. */
function costAloneIn(row: RowTexts, called: string, cost: string): string {
  if (cost && called.endsWith(cost) && !row.all.some((text) => isOfHome.test(text))) return cost
  return called === chargeIn(row) || /(手续|短信(通知)?(服务)?)费$/.test(called) ? called : ''
}

function isMoneyBack({ list, cell, kind, goods, party, ownCategory }: RowTexts): boolean {
  const state = isSaleReturned(cell) ? '' : cell('state').replace(isComingBack, '')
  return (
    /^(退[款货]|refund)$/i.test(cell('kind')) ||
    list.columns.listsRefunds ||
    (kind === 'income' &&
      !ownCategory &&
      (list.isOfCreditCard || isRefund.test(`${goods} ${party} ${cell('summary')} ${cell('way')} ${state}`)))
  )
}

/** "小面" carries goods, and is no noodle soup where it goes somewhere. */
const vans = /^([小中大微]面|面包车|金杯|依维柯)|货车|平板|厢货|高栏|^\d(\.\d)?米/

/** Friends call themselves "芒果布丁". */
const isOfFood = (party: string) => areAlike(party, '米饭')
const sellsFood = /[店铺摊档行馆厂场]|水产|批发|老板|卖|超市|师傅|农|鲜|粮油|团长|[猪牛羊]肉/

/** What tells its category, what tells most first. */
function wordsIn(
  row: RowTexts,
  categories: string[],
  called: string,
  sold: ReturnType<typeof thingSold>,
): string[] {
  const { list, cell, told, journey, party } = row
  const { columns } = list
  const isNickname =
    row.isOfApp &&
    isTransfer.test(`${cell('way')} ${cell('kind')}`) &&
    isOfFood(party) &&
    !sellsFood.test(party)
  const { thing, category } = isNickname ? { thing: '', category: '' } : sold
  // What is in them was paid for elsewhere.
  if (columns.listsParcels) return ['快递']
  // "华西医院-保利中心" tells where somebody went, not what for.
  const things = told.filter(
    (text) =>
      text !== journey && !(text === party && (isNickname || (row.isSentToPerson && knowsThing(text)))),
  )
  return [
    [ofTitles.test(columns.kindOfGoods) ? columns.kindOfGoods : ''],
    [appBeside(party, row.goods)],
    isTitle.test(called) ? [party, cell('summary')] : [],
    // "夸克网盘" is no plate.
    [!row.isOfApp && told.includes(called) ? called : ''],
    // "防晒" in a tent's long title tells less.
    isFood.test(category) ? [] : [thing],
    isFood.test(category) ? [] : [category],
    things.slice(0, 1),
    things,
    [
      cell('way'),
      cell('summary') || list.topic.purpose,
      row.label,
      // How money came tells of no present.
      ...(columns.isOfRoads ? [] : categories.filter((name) => name !== '转账红包')),
      journey && (columns.isOfRoads ? '过路费' : '出行'),
      columns.thing,
      row.kind === 'income' ? columns.takings || list.topic.dayTakings : '',
      columns.kindOfGoods,
      category,
    ],
  ].map((texts) => texts.filter(Boolean).join(' ').slice(0, longestWords))
}

/** Spreadsheet programs save "4.2E+27", which many orders have in common. */
const withoutRounded = (order: string) => (/^(\d(\.\d+)?E\+\d+|\d{15}0{3,})$/i.test(order) ? '' : order)

/** Own money comes out of them, and what others have sent by way of them. */
const wallet = /^(支付宝|财付通)\S*公司$/

export const ofDeposit = '押金抵扣'
/** What a deposit has paid for was paid with it. */
const paidByDeposit = /押金(里面?|中)?抵|[从用]\S{0,2}押金(里面?|中)?扣/

function doubtOf(list: BillList, cell: Cell, kind: Kind | null, name: string): string {
  if (list.isGuessed) return '不一定是账单'
  const state = cell('state')
  if (state === '收支不明') return state
  const isBack = kind !== 'expense' && hasReturned.test(state)
  if (kind === 'expense' && [cell('goods'), cell('remark')].some((text) => paidByDeposit.test(text)))
    return ofDeposit
  if (keepsSome(list, cell)) return '手续费不明'
  const underWay = list.columns.isOwnFile
    ? undefined
    : [state, sinceThen(list, cell), cell('remark')].find((text) => isComingBack.test(text))
  if (underWay) return isComingBack.exec(underWay)?.[0].trim().slice(0, longestState) ?? ''
  // Neither it nor another column tells how much.
  const isPartBack = /^(已?部分退[款票货订]|退款?差价)$/.test(state) && !list.isPaymentApp
  if (isPartBack && refundedIn(list, cell, moneyOf(cell('amount'))?.cents ?? 0) === 0) return state
  // "付了，发票没开"
  const [done = ''] = state.split(/[，,；;]/)
  const isDone = [state, done].some((text) => isCarriedOut.test(text))
  const isOpen = !isBack && (!isDone || /^已付\d+元?$/.test(state))
  if (state && isOpen && (list.tellsStates || /失败/.test(state) || isTicketChanged(state)))
    return state.slice(0, longestState)
  const isSigned =
    moneyOf(cell('amount'))?.sign !== 0 || list.kindsByBalance.size > 0 || list.signs.minusIsSpent
  const isFromWallet =
    kind === 'income' &&
    list.columns.has('balance') &&
    wallet.test(cell('holder') || cell('party') || cell('goods') || cell('remark')) &&
    [cell('goods'), cell('remark'), cell('summary'), cell('way')].every(
      (text) => !isRefund.test(text) && (namesNothing(text) || wallet.test(text)),
    )
  const isUnsure =
    isFromWallet ||
    (cell('kind') === '报销' &&
      (list.namesKinds || !isSigned) &&
      !list.columns.listsClaims &&
      !list.columns.hasSides) ||
    (list.namesWays &&
      !isSigned &&
      !list.columns.namesPayees &&
      isTransferKind.test(cell('kind')) &&
      ![isPayee, isPayer].some((form) => form.test(cell('party') || cell('goods')))) ||
    // Of a book: it may have gone to somebody, or to another account.
    (list.namesKinds && !list.isPaymentApp && !name && categoriesIn(list, cell).includes('转账'))
  if (isUnsure) return '收支不明'
  const whom = withoutCarrier(whomIn(cell))
  if (
    isTransfer.test(`${cell('summary')} ${cell('way')} ${cell('kind')} ${cell('goods')}`) &&
    (mayBeOwner(list.owner, whom) ||
      list.likelyOwners.has(whom) ||
      cardAlone.test(whom) ||
      notesIn(cell).some(isToOwnBank))
  )
    return maybeToSelf
  const isOwed =
    list.topic.isOfDebts ||
    isLoan(list, cell) ||
    [cell('goods'), cell('remark')].some((text) =>
      isLentTo(text, withoutCarrier(cell('holder') || cell('party'))),
    ) ||
    (cell('summary') === '还款' &&
      !isInstalment.test(`${whom} ${cell('goods')} ${cell('remark')}`) &&
      !isFee.test(cell('goods'))) ||
    (isLent(
      [cell('goods').replace(written, ''), list.isByHand ? cell('party') : '', cell('remark')].join(' '),
    ) &&
      !(['summary', 'way', 'party', 'holder', 'subcategory'] as const).some((column) =>
        isOfHome.test(cell(column)),
      ) &&
      !/利息$/.test(cell('goods'))) ||
    // "花呗" in a book may pay for what stands there already.
    (kind === 'expense' &&
      !list.isPaymentApp &&
      [cell('goods'), cell('remark') || cell('category')].some((text) => creditAlone.test(text)))
  return isOwed && !list.columns.isOwnFile && !list.columns.listsPresents ? maybeLoan : ''
}

/**
 * What somebody who isn't in the book has owned comes as the importer's. A file that names nobody is their own export,
 * and its accounts are those of whoever owns the bill.
 */
function ownershipOf(cell: Cell, { userId, partnerId }: Importer): Ownership {
  const named = idsOfPeople(cell('people'))
  const [self, other] = named.length > 0 ? named : [userId, partnerId]
  const accountSide = cell(named.length > 0 ? 'accountSide' : 'side')
  const idOf = (side: string) => (side === '对方' ? other : self)
  const isPartners = partnerId !== null && idOf(cell('side')) === partnerId
  return {
    owner_id: cell('side') === '共同' ? null : isPartners ? partnerId : userId,
    account: cell('account').slice(0, longestAccount),
    category: cell('category'),
    isOwnAccount: accountSide !== '' && idOf(accountSide) === userId,
  }
}
