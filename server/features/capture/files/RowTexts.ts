import { knowsThing } from '../../category/categoryByWords'
import { isCarrier, withoutCarrier } from '../carriers'
import { moneyAtEnd, moneyOf } from '../money'
import { appOf, goodsAndNote, isPerson, mostTellingFirst, namesMarket, namesNothing, tells } from '../names'
import { isBroad } from '../naming/beside'
import { lastPart, withoutSpot } from '../naming/lastPart'
import { isDoneAlone, isPlace } from '../naming/nameOf'
import { isSomebody } from '../naming/sellers'
import { shortened } from '../naming/shortened'
import { fits } from '../naming/width'
import { isAnyAccount } from '../ownBook'
import { fullName, isTransfer } from '../owner'
import { refundNote } from '../payments'
import type { BillList } from './BillList'
import { type Kind, withoutBack, withoutLater } from './filePayment'
import type { Cell } from './heads'
import { kindNamed, presentIn } from './kinds'
import { longestWords } from './ListTopic'
import { categoriesIn, isLoan, ofBank } from './OwnMoney'

/** "给妈妈" among somebody's own kinds tells more than a note beside it. */
const givenTo = /^给\p{Script=Han}{0,3}[爸妈爹娘爷奶公婆父母哥姐弟妹]$/u

/** "拼多多" beside "雨刮" tells only where somebody has found them, but "腾讯" what kind of "会员" it is. */
const isWhere = (note: string) => namesMarket(note) && !tells(note) && !/腾讯|网易/.test(note)

/** Before what people write to each other. */
export const written = /^(.*付款方(留言|备注)|(收款方|转账)备注)[:：]/

/** "妈妈 转账备注:买菜" and "拼多多 商户单号XP11", as other apps note payments of WeChat. */
const labels =
  /(?<=\S)\s((收款方备注[:：](二维码收款)?|转账备注[:：](微信转账$)?|付款方留言[:：])+|商户单号\w+$)/g

/** What moving the money has cost, how much of it has come back, what else is in it, which purse it came out of, or what has been done since. */
const aside = new RegExp(
  `^(已经?(签收|收到|收货|到货|核[对实]|对账|报销|记账|登记)了?|(从|用)?(公共|共同|共有|共享|家庭|情侣|夫妻)的?(账户|钱包|基金|资金|小金库|卡)(里?[付出扣]的?|支付)?|服务费[¥￥]?[\\d.]+|(已?[包内]?含|不含)\\S{0,8}[费税][¥￥]?[\\d.]*元?|${refundNote.source})$`,
  'i',
)

/** "HKD 58.00" is what it has cost there. */
const elsewhere =
  /(^|\s|订单金额)\s*(HK\$|(CNY|HKD|MOP|TWD|JPY|KRW|USD|SGD|THB|EUR|GBP|CAD|AUD)\s?)\d[\d,]*(\.\d+)?(?=\s|$)/g

/** "美团打车-2月7日09:12" */
const moment = /[-－—\s]+\d{1,2}月\d{1,2}日\s?\d{1,2}[:：]\d{2}$/

/** "1号交的话费50" stands beside 50 yuan of the first; but of "我给了50" nothing is left without them. */
const sumBehind = /(?<=\p{Script=Han}{2}(?<![了过共花给你的]))\d+(\.\d+)?$/u

const ownDay = /^(?:\d{1,2}月)?(\d{1,2})[号日](?:[交缴付]的)?(?=\p{Script=Han}{2})/u

/** "应收 小毛" and "欠爸妈" */
const ofDebt = /^(应[收付](款项?|账款)?|[借欠][给出入]?)[\s:：·-]*/

/** That of a phone or an account. */
const numberAlone = /^[\d*\s-]{7,}$/

export const transferAlone = /^(手机|网银)?转[账帐]$/

/** "中国银行 [4410]" tells less than whose it is. */
export const cardAlone = /^\p{Script=Han}{2,6}银行\p{Script=Han}{0,3}\s?[[(（【]\D{0,2}[\d*]{4,}[\])）】]$/u

/** A bank may have one column for whom it went to and what for: "沈一诺 新家的窗帘", "市公积金中心 按年提取". */
function withSender(list: BillList, cell: Cell): Cell {
  const column = cell('goods') ? 'goods' : 'remark'
  const [, sender = '', why = ''] = /^(\S+)\s+(\S.*)$/s.exec(cell(column)) ?? []
  const isTold = cell('holder') !== '' || cell('party') !== '' || !list.columns.has('balance')
  const way = `${cell('summary')} ${cell('way')}`
  const isSent = isTransfer.test(way) || /[入来]账/.test(way)
  const isPerson = isSent && fullName.test(sender) && sender !== list.owner
  if (isTold || !(isPerson || isDoneAlone.test(why))) return cell
  return (asked) => (asked === 'holder' ? sender : asked === column ? why : cell(asked))
}

