import { addMonths } from '../../../shared/dates'
import { groupBy } from '../../../shared/groupBy'
import { categoryWords } from '../../core/words'
import { knowsThing } from '../category/categoryByWords'
import type { Currency } from '../match/currencies'
import { unread } from './listRows'
import { type Around, dayOfWeekday, hasOtherWeekday, monthOf, type Told, toldIn } from './moments'
import { isForeign, type Money, moneyAtEnd } from './money'
import { appOf, isPerson, namesKind, namesMarket, namesNothing, tells } from './names'
import {
  accountAlone,
  cardPayment,
  frame,
  isIncome,
  isOfCard,
  isRefund,
  isSentByOwner,
  isStock,
  neverPaid,
  orderState,
  ownerIn,
  ownMoney,
  paidInAll,
  type Reason,
  refundNote,
  spendsByMinus,
  toppedUp,
  unsignedOwnMoney,
  wayOfPaying,
  withoutCarrier,
  withoutNotes,
} from './payments'

/** A payment as a list shows it. */
export interface ReadBill {
  what: 'bill' | Reason
  name: string
  /** What another book calls its category, where a note below tells its name. */
  category?: string
  /** What stands beside and below its name, such as "餐饮美食". */
  lines?: string
  /** cents; an income is above 0 */
  amount: number
  /** "2026-12-08 09:12:00" */
  datetime: string
  /** What the picture doesn't tell, as the person reads it. */
  doubt: string
  /** The edge of the picture has cut off its time or its day. */
  isCut: boolean
  /** And what stands at its top. */
  isTop?: boolean
}

interface Payment {
  name: string
  category: string
  /** Whatever stands about it, also its name. */
  words: string
  lines: string
  money: Money
  day: string
  time: string
  /** "30" and "周三" stand left of it. */
  isDayBeside: boolean
  /** Cents that have come back, as a note beside it says. */
  refunded: number
}

/**
 * What a round picture before the name was read as, such as "中9" of a fork; or the day on which a card has booked a
 * payment, and its number.
 */
const pictureLetter = /^((\S|\p{Script=Han}\d) (?=\S{2})|[)）]|\d{2}[-/]\d{2} (\d{4} )?(?=\p{L}))/u
const hasLetters = /[\p{L}\d].*\p{L}|\p{L}.*\d/u

/** The payments of a list whose lines stand together in blocks. `today` is the day on which the picture was sent. */
export function readBills(blocks: string[][], today: string, currency: Currency): ReadBill[] {
  const { payments, cut, cutBelow, titles } = new ListReader(blocks, today)
  const signed = payments.map(({ money, words }) => ({ sign: money.sign, words }))
  const isOfCredit =
    titles.some((line) => /还款日|账单日|账单周期|[未已]出账单/.test(line)) ||
    payments.some(({ words }) => /[记入]账日/.test(words))
  const [byMinus, isCard] = [spendsByMinus(signed, isOfCredit), isOfCard(signed)]
  const incomes = incomesIn(blocks.flat(), payments)
  const expenses = expensesIn(blocks.flat(), payments)
  const areSold = titles.some((line) => /^我?已?(卖|售)出的?(宝贝|商品|闲置)?$/.test(line))
  const owner = ownerIn(titles.join(' '))
  const list = { byMinus, isCard, isOfCredit, areSold, owner, incomes, expenses, today, currency }
  const bills = withoutClosed(payments.map((payment) => billOf(payment, list)))
  const [first, last] = [bills[0], bills.at(-1)]
  if (last && !payments.at(-1)?.time && payments.at(-2)?.time) last.isCut = true
  if (first && blocks[0]?.some(moneyAtEnd)) first.isTop = true
  const noted = payments.flatMap(({ refunded }, index) =>
    refunded > 0 ? [{ ...(bills[index] as ReadBill), what: 'noted' as const, amount: refunded }] : [],
  )
  return [...cut, ...bills, ...cutBelow, ...noted]
}

