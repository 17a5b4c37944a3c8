import { categoryWords } from '../../core/words'
import { knowsThing } from '../category/categoryByWords'
import { withoutCarrier } from './carriers'
import { kindOf, messageLabel, partyOf, payerOf, placeOf, toldBy } from './labels'
import { type Around, dayOfWeekday, paidIn, type Told, toldIn, weekdayAlone } from './moments'
import { type Money, moneyAtEnd } from './money'
import { appOf, isPerson, namesKind, namesMarket, namesNothing, tells, withoutCity } from './names'
import { nameOf, textsIn } from './naming/nameOf'
import { paidFor } from './naming/paidFor'
import { cleaned } from './naming/shortened'
import { isSingle } from './naming/Title'
import { hasRoom } from './naming/width'
import { isThing, isTitle, wordsIn } from './naming/wordsIn'
import { account, isKindOfBook, isOfBook, isPairOfKinds, withoutAccount } from './ownBook'
import { isFee, orderState, paidInAll, wayOfPaying } from './payments'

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
  /** Cents that have come back, as a note beside it says; null where that doesn't tell how many. */
  refunded: number | null
  /** Cents that the account held after it, where that stands beside it. */
  balance: number | null
}

/**
 * What a round picture before the name was read as, such as "中9" of a fork or "00" of a book; or the day on which a
 * card has booked a payment, and its number. "M Stand" has no picture.
 */
const pictureLetter =
  /^(((?!([A-Z]) (?!\3)[A-Z])\S|\p{Script=Han}\d) (?=\S{2})|(00|oo|口口) (?=\S{0,2}\p{L}{2})|[)）]|\d{2}[-/]\d{2} (\d{4} )?(?=\p{L}))/iu

/** In small letters before a name, whose gap may be lost, or behind when it was, it says which way the money went. */
const wayBefore = /^(支出|收入)\s?(?!证明|明细|合计|总)(?=\S*\p{L}{2})/u
const wayTold =
  /^(?:\S{1,2}\s)?([支收])(?:[出入]?(?:\s|$)|[出入](?!证明|明细|合计|总)(?=\S*\p{L}{2}))|\s(支(?=出$)|收(?=入$))/u

export const hasLetters = /[\p{L}\d*].*\p{L}|\p{L}.*\d/u

/** Whose it was, in a family's book. */
const member = '(?:我|自己|爸爸|妈妈|爷爷|奶奶|外公|外婆|老公|老婆|孩子|宝宝|全家)'
const ofMember = new RegExp(`^${member}\\s*[·•|｜]\\s*|\\s*[·•|｜]\\s*${member}$`)
/** "购物" or "转出" beside the amount may stand on the line of the name. */
function withoutKindBehind(name: string): string {
  // The gap before "消费" may be lost.
  const [, own = '', kind = ''] = /^(.*\S)\s(\S{1,4})$|^(.{4,})(消费)$/.exec(name)?.filter(Boolean) ?? []
  return own && namesKind(kind) && !/[退还]/.test(kind) && tells(own) ? own : name
}

/** "向高翔转账" or "高翔向您转账" */
const betweenTwo =
  /^(?:向\s?(\S{2,12}?)\s?(?:付款|转账|汇款)|收到\s?(\S{2,8}?)\s?的?转账|(\S{2,8}?)\s?向[你您](?:转账|汇款))$/

const numberPlate =
  /\s*[京津沪渝冀豫云辽黑湘皖鲁新苏浙赣鄂桂甘晋蒙陕吉闽贵粤青藏川宁琼][A-Z][·.\-\s]?(?=[A-Z*]*\d)[A-Z\d*]{5,6}$/u

/** "皖A·7K3** 已扣款" tells neither where nor what for. */
export const withoutState = (text: string) => text.replace(orderState, '').replace(numberPlate, '')

