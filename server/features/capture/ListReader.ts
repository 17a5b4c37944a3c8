import { addDays, addMonths, padTwoDigits } from '../../../shared/dates'
import { knowsThing } from '../category/categoryByWords'
import { inOneForm, rowsOf, withoutPrices } from './blockLines'
import { categoryOf, noteOf, toldBy, whomIn } from './labels'
import { unread } from './listLines'
import {
  type Around,
  dayOfWeekday,
  hasOtherWeekday,
  monthAndWeekday,
  monthOf,
  paidIn,
  type Told,
  toldIn,
} from './moments'
import { type Money, moneyAtEnd, moneyOf } from './money'
import { namesKind, namesMarket, namesNothing, tells } from './names'
import { ofList, payeeAbout, soldOrSeller, taken, wayOf, withNote } from './pageNames'
import { cashAlone, frame, isStock, neverPaid, ownMoney, refundNote, withoutNotes } from './payments'
import { cutRow, type ReadBill } from './ReadBill'
import { type Payment, paymentOf, ride } from './screenPayment'

/** "2026年" may stand above "10月". */
const yearIn = (line = '') => /^20\d{2}年(?=\s|$)/.exec(line)?.[0] ?? ''

/** As does "昨天" or "周三". */
const tellsYear = /20\d{2}\s?[年./-]|[今昨前]天|刚刚|周|星期/

/** "昨天 20:35" and "星期五 12:01" */
const saidDay = /^([今昨前]天|星期[一二三四五六日天])\s?\d{1,2}[:：]\d{2}/

/** Wallets with such a title have a head above each month, even where the picture shows none. */
const partsMonths = /搜索交易记录|查找交易/

/** "18日" alone is the last one. */
function lastMonthWith(line: string, today: string): number | undefined {
  const [, day] = /(?<!\d)(\d{1,2})日/.exec(line) ?? /^(\d{1,2})(?!\d)/.exec(line) ?? []
  return day ? Number(addMonths(today, Number(day) > Number(today.slice(8)) ? -1 : 0).slice(5, 7)) : undefined
}

const kindBefore =
  /^[[［(（【]?(?:付款|收款|支出|收入|消费|转[账钱入出]|充值|充钱包|提现|缴费|退款)[\]］)）】]?\s?(?![-－—码给到])(\S{2}.*)$/

/** But not "11月25日前还款". */
const sumOfDay = /^([今当本][日天])?[共总]?(收款|收入|支出|消费|付款)/

/** Lines above the first payment that may belong to one before. */
const nearest = 3

/** "0:0|x" of "08:51|早点", and "0-00:0" of "昨天08:51" */
const shapeOf = (line: string) =>
  line
    .replace(/\s/g, '')
    .replace(/[今昨前]天/, '1-1')
    .replace(/\d[\d,]*(?=\.\d\d(?!\d))/g, '0')
    .replace(/\d+/g, '0')
    .replace(/[（(]/g, '(')
    .replace(/[）)]/g, ')')
    .replace(/(?:(?!(?<![周期])[年月日])\p{L})+/gu, 'x')

/** Goes through a list from top to bottom. */
export class ListReader {
  readonly payments: Payment[] = []
  readonly cut: ReadBill[] = []
  /** By the lower edge. */
  readonly cutBelow: ReadBill[] = []
  private around: Around
  /** The day that stands above. */
  private head = ''
  /** Where it stands beside the first payment of a day only. */
  private beside = ''
  /** Those that tell only its month and its number. */
  private readonly withoutYear: Payment[] = []
  /** Those of "今天" and "昨天", above the first month. */
  private readonly daysAgo: Payment[] = []
  /** What those say of their day that tell it as "昨天" or "星期五", and which month that is in, where it is known. */
  private readonly saidDays = new Map<Payment, { said: string; month: string }>()
  /** Those that tell no day themselves. */
  private readonly undated: Payment[] = []

  /** Above all payments. */
  readonly titles: string[] = []
  /** Of the first payment a bar hides half of it. */
  readonly hidesName: boolean

