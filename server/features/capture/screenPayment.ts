import { categoryWords } from '../../core/words'
import { knowsThing } from '../category/categoryByWords'
import { bare, withoutArrow, withoutCutThing, withoutState, withWholeMove } from './bareName'
import { kindOf, messageLabel, partyOf, payerOf, placeOf, toldBy } from './labels'
import type { Around } from './moments'
import type { Money } from './money'
import { appOf, isKin, isPerson, namesKind, namesMarket, namesNothing, tells } from './names'
import { nameOf, textsIn } from './naming/nameOf'
import { hasRoom } from './naming/width'
import { isThing, isTitle, wordsIn } from './naming/wordsIn'
import { account, isKindOfBook, isOfBook, isPairOfKinds, withoutAccount } from './ownBook'
import { journey, type PaymentLines, readLines } from './paymentLines'
import { isFee, paidInAll, wayOfPaying } from './payments'

export interface Payment {
  name: string
  category: string
  /** Whatever stands about it, also its name. */
  words: string
  lines: string
  /** What stands below a category that is named. */
  note: string
  /** What stands below a name. */
  below: string
  money: Money
  day: string
  time: string
  /** "30" and "周三", or "12-30", stand left of it. */
  isDayBeside: boolean
  /** Its day is when a train leaves or a stay begins. */
  isBookedBefore: boolean
  /** Cents that have come back, as a note beside it says; null where that doesn't tell how many. */
  refunded: number | null
  /** "已全额退款" stands there, or as much as was paid. */
  isAllBack: boolean
  /** Cents that the account held after it, where that stands beside it. */
  balance: number | null
}

export function paymentOf(
  all: string[],
  around: Around,
): Omit<Payment, 'refunded' | 'isAllBack' | 'balance'> {
  const read = readLines(all, around)
  const { texts, money, day, time, isDayBeside, isBookedBefore } = read
  const about = new PaymentTexts(read)
  return {
    name: about.name(),
    category: about.category(),
    // "零钱 收入" says which way the money went.
    words: withWholeMove(
      texts
        .flatMap((text) =>
          text === about.first || !wayOfPaying.test(text) ? text : (/(支出|收入)$/.exec(text)?.[0] ?? []),
        )
        .join(' '),
    ),
    lines: texts.join(' ').trim(),
    note: about.isCategory && !about.isRide && bare(about.first) ? about.note : '',
    below: about.below,
    money,
    day,
    isDayBeside,
    isBookedBefore,
    time,
  }
}

/** Finds out which text of a payment names it, and what the others tell about that. */
class PaymentTexts {
  /** A name, a category or a marketplace. */
  readonly first: string
  /** The first one names only a category, and no marketplace. */
  readonly isCategory: boolean
  readonly isRide: boolean
  /** What tells most: below a category what it was, else who got it. */
  readonly note: string
  /** What stands below the first one. */
  readonly below: string

  /** Whatever may name it. */
  private readonly named: string[]
  /** Those of them that tell more than a category does, without accounts. */
  private readonly telling: string[]
  /** Beside the amount. */
  private readonly paidFor: string | undefined

  constructor(private readonly read: PaymentLines) {
    const { texts, paid } = read
    this.paidFor = texts[paid]
    this.named = this.names()
    // "12306" has no letters.
    this.first = this.named[0] ?? texts.find((text) => /\p{L}/u.test(text) || knowsThing(text)) ?? ''
    const { first, named } = this
    const isKind = isOfBook(first) || isPairOfKinds(first) || (!tells(bare(first)) && !namesNothing(first))
    this.isCategory = isKind && (isOfBook(first) || namesKind(bare(first)))
    this.telling = this.tellingMore(isKind)
    // Below a ride stand where it began and where it ended.
    const car = named.find(
      (text) => ride.test(text) && ([first, this.paidFor].includes(text) || named.length > 2),
    )
    this.isRide = car !== undefined && this.telling.length > 0
    this.note =
      (this.isRide || isFee.test(first)
        ? rideOf(car ?? first)
        : isKind
          ? this.belowKind()
          : this.besideName()) ?? ''
    this.below = withoutAccount((isKind ? named : this.telling)[1] ?? '')
  }