/** What has come back of an order that is listed as closed was never spent. */
function withoutClosed(bills: ReadBill[]): ReadBill[] {
  const closed = bills.filter(({ what }) => what === 'unpaid')
  const isOf = (bill: ReadBill, { name, amount }: ReadBill) =>
    bill.name.includes(name) && bill.amount === Math.abs(amount)
  return bills.map((bill) =>
    isRefund.test(bill.name) && closed.some((order) => isOf(bill, order))
      ? { ...bill, what: 'unpaid' }
      : bill,
  )
}

/** Behind a note that tells more than the category above it. */
const account =
  /(^|\s*[·•|｜\s]\s*)(微信(零钱|支付)?|支付宝|花呗|现金|(\S{2,4}银行|[^\s·•|｜]{0,8}([行用蓄资]卡|钱包|白条))([(（[]\d{4}[)）\]])?|尾号\d{4}|\S*卡号\S*\d{4}|$)$/

/** "购物" or "转出" beside the amount may stand on the line of the name. */
function withoutKindBehind(name: string): string {
  const [, own = '', kind = ''] = /^(.*\S)\s(\S{2,4})$/.exec(name) ?? []
  return own && namesKind(kind) && !/[退还]/.test(kind) && tells(own) ? own : name
}

/** "向高翔转账" or "高翔向您转账" */
const betweenTwo = /^(?:向\s?(\S{2,8}?)\s?|(\S{2,8}?)\s?向[你您])(?:转账|汇款)$/
const numberPlate = /\s*\p{Script=Han}[A-Z][·.\s]?[A-Z\d]{5,6}$/u

const bare = (name: string) =>
  withoutKindBehind(
    withoutCarrier(
      name
        .replace(/(^|\s)下单$|^(已|待)\p{Script=Han}{2}\s(?=\S)/u, '')
        .replace(orderState, '')
        .replace(numberPlate, '')
        .replace(betweenTwo, '$1$2')
        .replace(/(?<=\S{2})已收款$|\s*[实应]付(款|金额)?$/, ''),
    ),
  )

/** Behind a bracket it is read as one more, or as a colon; and dots stand for what had no room. */
const withoutArrow = (name: string) => name.replace(/(?<=[)）])[\s)）:：]+$|([-－—]+|\s*[·•]{2,})$/, '')

/** "2026年" may stand above "10月". */
const yearIn = (line = '') => /^20\d{2}年(?=\s|$)/.exec(line)?.[0] ?? ''

/** "18日" alone is the last one. */
function lastMonthWith(line: string, today: string): number | undefined {
  const [, day] = /(?<!\d)(\d{1,2})日/.exec(line) ?? /^(\d{1,2})(?!\d)/.exec(line) ?? []
  return day ? Number(addMonths(today, Number(day) > Number(today.slice(8)) ? -1 : 0).slice(5, 7)) : undefined
}

/** Of "叮咚订单" it is the shop, of "我的订单" nobody's name. */
const ofList =
  /^(我买到的|我的|全部|历史|当前|往来|[本上]月)+|(订单|账单|记录|明细|详情|流水|统计|分析|筛选|搜索|户号|零钱)+$/g

/** Goes through a list from top to bottom. */
class ListReader {
  readonly payments: Payment[] = []
  readonly cut: ReadBill[] = []
  /** By the lower edge. */
  readonly cutBelow: ReadBill[] = []
  private around: Around
  /** The day that stands above. */
  private head = ''
  /** Where it stands beside the first payment of a day only. */
  private beside = ''

  /** Above all payments. */
  readonly titles: string[] = []

  constructor(blocks: string[][], today: string) {
    this.around = { today }
    for (const all of fromNotes(withCutMonth(withoutRefundTime(blocks)).map(besideNames))
      .map(withRefund)
      .map(withWholeMoments)) {
      const isCut = all.at(-1) === unread
      const block = isCut ? all.slice(0, -1) : all
      // A link to it may stand beside what a page is called.
      const own = block
        .slice(block.findLastIndex((line) => frame.test(line)) + 1)
        .filter((line) => line !== '全部账单')
      const lines = this.withoutHeads(withoutPrices(own).map(withoutNotes).filter(Boolean))
      const rows = rowsOf(lines)
      if (rows.length > 0) this.takeRows(rows, block)
      // Its name is found as if the amount were there.
      else if (isCut)
        this.cutBelow.push({ ...cutRow(''), name: paymentOf([...lines, '¥1'], this.around).name })
      else this.takeOthers(lines, block)
      if (this.payments.length === 0) this.titles.push(...block)
    }
    this.named()
    const [first, second] = this.payments
    if (!first || second) return
    if (!first.day) this.datedAbove(first)
    const above = this.titles.at(-1) ?? ''
    // "房租" tells more than where the flat is.
    if (tells(above) && knowsThing(above) && !knowsThing(first.name)) first.name = above
  }