  constructor(blocks: string[][], today: string) {
    this.around = { today }
    let isCutAbove = false
    for (const all of inOneForm(blocks)) {
      const isCut = all.at(-1) === unread
      const block = all.filter((line) => line !== unread)
      // A link to it may stand beside what a page is called.
      const paid = block.findIndex(moneyAtEnd)
      const own = block
        .slice(
          block.findLastIndex(
            (line, place) => this.payments.length === 0 && frame.test(line) && !(paid >= 0 && place > paid),
          ) + 1,
        )
        .filter((line) => line !== '全部账单')
      const { head } = this
      const lines = this.withoutHeads(withoutPrices(own).map(withoutNotes).filter(Boolean))
      if (head === '' && lines.length === 0) this.dateLast(block)
      const rows = rowsOf(lines)
      if (rows.length > 0) this.takeRows(rows, block)
      else if (isCut && this.payments.length === 0) isCutAbove = true
      // Its name is found as if the amount were there.
      else if (isCut)
        this.cutBelow.push({ ...cutRow(''), name: paymentOf([...lines, '¥1'], this.around).name })
      else this.takeOthers(lines, block)
      if (this.payments.length === 0) this.titles.push(...block)
    }
    if (this.cut.length === 0) this.takeCutAbove(blocks.slice(1))
    if (this.cut.length === 0 && isCutAbove) this.cut.push(cutRow(''))
    if (!this.around.year && this.titles.some((line) => partsMonths.test(line))) {
      this.withoutOldToday()
      this.cutInMonth()
    }
    this.dateOldToday()
    // Where each has its day below it, the edge has cut off that of the last one.
    const [cutOff, other] = this.undated
    if (cutOff && !other && this.payments.length > 2 && cutOff === this.payments.at(-1)) cutOff.day = ''
    this.withoutKinds()
    this.named()
    this.toppedUp(blocks.flat())
    this.paidByMonth()
    this.withOwnCategories()
    const [first, second] = this.payments
    this.hidesName = blocks.some(([line, below]) => line === unread && below !== undefined)
    // Below stands how it was paid, unless it is a category.
    if (first && this.hidesName && (namesNothing(first.name) || !namesKind(first.name))) first.name = ''
    if (!first || second) return
    if (!first.day) this.datedAbove(first)
    const above = (this.titles.at(-1) ?? '').replace(/(?<=费)账单$/, '')
    // "房租" tells more than where the flat is.
    const isOfOther = toldIn(above, this.around).time !== ''
    if (!isOfOther && tells(above) && knowsThing(above) && !knowsThing(first.name) && !/\d个红包/.test(above))
      first.name = above
    // "花呗还款" tells more than "还款成功" below the amount.
    else if (first.name === '还款' && above)
      Object.assign(first, { name: `${above}还款`, words: `${above}还款 ${first.words}` })
    else if (first.name && namesKind(first.name) && first.name !== above && above.endsWith(first.name))
      Object.assign(first, { name: above, words: `${above} ${first.words}` })
  }

  /** Where the edge has cut off its name, what stands below the names of others stands above the first one. */
  private takeCutAbove(blocks: string[][]): void {
    const isPaid = (block: string[]) => block.some(moneyAtEnd)
    const rests = blocks.filter(isPaid).flatMap((block) => block.slice(block.findIndex(moneyAtEnd) + 1))
    const [below, heads] = [rests, blocks.filter((block) => !isPaid(block)).flat()].map((lines) =>
      lines.map(shapeOf),
    )
    const times = (line: string, shapes: string[] = []) =>
      shapes.filter((shape) => shape === shapeOf(line)).length
    const cut = this.titles
      .slice(-nearest)
      .findLast(
        (line) =>
          /\d/.test(line) &&
          times(line, below) > Math.max(this.payments.length / 2, 1) &&
          times(line, heads) < 2,
      )
    const { day, time } = this.toldAbove(cut ?? '')
    if (day || time) this.cut.push(cutRow(`${day} ${time.slice(0, 5)}`.trim()))
    else if (cut) this.takeNameAbove(cut)
  }