  /** Neither who has bought it nor how it was paid, unless nothing else is there. */
  private names(): string[] {
    const { texts, told, paid } = this.read
    // Above the name the account stands beside the time.
    const isNamedBelow = texts.slice(1).some((text) => hasLetters.test(text) && tells(bare(text)))
    const isAccountFirst = told[0]?.time && (paid !== 0 || isNamedBelow)
    const isWay = (text: string, index: number) =>
      index > 0
        ? wayOfPaying.test(text.replace(outcome, '')) || isOfAccount(text)
        : isAccountFirst && isOfAccount(text)
    const lettered = texts.filter(
      (text, index) =>
        (hasLetters.test(text) || isKin.test(text) || (index === 0 && isNoteAbove(text, texts[1]))) &&
        !isWay(text, index),
    )
    const things = withoutBank(lettered.filter((text) => !buyer.test(text) && bare(text)))
    return things.length > 0 ? things : lettered
  }

  /** Where the first line names only a category or a marketplace, one below may tell more, and the account behind that. */
  private tellingMore(isKind: boolean): string[] {
    const { first, named } = this
    const telling = named.filter((text) => tells(bare(text)))
    const others = named.filter((text) =>
      isKind ? isKindOfBook(first) && !isKindOfBook(text) && knowsThing(text) : !namesKind(bare(text)),
    )
    // "茶" above it is a category.
    const isBelow = /^\p{Script=Han}$/u.test(this.read.texts[0] ?? '')
    return (telling.length > 0 ? telling : others).map((text) =>
      text === first && !isBelow ? text : withoutAccount(text.replace(ofMember, '')),
    )
  }

  /** Below a marketplace only what was bought there tells more. */
  private belowKind(): string | undefined {
    const needsThing = !this.isCategory && !/平台商户$/.test(this.first)
    return this.telling.find(
      (text) =>
        text !== this.first &&
        /\p{L}{2}/u.test(text) &&
        (!namesNothing(text) || knowsThing(text)) &&
        (!needsThing || namesThing(text)),
    )
  }

  /** Another name may tell more than that of a branch or an app. */
  private besideName(): string | undefined {
    const [shop] = this.telling
    if (shop !== undefined) {
      const isBranch = branch.test(bare(shop))
      return this.telling.find((text) => !isBranch || text === this.paidFor || namesThing(text)) ?? shop
    }
    if (appOf(bare(this.first))) return this.first
    return (
      this.named.find(
        (text) =>
          appOf(text) || (knowsThing(text) && text !== '转账红包') || !namesNothing(text.replace(/\d/g, '')),
      ) ?? (wayAlone.test(this.first) ? this.named[1] : undefined)
    )
  }

  name(): string {
    const { lines, texts } = this.read
    const whom = this.whom()
    const why = this.why(whom)
    const levy =
      ofState.test(whom) &&
      texts.map(bare).find((text) => text !== whom && text.length > 1 && isLevy.test(text))
    const name = why ? withWhy(whom, why) : levy || whom
    const place = namesKind(name) && (toldBy(placeOf, lines) || this.market(name))
    return withoutArrow(withoutCutThing(place || name))
  }

  /** Who has got or given the money, or what it was paid for. */
  private whom(): string {
    const { lines, money } = this.read
    const sold = this.sold()
    const called = sold
      ? orderName(bare(this.first), withoutArrow(sold))
      : bare((money.sign > 0 && toldBy(payerOf, lines)) || toldBy(partyOf, lines) || this.note || this.first)
    const [, kind = ''] = lines.map((line) => kindOf.exec(line)).find(Boolean) ?? []
    return (namesNothing(called) && kind) || appOf(called) || called
  }

  /** Below a shop. */
  private sold(): string | undefined {
    const { lines, texts, told } = this.read
    // Its price may stand beside it, or below.
    const arePaidInAll = lines.some((line) => paidInAll.test(line))
    // Of a meal or a haircut, which tells when it was, the shop tells as much.
    const isUndated = told.every(({ day, time }) => !day && !time)
    const below = texts.indexOf(this.first) + 1
    return texts.find(
      (text, place) =>
        text !== this.first &&
        bare(text) !== '' &&
        (arePaidInAll || text === this.paidFor) &&
        (isSold(text, bare(this.first)) ||
          (isUndated && place === below && /^(?!.*\d\s?晚).*\p{Script=Han}{4}/u.test(text))),
    )
  }