  /** Above the only payment may stand when it was. */
  private datedAbove(payment: Payment): void {
    const moments = this.titles.map((title) => toldIn(title, this.around))
    const { day, time } = moments.findLast((told) => told.day && told.time) ?? payment
    Object.assign(payment, { day, time })
    const place = this.cut.findLastIndex(({ datetime }) => datetime === `${day} ${time}`)
    if (place >= 0) this.cut.splice(place, 1)
  }

  /** Of somebody's or a shop's own list only its title tells a name. */
  private named(): void {
    const title = this.titles
      // More words are the heads of columns, or ways to filter.
      .flatMap((line) => (line.split(' ').length > 2 ? [] : line.split(' ')))
      .map((word) => (/^\p{L}+/u.exec(word)?.[0] ?? '').replace(ofList, ''))
      .find((word) => word.length > 1 && tells(word) && !word.includes('银行'))
    const own = this.payments.filter(({ words }) => !isStock.test(words))
    if (title && own.every(({ name }) => namesNothing(name)))
      for (const payment of own) Object.assign(payment, { name: title, words: `${title} ${payment.words}` })
  }

  private withoutHeads(all: string[]): string[] {
    const { today } = this.around
    const whole = all.map((line, index) => (/^\d{1,2}月/.test(line) ? yearIn(all[index - 1]) : '') + line)
    // Below a payment "11月" is a note of wages.
    const isNote = (index: number) => index === all.length - 1 && moneyAtEnd(all[index - 1] ?? '')
    const place = whole.findIndex((line, index) => monthOf(line, today) && !isNote(index))
    const month = monthOf(whole[place] ?? '', today)
    if (month) [this.around, this.head] = [{ today, ...month }, '']
    // Titles stand above it.
    const lines = month && !whole.slice(0, place).some(moneyAtEnd) ? whole.slice(place + 1) : whole
    // "12.30" above all else is a day.
    const firstPaid = lines.findIndex(
      (line, index) =>
        moneyAtEnd(line) && !(this.dayAlone(line) && (index === 0 || !/^\d{1,2}\.\d{2}$/.test(line))),
    )
    return lines.filter((line, index) => {
      const day = firstPaid < 0 || index < firstPaid ? this.dayAlone(line) : ''
      if (day) this.head = hasOtherWeekday(day, line) ? '' : day
      return !day && !monthOf(line, today)
    })
  }

  private dayAlone(line: string): string {
    const { day, time, rest } = toldIn(line, {
      month: lastMonthWith(line, this.around.today),
      ...this.around,
    })
    return time || rest ? '' : day
  }

  private takeRows(rows: string[][], block: string[]): void {
    for (const row of rows) {
      const payment = paymentOf(row, this.around)
      const hasTimes = payment.time !== '' || this.payments.some(({ time }) => time)
      const day = payment.day || this.head || (payment.time || !hasTimes ? this.beside : '')
      if (payment.isDayBeside) this.beside = day
      this.payments.push({ ...payment, day, refunded: refundedIn(block, payment.money) })
    }
  }