  /** Above "2026年12月" a list goes on with January of the next year. */
  private toldAbove(line: string): Told {
    const told = toldIn(line, this.around)
    const { year } = this.around
    const isBefore = told.day !== '' && told.day < (this.payments[0]?.day ?? '')
    return year && isBefore ? toldIn(line, { ...this.around, year: year + 1 }) : told
  }

  /** Beside it stands what the account held then; what it holds now is known of the first payment, too. */
  private takeNameAbove(line: string): void {
    const balance = balanceIn([line])
    const { name } = paymentOf([withoutNotes(line), '¥1'], this.around)
    if (balance !== null && balance !== this.payments[0]?.balance && tells(name))
      this.cut.push({ ...cutRow(''), name })
  }

  /** Below a gap, where others have whom it went to, may stand when it was and what the account held then. */
  private dateLast(block: string[]): void {
    const [last, balance] = [this.payments.at(-1), balanceIn(block)]
    if (!last || last.day || balance === null) return
    Object.assign(last, { day: this.head, balance })
    this.head = ''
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
      .flatMap((line) => (line.split(' ').length > 2 ? [] : line.split(/[\s·•]/)))
      .map((word) => (/^\p{L}+/u.exec(word)?.[0] ?? '').replace(ofList, ''))
      .find(
        (word) =>
          word.length > 1 && (tells(word) || namesMarket(word) || word === '收款') && !word.includes('银行'),
      )
    const own = this.payments.filter(({ words }) => !isStock.test(words))
    if (title && own.every(({ name }) => namesNothing(name)))
      for (const payment of own) {
        const name = title === '收款' && /退款/.test(payment.words) ? '退款' : title
        Object.assign(payment, { name, words: `${name} ${payment.words}` })
      }
  }

  /** Of what is paid once a month, nothing else may tell when that was. */
  private paidByMonth(): void {
    const days = this.payments.map(({ day, lines }) => {
      const month = day ? null : /^(20\d{2})年(\d{1,2})月(?=\s|$)/.exec(lines)
      return month ? `${month[1]}-${month[2]?.padStart(2, '0')}-01` : ''
    })
    if (days.length < 2 || !days.every(Boolean)) return
    for (const [index, payment] of this.payments.entries()) payment.day = days[index] ?? ''
  }

  /** Where nothing but its number tells which phone it was for. */
  private toppedUp(lines: string[]): void {
    const phones = lines.filter((line) => /^1[3-9]\d\*{4}\d{4}(?!\d)/.test(line)).length
    if (phones < this.payments.length || !this.titles.some((title) => title.includes('充值'))) return
    for (const payment of this.payments) payment.name = '话费充值'
  }

  /** "付款" and "收款" in small letters before each name are what it was. */
  private withoutKinds(): void {
    const rest = this.payments.map(({ name }) => kindBefore.exec(name)?.[1])
    if (rest.length < 2 || rest.filter(Boolean).length < rest.length * 0.8) return
    for (const [index, payment] of this.payments.entries()) payment.name = rest[index] ?? payment.name
  }

  /** Where names stand below categories, "儿子" above "文具盒" is one too, and "地铁" tells more than "交通". */
  private withOwnCategories(): void {
    const noted = this.payments.filter(({ note }) => note).length
    const areShort = this.payments.every(({ words }) => words.indexOf(' ') <= 4)
    if (noted < 2 || noted * (areShort ? 4 : 2) <= this.payments.length) return
    for (const payment of this.payments)
      if (!payment.note && payment.below && !/[:：]/.test(payment.below) && !namesNothing(payment.below))
        Object.assign(payment, { name: payment.below, category: payment.name })
  }