  /** What people, and whoever pays wages, have sent it for. */
  private why(whom: string): string | undefined {
    const { lines, texts, money } = this.read
    const isFromOffice =
      money.sign > 0 && (isOffice.test(whom) || (!whom.endsWith('工资') && texts.includes(wages)))
    const mayTell =
      isPerson(whom.replace(/^(转给|来自)/, '')) ||
      whom.startsWith('*') ||
      isFromOffice ||
      (!/[费款金钱销资贴奖薪]$/.test(whom) && lines.some((line) => isSent.test(line)))
    if (this.isRide || !mayTell) return undefined
    return texts
      .filter((text) => !wayOfPaying.test(text))
      .map((text) => ({ text, reason: reasonIn(text) }))
      .find(
        ({ text, reason }) =>
          reason !== whom &&
          (messageLabel.test(text) ||
            (sentFor.test(text) && !namesNothing(reason) && !isPerson(reason)) ||
            tellsWhy(reason)),
      )?.reason
  }

  /** "美团支付" below "消费" tells where, at least, but below "早餐" only how. */
  private market(name: string): string | undefined {
    return this.named.find(
      (text) => namesMarket(text) && !/钱包$/.test(text) && (namesNothing(name) || !text.endsWith('支付')),
    )
  }

  category(): string {
    const { texts } = this.read
    // Whoever is driven home in their own car.
    if (this.isRide) return this.note.includes('代驾') ? '汽车' : '交通'
    if (this.isCategory && this.note) return withoutState(this.first)
    const isJourney =
      texts.some((text) => ride.test(text)) ||
      train.test(withoutState(this.first)) ||
      (journey.test(this.first) && !texts.some((text) => /航|机票/.test(text)))
    return texts.find((text) => text in categoryWords) ?? (isJourney ? '交通' : '')
  }
}

/** Of an order it is a shop, also where "百草堂" looks like somebody's name. What an online shop has sold tells more. */
function orderName(seller: string, goods: string): string {
  const nameIn = (texts: Record<string, string>) =>
    nameOf({ writer: 'app', isIncome: false, texts: textsIn(texts) })
  const name = nameIn({ party: isPerson(seller) ? '' : seller, goods }).replace(/\s[x×]\s?\d{1,3}$/i, '')
  const isOfSeller = seller.includes(name) && !goods.includes(name)
  return isOfSeller && onlineShop.test(seller) && namesThing(goods) ? nameIn({ goods }) : name
}

/** "白条 退款成功" */
const outcome = /\s(交易|支付|退款)成功$/

/** "工商银行(4417)" and "快捷支付 | 一卡通6621" */
function isOfAccount(text: string): boolean {
  const rest = text.replace(account, '')
  return rest !== text && namesNothing(rest)
}

export const hasLetters = /[\p{L}\d*].*\p{L}|\p{L}.*\d/u

/** "面" above "餐饮" */
const isNoteAbove = (text: string, below = '') =>
  /^\p{Script=Han}$/u.test(text) && knowsThing(text) && isKindOfBook(below)

/** Whose it was, in a family's book. */
const member = '(?:我|自己|爸爸|妈妈|爷爷|奶奶|外公|外婆|老公|老婆|孩子|宝宝|全家)'
const ofMember = new RegExp(`^${member}\\s*[·•|｜]\\s*|\\s*[·•|｜]\\s*${member}$`)

/** Beside "住房贷款还款" it tells nothing which bank has got it. */
function withoutBank(texts: string[]): string[] {
  const others = texts.filter((text) => !/^\p{Script=Han}{2,6}银行$/u.test(text))
  return others.some(knowsThing) ? others : texts
}

/** Of an order from an online shop, whose name stands above what was bought there. */
export const isSold = (text: string, shop: string) =>
  isTitle(text) || (onlineShop.test(shop) && namesThing(text))

const onlineShop =
  /((旗舰|专[卖营]|企业|工厂|母婴|网|小)店|自营|本地生活|(生活|家居)馆|家[居纺]|优[选品]|严选|杂货铺|百货铺|铺子)$/