  /** The rest of a payment, or what the edge has left of one. */
  private takeOthers(lines: string[], block: string[]): void {
    const last = this.payments.at(-1)
    // About a red packet that somebody has opened, or money that they have taken.
    const isTaken = [...this.titles, ...lines].some((line) => taken.test(line))
    if (last && isTaken) last.words += ' 收到'
    const ways = [...this.titles, ...lines].filter((line) => wayOf.test(line))
    if (last && this.payments.length === 1) last.words = [last.words, ...ways].join(' ')
    const moments = lines.map((line) => toldIn(line, this.around)).filter(({ time }) => time)
    // The phone's own time has none.
    const told = moments.find(({ day }) => day) ?? moments[0]
    if (told && last && !last.time && !(last.day && told.day && told.day !== last.day)) {
      last.refunded ||= refundedIn(block, last.money)
      const payee = namesNothing(last.name)
        ? this.payeeAbout(lines)
        : !tells(last.name) && toldBy(noteOf, lines)
      Object.assign(last, { time: told.time, day: told.day || last.day })
      if (payee) Object.assign(last, { name: payee, words: `${payee} ${last.words}` })
    } else if (last && this.payments.length === 1 && !last.day && namesNothing(last.name))
      last.name = toldBy(partyOf, lines) ?? last.name
    else if (told?.day) this.cut.push(cutRow(`${told.day} ${told.time}`))
  }

  /** By what stands above a page's amount, or behind a label below. */
  private payeeAbout(lines: string[]): string | undefined {
    const parties = lines.map((line) => partyOf.exec(line)?.[1] ?? '')
    const whole = toldBy(partyOf, lines) ?? parties.find(appOf) ?? ''
    // "永辉超市" may stand above its registered name, which may be quite another one.
    const isRegistered = lines.some((line) => /^(商户|收款方)全称/.test(line))
    const titles = this.titles.filter((title) => ![taken, wayOf, frame].some((form) => form.test(title)))
    const sign = titles.findLast(
      (title) =>
        /\p{L}{2}/u.test(title) &&
        tells(title.replace(ofList, '')) &&
        (!whole || isRegistered || whole.includes(title)),
    )
    const kind = titles.findLast((title) => !namesNothing(title.replace(ofList, '')))
    return (sign && withoutCarrier(sign)) ?? (appOf(whole) || whole || toldBy(noteOf, lines) || kind)
  }
}

/** "11.21 买菜 45" of somebody's own notes, or "2 2026/11/2 房租 3200 小美" of a spreadsheet. */
const written =
  /^(?:\d{1,3}\s+)?((?:20\d{2}[./-])?\d{1,2}[./-]\d{1,2}|\d{1,2}月\d{1,2}日)\s*(\p{L}[^\d]*?)\s*(\d{1,7}(?:\.\d{1,2})?)(?:\s+\p{L}{1,9})?$/u
const fewestWritten = 3

/** Nothing but such lines: elsewhere they tell more of a payment. */
function fromNotes(blocks: string[][]): string[][] {
  const lines = blocks.flat().map(withoutNotes)
  const isOther = (line: string) => moneyAtEnd(line) && !written.test(line) && !frame.test(line)
  if (lines.some(isOther) || lines.filter((line) => written.test(line)).length < fewestWritten) return blocks
  return blocks.map((block) =>
    block.map((line) =>
      line.replace(written, (_, day, name, amount) => `${day.replaceAll('.', '/')} ${name} ${amount}元`),
    ),
  )
}

/** A page about a purchase may tell when a part of it came back, before it tells when that was paid. */
function withoutRefundTime(blocks: string[][]): string[][] {
  const lines = blocks.flat()
  const isPurchase =
    lines.some((line) => /^(支付|付款|交易)时间/.test(line)) &&
    lines.every((line) => moneyAtEnd(line)?.money.sign !== 1)
  return isPurchase ? blocks.map((block) => block.filter((line) => !/^退款\S{0,2}时间/.test(line))) : blocks
}

const labelledAlone = /^(支出?|收入?)\s*[¥￥]?\s*[\d,，]{1,12}\.\d{2}$/

/** "收入 9,800.00" between a name and its moment is no sum of a day: it belongs to the name. */
function besideNames(block: string[]): string[] {
  const isNamed = (index: number) => {
    const [name = '', amount = '', below = ''] = block.slice(index - 1)
    if (index === 0 || !labelledAlone.test(amount) || moneyAtEnd(name) || moneyAtEnd(below)) return false
    const [above, moment] = [name, below].map((line) => toldIn(line, { today: '2024-12-31', month: 12 }))
    return !above?.day && hasLetters.test(name) && Boolean(moment?.day || moment?.time)
  }
  return block.flatMap((line, index) =>
    isNamed(index) ? [] : isNamed(index + 1) ? [`${line} ${block[index + 1]}`] : [line],
  )
}

