import { categoryWords } from '../../../core/words'
import { idsOfPeople } from '../../bill/exportFormat'
import { knowsThing } from '../../category/categoryByWords'
import { isCarrier, withoutCarrier } from '../carriers'
import { isLent } from '../loans'
import { moneyAtEnd, moneyOf } from '../money'
import { appOf, goodsAndNote, isPerson, mostTellingFirst, namesKind, namesNothing, tells } from '../names'
import { isOwnThing } from '../naming/beside'
import { isPlace, nameOf, textsIn } from '../naming/nameOf'
import { shortened } from '../naming/shortened'
import { fits, longestName } from '../naming/width'
import { thingSold } from '../naming/wordsIn'
import { fullName, mayBeOwner, maybeToSelf } from '../owner'
import {
  cardPayment,
  cashAlone,
  creditAlone,
  isFee,
  isOfHome,
  isRefund,
  ownMoney,
  refundNote,
} from '../payments'
import { type BillList, isCarriedOut, whomIn } from './BillList'
import { longestWords } from './ListTopic'
import { isKind } from './columns'
import { type Importer, type Kind, type Ownership, type Payment, wholeBack } from './filePayment'
import type { Cell } from './heads'
import { isPayee, isPayer, isTransferKind, kindNamed, presentIn } from './kinds'
import { categoriesIn, isLoaded, ofBank, paysBack } from './OwnMoney'
import { isTransfer, sentIn } from './sentIn'
import { hasReturned, isBack, isReturned, whatItIs } from './whatItIs'

/** "买药" beside a name tells more than "转账" does. */
const tellsWhy = (text: string) => tells(text) || (knowsThing(text) && !(text in categoryWords))

/** "生活服务" is none of a book, "住" and "住宿" may be in a hotel or at home, "保险" may be that of a car, "订阅" that of films, pens are among "文教娱乐", guitars among "玩具乐器", and "送礼请客", "饮料酒水", "旅游出行" and "家具家电" are two. */
const tellsCategory = (category: string) =>
  !/^(住(宿费?)?|还[款贷]|保险|(会员)?订阅|送礼请客|化妆饰品|水果生鲜|玩具乐器|饮料酒水|酒水饮料|旅[游行](出行|交通)|家[具居]家电|文[化教体](休闲|娱乐))$/.test(
    category,
  ) &&
  (category in categoryWords || category === '日常用品' || !namesNothing(category))

/** "给妈妈" among somebody's own kinds tells more than a note beside it. */
const givenTo = /^给\p{Script=Han}{0,3}[爸妈爹娘爷奶公婆父母哥姐弟妹]$/u

/** Above titles, whose words tell nothing: no "Blue Train" is paid for a journey. */
const ofTitles = /^(书|唱片|专辑|电影|[影片剧]|演出|剧目)[片名]?$/

/** "书法" stands before "第二期尾款" and "春季班": they tell which part of it was paid. */
const ofPart =
  /^(第[一二三四五六\d]+[期次季]|[春夏秋冬](季|班|$)|[寒暑]假|[首尾余]款|[定订押]金|续[费课报]|补差|次卡|报名费|\S?学费)/

/** How a present was made tells nothing of it. */
const isWay = /^(|现金|微信|支付宝|转账|红包)$/

/** "黄山" stands before "团费": anybody has been on many trips. */
const ofTrip =
  /^\S{0,2}(团费|车费|路费|[门船车机铁]票|索道|缆车|住宿费?|酒店|民宿|[一二两三四五六七八九\d][日天]游)$/

const longestRemark = 200

/** What a restaurant is called tells more of a meal. */
const isFood = /^(蔬菜|零食|餐饮)$/

/** No bill has a longer one. */
const longestAccount = 50

/** Before what people write to each other. */
const written = /^(.*付款方(留言|备注)|(收款方|转账)备注)[:：]/

/** How an order has come to the bank tells nothing of it. */
const isChannel = /^(互联网|网联|电子商务|柜[面台]|(网上|手机|掌上)银行|[网掌]银)$/

/** What moving the money has cost, how much of it has come back, or what else is in it. */
const aside = new RegExp(
  `^(服务费[¥￥]?[\\d.]+|(已?[包内]?含|不含)\\S{0,8}[费税][¥￥]?[\\d.]*元?|${refundNote.source})$`,
  'i',
)