  private withoutHeads(all: string[]): string[] {
    const { today } = this.around
    const whole = all.map((line, index) => (/^\d{1,2}月/.test(line) ? yearIn(all[index - 1]) : '') + line)
    // Below a payment "11月" is a note of wages.
    const isNote = (index: number) => index === all.length - 1 && moneyAtEnd(all[index - 1] ?? '')
    const place = whole.findIndex((line, index) => monthOf(line, today) && !isNote(index))
    const month = monthOf(whole[place] ?? '', today)
    if (month && !this.around.year) this.datedAfter(month)
    if (month) [this.around, this.head] = [{ today, ...month }, '']
    // Titles stand above it.
    const lines = month && !whole.slice(0, place).some(moneyAtEnd) ? whole.slice(place + 1) : whole
    // "12.30" above all else is a day.
    const firstPaid = lines.findIndex(
      (line, index) =>
        moneyAtEnd(line) && !(this.dayAlone(line) && (index === 0 || !/^\d{1,2}\.\d{2}$/.test(line))),
    )
    const days = lines.map((line) => this.dayAlone(line))
    const paidOn = days.slice(0, Math.max(firstPaid, 0)).findLast(Boolean)
    return lines.filter((line, index) => {
      const day = (firstPaid < 0 || index < firstPaid) && days[index]
      if (day) this.head = hasOtherWeekday(day, line) ? '' : day
      // A card may have booked a payment later than on the day above.
      const isBooked = paidOn && index > firstPaid && (days[index] ?? '') >= paidOn
      return !day && !isBooked && !monthOf(line, today)
    })
  }

  /** Above "2025年12月" a list that tells no year there goes on with January of 2026. */
  private datedAfter({ year, month }: { year: number; month: number }): void {
    const dayIn = (day: string): string => {
      const before = addMonths(day, -12)
      return before > `${year}-${padTwoDigits(month)}-31` ? dayIn(before) : day
    }
    for (const payment of this.withoutYear) payment.day = dayIn(payment.day)
    this.withoutOldToday()
    for (const [place, { datetime }] of this.cut.entries())
      if (/^\d{4}-/.test(datetime))
        this.cut[place] = cutRow(dayIn(datetime.slice(0, 10)) + datetime.slice(10))
  }

  /** Payments of one month have no head between them: above October's an older picture's "今天" was another day. */
  private withoutOldToday(): void {
    const monthsOf = (payments: Payment[]) => new Set(payments.flatMap(({ day }) => day.slice(0, 7) || []))
    const [month = '', ...others] = monthsOf(
      this.payments.filter((payment) => !this.daysAgo.includes(payment)),
    )
    if (!month || others.length > 0 || monthsOf(this.daysAgo).has(month)) return
    for (const payment of this.daysAgo) {
      payment.day = ''
      this.saidDays.set(payment, { said: '', ...this.saidDays.get(payment), month })
    }
  }

  /** Nor was it the day of what the edge has cut above them. */
  private cutInMonth(): void {
    const { day = '' } = this.payments.find((payment) => payment.day) ?? {}
    const yesterday = addDays(this.around.today, -1)
    for (const [place, { datetime }] of this.cut.entries())
      if (day && datetime.length > 10 && datetime >= yesterday && datetime.slice(0, 7) > day.slice(0, 7))
        this.cut[place] = cutRow(datetime.slice(11, 16))
  }

  private monthAbove(): string {
    const { year, month } = this.around
    return year && month ? `${year}-${padTwoDigits(month)}` : ''
  }

  /** When an older picture was taken, whose "昨天" was no day of the month above, may follow from the day below. */
  private dateOldToday(): void {
    const old = [...this.saidDays].filter(([{ day }, { month }]) => !day && month)
    const [last] = old.at(-1) ?? []
    const below = last && this.payments.slice(this.payments.indexOf(last) + 1).find(({ day }) => day)?.day
    if (!below) return
    const { today } = this.around
    const taken = Array.from({ length: 31 }, (_, days) => addDays(below, days + 1)).filter(
      (day) => day <= today,
    )
    const possible = taken
      .map((day) => old.map(([, { said }]) => toldIn(said, { today: day }).day))
      .filter((days) =>
        days.every((day, place) => day > below && day.startsWith(old[place]?.[1].month ?? '')),
      )
    for (const [place, [payment]] of old.entries()) {
      const [day = '', ...others] = new Set(possible.map((days) => days[place] ?? ''))
      if (others.length === 0) payment.day = day
    }
  }