const cutRow = (datetime: string): ReadBill => ({
  what: 'cut',
  name: datetime.slice(0, 16),
  amount: 0,
  datetime,
  doubt: '',
  isCut: true,
})

/** In large letters the time stands below its day. */
const withWholeMoments = (block: string[]) =>
  block.flatMap((line, index) => {
    const isTime = (text = '') => /^\d{2}[:：]\d{2}([:：]\d{2})?$/.test(text)
    const isDay = (text = '') => /^20\d{2}\D\d{1,2}\D\d{1,2}日?$/.test(text)
    if (isTime(line) && isDay(block[index - 1])) return []
    return isDay(line) && isTime(block[index + 1]) ? [`${line} ${block[index + 1]}`] : [line]
  })

/** What has become of an order; elsewhere it stands beside the money that has come back. */
const withRefund = (block: string[]) =>
  block.some((line) => paidInAll.test(line))
    ? block.map((line) => line.replace(/退款(成功|完成)/, '已退款'))
    : block

/** Of what belongs to an order, where the sum of all stands below. */
const withoutPrices = (lines: string[]) =>
  lines.some((line) => paidInAll.test(line))
    ? lines.map((line) => (paidInAll.test(line) ? line : (moneyAtEnd(line)?.before ?? line)))
    : lines

/** Where the gaps don't tell it, a row begins with its name: beside the amount, or above. */
function rowsOf(lines: string[]): string[][] {
  const rows: string[][] = []
  let before: string[] = []
  for (const line of lines) {
    const found = moneyAtEnd(line)
    if (!found) {
      ;(rows.at(-1) ?? before).push(line)
      continue
    }
    const above = rows.at(-1)
    const isNamedAbove = !hasLetters.test(found.before) && !moneyAtEnd(above?.at(-1) ?? '')
    if (above && isNamedAbove) before = above.splice(-1)
    rows.push([...before, line])
    before = []
  }
  return rows
}

const dayAndMonth = /^(\d{1,2})(?:\s+|(?<=\d{2})(?=\d{2}月))(?:(\d{1,2}月)|(周\S?|星期\S?)(?=\s))\s*/

/** Of "15" and "12月" beside the last payment the edge may have cut off the month. */
function withCutMonth(blocks: string[][]): string[][] {
  const [last = [], above] = [blocks.at(-1), blocks.findLast(([line = '']) => dayAndMonth.test(line))]
  const [, before, month = ''] = dayAndMonth.exec(above?.[0] ?? '') ?? []
  const [first = '', ...others] = last
  const [, day] = /^(\d{1,2}) \p{L}/u.exec(first) ?? []
  if (!day || !month || above === last) return blocks
  const own = Number(day) <= Number(before) ? month : `${((Number.parseInt(month, 10) + 10) % 12) + 1}月`
  return [...blocks.slice(0, -1), [first.replace(' ', ` ${own} `), ...others]]
}

/** What stands left of the first payment of a day: "29 11月" or "30 周三". */
function besideIn(line: string, around: Around): { mark: string; day: string } {
  const [mark = '', date, month, name = ''] = dayAndMonth.exec(line) ?? []
  const day = month ? toldIn(`${month}${date}日`, around).day : dayOfWeekday(name, around, Number(date))
  return { mark, day: mark && day }
}

/** Below a payment may stand another one that was cancelled, with its own moment and no amount. */
function withoutNext(row: string[], around: Around): string[] {
  const moments = row.map((line) => {
    const { day, time } = toldIn(line, around)
    return day && time && day + time.slice(0, 5)
  })
  const paid = row.findIndex(moneyAtEnd)
  const own = moments.slice(0, paid + 1).find(Boolean)
  const next = moments.findIndex((moment, index) => own && index > paid && moment && moment !== own)
  return next < 0 ? row : row.slice(0, next)
}