/** "高新区舜华路-软件园" */
const roadBefore = /^[^-－—]{2,9}[区县市镇路街道][-－—]+(?=\S{4})/
/** "市中心医院-急诊楼" */
const gateBehind = /(?<=\S{4})\s*[-－—]+[^-－—]+$/

/** What a row tells of its payment, each text without what others tell better. */
export class RowTexts {
  readonly cell: Cell
  /** Beside signs alone the way tells what was paid for, as a bank's does. */
  readonly isOfApp: boolean
  /** To whom somebody has lent it, or who has; books may have an account for each. */
  readonly friend: string
  /** As it stands there. */
  readonly allGoods: string
  readonly goods: string
  readonly note: string
  readonly summary: string
  readonly shop: string
  /** Whoever has got the money, or sent it. */
  readonly party: string
  readonly journey: string
  /** "代发工资" of a bank, but not "网联协议支付". */
  readonly happened: string
  readonly all: string[]
  /** What tells most first. */
  readonly told: string[]
  readonly label: string
  readonly subcategory: string
  readonly ownCategory: string
  /** "类型" may tell what was paid for. */
  readonly category: string
  readonly isSentToPerson: boolean

  constructor(
    readonly list: BillList,
    row: Cell,
    readonly kind: Kind | null,
    private readonly datetime: string,
    private readonly amount: number,
  ) {
    const cell = withSender(list, row)
    this.cell = cell
    this.isOfApp = list.isPaymentApp && list.namesKinds
    const ownGoods = `${kind ?? 'expense'}Goods` as const
    this.friend = this.friendIn()
    this.allGoods = cell(list.columns.has(ownGoods) ? ownGoods : 'goods') || this.givenKind()
    this.goods = this.goodsAlone()
    this.note = this.withoutSum(
      this.noteAlone().replace(aside, '').replace(written, '').replace(labels, ' ').trim(),
    )
    // Where all have bought the same, only who that was tells them apart.
    const isSold =
      list.isByHand && list.columns.namesCustomers && !list.columns.thing && tells(cell('holder'))
    const isTold =
      isSold ||
      ((tells(this.goods) || list.columns.listsParcels) &&
        (!list.columns.namesWhere || knowsThing(this.goods)))
    this.summary =
      cell('summary') || (isTold ? '' : (kind === 'expense' && list.columns.cost) || list.topic.purpose)
    this.shop =
      this.isTown() && (this.goods || cell('holder') || cell('category'))
        ? ''
        : list.shopNamed(cell('party')) || this.friend
    this.party = this.shop || cell('holder')
    this.journey = this.journeyIn()
    this.happened = !this.isOfApp && !kindNamed(cell('way')) && knowsThing(cell('way')) ? cell('way') : ''
    this.all = [
      ...goodsAndNote(this.goods, this.note),
      this.journey,
      this.shop,
      cell('holder'),
      this.summary,
      this.happened,
    ]
      .filter((text) => text && text !== '合计')
      .map(withoutCarrier)
    this.told = mostTellingFirst(this.all)
    this.label = /[^#＃,，;；、|\s]+/.exec(cell('label'))?.[0] ?? ''
    const [subcategory, ownCategory] = list.columns.isOwnFile
      ? ['', cell('category')]
      : categoriesIn(list, cell)
    this.subcategory = subcategory
    this.ownCategory = ownCategory
    this.category = ownCategory || (list.namesKinds ? presentIn(cell('kind')) : cell('kind'))
    this.isSentToPerson =
      (isTransfer.test(`${this.summary} ${cell('way')}`) || transferAlone.test(this.goods)) &&
      (isPerson(this.party) || fullName.test(this.party))
  }

  private friendIn(): string {
    const { list, cell } = this
    const isFriend = (text: string) => isSomebody(text) && !isAnyAccount.test(text)
    const named = (['party', 'holder', 'movedTo', 'movedFrom'] as const).map((column) =>
      cell(column).replace(ofDebt, ''),
    )
    return (isLoan(list, cell) && named.find(isFriend)) || ''
  }

  /** "还爸爸第一笔" tells it by itself. */
  friendBeside(name: string): string {
    return [...this.friend].some((sign) => name.includes(sign)) ? '' : this.friend
  }

  private givenKind(): string {
    const { cell } = this
    const [category] = this.list.isBook ? categoriesIn(this.list, cell).slice(-1) : []
    if (category && isWhere(cell('remark')) && tells(category) && !isBroad.test(category)) return category
    const given = [cell('subcategory'), cell('category')].find((name) => givenTo.test(name)) ?? ''
    return fits(`${given} ${cell('remark')}`) || !knowsThing(cell('remark')) ? given : ''
  }

  private goodsAlone(): string {
    const { cell } = this
    const goods = this.withoutSum(this.allGoods.replace(written, ''))
    // The bank's own office tells less than whom money went to.
    const isAccount =
      (cell('holder') && /[分支]行$/.test(goods)) ||
      ((cell('party') || cell('holder')) && cardAlone.test(goods))
    return isAccount ? '' : goods
  }

  /** Without what has become of the money since. */
  private noteAlone(): string {
    const { columns } = this.list
    // Of a day's takings "老孙那买的" tells nothing.
    const isOfPurchase = this.kind === 'income' && columns.namesOnlyCosts && this.cell('expenseGoods') !== ''
    const note = isOfPurchase ? '' : this.cell('remark').slice(0, longestWords)
    if (this.list.tellsShares(note)) return ''
    if (!this.list.notesRefunds) return note
    const deposit = this.goods.includes('押金') ? '押金 ' : ''
    return withoutLater(deposit + withoutBack(note, this.cell('state'), this.amount)).slice(deposit.length)
  }

  /** Without the amount, the day and numbers, which stand in columns of their own. */
  private withoutSum(whole: string): string {
    if (this.list.columns.isOwnFile) return whole
    const text = numberAlone.test(whole) ? '' : whole.replace(elsewhere, ' ').replace(moment, '').trim()
    const told = moneyAtEnd(text)
    const isAlone = told?.money.cents === this.amount && /[^了过共花]$/.test(told.before)
    if (told && isAlone) return told.before
    const [sum = ''] = sumBehind.exec(text) ?? []
    const rest = moneyOf(sum)?.cents === this.amount ? text.slice(0, -sum.length) : text
    const [day = '', number] = ownDay.exec(rest) ?? []
    const isOfDay = Number(number) === Number(this.datetime.slice(8, 10))
    // "结算" of "31日结算" tells nothing.
    return isOfDay && !namesNothing(rest.slice(day.length)) ? rest.slice(day.length) : rest
  }

  /** Where a shop should stand. */
  private isTown(): boolean {
    const [party, holder] = [this.cell('party'), this.cell('holder')]
    return (
      this.list.isCity(party) ||
      /[分支]行$/.test(party) ||
      (holder !== '' && !isCarrier.test(holder) && isPlace(party))
    )
  }

  private journeyIn(): string {
    const [from, to] = [this.cell('from'), this.cell('to')]
    const bothEnds = [from, to].filter(Boolean).join('-')
    if (fits(bothEnds)) return bothEnds
    // At the end of a road "西站" is no railway station, and "康福养老院" alone would be paid for something else there.
    const [ride = ''] = /^\p{Script=Han}{0,3}车$|^代驾$/u.exec(this.cell('category')) ?? []
    // "快车" of "滴滴快车" tells as much.
    const rides = ride ? [ride, ride.replace(/^..(?=[快专拼]车$)/, '')] : []
    if (!to) return bothEnds
    if (this.list.columns.isOfRoads) return `过路费 ${to}`
    // "接姥姥" tells what the way was for.
    if (this.cell('remark')) return to
    // A hospital alone would be paid for something else; "国药大药房(中山街店)" is the same place without its branch.
    const place = withoutSpot(to.slice(0, longestWords).replace(roadBefore, '').replace(gateBehind, ''))
    const shop = place.endsWith('店') ? [shortened(place)] : []
    const end = lastPart(place, (goal) => fits(`去${goal}`)) || to
    const ways = [to, place, ...shop, end].flatMap((goal) => [
      ...rides.map((kind) => `${kind} ${goal}`),
      `去${goal}`,
    ])
    return ways.find(fits) ?? to
  }

  /** Whom a bank names, where that tells anything. */
  get whom(): string {
    const { cell, goods } = this
    const holder = cell('holder')
    // "百佳超市" stands beside "财付通支付科技有限公司".
    const isCarried =
      isCarrier.test(holder) &&
      ([goods, this.note, this.shop].some((text) => !namesNothing(withoutCarrier(text))) ||
        // "易票联支付" stands beside "快捷支付-抖音支付".
        (!appOf(holder) && [this.summary, cell('way')].some(namesMarket)))
    // Everybody knows who takes "账户服务费".
    const isOfBank = ofBank.test(holder) && /[费息]$/.test(goods)
    // A bank's interest comes from nobody else.
    const isInterest =
      this.kind === 'income' && isPerson(holder) && /[利结]息/.test(`${cell('summary')} ${cell('way')}`)
    return isCarried || isOfBank || isInterest ? '' : holder
  }
}