const bare = (name: string) =>
  withoutKindBehind(
    withoutCarrier(
      withoutCity(
        name
          .replace(messageLabel, '')
          // "快捷支付 · 燃气费"
          .replace(/^\S{0,6}(支付|消费|付款|转账)\s?[·•|｜]\s*(?=\S{2})|^[·•|｜]\s*/, '')
          .replace(/^(微信|支付宝|实时)(?=转[账帐][-－—\s])|(?<=^微信红包)[(（]\p{Script=Han}{2}[)）]/u, '')
          .replace(
            /^([-－—]\s*|就诊科室[:：\s]*|((交易)?摘要|(缴费|服务)?项目|类别|分类|(交易)?类型|(产品|商品)(名称|说明)?)[:：\s]+|(自提|外送|堂食)\s?(?=\p{Script=Han}{2}))|预计.{1,12}到账$|(^|\s)下单$|(?<=\S{2})\s?[可已]分期$|^(已|待(?!产))\p{Script=Han}{2}\s(?=\S)/u,
            '',
          )
          .replace(orderState, '')
          .replace(numberPlate, '')
          .replace(betweenTwo, '$1$2$3')
          .replace(/^待(\S{1,12}?)(确认)?收款$/, '$1')
          .replace(/^\d+个红包(共.*)?$/, '红包')
          .replace(/^(?:[你您]|\p{Script=Han}{2,3})在(\S{2,20}?)(成功)?(付款|支付|消费)$/u, '$1')
          .replace(/(?<=\S)\s*(转账)?(附言|备注|留言|说明|用途)[:：]\s*(?=\S)/, ' ')
          .replace(/(?<=\S{2})已收款$|\s*[实应]付(款|金额|车费)?$|(?<=工资)\s?尾号\d{4}$/, ''),
      ),
    ),
  )

/** Where a name had no room: "麦香园" of "麦香园面包店", and "抽纸整箱" of "抽纸整箱40包". */
function withoutTorn(shown: string): string {
  const told = shown.replace(/(?<=\p{Script=Han}{4})(股份?|[\d.]+)$/u, '')
  const last = wordsIn(told).at(-1)
  const isCut = isSingle(last) && !/[店馆院厅园楼]/.test(last?.text ?? '') && (last?.from ?? 0) > 3
  return isCut ? told.slice(0, last?.from) : told
}

/**
 * "小象妈妈母婴店-婴儿指甲···": of what was bought there too little shows. And "加绒打底裤女秋冬···" goes on with what nobody
 * has to know.
 */
function withoutCutThing(name: string): string {
  const [, shop = ''] = /^(\S{3,})[-－—](\p{Script=Han}{1,5}|\d+)\s*([.．·•:：]{2,}|…)$/u.exec(name) ?? []
  if (tells(shop) || /订单$/.test(shop)) return shop
  const [, shown = ''] = /^(.{4,}?)\s*([.．·•:：]{2,}|…)$/u.exec(name) ?? []
  return paidFor(cleaned(withoutTorn(shown).replace(/^退款[-－—:：]/, ''))) || name
}

/** Behind a bracket it is read as one more, or as a colon; and dots stand for what had no room, as in "2026年0···". */
function withoutArrow(name: string): string {
  const shown = name
    .replace(
      /(?<=\p{Script=Han})[-－—](20\d{2}年\d{1,2}|(20\d{2}年)?\d{0,2}月?\s*[.．·•…]+([:：]\d?)?)$|(?<=公司)[-－—]\d{1,2}$/u,
      '',
    )
    .replace(
      /(?<=[)）])[\s)）:：]+$|[、，,]+$|([-－—][-－—\s.．·…]*|\s*[·•]{2,})$|(?<=\p{Script=Han}{2}|[)）])(((股份?)?(有(限(责任)?公?)?)?|(官方)?旗舰?店?)\s*([.．·•…:：]{2,4}|…)\d?|(股份)?有限(责任)?公?|公[.．]|(?<=\p{Script=Han}{2})(官方旗?舰?|(?<![桌国彩红锦])旗舰?))$/u,
      '',
    )
  return /[.．·•…]\d?$/.test(name) ? withoutTorn(shown) : shown
}

export const dayAndMonth =
  /^(\d{1,2})(?:\s+|(?<=\d{2})(?=\d{2}月))(?:(\d{1,2}月)(?!\d{1,2}日)|(周\S?|星期\S?)(?=\s))\s*/

const dayBefore = /^(\d{1,2}[-/.]\d{1,2}|\d{1,2}月\d{1,2}日)\s+(?=\S*\p{L})/u

/** What stands left of the first payment of a day: "29 11月" or "30 周三". */
function besideIn(line: string, around: Around): { mark: string; day: string } {
  const [mark = '', date, month, name = ''] = dayAndMonth.exec(line) ?? []
  const day = month ? toldIn(`${month}${date}日`, around).day : dayOfWeekday(name, around, Number(date))
  return { mark, day: mark && day }
}

/** Beside "住房贷款还款" it tells nothing which bank has got it. */
function withoutBank(texts: string[]): string[] {
  const others = texts.filter((text) => !/^\p{Script=Han}{2,6}银行$/u.test(text))
  return others.some(knowsThing) ? others : texts
}

