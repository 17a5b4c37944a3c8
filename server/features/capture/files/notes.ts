import { knowsThing } from '../../category/categoryByWords'
import { numberOf } from '../../chat/reading/figures'
import { addedUp, foreignCodes, foreignNames, moneyOf } from '../money'
import { isSum } from '../payments'

/* Lists as people write them on a phone, without any columns: "3月2日 买菜32.5，打车18", or each day above its payments. */

const longestLine = 200
/** What is longer is no thing that somebody has bought. */
const longestName = 9
/** "D1 6.18" counts the days of a journey. */
const dayFirst =
  /^(?:\d{1,3}(?:[.、)）]\s+|[、)）])(?=\d)|[【[「*#\s]+|(?:D(?:ay)?\s?\d{1,2}|第\S{1,2}天)[\s:：]+(?=\d{1,2}[月./-]))?((?:20\d{2}[年./-])?\d{1,2}(?:[月./]\d{1,2}[日号]?|-\d{1,2}(?![\d日号]))|\d{1,2}(?:[日号]|(?=[-~—–至到]+\d{1,2}[日号])))(?:[-~—–至到]+(?:\d{1,2}[月./-])?\d{1,2}[日号]?)?\s*[,，]?\s*(?:[(（]?(?:周|星期|礼拜)[一二三四五六日天][)）]?|[(（][一二三四五六日天][)）]|[早晚]上?(?=\s))?[】\]」]?(?:\s*(?:[:：|]|[-–—/](?=\s*\p{Script=Han}))\s*|\s+|(?=\p{Script=Han})|(?<=[日号,，])(?=\p{L})|$)/u
/** "买菜 32 11月2日", "买菜32（11.2）" or "王芳 2026年10月3日 500" */
const dayBehind =
  /^(?=\D*\p{L})(.*?)[\s(（,，。；;]+((?:20\d{2}[年./-])?\d{1,2}月\d{1,2}[日号]?|20\d{2}[./-]\d{1,2}[./-]\d{1,2}|(?<=\d[元块]?[\s(（])\d{1,2}[./-]\d{1,2}(?=[)）]?$))[)）]?(?=\s|$)/u
/** Spreadsheets take "12.10" for a number, but nobody who has written "12.1" means that. */
const asDay = (day: string) =>
  day.replace(
    /^(?:(20\d{2})[年./-])?(\d{1,2})[月./-](\d{1,2})[日号]?$/,
    (_, year, month, date) => `${year ? `${year}年` : ''}${month}月${date}日`,
  )
/** Above all that was spent, or got. */
const kindAlone = /^[【[]?(收入|支出)[】\]]?[:：]?$/
const monthAlone = /^(?:20\d{2}年)?\d{1,2}月份?(?=[:：]?$)/
const money = '[-+]?[¥￥]?\\d[\\d.]*'
/** "12.1 买菜32 打车18 12.2 奶茶15": behind an amount another day begins, which has payments of its own. */
const nextDay =
  /(?<=\d[元块]?[\s,，;；。]+)(?=(?:20\d{2}[年./-])?(?:(?:1[0-2]|0?[1-9])[./](?:[12]\d|3[01]|0?[1-9])\s+|\d{1,2}月\d{1,2}[日号]?\s*)\p{L}[^\d]*\d)/u
const foreign = `${foreignNames}|${foreignCodes}`
const unit = `(?:块钱?|元|rmb|${foreign})`
const amountLast = new RegExp(
  `^(.*\\p{L}.*?)\\s*(${money})\\s?(${unit}?)(?:\\s*[(（]([^()（）]*)[)）])?$`,
  'iu',
)
const amountFirst = new RegExp(`^(${money})(?:\\s?${unit}\\s*(?=\\p{L})|\\s+(?=\\p{L}\\D*$))(.+)$`, 'iu')
/** "买菜（25元）" and "25（买菜）" */
const amountInBrackets = new RegExp(`^(\\D*\\p{L})\\s*[(（](${money}\\s?${unit}?)[)）]$`, 'iu')
const thingInBrackets = new RegExp(`^(${money}\\s?${unit}?)\\s*[(（](\\p{L}[^()（）\\d]*)[)）]$`, 'iu')
/** "草莓10块3斤" */
const amountWithin = new RegExp(`(${money})s?(${unit})`, 'giu')
/** "收回105" and "AA退了60" behind what was paid. */
const comesBack = '(?:aa|群里?)?(?:收回|退(?!休)|返(?!程)|报销)[了回来到]*(?:\\p{Script=Han}?款|现)?'
const hasComeBack = new RegExp(`^${comesBack}$`, 'iu')
/** "早饭5，打车18", "早饭5 打车18" or "早饭5元打车18元" or "早饭5元 KFC 30", also "挂号30 B超180" and "挂号25 CT680", but not "维生素B6 钙片 50", nor what stands in brackets. */
const betweenThings = new RegExp(
  `(?:\\s*[,，、；;]\\s*|(?<=\\d[元块]?)\\s*[.。+＋]\\s*(?=\\p{Script=Han})|(?<=\\p{Script=Han}\\s?\\+?\\d[\\d.]*\\s?${unit}?)\\s+(?=[a-z]?\\p{Script=Han})|(?<=\\p{Script=Han}\\d[\\d.]*)\\s+(?=[a-z]{2,4}\\d)|(?<=\\d[元块])\\s+(?=[a-z]{3,}\\s?\\d)|(?<=\\d[元块]?)\\s+(?=${comesBack}\\d)|(?<=\\d[元块])(?=(?![减返抵找退还剩])\\p{Script=Han}{2,8}\\d[\\d.]*[元块]))(?![^()（）]*[)）])`,
  'iu',
)
/** "买菜花了", "电费：" */
const spent =
  /(?<=..)(一?共?[花用]了|\s支出|\s[一总]?共|大概|差不多|(?<=[转交付])了|花费|[:：\s]|\s给|\s[\d.人份个桌位盒*×x+]+=)+$/

const period = /^(?=.*\p{L}).*?(?<![\d.])(\d{1,2})[./月]\d{1,2}[日号]?\s?[-~—–至到]\s?\d/u
/** "✅12/1 水费 38.2", "·买菜 32" and "- 买菜 32" */
const ticked =
  /^(?:(?:\p{Extended_Pictographic}|\uFE0F|\u200D)\s*)+(?=\d)|^(?:[☐☑✓✔✅□■○●•·▪◦]\uFE0F?\s*|[-–—*]\s+)+/u
/** "50左右", "发工资 7800！" and "换屏420😭" */
const around =
  /(?<=\d[元块]?)(?:左右|上下|整|[/／][年月季])?(?:[!！.。~～\s]|\p{Extended_Pictographic}|\uFE0F|\u200D)*$/u

interface Thing {
  name: string
  amount: string
  note: string
  hasUnit: boolean
  /** "17号" of "喷漆1350，17号保险赔了1350" */
  day?: string
}

/** "奶茶 HK$25" */
const markBefore = new RegExp(`(?<=\\S)\\s*(HK\\$|(?<![a-z])(?:${foreign}))$`, 'i')
const isForeign = new RegExp(`^(${foreign})$`, 'i')
/** "押金差额 收300" and "卖滑雪镜收130" */
const received = /(?<=..)[\s，,]+收(到?了?|入)$|(?<=^卖\S{2,})[收得][到了]*$/

/** "收入 工资 8000" */
const kindFirst = /^(收入|支出)(?:\s+|(?=\d))/

/** "给外孙200压岁钱" and "儿子转2000生活费" */
const giftBehind =
  /(?:(?<=[^\s，,我们])([给发转打塞])了?|(?<=\p{L}\s?))(\d[\d.]*)元?(红包|压岁钱|零[花用]钱|生活费|份子钱|礼金|奖金)(?=$|[\s，,、；;。])/gu
const withGiftFirst = (text: string) =>
  text.replace(
    giftBehind,
    (_, verb: string | undefined, sum, gift) => `${verb ? `${verb}的` : ''}${gift} ${sum}`,
  )

/** "妈给了600过节" and "花了80打车", but not "花了3小时" */
const amountOfDeed =
  /(?<=[给转塞打发寄花付][了过]\p{Script=Han}{0,3})(\d[\d.]*)()(?=\p{Script=Han}{2})(?!多?(?:[个件张只条双本包袋盒瓶箱桶杯份人位桌天年月日号次针斤公里米分点升克]|小时))/gu

function onlyAmountIn(text: string): string[] | null {
  const told = [...text.matchAll(amountWithin)]
  const [found, ...others] = told.length > 0 ? told : text.matchAll(amountOfDeed)
  if (!found || others.length > 0) return null
  const [before, behind] = [text.slice(0, found.index), text.slice(found.index + found[0].length)]
  const isWithin = [before, behind].every((part) => /\p{L}/u.test(part))
  // "花了35块钱买菜"
  const names = /^[花用付]了?$/.test(before) ? [behind, ''] : [before, behind]
  const [name = '', note = ''] = names.map((part) => part.trim())
  return isWithin ? ['', name, ...found.slice(1), note] : null
}

function thingIn(whole: string): Thing | null {
  const [before = '', kind = ''] = kindFirst.exec(whole) ?? []
  const rest = whole.slice(before.length).replace(amountInBrackets, '$1 $2').replace(thingInBrackets, '$2 $1')
  const text = /^\d/.test(rest) ? `${kind}${rest}` : rest
  const [, told = '', amount = '', unit = '', note = ''] = amountLast.exec(text) ?? onlyAmountIn(text) ?? []
  const [marked = '', mark = ''] = markBefore.exec(told) ?? []
  const name = told.slice(0, told.length - marked.length)
  const sign = kind === '收入' || received.test(name) ? '+' : kind && '-'
  if (amount)
    return {
      name: name.replace(received, '').replace(spent, '').replace(/^共$/, '共计'),
      amount: sign + mark + amount + (isForeign.test(unit) ? unit : ''),
      note,
      hasUnit: sign + mark + unit !== '',
    }
  const [, first = '', behind = ''] = amountFirst.exec(text) ?? []
  return first ? { name: behind, amount: sign + first, note: '', hasUnit: true } : null
}

/** "买菜35，水果20=55" */
const sumBehind = /\s*[=＝]\s*(\d[\d.]*)元?$/

/** "充500送100" costs no more than was paid, "满100减20" stands before that, "还差3000" isn't paid yet, and "12月5日出发" is no day of payment. */
const onTop =
  /满\s?\d+元?[减送]\s?\d+元?|(?<=\d\s?[元块]?)[\s，,]*((?:[送赠]|(?:红包|优惠券?|券|立|活动)[减抵]了?)\s?\d[\d.]*[元块]?|(还[差欠剩]|剩下?)\s?\d[\d.]*[元块]?(?=$|[\s，,。]))|(?<=\d[元块]?)\s+\d{1,2}月\d{1,2}[日号][^\d\s]{0,6}$/g

/** "买菜，32" is one. */
const beforeAmount = /(?<=\p{L})\s*[，、]\s*(?=[-+]?[¥￥]?\d[\d.]*\s?[元块]?(?=$|[\s，、；;]))/gu

const centsIn = (things: Thing[]) =>
  things.reduce((sum, { amount }) => sum + (moneyOf(amount)?.cents ?? 0), 0)

/** "每辆600 共1800" */
const ofAll = /^[一总]?共(花了?|计)?$/
const ofEach = /\s*每\S?$/

/** Their sum tells nothing new, unless it tells of how many. */
function together(things: Thing[], all: Thing): Thing[] {
  const [first = all] = things
  const isSum = things.length > 1 && centsIn(things) === centsIn([all])
  return isSum ? things : [{ ...all, name: first.name.replace(ofEach, '') }]
}

/** "买菜 三十五" */
const inWords = /(?<=\p{Script=Han}\s)[一二两三四五六七八九十百千]{2,8}(?=[元块]?钱?$)/u

/** "2,800", "2万", "双12", "鞋-259" and "鞋……259" */
const inDigits = (text: string) =>
  text
    .replace(/(?<=(?<!\d)\d{1,3}),(?=\d{3}(\.\d+)?([\s元块]|$))/g, '')
    .replace(/(\d[\d.]*)[万w](?=[\s元块]|$)/g, (_, sum) => `${Number(sum) * 10_000}`)
    .replace(inWords, (numeral) => String(numberOf(numeral) ?? numeral))
    .replace(/双1(?=[12](?!\d))[12]/g, (day) => (day.endsWith('1') ? '双十一' : '双十二'))
    .replace(
      /(?<=(?<!\d)\p{L})(?:[-–—/]|\s*(?:[:：=~～…]+|\.{2,})\s*)(?=[¥￥]?\d[\d.]*([\s元块,，、；;。]|$))/gu,
      ' ',
    )

/** "加油200 30升" and "罚款200 扣3分" */
const countBehind =
  /(?<=\p{L}\s?\d[\d.]*[元块]?)\s+(\p{Script=Han}{0,2}\d[\d.]*\s?(?:公?[斤里]|[升度吨米两个件瓶桶袋盒箱包条双张只棵把次天人分]))$/u

/** "鞋259退了", "电费104还没交" and "打车18太贵" */
const sinceThen =
  /(?<=\p{Script=Han}\s?\d[\d.]*[元块]?)\s*((?:[还都才刚先没未退太真很挺不好超送]|已经?|后来)\p{Script=Han}{1,5})$/u

/** "奶茶15x2" */
const severalTimes =
  /(?<=\p{Script=Han}\s?)(\d{1,4}(?:\.\d{1,2})?)[元块]?\s?[*×x]\s?([2-9]|1\d)[杯个份张件盒瓶箱包袋桶提]?(?=$|[\s,，、；;](?!\d))/giu
const multiplied = (text: string) =>
  text.replace(severalTimes, (_, price, count) => String(Math.round(price * count * 100) / 100))

/** "支出：买菜35、水果12" */
const kindOfAll = /^([收支])[入出]?\s*[:：]\s*/
/** "加油300 里程61200" and "下次保养66000" */
const isMeasured = /^(总?里程[表数]?|公里数?|油耗|步数|体[重温]|身高|血[压糖]|下次(保养|年检|复[查诊]))$/

/** Behind "鞋子原价499" and "防晒衣139" stands what was paid in the end: "到手329" and "砍到120". */
const askedPrice = /(?<=.)\s*(原价|[标要开定]价|吊牌价?)$/
const lastPrice =
  /^(最后|后来|结果)?([砍讲杀降减][价到成后]+|还价[到成后]+|抹零[到成后]?|打?(完|[\d一二三四五六七八九]+)?折[价到成后]*|[券惠动]后价?|优惠(后|到)价?|到手价?|实付)$/
function isLastPrice(thing: Thing, before: Thing): boolean {
  const [paid, asked] = [centsIn([thing]), centsIn([before])]
  // "抹零2" came off.
  const isPrice = lastPrice.test(thing.name) && (/[到成后手付]/.test(thing.name) || paid > asked / 2)
  return paid < asked && (isPrice || (askedPrice.test(before.name) && !knowsThing(thing.name)))
}

/** "，17号保险赔了", but not "，13号线" */
const laterDay = /^\d{1,2}[号日](?![线楼门店车院])(?=\s?\p{Script=Han}{2})/u

const isRide = /去|车|[地高]铁|公交|机票|滴滴|船/
const wayBack = /^(回[来去程家]?|返程)$/
const onceMore =
  /^(第二天|[隔当]天|晚上|后来|然后|结果|[又再还])*[又再]([来加交买充花停去]了?)?一?[次点些个份]?$/
const another = /[买换来]了?一?个?(\S{1,3}的)$/
/** "回来" behind "打车去医院", "第二天又" behind "停车" and "又买了个新的" behind "耳机" lean on what stands before them. */
function nameBeside(name: string, before: string): string {
  const thing = before.replace(/(?<=\S{2})[去到回换修]\S*$/, '')
  if (wayBack.test(name) && isRide.test(before)) return `${thing}${name}`
  if (onceMore.test(name)) return before
  const [, which = ''] = another.exec(name) ?? []
  return which && !knowsThing(name) ? `${which}${thing}` : name
}

export function thingsIn(written: string): Thing[] {
  // "560块钱" buys no money.
  if (moneyOf(written)) return []
  const [before = '', kind] = kindOfAll.exec(written) ?? []
  if (kind) {
    const signed = (amount: string) => (/^[-+]/.test(amount) ? amount : (kind === '收' ? '+' : '-') + amount)
    return thingsIn(written.slice(before.length)).map((thing) => ({
      ...thing,
      amount: signed(thing.amount),
      hasUnit: true,
    }))
  }
  const [behind = '', sum = ''] = sumBehind.exec(written) ?? []
  const summed = behind ? thingsIn(written.slice(0, -behind.length)) : []
  if (summed.length > 0 && centsIn(summed) === moneyOf(sum)?.cents) return summed
  const text = addedUp(withGiftFirst(multiplied(inDigits(written))))
    .replace(onTop, '')
    .replace(countBehind, '（$1）')
    .replace(sinceThen, '（$1）')
    .replace(beforeAmount, ' ')
  const things: Thing[] = []
  for (const part of text.split(betweenThings)) {
    const last = things.at(-1)
    const [day = ''] = (last && laterDay.exec(part)) || []
    const thing = thingIn(part.slice(day.length))
    if (thing && isMeasured.test(thing.name)) continue
    if (thing && last && ofAll.test(thing.name)) things.splice(0, things.length, ...together(things, thing))
    else if (thing && last?.amount && hasComeBack.test(thing.name))
      things.push({
        ...thing,
        name: `${last.name} ${thing.name.replace(/^退[了回来]*$/, '退款')}`,
        amount: thing.amount.replace(/^(?=[^-+])/, '+'),
      })
    else if (thing && last?.amount && isLastPrice(thing, last))
      things.splice(-1, 1, { ...last, name: last.name.replace(askedPrice, ''), amount: thing.amount })
    else if (thing)
      things.push({ ...thing, name: last ? nameBeside(thing.name, last.name) : thing.name, day })
    else if (last && !/\d/.test(part)) last.note = `${last.note} ${part}`.trim()
    // "房租3月 4月 3000" is one.
    else {
      const whole = /[,，]/.test(text) ? null : thingIn(text)
      if (whole || !last) return whole ? [whole] : []
      // "早饭5，去301医院，买药20": what else was paid is told all the same.
      things.push({ name: part, amount: '', note: '', hasUnit: false })
    }
  }
  // Nor are the cells of a sheet payments.
  if (things.filter(({ amount }) => !amount).length * 2 >= things.length) return []
  // "房租2700 我们1500 小雨1200" tells who has paid which part of it.
  const [first, ...parts] = things
  return first && parts.length > 1 && centsIn([first]) === centsIn(parts) ? [first] : things
}

/** "12月26日 机票四张,1960", as a spreadsheet saves what has its amount in a cell of its own */
const cellOfAmount = /^(\d\S*\s[^,]*\p{L}[^,]*),\s*(?=[-+]?[¥￥]?\d[\d.]*元?,*$)/u

/** "✅1、买菜25！" and "日期：12月1日" */
const plainLine = (line: string) =>
  line
    .slice(0, longestLine)
    .replace(ticked, '')
    .replace(/^\d{1,3}[.、)）]\s*(?=\p{L})|^(日期|时间)\s*[:：]\s*(?=\d)/u, '')
    .replace(around, '')
    .replace(cellOfAmount, '$1 ')
    .trim()

/** "1201 买菜 32" and "20261201 买菜 32" */
const dayInDigits = /^(20\d{2})?(0[1-9]|1[0-2])([0-2]\d|3[01])(?=\s)/
const amountBefore = new RegExp(`^(${money})\\s*(${unit}?)\\s*(\\p{L}\\D*)$`, 'iu')

/** "1.12/3 买菜" above "2.12/5 水费", but not "12.11-13 酒店" */
const numbered = /^(\d{1,3})\.(?=\d{1,2}[月./-]\d)/
function withoutNumbers(lines: string[]): string[] {
  const numbers = lines.flatMap((line) => numbered.exec(line)?.[1] ?? [])
  const areInTurn = numbers.length > 1 && numbers.every((number, place) => Number(number) === place + 1)
  return areInTurn ? lines.map((line) => line.replace(numbered, '')) : lines
}

/** What only most lines together tell. */
function alikeLines(lines: string[]): string[] {
  const isDayAlone = (line: string) => dayFirst.exec(line)?.[0] === line || monthAlone.test(line)
  const paid = lines.filter((line) => line && !isDayAlone(line))
  const areMost = (form: RegExp) => paid.filter((line) => form.test(line)).length > paid.length / 2
  if (areMost(dayInDigits))
    return lines.map((line) =>
      line.replace(dayInDigits, (_, year, month, day) => `${year ? `${year}年` : ''}${month}月${day}日`),
    )
  // "买菜花35", but not "玫瑰花35" among others.
  const way = /(?<=\p{L}{2})[花收](?=\s?\d)/gu
  const spent = areMost(/[花收](?=\s?\d)/)
    ? lines.map((line) => line.replace(way, (sign) => (sign === '花' ? '花了' : ' 收')))
    : lines
  // "32 买菜" below each day, which isn't the 32nd.
  return areMost(amountBefore) && lines.some((line) => line && isDayAlone(line))
    ? spent.map((line) => (isDayAlone(line) ? line : line.replace(amountBefore, '$3 $1$2')))
    : spent
}

/** "小满付了376" below all days, behind a gap */
const sumOfOne = /^\p{Script=Han}{1,4}[付出花垫]了?$/u
/** "这个月花了3200" */
const sumOfTime = /^(这个?|本)[周月年]花?$/

/** "奶粉496 12/22" below another day */
const ownDayBehind = /(?<=\d[元块]?)\s+(\d{1,2}\/\d{1,2}|\d{1,2}月\d{1,2}[日号]?)$/
/** "17号" in the month of the day before, or "12/18" in brackets; but "1/2" may be a half. */
function dayOf({ day = '', note }: Thing, before: string): string {
  const [, month = '', date = ''] = /(\d{1,2})月(\d{1,2})日$/.exec(before) ?? []
  if (!month) return before
  if (Number.parseInt(day, 10) > Number(date))
    return before.replace(/\d+日$/, `${Number.parseInt(day, 10)}日`)
  const [, ownMonth = ''] = /^(\d{1,2})[月./]\d{1,2}[日号]?$/.exec(note) ?? []
  const isNear = [0, 1].includes(Number(month) - Number(ownMonth))
  return ownMonth && isNear ? asDay(note) : before
}

const eachDay = (line: string) => (dayFirst.test(line) ? line.split(nextDay) : [line])

/** Nothing where few lines are such notes. */
export function rowsOfNotes(lines: string[]): string[][] | null {
  let [day, sign] = ['', '']
  let [paid, known, filled] = [0, 0, 0]
  const written = alikeLines(withoutNumbers(lines.map(plainLine)).flatMap(eachDay))
  // "成都 12.20-12.23" above "21号"
  const [, from] = written.map((note) => period.exec(note)).find(Boolean) ?? []
  let month = from ? `${from}月` : ''
  const hasDaysFirst = written.some((note) => dayFirst.test(note))
  const notes = hasDaysFirst ? written : written.map((note) => note.replace(dayBehind, '$2 $1'))
  // The day may stand in their title.
  const isUndated = !notes.some((note) => dayFirst.test(note) || /[,，]/.test(note))
  const lastDay = notes.findLastIndex((note) => dayFirst.test(note))
  const lastPaid = notes.findLastIndex((note) => /\d$/.test(note))
  let isBelowSum = false
  const rows = notes.flatMap((note, index) => {
    const [, kind] = kindAlone.exec(note) ?? []
    if (kind && day) {
      sign = kind === '收入' ? '+' : '-'
      return []
    }
    if (note) filled += 1
    const [ofMonth] = monthAlone.exec(note) ?? []
    if (ofMonth) month = ofMonth.replace('份', '')
    const [before = '', told = ''] = dayFirst.exec(note) ?? []
    if (told) day = /^\d+[日号]?$/.test(told) ? `${month}${Number.parseInt(told, 10)}日` : asDay(told)
    const rest = note.slice(before.length)
    if (told && !rest) filled -= 1
    const things = (day || isUndated) && !ofMonth ? thingsIn(rest.replace(ownDayBehind, '（$1）')) : []
    // "孙子压岁钱两百" among payments is one, too; what others of its day stand below is their title.
    const next = notes[index + 1] ?? ''
    const isOne =
      told && paid > 0 && (!next || dayFirst.test(next) || isSum.test(next.replace(/[\s\d.]+$/, '')))
    // "酱油" among what was bought on a day that stands above.
    const isUnpriced =
      !told && day && paid > 0 && index < lastPaid && !/[\d没不]/.test(note) && knowsThing(note)
    if (things.length === 0)
      return told && !rest
        ? []
        : [isOne || (isUnpriced && note.length < longestName) ? [day, rest, '', ''] : [note]]
    paid += 1
    const isAtFoot = lastDay >= 0 && index > lastDay && !notes[index - 1]
    return things.map((thing) => {
      const { name: called, amount: written, hasUnit } = thing
      const ownDay = dayOf(thing, day)
      const note = ownDay !== day && !thing.day ? '' : thing.note
      const isOfAll = (isAtFoot && sumOfOne.test(called)) || sumOfTime.test(called)
      const name = isOfAll ? `${called.replace('了', '')}合计` : called
      const amount = !written || /^[-+]/.test(written) ? written : sign + written
      if (hasUnit || knowsThing(name)) known += 1 / things.length
      if (isSum.test(name) && !name.startsWith('小计')) isBelowSum = index >= lastDay
      return isSum.test(name) ? ['', name, amount, ''] : [isBelowSum ? '' : ownDay, name, amount, note]
    })
  })
  const first = rows.findIndex((row) => row.length > 1)
  if (paid < Math.max(2, filled / 2)) return null
  // "压岁钱" above "爷爷 1000"
  const isTitled = /[账钱费礼]|[花开][销支]|支出|收入/.test(written.find(Boolean) ?? '') && first > 0
  return known < paid / 3 && !isTitled ? rows : rows.toSpliced(first, 0, ['日期', '项目', '金额', '备注'])
}
