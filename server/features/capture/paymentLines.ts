import { surnames } from '../../core/words'
import { type Around, dayOfWeekday, paidIn, type Told, toldIn, weekdayAlone } from './moments'
import { type Money, moneyAtEnd } from './money'
import { paidLabel } from './payments'

/** What the lines of one payment in a screenshot tell, before anybody asks which of them names it. */
export interface PaymentLines {
  /** Without the day that stands beside them. */
  lines: string[]
  /** What each of them says beside its amount and its moment. */
  texts: string[]
  /** The line with the amount. */
  paid: number
  money: Money
  told: Told[]
  day: string
  time: string
  /** "30" and "周三", or "12-30", stand left of it. */
  isDayBeside: boolean
  /** Its day is when a train leaves or a stay begins. */
  isBookedBefore: boolean
}

export function readLines(all: string[], around: Around): PaymentLines {
  const { lines, day } = withoutDayBeside(withoutNext(all, around), around)
  const found = lines.map(moneyAtEnd)
  const paid = found.findIndex(Boolean)
  const money = withWay(found[paid]?.money as Money, lines)
  const told = momentsIn(
    lines.map((line, index) => found[index]?.before ?? line),
    around,
  )
  const texts = told.map((one, index) => textOf(one, money, found[index] !== null))
  // "兰州市周敏→西宁市马丽" beside "运费18元" is a parcel, and no journey.
  const isPosted = texts.some((text) => /^(运|快递)?费$/.test(text))
  // Beside nothing else stands when it was booked.
  const isBooked = told.some(({ day, rest }, index) => day && (!rest || paidAt.test(lines[index] ?? '')))
  const moments = !isBooked && lines.some((line) => isToCome.test(line)) ? [] : told
  return {
    lines,
    texts: isPosted ? texts.map((text) => (journey.test(text) ? '运费' : text)) : texts,
    paid,
    money,
    told,
    day: day || (moments.find((one) => one.day)?.day ?? ''),
    time: moments.find(({ time }) => time)?.time ?? '',
    isDayBeside: day !== '' || beginsWithDay(lines, told),
    isBookedBefore: !day && begins.test(lines[told.findIndex((one) => one.day)] ?? ''),
  }
}

/** Below a payment may stand another one that was cancelled, with its own moment and no amount. */
function withoutNext(row: string[], around: Around): string[] {
  const moments = row.map((line) => {
    const { day, time } = toldIn(line, around)
    // A bank's message has come later than "交易时间" in it.
    return day && time && !/^\S{0,4}时间/.test(line) && day + time.slice(0, 5)
  })
  const paid = row.findIndex(moneyAtEnd)
  const above = moments.slice(0, paid + 1).findIndex(Boolean)
  const own = moments[above]
  const next = moments.findIndex((moment, index) => own && index > paid && moment && moment !== own)
  // What it was and that it was cancelled stand as high above its moment as here.
  return next < 0 ? row : row.slice(0, Math.max(paid + 1, next - above))
}

export const dayAndMonth =
  /^(\d{1,2})(?:\s+|(?<=\d{2})(?=\d{2}月))(?:(\d{1,2}月)(?!\d{1,2}日)|(周\S?|星期\S?)(?=\s))\s*/

/** What stands left of the first payment of a day: "29 11月" or "30 周三". */
function withoutDayBeside(row: string[], around: Around): { lines: string[]; day: string } {
  const place = row.findIndex((line) => dayAndMonth.test(line))
  const [mark, date, month, name = ''] = dayAndMonth.exec(row[place] ?? '') ?? []
  if (!mark) return { lines: row, day: '' }
  const day = month ? toldIn(`${month}${date}日`, around).day : dayOfWeekday(name, around, Number(date))
  const lines = row.with(place, (row[place] ?? '').slice(mark.length))
  // "30 11月 5" may be an amount.
  return day && lines.some(moneyAtEnd) ? { lines, day } : { lines: row, day: '' }
}

const dayBefore = /^(\d{1,2}[-/.]\d{1,2}|\d{1,2}月\d{1,2}日)\s+(?=\S*\p{L})/u

/** The time stands elsewhere then. */
const beginsWithDay = (lines: string[], told: Told[]) =>
  (told.some(({ time }) => time) || lines.some((line) => weekdayFirst.test(line))) &&
  told.some(({ day, time, rest }, index) => day && !time && rest && dayBefore.test(lines[index] ?? ''))

/** In small letters before a name, whose gap may be lost, or behind when it was, it says which way the money went. */
const wayBefore = /^(支出|收入)\s?(?!证明|明细|合计|总)(?=\S*\p{L}{2})/u
const wayTold =
  // A round picture before "支付宝" may have its first sign.
  /^(?:\S{1,2}\s)?([支收])(?:[出入]?(?:\s(?!\1)|$)|[出入](?!证明|明细|合计|总)(?=\S*\p{L}{2}))|\s(支(?=出$)|收(?=入$))/u

function withWay(money: Money, lines: string[]): Money {
  // "寄 林小雨" above "收 周敏" tells of a parcel.
  const isParcel = lines.some((line) => /^寄(件人)?\s/.test(line))
  // A round picture beside "支付宝" may also stand on a line of its own.
  const isPicture = (line: string) =>
    line.length === 1 && lines.some((other) => other !== line && other.startsWith(line) && moneyAtEnd(other))
  const [way] = isParcel
    ? []
    : lines.flatMap((line) => (isPicture(line) ? [] : (wayTold.exec(line)?.slice(1).find(Boolean) ?? [])))
  return way && money.sign === 0 ? { ...money, sign: way === '收' ? 1 : -1 } : money
}