function paymentOf(all: string[], around: Around): Omit<Payment, 'refunded'> {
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
  const [, way] = /^([支收])\s/.exec(lines[0] ?? '') ?? []
  const money: Money = way && plain.sign === 0 ? { ...plain, sign: way === '收' ? 1 : -1 } : plain
  const told = momentsIn(
    lines.map((line, index) => found[index]?.before ?? line),
    around,
  )
  const texts = told.map(({ rest }) => rest.replace(pictureLetter, ''))
  const named = texts.filter((text, index) => hasLetters.test(text) && !(index > 0 && wayOfPaying.test(text)))
  // "12306" has none.
  const [first = texts.find((text) => /\p{L}/u.test(text) || knowsThing(text)) ?? ''] = named
  const telling = named.filter((text) => tells(bare(text)))
  // Where the first line names only a category or a marketplace, one below may tell more, and the account behind that.
  const isCategory = !tells(bare(first)) && !namesNothing(first)
  const own = telling.length > 0 || isCategory ? telling : named.filter((text) => !namesKind(bare(text)))
  const besides = own.map((text) => (text === first ? text : text.replace(account, '')))
  const isMarket = isCategory && !namesKind(bare(first))
  const note = isCategory
    ? besides.find((text) => /\p{L}{2}/u.test(text) && !namesNothing(text) && (!isMarket || knowsThing(text)))
    : (besides.find((text, _, [shop = '']) => !branch.test(bare(shop)) || knowsThing(text)) ?? besides[0])
  const [payee, place] = [partyOf, placeOf].map((form) => toldBy(form, lines))
  const called = bare(payee || note || first)
  const [, kind = ''] = lines.map((line) => kindOf.exec(line)).find(Boolean) ?? []
  const alone = (namesNothing(called) && kind) || appOf(called) || called
  const why =
    isPerson(alone) && texts.map((text) => bare(text).replace(/^(手机|网上)银行/, '')).find(tellsWhy)
  const name = why ? `${alone} ${why}` : alone
  return {
    // "美团支付" below "消费" tells where, at least.
    name: withoutArrow((namesKind(name) && (place || named.find(namesMarket))) || name),
    category:
      isCategory && note ? first : (texts.find((text) => ride.test(text) || text in categoryWords) ?? ''),
    words: texts.filter((text) => text === first || !wayOfPaying.test(text)).join(' '),
    lines: texts.join(' ').trim(),
    money,
    day: dayBeside || (told.find(({ day }) => day)?.day ?? ''),
    isDayBeside: dayBeside !== '',
    time: told.find(({ time }) => time)?.time ?? '',
  }
}

/** "房费" below "李先生" */
const tellsWhy = (text: string) =>
  /^\p{Script=Han}[\p{Script=Han}\d]{1,7}$/u.test(text) &&
  tells(text) &&
  knowsThing(text) &&
  !(text in categoryWords)

/** "西溪诚园店" tells less than what was bought there. */
const branch = /^\p{Script=Han}{2,9}(?<!旗舰|专[卖营]|企业)店$/u
/** Beside it stand only places, which may be a hospital or a cinema. */
const ride = /^(\S{0,2}快车|专车|拼车|顺风车|出租车|网约车)(?=\s|$)/
/** Behind its label. */
const partyOf =
  /^(?:(?:收款(?:方(?!式)|人(?!民)|商户)(?:全称|名称|户名|姓名)?|商户[名全]称|(?:交易|消费)(?:对象|商户)|对方(?:名称|户名|账户|信息)|就诊医院)[:：\s]*|(?:商户|对方)[:：\s]+)(\S.*)$/
const toldBy = (form: RegExp, lines: string[]) =>
  lines.map((line) => form.exec(line)?.[1]).find((text) => text && !namesNothing(text))