  private dayAlone(line: string): string {
    if (monthAndWeekday.test(line)) {
      const today = this.head ? addDays(this.head, -1) : this.around.today
      return dayOfWeekday(line, { today })
    }
    const { day, time, rest } = toldIn(line, {
      month: lastMonthWith(line, this.around.today),
      ...this.around,
    })
    return time || rest ? '' : day
  }

  private takeRows(rows: string[][], block: string[]): void {
    for (const row of rows) {
      const dated = row.find((line) => /^\d{1,2}日(?![游内无])/.test(line)) ?? ''
      const payment = paymentOf(row, { month: lastMonthWith(dated, this.around.today), ...this.around })
      // In a title the dots of a button may be read as "0".
      const { cents, decimals } = payment.money
      if (this.payments.length === 0 && cents + decimals === 0 && !payment.day && !payment.time) continue
      const hasTimes = payment.time !== '' || this.payments.some(({ time }) => time)
      // It was paid on the day above.
      const isOfHead = this.head !== '' && payment.isBookedBefore
      const time = isOfHead ? '' : payment.time
      const day =
        (!isOfHead && payment.day) ||
        this.head ||
        this.dayOfTitles(payment.time) ||
        (payment.time || !hasTimes ? this.beside : '')
      // Above the first one may stand what the edge has left of another day.
      if (payment.isDayBeside) [this.beside, this.head] = [day, '']
      const refunded = refundedIn(block, payment.money)
      const isAllBack =
        rows.length === 1 &&
        refunded === payment.money.cents &&
        block.some((line) => /全额退款|已退款.*\d/.test(line))
      const whole = {
        ...payment,
        day,
        time,
        refunded,
        isAllBack,
        balance: rows.length > 1 ? null : balanceIn(block),
      }
      this.payments.push(whole)
      const said = row.find((line) => saidDay.test(line))
      if (said) this.saidDays.set(whole, { said, month: this.monthAbove() })
      if (!this.around.year && row.some((line) => /[今昨前]天/.test(line))) this.daysAgo.push(whole)
      if (!payment.day) this.undated.push(whole)
      else if (!this.around.year && !row.some((line) => tellsYear.test(line))) this.withoutYear.push(whole)
    }
  }

  /** "今日收款" above all, or "11月4日 收款总额" above times. */
  private dayOfTitles(time: string): string {
    const { today } = this.around
    const last = this.payments.at(-1)
    // From the newest on, a later time belongs to a day before.
    const isSameDay = time !== '' && (!last || (last.day !== '' && time <= last.time))
    const days = this.titles.map((title) => {
      const ago = [/^今[日天](?!\s?\d)/, /^昨[日天](?!\s?\d)/].findIndex((form) => form.test(title))
      if (ago >= 0) return addDays(today, -ago)
      const told = toldIn(title, this.around)
      return isSameDay && !told.time && sumOfDay.test(told.rest) ? told.day : ''
    })
    return days.find(Boolean) ?? ''
  }