/** Below a payment may stand another one that was cancelled, with its own moment and no amount. */
function withoutNext(row: string[], around: Around): string[] {
  const moments = row.map((line) => {
    const { day, time } = toldIn(line, around)
    // A bank's message has come later than "交易时间" in it.
    return day && time && !/^\S{0,4}时间/.test(line) && day + time.slice(0, 5)
  })
  const paid = row.findIndex(moneyAtEnd)
  const own = moments.slice(0, paid + 1).find(Boolean)
  const next = moments.findIndex((moment, index) => own && index > paid && moment && moment !== own)
  return next < 0 ? row : row.slice(0, next)
}

export function paymentOf(all: string[], around: Around): Omit<Payment, 'refunded' | 'balance'> {
  const row = withoutNext(all, around)
  const dated = Math.max(
    row.findIndex((line) => dayAndMonth.test(line)),
    0,
  )
  const beside = besideIn(row[dated] ?? '', around)
  const others = row.with(dated, (row[dated] ?? '').slice(beside.mark.length))
  // "30 11月 5" may be an amount.
  const dayBeside = others.some(moneyAtEnd) ? beside.day : ''
  const lines = dayBeside ? others : row
  const found = lines.map(moneyAtEnd)
  const plain = found.find(Boolean)?.money as Money
  // "寄 林小雨" above "收 周敏" tells of a parcel.
  const isParcel = lines.some((line) => /^寄(件人)?\s/.test(line))
  const [way] = isParcel ? [] : lines.flatMap((line) => wayTold.exec(line)?.slice(1).find(Boolean) ?? [])
  const money: Money = way && plain.sign === 0 ? { ...plain, sign: way === '收' ? 1 : -1 } : plain
  const told = momentsIn(
    lines.map((line, index) => found[index]?.before ?? line),
    around,
  )
  // Whoever keeps a book may have noted its amount behind the name.
  const amount = new RegExp(`(?<=\\p{Script=Han}{2})\\s?${money.cents / 100}元?$`, 'u')
  const written = told.map(({ day, time, rest }, index) =>
    [
      ...[pictureLetter, wayBefore, amount, label, tag],
      ...(found[index] && !day && !time ? [] : [momentLabel]),
    ]
      .reduce((text, form) => text.replace(form, ''), day && time && rest.length === 1 ? '' : rest)
      .replace(/^用([电水])量.*/, '$1费')
      .replace(/^用气量.*/, '燃气费'),
  )
  // "兰州市周敏→西宁市马丽" beside "运费18元" is a parcel, and no journey.
  const isPosted = written.some((text) => /^(运|快递)?费$/.test(text))
  const texts = written.map((text) => (isPosted && journey.test(text) ? '运费' : text))
  // Above the name it stands beside the time.
  const isNamedBelow = texts.slice(1).some((text) => hasLetters.test(text) && tells(bare(text)))
  const isWay = (text: string, index: number) =>
    index > 0
      ? wayOfPaying.test(text)
      : told[0]?.time && (!found[0] || isNamedBelow) && !text.replace(account, '')
  const lettered = texts.filter((text, index) => hasLetters.test(text) && !isWay(text, index))
  const things = withoutBank(lettered.filter((text) => !buyer.test(text) && bare(text)))
  const named = things.length > 0 ? things : lettered
  // "12306" has none.
  const [first = texts.find((text) => /\p{L}/u.test(text) || knowsThing(text)) ?? ''] = named
  const telling = named.filter((text) => tells(bare(text)))
  // Where the first line names only a category or a marketplace, one below may tell more, and the account behind that.
  const isCategory = isOfBook(first) || isPairOfKinds(first) || (!tells(bare(first)) && !namesNothing(first))
  const own =
    telling.length > 0
      ? telling
      : named.filter((text) =>
          isCategory
            ? isKindOfBook(first) && !isKindOfBook(text) && knowsThing(text)
            : !namesKind(bare(text)),
        )
  // "茶" above it is a category.
  const isBelow = /^\p{Script=Han}$/u.test(texts[0] ?? '')
  const besides = own.map((text) =>
    text === first && !isBelow ? text : withoutAccount(text.replace(ofMember, '')),
  )
  const isMarket = isCategory && !isOfBook(first) && !namesKind(bare(first))
  const paidFor = texts[found.findIndex(Boolean)]
  // Below a ride stand where it began and where it ended.
  const car = named.find((text) => ride.test(text) && ([first, paidFor].includes(text) || named.length > 2))
  const isRide = (car && besides.length > 0) || (first === '骑行' && besides.length > 1)
  const note =
    isRide || isFee.test(first)
      ? (car ?? first)
      : isCategory
        ? besides.find(
            (text) =>
              text !== first &&
              /\p{L}{2}/u.test(text) &&
              (!namesNothing(text) || knowsThing(text)) &&
              (!isMarket || /平台商户$/.test(first) || namesThing(text)),
          )
        : (besides.find(
            (text, _, [shop = '']) => !branch.test(bare(shop)) || text === paidFor || namesThing(text),
          ) ??
          besides[0] ??
          (appOf(bare(first))
            ? first
            : named.find(
                (text) =>
                  appOf(text) ||
                  (knowsThing(text) && text !== '转账红包') ||
                  !namesNothing(text.replace(/\d/g, '')),
              )))
  const [payer, payee, place] = [payerOf, partyOf, placeOf].map((form) => toldBy(form, lines))
  // Its price may stand beside it, or below.
  const arePaidInAll = lines.some((line) => paidInAll.test(line))
  // Of a meal or a haircut, which tells when it was, the shop tells as much.
  const isUndated = told.every(({ day, time }) => !day && !time)
  const sold = texts.find(
    (text, place) =>
      text !== first &&
      (arePaidInAll || text === paidFor) &&
      (isSold(text, bare(first)) ||
        (isUndated && place === texts.indexOf(first) + 1 && /\p{Script=Han}{4}/u.test(text))),
  )
  const called = sold
    ? nameOf({
        writer: 'app',
        isIncome: false,
        texts: textsIn({ party: bare(first), goods: withoutArrow(sold) }),
      })
    : bare((money.sign > 0 && payer) || payee || note || first)
  const [, kind = ''] = lines.map((line) => kindOf.exec(line)).find(Boolean) ?? []
  const alone = (namesNothing(called) && kind) || appOf(called) || called
  const why =
    !isRide &&
    (isPerson(alone.replace(/^(转给|来自)/, '')) ||
      (!/[费款金钱销资贴奖薪]$/.test(alone) && lines.some((line) => isSent.test(line))) ||
      alone.startsWith('*') ||
      (money.sign > 0 && (isOffice.test(alone) || (!alone.endsWith('工资') && texts.includes(wages))))) &&
    texts
      .map((text) =>
        bare(text)
          .replace(/^(手机|网上)银行|^代发(?=\S{3})/, '')
          .replace(sentFor, '$1')
          // "转账汇款 一月生活费"
          .replace(/^\S+\s(?=\S+$)/, (way) => (namesNothing(way) ? '' : way)),
      )
      .find(
        (text, index) =>
          text !== alone &&
          !wayOfPaying.test(texts[index] ?? '') &&
          (messageLabel.test(texts[index] ?? '') ||
            (sentFor.test(texts[index] ?? '') && !namesNothing(text) && !isPerson(text)) ||
            tellsWhy(text)),
      )
  const levy = ofState.test(alone) && texts.map(bare).find((text) => text !== alone && isLevy.test(text))
  const name = why ? withWhy(alone, why) : levy || alone
  // "美团支付" below "消费" tells where, at least, but below "早餐" only how.
  const market = named.find(
    (text) => namesMarket(text) && !/钱包$/.test(text) && (namesNothing(name) || !text.endsWith('支付')),
  )
  const isJourney =
    texts.some((text) => ride.test(text)) ||
    (journey.test(first) && !texts.some((text) => /航|机票/.test(text)))
  return {
    name: withoutArrow(withoutCutThing((namesKind(name) && (place || market)) || name)),
    category: isRide
      ? '交通'
      : isCategory && !isMarket && note
        ? withoutState(first)
        : (texts.find((text) => text in categoryWords) ?? (isJourney ? '交通' : '')),
    // "零钱 收入" says which way the money went.
    words: texts
      .flatMap((text) =>
        text === first || !wayOfPaying.test(text) ? text : (/(支出|收入)$/.exec(text)?.[0] ?? []),
      )
      .join(' '),
    lines: texts.join(' ').trim(),
    note: isCategory && !isMarket && !isRide && bare(first) ? (note ?? '') : '',
    below: withoutAccount((isCategory ? named : besides)[1] ?? ''),
    money,
    day: dayBeside || (told.find(({ day }) => day)?.day ?? ''),
    isDayBeside:
      dayBeside !== '' ||
      ((told.some(({ time }) => time) || lines.some((line) => weekdayFirst.test(line))) &&
        told.some(
          ({ day, time, rest }, index) => day && !time && rest && dayBefore.test(lines[index] ?? ''),
        )),
    time: told.find(({ time }) => time)?.time ?? '',
  }
}