/** "蒸汽眼罩20片" and "《茶馆》" belong to no category by themselves. */
const namesThing = (text: string) => knowsThing(text) || /^《/.test(text) || wordsIn(text).some(isThing)

/** Below it a bank says more of how, such as "财付通 微信转账". */
const wayAlone =
  /^(网上|银联|快捷|无卡|在线|线上|第三方|移动|手机|网络|扫码|电子)+(支付|消费|付款)$|^(支付|消费)$/

/** Whoever has bought or used it, also where its owner lists what was sold. */
const buyer =
  /^(买家(?!秀)|([寄收]件|就诊|出行|联系|经手)人|乘客|司机|\S{0,2}重量|退款原因|\S{0,5}[一二三四五六七八九\d](年?级)?\s?[(（]\d{1,2}[)）]\s?班$)/
/** "转账 买新棉被", but not "转账给他人" or "转账 工商银行". */
const sentFor =
  /^(?:转账(?:汇[款入出]|存入|支取|备注|附言|留言)?|汇入汇款)\s?(?![给到至从向来入出存支取汇](?!\S{1,2}[买交看修治]))(\p{Script=Han}{3,8}|\d{1,2}月份?\p{Script=Han}{2,8})(?<!.行|[卡户宝]|钱包|零钱)$/u

const isSent = /(^|\s)(\S{0,4}(转[账帐]|汇款)|收款人)|^(转给|来自)/

const reasonIn = (text: string) =>
  bare(text)
    .replace(/^(手机|网上)银行|^代发(?=\S{3})/, '')
    .replace(sentFor, '$1')
    // "转账汇款 一月生活费"
    .replace(/^\S+\s(?=\S+$)/, (way) => (namesNothing(way) ? '' : way))

/** Whoever gets "报销款" or "志愿者补贴" from it knows that by itself. */
const isOffice = /(公司|办事处|委员会)$/

/** Who pays them shows less than that they are. */
const wages = '代发工资'

/** Whichever of its offices has taken "代扣医保", and "个人住房贷款" below "贷款还款" */
const ofState = /税务|社会?保[险障]|^贷款(还款|扣款|归还)$/
const isLevy = /(医保|社保|养老|保险)(缴?费)?$|[税险金]$|.贷款$/

/** Of a name that is half hidden the rest tells little. */
export function withWhy(whom: string, why: string): string {
  const both = `${whom} ${why}`
  return !hasRoom(both) && (hasRoom(why) || whom.includes('*') || isOffice.test(whom)) ? why : both
}

/** "房费" below "李先生", but not "一卡通6621" */
const tellsWhy = (text: string) =>
  text.replace(account, '') !== '' &&
  /^(\d{1,2}月|AA)?\p{Script=Han}[\p{Script=Han}\d]{1,7}(AA)?$/u.test(text) &&
  (tells(text) || /^[买修]/.test(text)) &&
  (knowsThing(text) || /..[费款贴]$|[^还借欠零]钱$|家用$/.test(text)) &&
  !isKindOfBook(text)

/** "舒适型" alone tells nobody that it was a car. */
const rideOf = (car: string) => (/^\p{Script=Han}+型$/u.test(car) ? '打车' : car)

/** "西溪诚园店" tells less than what was bought there. */
const branch = /^\p{Script=Han}{2,9}(?<!旗舰|专[卖营]|企业)店$/u

/** "苏州－上海 G7005" and "D2713天水南—兰州西" */
const train =
  /^(?=.*[GDCZTKYS]\d{1,4}(\D|$))([A-Z]\d{1,4}次?\s?)?\p{Script=Han}{2,8}\s?[→\-－—–一至]\s?\p{Script=Han}{2,8}(\s?[A-Z]\d{1,4}次?)?$/u

/** Beside it stand only places, which may be a hospital or a cinema. */
export const ride =
  /^((?:经济|舒适|豪华|商务|优享)型|\S{0,2}(?:快车|代驾)|专车|拼车|顺风车|出租车|网约车|优享|惠选车|豪华车|\S{0,4}骑行|(?!交通|已)[^\s·•]{2,4}(出行|打车|约车|专车))(?=[\s·•]|$)/