  /** The rest of a payment, or what the edge has left of one. */
  private takeOthers(lines: string[], block: string[]): void {
    const last = this.payments.at(-1)
    // About a red packet that somebody has opened, or money that they have taken.
    const isTaken = [...this.titles, ...lines].some((line) => taken.test(line))
    if (last && isTaken) last.words += ' 收到'
    // "余额宝-单次转入" below "余额宝" tells what became of the money, too.
    const isOfTitle = (note = '') =>
      [last?.name ?? '', ...this.titles].some((title) => title && note.startsWith(title))
    const above = this.titles.at(-1) ?? ''
    const ways = [...this.titles, ...lines].filter(
      (line) =>
        wayOf.test(line) ||
        isOfTitle(noteOf.exec(line)?.[1]) ||
        /^信用卡还款/.test(noteOf.exec(line)?.[1] ?? '') ||
        cashAlone.test(noteOf.exec(line)?.[1] ?? '') ||
        // Ways to filter a list are more words.
        (line === above && line.split(' ').length < 3 && !taken.test(line) && ownMoney.test(line)),
    )
    if (last && this.payments.length === 1) {
      last.words = [last.words, ...ways].join(' ')
      const [thing, category] = [noteOf, categoryOf].map((form) => toldBy(form, lines))
      last.lines = [last.lines, thing, category].filter(Boolean).join(' ')
    }
    const isAlone = this.payments.length === 1
    const paidFirst = lines.toSorted((one, other) => Number(paidAt.test(other)) - Number(paidAt.test(one)))
    // Above the amount it may say when that has come back.
    const isToldAbove = this.titles.some((title) => {
      const { day, time } = toldIn(title, this.around)
      return day && time
    })
    const moments = paidFirst
      .filter((line) => !(isToldAbove && line.startsWith('申请时间')))
      .map((line) => paidIn(line, this.around))
      .filter(
        ({ time }, index) =>
          time || paidAt.test(paidFirst[index] ?? '') || (isAlone && paidOn.test(paidFirst[index] ?? '')),
      )
    // The phone's own time has none.
    const told = moments.find(({ day }) => day) ?? moments[0]
    // "交易日期" may stand above "交易时间".
    const hours = paidFirst.find((line) => /^(交易|支付|付款)时间[:：\s]*\d{1,2}[:：]/.test(line)) ?? ''
    // A ride that was cancelled has no amount: when it was tells nothing of the one above.
    const whom = last && whomIn(lines, last.money.sign > 0)
    const isOtherRide = lines.some((line) => ride.test(line) && neverPaid.test(line))
    if (told && last && !last.time && !isOtherRide && !(last.day && told.day && told.day !== last.day)) {
      last.refunded ||= refundedIn(block, last.money)
      const payee = namesNothing(last.name)
        ? payeeAbout(this.titles, lines, last.money.sign > 0)
        : tells(last.name)
          ? withNote(last.name, lines)
          : soldOrSeller(lines)
      Object.assign(last, {
        time: told.time || toldIn(hours, this.around).time,
        day: told.day || last.day,
      })
      if (payee && payee !== last.name) Object.assign(last, { name: payee, words: `${payee} ${last.words}` })
    } else if (last && isAlone && namesNothing(last.name) && (whom || !last.day))
      last.name = whom ? withNote(whom, lines) : (toldBy(noteOf, lines) ?? last.name)
    else if (told?.day) {
      // An order that was cancelled may have no amount.
      const isUnpaid = lines.some((line) => neverPaid.test(line))
      this.cut.push({
        ...cutRow(`${told.day} ${told.time}`.trim()),
        ...(isUnpaid && { what: 'unpaid' as const }),
      })
    }
  }
}

/** When a car has come to a park tells less. */
const paidAt = /^(创建|下单|支付|付款|交易|缴费|转账)时间/
const paidOn = /^((交易|消费|付款|支付|缴费|[还扣]款|记账)?(日期|时间)|(交易|还款)日(?!期))[:：\s]*(?=20)/

const held = /余额[:：\s]*([¥￥]?\s*[\d,，]{1,12}\.\d{2})(?!\d)/

function balanceIn(block: string[]): number | null {
  const [amount = ''] = block.flatMap((line) => held.exec(line)?.[1] ?? [])
  return moneyOf(amount)?.cents ?? null
}

function refundedIn(block: string[], { cents }: Money): number | null {
  const [note, , sum] = block.map((line) => refundNote.exec(line)).find(Boolean) ?? []
  if (!note) return 0
  if (sum) return moneyAtEnd(sum.trim())?.money.cents ?? 0
  return note.startsWith('部分') ? null : cents
}