/** Of an order from an online shop, whose name stands above what was bought there. */
export const isSold = (text: string, shop: string) =>
  isTitle(text) || (/(旗舰|专[卖营]|企业)店$|自营$|本地生活$/.test(shop) && namesThing(text))

/** "蒸汽眼罩20片" and "《茶馆》" belong to no category by themselves. */
const namesThing = (text: string) => knowsThing(text) || /^《/.test(text) || wordsIn(text).some(isThing)

/** What is left of "订票日期:2026-11-15", but "极客时间" beside an amount sells courses. */
const momentLabel = /^\S{0,4}(日期|时间)([:：\s]\s*|$)/
const label =
  /^[记入]账日?[\d\s/-]*$|^微信支付凭证$|^共?\d{1,3}\s?[笔件](\s实付款?)?$|^已领(完\s?)?(\d+\/\d+个)?$|^(退款成功[，,]\s*)?已?退回[至到]?(微信|支付宝|银行|原|\S{2,4}[月分]付|花呗|余额|零钱).*/
/** "#通勤" below "地铁" */
const tag = /(^|\s)#\S+/g
/** Whoever has bought or used it, also where its owner lists what was sold. */
const buyer =
  /^(买家(?!秀)|([寄收]件|就诊|出行|联系|经手)人|乘客|司机|\S{0,2}重量|退款原因|\S{0,5}[一二三四五六七八九\d](年?级)?\s?[(（]\d{1,2}[)）]\s?班$)/
