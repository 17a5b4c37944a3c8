import { categoryWords } from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'
import { withoutCarrier } from '../carriers'
import { isKin, namesKind, namesNothing, tells } from '../names'
import { isBroad, isOwnThing } from '../naming/beside'
import { isPlace, nameOf, textsIn } from '../naming/nameOf'
import { isRemark } from '../naming/remarks'
import { isOfAnySeller } from '../naming/sellers'
import { shortened } from '../naming/shortened'
import { fits } from '../naming/width'
import { isAnyAccount } from '../ownBook'
import { cardPayment, cashAlone, isFee, isSum, ownMoney } from '../payments'
import { isKind } from './columns'
import type { Payment } from './filePayment'
import { kindNamed } from './kinds'
import { isLoaded, ofBank } from './OwnMoney'
import { type RowTexts, transferAlone, written } from './RowTexts'

/** "买药" beside a name tells more than "转账" does. */
const tellsWhy = (text: string) => tells(text) || (knowsThing(text) && !(text in categoryWords))

/** "书法" stands before "第二期尾款" and "春季班": they tell which part of it was paid. */
const ofPart =
  /^(第[一二三四五六\d]+[期次季针剂]|[春夏秋冬](季|班|$)|[寒暑]假|[首尾余]款|[定订押]金|续[费课报]|补差|次卡|报名费|\S?学费|复[查诊]$)/

/** "三个人", "两晚", "来回" and "儿子" stand behind "食堂", "酒店" and "打车": anything may have been for as many, or as long. */
const ofAnything =
  /^([一两二三四五六七八九十几\d]+(个?人|[个只]?大人?.{0,3}小孩?|[位次趟回晚夜天小时分钟]+|个(小时|钟头?))|[来去]回|往返|单程|回(家|来|去|程)|[去到]\S{1,4})$/

/** How a present was made tells nothing of it. */
const isWay = /^(|现金|微信|支付宝|转账|红包)$/

/** "黄山" stands before "团费": anybody has been on many trips. */
const ofTrip =
  /^\S{0,2}(团费|车费|路费|[门船车机铁]票|索道|缆车|住宿费?|酒店|民宿|[一二两三四五六七八九\d][日天]游)$/

/** How an order has come to the bank tells nothing of it. */
const isChannel = /^(互联网|网联|电子商务|柜[面台]|(网上|手机|掌上)银行|[网掌]银)$/