const noteOf = /^(?:转账说明|商品(?:说明|名称))[:：\s]+(\S.*)$/
/** What a page about one payment says of it. */
const wayOf = /^((交易)?类型[:：\s]|收入(金额|[(（]元)|交易(关闭|失败)$|当前状态\s*对方已退)/
const taken = /^(到账$|你已收款)/
/** Where nothing else tells a name. */
const kindOf = /^(?:交易)?类型[:：\s]*(\S+)$/
const placeOf = /^\S{0,2}地点[:：\s]+(\S.*)$/
/** "二等座 6月14日" isn't when the ticket was paid. */
const paidAt = /([下订]单|[订购]票|预[订定]|购买|创建|支付|付款|交易|缴[费款])(日期|时间)|创建于/
const weekdayAlone = /^(周|星期)[一二三四五六日天](?=\s|$)/

/** Where a line tells the day and the time, a day in another one is part of a name. */
function momentsIn(lines: string[], around: Around): Told[] {
  const told = lines.map((line) => toldIn(line, around))
  const whole =
    told.find(({ day }, index) => day && paidAt.test(lines[index] ?? '')) ??
    told.find(({ day, time }) => day && time) ??
    // A note may begin with "今天".
    told.find(({ day, rest }) => day && !rest)
  const isDated = told.some(({ day }) => day)
  return told.map((one, index) => {
    const line = lines[index] ?? ''
    const [alone] = weekdayAlone.exec(line) ?? []
    const rest = line.replace(weekdayAlone, '').trim()
    if (alone && !one.day && !one.time)
      return { day: isDated ? '' : dayOfWeekday(alone, around), time: '', rest }
    return !whole || one === whole || (!whole.time && !one.day)
      ? one
      : { day: '', time: '', rest: one.rest && !(one.day && one.time) ? rest : one.rest }
  })
}

const incomeOfDay = /(?:(?<!\p{L})入|收入|received|income)[:：\s]*[¥￥]?\s*([\d,，]+(?:\.\d+)?)(?![\d月])/giu

/** "收入：800" above a day tells that its only payment of 800 without a sign is one. */
function incomesIn(lines: string[], payments: Payment[]): Payment[] {
  const told = lines.flatMap((line) => Array.from(line.matchAll(incomeOfDay), ([, amount]) => amount))
  return told.flatMap((amount) => {
    const cents = moneyAtEnd(`¥${amount}`)?.money.cents
    const found = payments.filter(({ money }) => money.sign === 0 && money.cents === cents)
    return found.length === 1 ? found : []
  })
}

const expenseOfDay = /(?:(?<!\p{L})[支出]|支出)[:：\s]*[¥￥]?\s*([\d,，]+(?:\.\d+)?)/gu

/** "支 623.50" above a day tells what those are whose minus is too thin to be read, where it is the sum of all. */
function expensesIn(lines: string[], payments: Payment[]): Payment[] {
  const told = lines.flatMap((line) =>
    Array.from(line.matchAll(expenseOfDay), ([, amount]) => moneyAtEnd(`¥${amount}`)?.money.cents),
  )
  const spent = payments.filter(({ money, day }) => day && money.sign <= 0)
  return [...groupBy(spent, ({ day }) => day).values()]
    .filter((some) => told.includes(some.reduce((cents, { money }) => cents + money.cents, 0)))
    .flat()
}

function refundedIn(block: string[], { cents }: Money): number {
  const [note, , sum] = block.map((line) => refundNote.exec(line)).find(Boolean) ?? []
  if (!note) return 0
  return sum ? (moneyAtEnd(sum.trim())?.money.cents ?? 0) : cents
}

interface List {
  /** A minus stands before what was spent. */
  byMinus: boolean
  isCard: boolean
  /** Above it stands when to pay for it. */
  isOfCredit: boolean
  /** By whoever lists them. */
  areSold: boolean
  /** Whose account it is. */
  owner: string
  incomes: Payment[]
  expenses: Payment[]
  today: string
  currency: Currency
}

function billOf(
  payment: Payment,
  { byMinus, isCard, isOfCredit, areSold, owner, incomes, expenses, today, currency }: List,
): ReadBill {
  const { name, category, words, lines, money, day, time } = payment
  const { sign, cents, mark } = money
  const tellsIncome =
    isRefund.test(words) ||
    (!isCard && !isOfCredit && (areSold || incomes.includes(payment) || isIncome.test(words)))
  const isGain = sign === 0 ? tellsIncome : sign > 0 || !byMinus
  const isMoved =
    ownMoney.test(words) ||
    (tells(owner) && isSentByOwner(owner, name, words)) ||
    (sign === 0 && unsignedOwnMoney.test(words)) ||
    (sign > 0 && toppedUp.test(words)) ||
    (((!byMinus && sign < 0) || (isOfCredit && sign > 0)) && cardPayment.test(words))
  const isUnsure = sign === 0 && byMinus && !tellsIncome && !expenses.includes(payment)
  const reasons: [Reason, boolean][] = [
    ['unpaid', neverPaid.test(words)],
    ['moved', isMoved],
    ['foreign', isForeign(mark, currency)],
    ['nothing', cents === 0],
    // Of a bill, what stands above its first payment isn't told of that; a month's sum has nothing about it at all.
    [
      'sum',
      isStock.test(lines || words) ||
        (!day && (accountAlone.test(name) || (isUnsure && !/\p{L}/u.test(lines) && !time))),
    ],
  ]
  const what = reasons.find(([, holds]) => holds)?.[0] ?? 'bill'
  return {
    what,
    name,
    ...(category && { category }),
    lines,
    amount: isGain ? cents : -cents,
    datetime: `${day || today} ${time || '00:00:00'}`,
    doubt: what === 'bill' ? (day ? (isUnsure ? '收支不明' : '') : '日期不明') : '',
    isCut: !day,
  }
}

/** Whoever scrolls and captures once more has some payments twice; two alike in one picture are two. */
export function mergePictures(pictures: ReadBill[][]): ReadBill[] {
  const merged: ReadBill[] = []
  for (const [place, all] of pictures.entries()) {
    const others = pictures.filter((_, index) => index !== place)
    const isElsewhere = (bill: ReadBill) =>
      bill.datetime
        ? others.flat().some((other) => isWhole(other, bill))
        : others.some((other) => goesOnIn(other, bill, all))
    const bills = all.filter((bill) => !bill.isCut || !isElsewhere(bill))
    for (const [index, bill] of bills.entries()) {
      const number = bills.slice(0, index + 1).filter((other) => isSame(bill, other)).length
      if (merged.filter((other) => isSame(bill, other)).length < number) merged.push(bill)
    }
  }
  // A refund that has a row of its own needs no note.
  return merged.filter(
    ({ what, amount }) =>
      what !== 'noted' || !merged.some((bill) => bill.what === 'bill' && bill.amount === amount),
  )
}

/** Where the minute is known, a name may have been read in two ways. */
const isSame = (one: ReadBill, other: ReadBill) =>
  one === other ||
  (one.datetime !== '' &&
    one.what === other.what &&
    one.amount === other.amount &&
    one.datetime === other.datetime &&
    (one.name === other.name || !one.datetime.endsWith('00:00:00')))

/** What the lower edge has cut stands in another picture below the same payment, or is the first one there. */
function goesOnIn(other: ReadBill[], cut: ReadBill, all: ReadBill[]): boolean {
  const rows = other.filter(({ what }) => what !== 'cut' && what !== 'noted')
  const above = all[all.indexOf(cut) - 1]
  const place = rows.findIndex((row) => above && isSame(row, above))
  const next = rows[place + 1]
  if (!above || !next) return false
  return place >= 0 || (cut.name !== '' && next.name === cut.name && next.datetime <= above.datetime)
}

const isWhole = (other: ReadBill, cut: ReadBill) =>
  !other.isCut &&
  (cut.what === 'cut'
    ? other.datetime === cut.datetime
    : other.amount === cut.amount &&
      (other.name === cut.name || cut.isTop || (cut.name !== '' && other.lines?.includes(cut.name))) &&
      (cut.doubt !== '' || other.datetime.startsWith(cut.datetime.slice(0, 10))))

/** A purchase whose money has come back, as only a note beside it says, is for the person to settle. */
export function billsIn(read: ReadBill[]): ReadBill[] {
  const noted = read.filter(({ what }) => what === 'noted')
  const isBack = (bill: ReadBill) =>
    noted.some(({ name, datetime }) => name === bill.name && datetime === bill.datetime)
  return read.flatMap((bill) =>
    bill.what === 'bill' ? { ...bill, doubt: bill.doubt || (isBack(bill) ? '有退款' : '') } : [],
  )
}