/** "转账 买新棉被", but not "转账给他人" or "转账 工商银行". */
const sentFor =
  /^(?:转账(?:汇[款入出]|存入|支取|备注|附言|留言)?|汇入汇款)\s?(?![给到至从向来入出存支取汇](?!\S{1,2}[买交看修治]))(\p{Script=Han}{3,8}|\d{1,2}月份?\p{Script=Han}{2,8})(?<!.行|[卡户宝]|钱包|零钱)$/u

const isSent = /(^|\s)(\S{0,4}(转[账帐]|汇款)|收款人)|^(转给|来自)/

/** Whoever gets "报销款" or "志愿者补贴" from it knows that by itself. */
const isOffice = /(公司|办事处|委员会)$/

/** Who pays them shows less than that they are. */
const wages = '代发工资'

/** Whichever of its offices has taken "代扣医保", and "个人住房贷款" below "贷款还款" */
const ofState = /税务|社会?保[险障]|^贷款(还款|扣款|归还)$/
const isLevy = /(医保|社保|养老|保险)费?$|[税险金]$|.贷款$/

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
  !(text in categoryWords)

/** "西溪诚园店" tells less than what was bought there. */
const branch = /^\p{Script=Han}{2,9}(?<!旗舰|专[卖营]|企业)店$/u

/** Beside it stand only places, which may be a hospital or a cinema. */
export const ride =
  /^(\S{0,2}快车|专车|拼车|顺风车|出租车|网约车|优享|惠选车|豪华车|\S{0,4}骑行|(?!交通|已)[^\s·•]{2,4}(出行|打车|约车|专车))(?=[\s·•]|$)/

/** "湘雅三医院→五一广场" pays for no hospital. */
const journey = /^\S{2,}\s?→\s?\S{2,}$/

/** "二等座 6月14日" isn't when the ticket was paid. */
const paidAt =
  /([下订]单|[订购]票|预[订定]|购买|创建|支付|付款|交易|缴[费款])(日期|时间)|创建于|^[出离]场|^下单[:：\s]*(?=\d)/

const weekdayFirst = /^(周|星期)[一二三四五六日天](?=\s|$)/

/** Where a line tells the day and the time, a day in another one is part of a name. */
function momentsIn(lines: string[], around: Around): Told[] {
  const told = lines.map((line) => paidIn(line, around))
  const whole =
    told.find(({ day }, index) => day && paidAt.test(lines[index] ?? '')) ??
    told.find(({ day, time }) => day && time) ??
    // A note may begin with "今天".
    told.find(({ day, rest }, index) => day && !rest && !weekdayAlone.test(lines[index] ?? ''))
  const isDated = told.some(({ day }) => day)
  return told.map((one, index) => {
    const line = lines[index] ?? ''
    const [alone] = weekdayFirst.exec(line) ?? []
    const rest = line.replace(weekdayFirst, '').trim()
    if (alone && !one.day && !one.time)
      return { day: isDated ? '' : dayOfWeekday(alone, around), time: '', rest }
    return !whole || one === whole || (!whole.time && !one.day)
      ? one
      : { day: '', time: '', rest: one.rest && !(one.day && one.time) ? rest : one.rest }
  })
}