/**
 * What a round picture before the name was read as, such as "中9" of a fork or "00" of a book; or the day on which a
 * card has booked a payment, and its number. "M Stand" has no picture.
 */
const pictureLetter =
  /^(((?!([A-Z]) (?!\3)[A-Z])\S|\p{Script=Han}\d) (?=\S{2})|(00|oo|口口) (?=\S{0,2}\p{L}{2})|[)）]|\d{2}[-/]\d{2} (\d{4} )?(?=\p{L}))/iu

/** What is left of "订票日期:2026-11-15", but "极客时间" beside an amount sells courses. */
const momentLabel = /^\S{0,4}(日期|时间)([:：\s]\s*|$)/
const label =
  /^订单编?号[:：\s]*[A-Z]*\d[\d\s]*|^[记入]账日?[\d\s/-]*$|^微信支付凭证$|^共?\d{1,3}\s?[笔件](\s实付款?)?$|(?<=^收款)\d{1,4}\s?笔$|^已领(完\s?)?(\d+\/\d+个)?$|^(退款成功[，,]\s*)?已?退回[至到]?(微信|支付宝|银行|原|\S{2,4}[月分]付|花呗|余额|零钱).*/
/** "周敏建设银行(4093)" has lost the gap behind whoever has got it. */
const gapBeforeBank = new RegExp(
  `(?<=^[${surnames}]\\p{Script=Han}{1,2})(?=(中国)?(工商|农业|建设|交通|招商|邮储|浦发|中信|民生|兴业|光大|平安|华夏|广发)银行(\\s?[(（]\\d{4}|$))`,
  'u',
)
/** "小洛手机银行" and "周敏 工商银行" tell below "转账存入" by which way it came. */
const bankOfPerson = /(?<=^(?!转|汇|支|通过)\p{Script=Han}{2,3})\s?(手机|网上|掌上)银行$/u
/** "一卡通(3308)餐饮": the list's own card stands before what kind of payment it was. */
const ownCard =
  /^(?:[一—–-]?卡通|\p{L}{0,4}(?:储蓄卡|借记卡|银行卡|e卡通|灵通卡))\s?[(（]\d{4}[)）]\s?(?=\p{Script=Han}{2,4}$)/iu
/** "韦小兰外婆给宝宝买鞋" and "赵磊还上周的饭钱" have lost it behind whoever has sent the money. */
const kin = '([爸妈爷奶公婆姑姨舅叔伯哥姐弟妹]{2}|外[公婆]|姥[姥爷])'
const gapBehindPerson = new RegExp(
  `(?<=^\\p{Script=Han}{2,3})(?=${kin}[给帮替])|(?<=^[${surnames}]\\p{Script=Han}{1,2})(?=([给帮替修买交]|还(?!款))\\p{Script=Han}{3,}$)(?!.*[店行厂部馆社铺司]$)`,
  'u',
)
/** "合肥南 G1748 南京南" */
const trainBetween = /^(\p{Script=Han}{2,8}) [GDCZTKYS]\d{1,4}次? (\p{Script=Han}{2,8})$/u
/** "#通勤" below "地铁" */
const tag = /(^|\s)#\S+/g

function textOf({ day, time, rest }: Told, { cents }: Money, isPaid: boolean): string {
  // Whoever keeps a book may have noted its amount behind the name.
  const amount = new RegExp(`(?<=\\p{Script=Han}{2})\\s?${cents / 100}元?$`, 'u')
  const ofAmount = isPaid ? (day || time ? [paidLabel, momentLabel] : [paidLabel]) : [momentLabel]
  return [pictureLetter, wayBefore, amount, label, tag, ...ofAmount]
    .reduce((text, form) => text.replace(form, ''), day && time && rest.length === 1 ? '' : rest)
    .replace(/^用([电水])量.*/, '$1费')
    .replace(/^用气量.*/, '燃气费')
    .replace(ownCard, '')
    .replace(gapBeforeBank, ' ')
    .replace(bankOfPerson, '')
    .replace(trainBetween, '$1→$2')
    .replace(gapBehindPerson, ' ')
}

/** "12-27 18:40开" and "入住 12-24" */
const begins =
  /:\d\d\s?开|\d日?\s?(发车|出发|起飞|入住|离店|使用|取车|开[场演])|(^|\s)(出发|入住|离店|使用|演出|放映|观影|开[场演]|乘车|发车|起飞|取车|游玩|就诊)(日期|时间)?[:：\s]*\d/

/** Of a journey that hasn't begun, its day tells nothing of when it was paid. */
const isToCome = /(^|\s)[待未](出行|出游|出发|乘[车机坐]|登机|值机|入住|取车|游玩)(?=\s|$)/

/** "湘雅三医院→五一广场" pays for no hospital. */
export const journey = /^\S{2,}\s?→\s?\S{2,}$/

/** "二等座 6月14日" isn't when the ticket was paid. */
export const paidAt =
  /([下订]单|[订购]票|预[订定]|购买|创建|支付|付款|交易|缴[费款])(日期|时间)|(创建|下单|预[订定]|购买|支付)于|^[出离]场|^下单[:：\s]*(?=\d)/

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