/** What the bank or the app gets: "利息" of "电暖气 分期1/6 利息", and "服务费" beside what a customer has bought. */
const cost =
  /(?:^|[-－—:：\s])((?:账单|现金|消费|商户)?(?:交易|支付|平台|技术|提现|取现|分期|跨行|循环|透支)?(?:手续费|(?<!\p{Script=Han}{3})服务费|利息|罚息|违约金|滞纳金))(?=$|[\s[(（【])/u

/** What a platform keeps of each job, whose name stands beside it. */
const ofPlatform = /^(平台|技术|交易|信息)\S{0,4}费$|^(平台)?(佣金|抽成)$/

/** What the app writes there, and where anything is done. */
const isOfAnything = /^(自动|手动|周期|定时)(记账|入账|生成|导入|同步)$|^(路边|楼下|门口|线[上下])$/

/** What its texts call it, or whoever has got the money. */
export function nameIn(row: RowTexts): string {
  const { list, cell, label, subcategory, ownCategory } = row
  const name = nameOfTexts(row)
  const place = list.isByHand && ofTrip.test(name) && isPlace(cell('party')) ? cell('party') : ''
  const isPart = ofPart.test(name) || (list.isByHand && isKin.test(name))
  const whole =
    row.friendBeside(name) ||
    (ofAnything.test(name)
      ? label || place
      : isPart
        ? ([label, subcategory, ownCategory].find(isOwnThing) ?? (tells(row.shop) ? row.shop : ''))
        : place)
  const withMore = (told: string, more = '') =>
    more && !told.includes(more) && fits(`${more} ${told}`) ? `${more} ${told}` : told
  return withMore(withMore(name, whole || ''), isKindAlone(row, name) ? label : '')
}

/** "啤酒节" stands before "聚餐" where nobody has noted more, and tells more than "猫眼" does. */
function isKindAlone({ list, label, note, shop, subcategory, ownCategory }: RowTexts, name: string): boolean {
  const kinds = [subcategory, ownCategory].filter(Boolean)
  return (
    list.isBook && note === '' && !tells(shop) && kinds.includes(name) && tells(label) && !isBroad.test(label)
  )
}

function nameOfTexts(row: RowTexts): string {
  const { list, shop } = row
  const nameAlone = list.hasOneParty ? nameBeside(row, '') : ''
  const name = tells(nameAlone) ? nameAlone : nameBeside(row, shop)
  // "小宇数学" in a list of wages: all of them are wages.
  const isOfAll = name !== '' && name === list.topic.purpose && !row.cell('summary')
  // Somebody may be called "大麦" or "天天向上" there.
  const buyer = list.columns.namesCustomers ? row.goods || row.cell('holder') : ''
  return (isOfAll && shortened(tells(shop) ? shop : buyer)) || name
}

/** Orders are known by what was bought, but a meal or an hour of singing by where that was. */
const isGoodsAlone = (goods: string) =>
  tells(goods) && !isOfAnySeller(goods) && !/套餐|\d人|[单双多两三四]人|小时|券$/.test(goods)

function nameBeside(row: RowTexts, party: string): string {
  const { list, cell, goods, note } = row
  const { columns } = list
  const holder = cell('holder')
  const isBank = columns.has('holder') || (row.happened !== '' && !list.namesKinds)
  const why = withoutCarrier((!transferAlone.test(goods) && goods) || note || goods)
  // "父亲去世，帛金" may have no room beside whoever got it.
  const whoAndWhy = [why, why.replace(/[，,；;].*/, '')].map((text) => `${holder} ${text}`).find(fits)
  const isSent = row.isSentToPerson && tellsWhy(why)
  const areBoth = (isSent || columns.namesPeople) && holder !== '' && !isWay.test(why)
  const isBetweenPeople = cell('category') === '转账红包' || /^(群收款|转账|微信红包)/.test(cell('way'))
  const isMessage = written.test(row.allGoods) || (row.isOfApp && isBetweenPeople)
  return nameOf({
    writer: row.isOfApp ? 'app' : isBank ? 'bank' : 'book',
    isIncome: row.kind === 'income',
    texts: textsIn({
      party: columns.isOfOrders && isGoodsAlone(goods) ? '' : party,
      holder: row.whom,
      [isMessage ? 'message' : 'goods']: (areBoth && whoAndWhy) || goods,
      // A present is known by whoever made it, whatever else is noted there.
      remark:
        columns.namesPeople && holder !== '' && !(whoAndWhy && fits(`${whoAndWhy} ${note}`)) ? '' : note,
      summary: row.summary,
      journey: row.journey,
      way: isKind.test(cell('way')) || isChannel.test(cell('way')) ? '' : cell('way'),
      subcategory: row.subcategory,
      category: row.category,
    }),
  })
}

/** What a platform has kept. */
export const chargeIn = ({ cell }: RowTexts) =>
  [cell('way'), cell('kind')].find((text) => ofPlatform.test(text))

/** Where its kind tells more than its name, or there is none. */
export function thingOrSeller(row: RowTexts, what: Payment['what'], name: string): string {
  const { cell, goods, label } = row
  const [way, kind] = [cell('way'), cell('kind')]
  return (
    (what === 'moved' && movedAs(row, name)) ||
    // Its purchase was called so.
    (what === 'refund' && tells(goods) && shortened(goods)) ||
    // "转账-退款" tells more than "微信转账".
    (what === 'refund' && name !== '' && namesNothing(name) && shortened(way)) ||
    (isFee.test(way) && ofBank.test(name) && shortened(way)) ||
    (row.kind === 'expense' && !/[费佣]/.test(name) && chargeIn(row)) ||
    name ||
    (isOwnThing(label) && shortened(label)) ||
    kindAndNote(row) ||
    // "理财分红" and "押金" tell more than a category.
    (kindNamed(kind) || (namesKind(kind) && !/[费金]$/.test(kind)) ? '' : shortened(kind))
  )
}

/** "恋爱 七夕" and "车贷 第18期": neither tells anything alone, and the book has no such category to show beside it. */
function kindAndNote({ list, ownCategory, note }: RowTexts): string {
  const kind = shortened(ownCategory)
  const why = shortened(note.replace(/[\s!！~～。.…]+$/, ''))
  const tellsMore =
    list.isBook &&
    /\p{L}/u.test(why) &&
    !(kind in categoryWords) &&
    ![isSum, isRemark, isAnyAccount, isOfAnything].some((form) => form.test(why))
  const both = `${kind} ${why}`
  return kind && tellsMore && !kind.includes(why) && fits(both) ? both : kind
}

function movedAs(row: RowTexts, name: string): string {
  const { list, cell, told, ownCategory } = row
  const [way, kind] = [cell('way'), cell('kind')]
  // A cash machine's place doesn't tell what has happened there.
  const deeds = [...told, way, cell('category'), list.namesKinds ? '' : kind].filter(
    (text) => ownMoney.test(text) || cardPayment.test(text),
  )
  const deed =
    (row.isOfApp && !namesNothing(way) && way) ||
    // "提现" behind the company that has carried it
    (deeds.find((text) => !text.includes('公司')) ??
      deeds[0]?.replace(/^(支付宝|财付通)?.*公司[-－—/／\s]+(?=..)/, '$1')) ||
    (/[-－—]提现$/.test(row.allGoods) && '提现') ||
    (row.party === '' && told.find((text) => cashAlone.test(text))) ||
    (isLoaded(list, cell, row.kind) && way)
  return (
    shortened(deed || '') ||
    name ||
    (kindNamed(kind) && ownCategory) ||
    kind ||
    cell('movedTo') ||
    ownCategory
  )
}

/** What the bank or the app has got for it, or a shop has given back to whoever has bought there. */
export function costIn({ allGoods, cell, party }: RowTexts): string {
  if (/^(售后|交易|订单|买家)?退款$/.test(cell('way'))) return '退款'
  const costs = [allGoods, cell('remark'), cell('summary')].flatMap((text) => cost.exec(text)?.[1] ?? [])
  // A "服务费" that somebody else has got is paid for what they do.
  return costs.find((text) => !text.endsWith('服务费') || !party) ?? ''
}

/** "电暖气 利息" */
export function withCost(paidCost: string, name: string, thing: string): string {
  if (!paidCost || /[费息金]$|退/.test(name)) return name
  return [name, thing].map((text) => `${text} ${paidCost}`.trim()).find(fits) ?? paidCost
}