/** What the bank or the app gets: "利息" of "电暖气 分期1/6 利息", and "服务费" beside what a customer has bought. */
const cost =
  /(?:^|[-－—:：\s])((?:交易|支付|平台|技术|提现|分期|跨行)?(?:手续费|(?<!\p{Script=Han}{3})服务费|利息|罚息|违约金|滞纳金))(?=$|[\s[(（【])/u

/** "HKD 58.00" is what it has cost there. */
const elsewhere =
  /(^|\s|订单金额)\s*(HK\$|(HKD|MOP|TWD|JPY|KRW|USD|SGD|THB|EUR|GBP|CAD|AUD)\s?)\d[\d,]*(\.\d+)?(?=\s|$)/g

/** "《冬日信箱》" is no letter box, "充值60钻石" buys no jewels, "鱼线两盘" no plates, a toothbrush as "情侣装" no clothes, and a car of bricks is a toy. */
const isSoldOtherwise = /《|充值|外卖|\d钻石|[\d一两二三四五六七八九十]盘$|.{3}情侣装$|乐高|积木|拼装/

/** "美团打车-2月7日09:12" */
const moment = /[-－—\s]+\d{1,2}月\d{1,2}日\s?\d{1,2}[:：]\d{2}$/
/** "1号交的话费50" stands beside 50 yuan of the first; but of "我给了50" nothing is left without them. */
const sumBehind = /(?<=\p{Script=Han}{2}(?<![了过共花给你的]))\d+(\.\d+)?$/u
const ownDay = /^(?:\d{1,2}月)?(\d{1,2})[号日](?:[交缴付]的)?(?=\p{Script=Han}{2})/u
/** That of a phone or an account. */
const numberAlone = /^[\d*\s-]{7,}$/

const transferAlone = /^(手机|网银)?转[账帐]$/
/** "中国银行 [4410]" tells less than whose it is. */
const cardAlone = /^\p{Script=Han}{2,6}银行\p{Script=Han}{0,3}\s?[[(（【]\D{0,2}[\d*]{4,}[\])）】]$/u

/** A bank may have one column for whom it went to and what for: "沈一诺 新家的窗帘". */
function withSender(list: BillList, cell: Cell): Cell {
  const column = cell('goods') ? 'goods' : 'remark'
  const [, sender = '', why = ''] = /^(\S{2,3})\s+(\S.*)$/s.exec(cell(column)) ?? []
  const isTold = cell('holder') !== '' || cell('party') !== '' || !list.columns.has('balance')
  const way = `${cell('summary')} ${cell('way')}`
  const isSent = isTransfer.test(way) || /[入来]账/.test(way)
  if (isTold || !isSent || !fullName.test(sender) || sender === list.owner) return cell
  return (asked) => (asked === 'holder' ? sender : asked === column ? why : cell(asked))
}

export function paymentOf(
  list: BillList,
  row: Cell,
  kind: Kind | null,
  datetime: string,
  amount: number,
): Payment {
  const cell = withSender(list, row)
  // Beside signs alone the way tells what was paid for, as a bank's does.
  const isPaymentApp = list.isPaymentApp && list.namesKinds
  const { isOwnFile } = list.columns
  const ownGoods = `${kind ?? 'expense'}Goods` as const
  const givenKind = [cell('subcategory'), cell('category')].find((name) => givenTo.test(name)) ?? ''
  const hasOwnRoom = fits(`${givenKind} ${cell('remark')}`) || !knowsThing(cell('remark'))
  const ofKind = hasOwnRoom ? givenKind : ''
  const allGoods = cell(list.columns.has(ownGoods) ? ownGoods : 'goods') || ofKind
  const withoutSum = (whole: string) => {
    if (isOwnFile) return whole
    const text = numberAlone.test(whole) ? '' : whole.replace(elsewhere, ' ').replace(moment, '').trim()
    const told = moneyAtEnd(text)
    const isAlone = told?.money.cents === amount && /[^了过共花]$/.test(told.before)
    if (told && isAlone) return told.before
    const [sum = ''] = sumBehind.exec(text) ?? []
    const rest = moneyOf(sum)?.cents === amount ? text.slice(0, -sum.length) : text
    const [day = '', number] = ownDay.exec(rest) ?? []
    return Number(number) === Number(datetime.slice(8, 10)) ? rest.slice(day.length) : rest
  }
  const holder = cell('holder')
  // The bank's own office tells less than whom money went to.
  const thing = withoutSum(allGoods.replace(written, ''))
  const isAccount =
    (holder && /[分支]行$/.test(thing)) || ((cell('party') || holder) && cardAlone.test(thing))
  const goods = isAccount ? '' : thing
  const note = withoutSum(cell('remark').slice(0, longestWords).replace(aside, '').replace(written, ''))
  const summary =
    cell('summary') || (tells(goods) && (!list.columns.namesWhere || knowsThing(goods)) ? '' : list.topic.purpose)
  const isTown =
    list.isCity(cell('party')) ||
    /[分支]行$/.test(cell('party')) ||
    (holder !== '' && !isCarrier.test(holder) && isPlace(cell('party')))
  const shop = isTown && (goods || holder || cell('category')) ? '' : cell('party')
  const party = shop || holder
  // "百佳超市" stands beside "财付通支付科技有限公司".
  const isCarried =
    isCarrier.test(holder) && [goods, note, shop].some((text) => !namesNothing(withoutCarrier(text)))
  // Everybody knows who takes "账户服务费".
  const isOfBank = ofBank.test(holder) && /[费息]$/.test(goods)
  // A bank's interest comes from nobody else.
  const isInterest =
    kind === 'income' && isPerson(holder) && /[利结]息/.test(`${cell('summary')} ${cell('way')}`)
  const whom = isCarried || isOfBank || isInterest ? '' : holder
  const bothEnds = [cell('from'), cell('to')].filter(Boolean).join('-')
  // Where it went tells more than half of that. At the end of a road "西站" is no railway station.
  const goal = list.columns.isOfRoads && cell('to') ? `过路费 ${cell('to')}` : cell('to')
  const journey = bothEnds.length > longestName ? goal || bothEnds : bothEnds
  // "代发工资" of a bank, but not "网联协议支付".
  const happened = !isPaymentApp && !kindNamed(cell('way')) && knowsThing(cell('way')) ? cell('way') : ''
  const texts = [...goodsAndNote(goods, note), journey, shop, holder, summary, happened]
    .filter((text) => text && text !== '合计')
    .map(withoutCarrier)
  const told = mostTellingFirst(texts)
  // "华西医院-保利中心" tells where somebody went, not what for.
  const isSentToPerson =
    (isTransfer.test(`${summary} ${cell('way')}`) || transferAlone.test(goods)) &&
    (isPerson(party) || fullName.test(party))
  const things = told.filter(
    (text) => text !== journey && !(isSentToPerson && text === party && knowsThing(text)),
  )
  const what = whatItIs(list, cell, kind, told)
  const [subcategory, ownCategory] = isOwnFile ? ['', cell('category')] : categoriesIn(list, cell)
  // "类型" may tell what was paid for.
  const category = ownCategory || (list.namesKinds ? presentIn(cell('kind')) : cell('kind'))
  const categories = [subcategory, category, list.columns.isPayslip && '工资'].flatMap((name) => name || [])
  const isBank = list.columns.has('holder') || (happened !== '' && !list.namesKinds)
  const why = withoutCarrier((!transferAlone.test(goods) && goods) || note || goods)
  const whoAndWhy = `${holder} ${why}`
  const isSent = isSentToPerson && tellsWhy(why)
  const areBoth = (isSent || list.columns.namesPeople) && holder !== '' && !isWay.test(why) && fits(whoAndWhy)
  // A present is known by whoever made it, whatever else is noted there.
  const remark = list.columns.listsPresents && holder !== '' && !fits(whoAndWhy) ? '' : note
  const isBetweenPeople = cell('category') === '转账红包' || cell('way') === '群收款'
  const isMessage = written.test(allGoods) || (isPaymentApp && isBetweenPeople)
  const nameBeside = (party: string) =>
    nameOf({
      writer: isPaymentApp ? 'app' : isBank ? 'bank' : 'book',
      isIncome: kind === 'income',
      texts: textsIn({
        party,
        holder: whom,
        [isMessage ? 'message' : 'goods']: areBoth ? whoAndWhy : goods,
        remark,
        summary,
        journey,
        way: isKind.test(cell('way')) || isChannel.test(cell('way')) ? '' : cell('way'),
        subcategory,
        category,
      }),
    })
  const nameAlone = list.hasOneParty ? nameBeside('') : ''
  const nameBoth = tells(nameAlone) ? nameAlone : nameBeside(shop)
  // "小宇数学" in a list of wages: all of them are wages.
  const isOfAll = nameBoth !== '' && nameBoth === list.topic.purpose && !cell('summary')
  const toldName = isOfAll && tells(shop) ? shortened(shop) : nameBoth
  const [label = ''] = /[^#＃,，;；、|\s]+/.exec(cell('label')) ?? []
  const place = list.isByHand && ofTrip.test(toldName) && isPlace(cell('party')) ? cell('party') : ''
  const whole = ofPart.test(toldName) ? [label, subcategory, ownCategory].find(isOwnThing) : place
  const name =
    whole && !toldName.includes(whole) && fits(`${whole} ${toldName}`) ? `${whole} ${toldName}` : toldName
  // A cash machine's place doesn't tell what has happened there.
  const moved =
    (isPaymentApp && !namesNothing(cell('way')) && cell('way')) ||
    [...told, cell('way'), cell('category'), list.namesKinds ? '' : cell('kind')].find(
      (text) => ownMoney.test(text) || cardPayment.test(text),
    ) ||
    (party === '' && told.find((text) => cashAlone.test(text))) ||
    (isLoaded(list, cell, kind) && cell('way'))
  const charge = [cell('way'), cell('kind')].find((text) => ofPlatform.test(text))
  const thingOrSeller =
    (what === 'moved' &&
      (shortened(moved || '') ||
        name ||
        (kindNamed(cell('kind')) && ownCategory) ||
        cell('kind') ||
        cell('movedTo') ||
        ownCategory)) ||
    // Its purchase was called so.
    (what === 'refund' && tells(goods) && shortened(goods)) ||
    // "转账-退款" tells more than "微信转账".
    (what === 'refund' && name !== '' && namesNothing(name) && shortened(cell('way'))) ||
    (isFee.test(cell('way')) && ofBank.test(name) && shortened(cell('way'))) ||
    (kind === 'expense' && !/[费佣]/.test(name) && charge) ||
    name ||
    (isOwnThing(label) && shortened(label)) ||
    shortened(ownCategory) ||
    // "理财分红" tells more than a category.
    (kindNamed(cell('kind')) || namesKind(cell('kind')) ? '' : shortened(cell('kind')))
  // Who rides to a hospital pays for the way.
  const isWhere = thingOrSeller !== '' && thingOrSeller === shortened(journey)
  const sold = thingSold(isWhere || isSoldOtherwise.test(thingOrSeller) ? '' : thingOrSeller)
  const costs = [allGoods, cell('remark'), cell('summary')].flatMap((text) => cost.exec(text)?.[1] ?? [])
  // A "服务费" that somebody else has got is paid for what they do.
  const paidCost =
    (what === 'bill' && kind === 'expense' && costs.find((text) => !text.endsWith('服务费') || !party)) || ''
  const isTold = !paidCost || /[费息金]$/.test(thingOrSeller)
  const called = isTold
    ? thingOrSeller
    : ([thingOrSeller, sold.thing].map((thing) => `${thing} ${paidCost}`.trim()).find(fits) ?? paidCost)
  // Of a "手续费" nothing was sent to anybody, and a "短信服务费" beside "一卡通账务" pays for no bus.
  const costAlone =
    (called.endsWith(paidCost) && !texts.some((text) => isOfHome.test(text)) && paidCost) ||
    ((called === charge || /(手续|短信(通知)?(服务)?)费$/.test(called)) && called)
  const { kindOfGoods } = list.columns
  const isMoneyBack =
    what === 'refund' ||
    /^(退[款货]|refund)$/i.test(cell('kind')) ||
    list.columns.listsRefunds ||
    (kind === 'income' &&
      !ownCategory &&
      (list.isOfCreditCard ||
        isRefund.test(
          `${goods} ${party} ${cell('summary')} ${cell('way')} ${cell('state').replace(isUnderWay, '')}`,
        )))
  return {
    what,
    kind,
    bill: {
      flow_type: kind ?? (what === 'refund' ? 'income' : 'expense'),
      amount,
      datetime,
      categories: isMoneyBack ? ['退款'] : categories.filter(tellsCategory),
      isOfApp: isPaymentApp,
      subject: list.topic.subject,
      remark: isOwnFile ? (told[0] ?? '').slice(0, longestRemark) : called,
      sent: sentIn(list, cell, kind, {
        party,
        isFee: Boolean(costAlone),
        isForThing: [goods, note, cell('summary')].some(knowsThing),
      }),
      words: costAlone
        ? [costAlone]
        : [
            [ofTitles.test(kindOfGoods) ? kindOfGoods : ''],
            [appOf(party)],
            // "夸克网盘" is no plate.
            [!isPaymentApp && !isWhere && told.includes(called) ? called : ''],
            // "防晒" in a tent's long title tells less.
            isFood.test(sold.category) ? [] : [sold.thing],
            isFood.test(sold.category) ? [] : [sold.category],
            things.slice(0, 1),
            things,
            [
              cell('way'),
              cell('summary') || list.topic.purpose,
              label,
              // How money came tells of no present.
              ...(list.columns.isOfRoads ? [] : categories.filter((name) => name !== '转账红包')),
              journey && (list.columns.isOfRoads ? '过路费' : '出行'),
              list.columns.thing,
              kind === 'income' ? list.columns.takings : '',
              kindOfGoods,
              sold.category,
            ],
          ].map((texts) => texts.filter(Boolean).join(' ').slice(0, longestWords)),
      ownership: isOwnFile ? ownershipOf(cell, list.importer) : null,
      doubt: doubtOf(list, cell, kind, name),
      refundOf: null,
      returned: null,
    },
    goods,
    party,
    order: withoutRounded(cell('order')),
    shopOrder: withoutRounded(cell('shopOrder')),
    isReturned: isReturned(list, cell, kind),
    isUndone: wholeBack.test(cell('state')) || isBack(list, cell, kind),
    isReversal: (['way', 'kind', 'summary', 'goods', 'remark'] as const).some((column) =>
      /冲正|撤销/.test(cell(column)),
    ),
    isUntaken:
      isPaymentApp &&
      /^(转账|\S{0,2}红包)/.test(cell('way')) &&
      (kind !== 'expense' ? /退款/.test(cell('way')) : /全额退|^对方已退/.test(cell('state'))),
  }
}

/** What a platform keeps of each job, whose name stands beside it. */
const ofPlatform = /^(平台|技术|交易|信息)\S{0,4}费$|^(平台)?(佣金|抽成)$/

/** Spreadsheet programs save "4.2E+27", which many orders have in common. */
const withoutRounded = (order: string) => (/^(\d(\.\d+)?E\+\d+|\d{15}0{3,})$/i.test(order) ? '' : order)

const isUnderWay = /退[款货]中$/

/** Own money comes out of them, and what others have sent by way of them. */
const wallet = /^(支付宝|财付通)\S*公司$/

function doubtOf(list: BillList, cell: Cell, kind: Kind | null, name: string): string {
  if (list.isGuessed) return '不一定是账单'
  const state = cell('state')
  const isBack = kind !== 'expense' && hasReturned.test(state)
  // Whoever has paid it wants it back.
  if (kind === 'income' && isUnderWay.test(state)) return state.slice(0, longestName)
  if (list.tellsStates && state && !isBack && !isCarriedOut.test(state)) return state.slice(0, longestName)
  const isSigned = moneyOf(cell('amount'))?.sign !== 0 || list.kindsByBalance.size > 0 || list.signs.minusIsSpent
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
    (mayBeOwner(list.owner, whom) || list.likelyOwners.has(whom) || cardAlone.test(whom))
  )
    return maybeToSelf
  const isOwed =
    list.topic.isOfDebts ||
    cell('category') === '还钱' ||
    (kind === 'expense' && paysBack.test(cell('category'))) ||
    (isLent(
      [cell('goods').replace(written, ''), list.isByHand ? cell('party') : '', cell('remark')].join(' '),
    ) &&
      !isOfHome.test([cell('summary'), cell('way'), cell('party'), cell('holder')].join(' ')) &&
      !/利息$/.test(cell('goods'))) ||
    // "花呗" in a book may pay for what stands there already.
    (kind === 'expense' &&
      !list.isPaymentApp &&
      [cell('goods'), cell('remark') || cell('category')].some((text) => creditAlone.test(text)))
  return isOwed && !list.columns.isOwnFile && !list.columns.listsPresents ? '可能是借还款' : ''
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
    isOwnAccount: accountSide !== '' && idOf(accountSide) === userId,
  }
}
