import { areAlike, areOfOneKind, knowsThing } from '../../category/categoryByWords'
import { currencyOfHead, moneyOf } from '../money'
import { isPerson, namesKind } from '../names'
import { fits } from '../naming/width'
import { creditAlone, isSum, paidByOthers } from '../payments'
import { neverCame } from './filePayment'
import { gainsIn, hasCome, isCost, isEarned, isFlat } from './gridGains'
import {
  earnedIn,
  filled,
  haveMore,
  haveWhole,
  isLeft,
  isNoThing,
  isOneEach,
  isPartOfSum,
  isWay,
  leftOf,
} from './gridSums'
import { namesNothing } from './namingColumns'
import { hasDays, isTakings, ownDayOf } from './places'
import { centsAt } from './plainSums'

/** What stands in brackets behind "鼓浪屿一日（散拼32人）" leaves no room for "小费". */
const bothOf = (told: string, thing: string) =>
  `${fits(`${told} ${thing}`) ? told : told.replace(/(?<=.{2})\s*[(（][^()（）]*[)）]$/, '')} ${thing}`

export const isDay = /^(\d{1,2}[日号]?|(20\d{2}[年\-/.])?\d{1,2}[月\-/]\d{1,2}日?( 00:00:00)?)$/
/** Above its days. */
export const isMonth = /^(20\d{2}年)?\d{1,2}月份?$/
export const fewestDays = 3
const fewestThings = 2

const hasNames =
  /^[课班]$|课程|项目|摘要|^订单$|^商品$|品名|^货品?$|东西|[小细]项|用途|内容|事项|名称|明细|产品|服务|路线|事由|什么|干[嘛啥]/
/** Also "其他是什么" */
export const hasNotes =
  /^(支出)?(备注|说明|讲明|用途|notes?)$|^其[他它].*(什么|啥|说明|备注|内容|明细|项目?)$/i
const hasReceived = /^(是否)?(已?收到?|到账)了?(吗|没有?)?$|^(?<done>[收给付结])没\k<done>到?$/

/** "小明付", but not what is still to be paid. */
const isPaying = /(付|出|花|给)(了|的|款|钱)?$/
const isPayer = new RegExp(`^[^应未待还预]{1,6}${isPaying.source}`)
/** Beside it stands what other families have paid, who aren't in the book. */
const isOurs = /^(我们|我家|咱)/
const isOneself = /^([我他她]|自己|本人)$/
const isRelative = /^[大小二三]?(公|婆|爸|妈|父母|爷|奶|哥|姐|弟|妹|室友|舍友|同[事学]|朋友|闺蜜|邻居)/

/** "妈" is one beside "我". */
function namePayers(heads: string[]): boolean {
  const areWho = heads.some((cell) => isOneself.test(cell))
  const isWho = (cell: string) =>
    isOneself.test(cell) || isPerson(cell) || (cell.length < 4 && isRelative.test(cell))
  return heads.every((cell) => isPayer.test(cell) || (areWho && isWho(cell)))
}

/** "场地费", but neither "花费" nor "自费". */
const isFee = /^(\p{L}{0,3}[^经消花自免公\P{L}]费|挂号|检查)$/u
/** "衣", "食", "住" and "行" */
const isNeed = /^[衣食住行吃穿喝用玩学医]的?$/
const isThing = (head: string) =>
  [isPayer, isFee, isNeed, isFlat, creditAlone, /^[收购].{0,2}价$/].some((form) => form.test(head)) ||
  knowsThing(head)
/** What a part of something was paid for. */
const isPart = /^(材料|配件|人工|[料工])$|(?<!发)票钱?$|.(租|费|零件)$|^吃[喝住]$/
/** "我爸妈" and "他爸妈", "大人" and "小孩" */
const isForWhom = /^给?[我他她]?(爸妈|父母|公婆|[娘婆]家|大人|小孩|老人|孩子|[大二]宝|爸爸?|妈妈?|爷爷|奶奶)$/
const isMeans = /^(现金|微信|支付宝|云闪付|扫码|刷卡)(支付|付款)?$/
const namesCosts = /[花买]|进货|成本/
const isChild = /孩|宝|娃|儿子|女儿/
/** A note beside several amounts may be of any, but "其他" tells nothing without it. */
export const isRest = /^(其[他它]|杂[费项]$|另外)/

/** Beside "绿萝" it tells nothing more. */
const isBareSum = /^([收本]|(成交|代购)价|价[格钱]|费用|金额|花[费销]|.{0,2}[进成售买卖]价?本?)$|多少/
/** "钢管" may stand beside what was paid to carry it. */
const isPay = [hasCome, isBareSum, /支出$|^[他她我]?[先代]?[垫花付交][付了的]?(金额)?$/]
/** Beside what has come, whatever that is called. */
const isSpent =
  /^([当今每本]?[日天])?(总?支出|开[支销]|花[费销]|[进补]货|成本|食材|材料|货款|人工|煤气|摊位费)(金额|费|合计)?$|^买./
/** Above what was eaten then, or paid for. */
const thingOf = (head: string) =>
  head
    .replace(/^(收入|支出)(?=.)/, '')
    .replace(/^[早午中晚]$/, '$&饭')
    .replace('中饭', '午饭')
    .replace(isFlat, '$&房租')
    .replace(/(?<=..)(金额|花了)$/, '')

type Amount = [day: string, name: string, amount: string, state: string, note: string]

/** A row for each day, and several columns of amounts: one for each thing, or for each of those who have paid. */
export class ThingGrid {
  /** Columns of what was paid, or has come. */
  private readonly things: number[]
  /** Of each column, whether what stands there has come. */
  private readonly areGains: boolean[]
  /** All that has come on a day, in parts. */
  private readonly areTakings: boolean
  /** Above the columns stands who has paid. */
  private readonly arePayers: boolean
  /** Above them stand no more than names. */
  private readonly arePeople: boolean
  /** Above them stands what for. */
  private readonly areNamed: boolean
  private readonly isKnown: boolean
  /** Where the sum of all things stands. */
  private readonly whole: number
  /** "是否收到" stands beside what others pay. */
  private readonly received: number
  /** Where a row tells what it is about. */
  private readonly names: number
  /** "野生动物园" stands beside "门票" and "停车": both tell something. */
  private readonly hasOwners: boolean
  private readonly noted: number
  /** "下雨没出摊" is all that a day without any may tell. */
  private readonly paidRows: string[][]
  /** Where somebody has sold something, which may be the same place each time. */
  private readonly where: number

  private constructor(
    private readonly head: string[],
    private readonly rows: string[][],
    readonly day: number,
  ) {
    this.paidRows = rows.filter((row) => !this.isRemark(row))
    const amounts = head.flatMap((cell, place) =>
      place !== day && cell && this.holdsAmounts(place) ? [place] : [],
    )
    this.whole = this.wholeAmong(amounts)
    this.received = head.findIndex((cell, place) => hasReceived.test(cell) && !this.holdsAmounts(place))
    const takings = this.partsOfIncome(amounts)
    this.areTakings = takings.length > 0
    const earned = [...earnedIn(head, rows, day), ...takings].map((place) => this.headOf(place))
    const gains = gainsIn(head, rows, haveWhole(rows, amounts))
    this.areGains = head.map(
      (cell) =>
        (this.received >= 0 && earned.length === 0 && !isCost.test(cell)) ||
        earned.includes(cell) ||
        gains.some((form) => form.test(cell)),
    )
    // "基本", "补助" and "其它" make a wage together: one of them tells of all.
    const summed = amounts.filter((place) => place < this.whole && !isNoThing.test(this.headOf(place)))
    if (summed.some((place) => this.areGains[place]) && this.addUp(summed, this.whole))
      for (const place of summed) this.areGains[place] = true
    const areMore = haveMore(head, rows, amounts)
    const things = this.thingsAmong(amounts, areMore, earned.length > 0 || head.some(isEarned))
    // What customers got back has gone from what they had paid.
    const back = amounts.filter(
      (place) => /^退款(金额)?$/.test(this.headOf(place)) && !things.includes(place),
    )
    const areSales = things.length >= fewestThings && things.some((place) => this.areGains[place])
    this.things = areSales ? [...things, ...back] : things

    const heads = this.things.map((place) => this.headOf(place))
    this.arePayers = namePayers(heads)
    const areWays = heads.every((cell) => isWay.test(cell))
    const areOneEach = isOneEach(head, rows, day, this.things)
    const areThings = this.areGains.includes(true) || areMore || this.nameThings(heads, areOneEach)
    const areForWhom = heads.every((cell) => isForWhom.test(cell))
    const areApart = !areThings && !areWays && (areOneEach || areForWhom)
    this.arePeople = areApart && !areForWhom
    this.areNamed = areThings && !this.arePayers && !areWays

    const named = head.findIndex(
      (cell, place) => hasNames.test(cell) && !hasNotes.test(cell) && !this.holdsAmounts(place),
    )
    // Who has paid doesn't tell what for.
    const needsName = this.arePayers || areApart || (areWays && !head.some((cell) => isSum.test(cell)))
    const other = head.findIndex((_, place) => (needsName ? this.isText(place) : this.isOwner(place)))
    this.hasOwners = named < 0
    this.names = named < 0 ? other : named
    this.noted = head.findIndex(
      (cell, place) => hasNotes.test(cell) && place !== this.names && !this.things.includes(place),
    )
    this.where = head.findIndex(
      (cell, place) => this.isText(place) && !hasNotes.test(cell) && !namesNothing.test(cell),
    )
    const areTold = areWays || areApart || (this.arePayers && heads.some((cell) => isOneself.test(cell)))
    // Somebody's shop may list no more than how its customers have paid, which its title tells.
    const areTakings = areWays && !head.some((_, place) => this.isText(place))
    this.isKnown = areThings || (areTold && this.names >= 0) || areTakings
  }

  /** Nothing for other sheets. */
  static of(head: string[], rows: string[][]): ThingGrid | null {
    const areDays = rows.filter(([first = '']) => isDay.test(first)).length >= fewestDays
    const day = head.findIndex(
      (cell, place) =>
        hasDays.test(cell) || (place === 0 && areDays && (isMonth.test(cell) || cell === '号')),
    )
    if (day < 0) return null
    const grid = new ThingGrid(head, rows, day)
    return grid.things.length >= fewestThings && grid.isKnown ? grid : null
  }

  amountsOf(row: string[]): Amount[] {
    const date = row[this.day] ?? ''
    const paid = this.paidIn(row)
    const name = row[this.names] ?? ''
    // "修车" beside neither of the two: somebody has forgotten how much it was.
    if (paid.length === 0 && this.arePayers && /\d/.test(date) && knowsThing(name))
      return [[date, name, '', '', '']]
    const notes = paid.map((place) => this.noteOf(row, place, paid))
    const amounts = this.amountsIn(row, paid)
    return amounts.map(([place, amount], index) => {
      const note = notes[index] ?? ''
      const isShared = note !== '' && notes.indexOf(note) !== notes.lastIndexOf(note)
      const received = this.areGains[place]
        ? (row[this.received] ?? row.find((cell) => neverCame.test(cell)))
        : ''
      const state = this.isUnsure(place)
        ? '收支不明'
        : /\d/.test(date) && this.isOfOthers(place)
          ? paidByOthers
          : received
      return [
        row[ownDayOf(this.head, place)] || date,
        this.nameOf(row, place, note, paid.length > 1, isShared),
        amount,
        state ?? '',
        row[this.names] && !isRest.test(this.headOf(place)) ? note : '',
      ]
    })
  }

  /** Each half of "房租" would look like the other one, entered twice. */
  private amountsIn(row: string[], paid: number[]): [place: number, amount: string][] {
    const [first = -1, second = -1, ...others] = paid
    const areHalves =
      this.areOfTwo && others.length === 0 && centsAt(row, first) === centsAt(row, second) && second >= 0
    return areHalves
      ? [[first, String((2 * centsAt(row, first)) / 100)]]
      : paid.map((place) => [place, this.amountAt(row, place)])
  }

  private get areOfTwo(): boolean {
    return (this.arePayers || this.arePeople) && !this.things.some((place) => this.isOfOthers(place))
  }

  private headOf(place: number): string {
    return this.head[place] ?? ''
  }

  holdsAmounts(place: number): boolean {
    const cells = this.paidRows.flatMap((row) => row[place] || [])
    return cells.length > 0 && cells.every((cell) => moneyOf(cell))
  }

  private isRemark(row: string[]): boolean {
    return !row.some((cell, place) => place !== this.day && /\d/.test(cell))
  }

  /** "当日合计", or "一天总共" where that is what stands before it. */
  private wholeAmong(amounts: number[]): number {
    const isWhole = (place: number) => {
      const before = amounts.filter((other) => other < place && !isNoThing.test(this.headOf(other)))
      return /[总共合]/.test(this.headOf(place)) && before.length > 1 && this.addUp(before, place)
    }
    return amounts.find((place) => isSum.test(this.headOf(place))) ?? amounts.find(isWhole) ?? -1
  }

  private addUp(parts: number[], whole: number): boolean {
    return this.paidRows.every(
      (row) => centsAt(row, whole) === parts.reduce((sum, place) => sum + centsAt(row, place), 0),
    )
  }

  /**
   * "收入合计" tells that all it is made of has come, as "工钱" and "小费". So does "当日合计", whatever its parts are called,
   * where "支出" or "进货" stands beside it and is none of them.
   */
  private partsOfIncome(amounts: number[]): number[] {
    const parts = amounts.filter((place) => place !== this.whole && !isNoThing.test(this.headOf(place)))
    if (this.headOf(this.whole).includes('收入')) return this.addUp(parts, this.whole) ? parts : []
    const come = [
      parts.filter((place) => place < this.whole),
      parts.filter((place) => !isSpent.test(this.headOf(place))),
    ].find((some) => some.length > 1 && this.addUp(some, this.whole))
    const others = parts.filter((place) => !come?.includes(place))
    return come && others.some((place) => isSpent.test(this.headOf(place))) ? come : []
  }

  /** Without sums, and what else is no price. */
  private thingsAmong(amounts: number[], areMore: boolean, tellsEarned: boolean): number[] {
    const { head, rows } = this
    const isOther = (cell: string) =>
      (isNoThing.test(cell) && !(areMore && cell === '金额')) ||
      isSum.test(cell) ||
      (tellsEarned && (isLeft.test(cell) || cell === '提现')) ||
      // All of it stands there too.
      (isWay.test(cell) && head.some((other) => isTakings.test(other)))
    const left = leftOf(
      rows,
      amounts.filter((place) => !isSum.test(this.headOf(place))),
      this.areGains,
    )
    const things = amounts.filter(
      (place) =>
        place !== left &&
        place !== this.whole &&
        !isOther(this.headOf(place)) &&
        !isPartOfSum(head, rows, place),
    )
    // "我付" and "室友付" beside "房租" and "电费" tell who has paid how much of them.
    const isOfPayer = (place: number) => isPayer.test(this.headOf(place))
    const [payers, paid] = [things.filter(isOfPayer), things.filter((place) => !isOfPayer(place))]
    const sumOf = (row: string[], places: number[]) =>
      places.reduce((sum, place) => sum + centsAt(row, place), 0)
    const areSame = payers.length > 1 && rows.every((row) => sumOf(row, payers) === sumOf(row, paid))
    // So do "微信" and "现金" tell how.
    const bought = things.filter((place) => !isMeans.test(this.headOf(place)))
    const ways = things.filter((place) => !bought.includes(place))
    if (bought.length > 0 && rows.every((row) => sumOf(row, ways) === sumOf(row, bought))) return bought
    if (!areSame) return things
    return payers.some((place) => isRelative.test(this.headOf(place))) ? payers : paid
  }

  private nameThings(heads: string[], areOneEach: boolean): boolean {
    if (heads.filter(isThing).length >= fewestThings) return true
    const parts = heads.filter((cell) => isThing(cell) || isPart.test(cell))
    return !areOneEach && parts.length >= fewestThings && !haveWhole(this.rows, this.things)
  }

  private isText(place: number): boolean {
    const cell = this.headOf(place)
    return (
      place !== this.day &&
      cell !== '' &&
      !isSum.test(cell) &&
      !isNoThing.test(cell) &&
      this.rows.some((row) => row[place]) &&
      !this.holdsAmounts(place)
    )
  }

  /** Almost each row has another name there. */
  private isOwner(place: number): boolean {
    const cell = this.headOf(place)
    if (!this.isText(place) || hasNotes.test(cell) || namesNothing.test(cell)) return false
    const cells = this.rows
      .filter((row) => row[this.day] && !isSum.test(row[this.day] ?? ''))
      .map((row) => row[place] ?? '')
    const names = new Set(cells.filter((name) => /\p{L}{2}/u.test(name)))
    return cells.every((name) => name && !isDay.test(name)) && names.size > cells.length * 0.8
  }

  /** Which amounts of a row count. */
  private paidIn(row: string[]): number[] {
    if (this.isRemark(row)) return []
    const [date, name] = [row[this.day], row[this.names]]
    const parts = filled(row, this.things, date || name || sumIn(row))
    // A "保养" that has cost "配件" and "工时费" is one, and "加油" beside it may have nothing but its sum.
    const isOne = date && name && parts.every((place) => isPart.test(this.headOf(place)))
    if (isOne && row[this.whole]) return [this.whole]
    // "小明出" and "小美出" beside "总共" are parts of one payment.
    const centsIn = parts.reduce((sum, place) => sum + centsAt(row, place), 0)
    if (date && this.areOfTwo && this.things.length === 2 && centsIn === centsAt(row, this.whole))
      return [this.whole]
    // Beside what it was in yuan stands what it has cost abroad.
    const currencies = parts.map((place) => currencyOfHead(this.head[place]))
    const inYuan = parts.filter((_, index) => /^(人民币|CNY|RMB)/.test(currencies[index] ?? ''))
    return inYuan.length > 0 && currencies.every(Boolean) ? inYuan : parts
  }

  private amountAt(row: string[], place: number): string {
    const amount = row[place] ?? ''
    const sign = this.areGains[place] ? '+' : this.areGains.includes(true) ? '-' : ''
    return `${sign}${/^\d/.test(amount) ? currencyOfHead(this.head[place]) : ''}${amount}`
  }

  /** What is noted beside this amount, and not of another one. */
  private noteOf(row: string[], place: number, paid: number[]): string {
    const written = row[this.noted] ?? ''
    const isCosting = !this.areGains[place] && !isRest.test(this.headOf(place))
    const note = isCosting ? withoutPayers(written) : written
    // "支出说明" tells of no income, nor does "包装纸" beside "进货".
    const isOfCosts = this.areTakings || this.headOf(this.noted).startsWith('支出')
    const noted = paid.filter((one) => !(isOfCosts && this.areGains[one]))
    // "胶袋" tells what "其他开支" was, and "落雨" of the whole day.
    const isOfRest = this.things.some((one) => isRest.test(this.headOf(one)))
    if (this.isBetween(note) || ((isOfCosts || isOfRest) && this.areGains[place])) return ''
    if (isRest.test(this.headOf(place)) || this.isMeant(place, noted, note)) return note
    return this.partOf(place, noted, note)
  }

  /** "鸡蛋，加油" tells one thing of each, and "医保" of both "孩子" and "老人": neither head tells what for. */
  private partOf(place: number, noted: number[], note: string): string {
    if (noted.length < 2 || !this.areNamed || noted.some((one) => isRest.test(this.headOf(one)))) return ''
    const parts = note.split(/[\s,，、；;+＋]+/).filter(Boolean)
    const own = parts[noted.indexOf(place)] ?? ''
    if (parts.length === noted.length && parts.every(knowsThing)) return own
    const open = noted.filter((one) => this.isOpen(one))
    const isOfOther = noted.some((one) => {
      const thing = thingOf(this.headOf(one))
      // "晚上加菜" tells of "买菜".
      return (
        !open.includes(one) && (areOfOneKind(thing, note) || [...thing].some((sign) => note.includes(sign)))
      )
    })
    if (parts.length > 1 || isOfOther || !open.includes(place)) return ''
    const children = open.filter((one) => isChild.test(this.headOf(one)))
    const meant = children.length > 0 && areOfOneKind(note, '学费') ? children : open
    return meant.includes(place) && (meant.length === 1 || knowsThing(note)) ? note : ''
  }

  /** Above it stands whom for, or which part of a cost, and not what was bought. */
  private isOpen(place: number): boolean {
    const thing = thingOf(this.headOf(place))
    return isForWhom.test(thing) || isPart.test(thing) || !knowsThing(thing)
  }

  /** "绘本" tells of "孩子", and "加油" beside "吃饭" and "出行" of what is no meal; "周末人多" may tell of any. */
  private isMeant(place: number, noted: number[], note: string): boolean {
    if (noted.length < 2) return noted[0] === place
    if (!this.areNamed || noted.some((one) => isRest.test(this.headOf(one)))) return false
    const isOne = knowsThing(note) && !/[\s,，、/+]/.test(note)
    // "奶茶" beside "买菜" and "豆豆" is hers.
    const areSame = noted.some((one) => this.isOpen(one)) ? areOfOneKind : areAlike
    const isLike = (one: number, other: string) => areSame(thingOf(this.headOf(one)), other)
    // "豆豆吃肯德基" beside "买菜" and "豆豆"
    const named = noted.filter((one) => note.includes(thingOf(this.headOf(one))))
    const alike = noted.filter((one) => isLike(one, note))
    const others = noted.filter((one) => !isLike(one, '吃饭'))
    const [meant, ...more] = [named, alike, others].find((some) => some.length > 0) ?? []
    return isOne && more.length === 0 && meant === place
  }

  private nameOf(
    row: string[],
    place: number,
    note: string,
    isOneOfSome: boolean,
    isShared: boolean,
  ): string {
    const [date = '', head] = [row[this.day], this.headOf(place)]
    if (/^\D+$/.test(date)) return ''
    // Below the list stand sums, and who owes whom how much.
    const sum = sumIn(row)
    if (!date && sum) return sum
    const isMetered = /^[水电气网]$/.test(head) && this.head.some((cell) => /^(电|燃?气|物业)费?$/.test(cell))
    const isReceived = this.areGains[place] && isWay.test(head)
    const thing = isMetered ? `${head}费` : isReceived ? `${head}收款` : thingOf(head)
    const where = this.areGains[place] && /^收[到入]$/.test(thing) ? row[this.where] : ''
    // "买了什么" and "进货明细" tell nothing of "营业额".
    const isOfCosts = this.areGains[place] && isTakings.test(head) && namesCosts.test(this.headOf(this.names))
    const told = isOfCosts ? '' : row[this.names] || where || note
    if (!told) return /^(我们?)?([买花用付给]了?|收到)$/.test(thing) ? '' : thing
    // Where a truck went tells nothing of "其他", but "三滤" does.
    if (isRest.test(head) && note !== '' && note !== told) return bothOf(told, note)
    // "洗车" beside "车", and "纸尿裤" beside "孩子"
    const isWhole =
      told === note &&
      !isShared &&
      (note.includes(thing) || areAlike(thing, note) || (namesKind(thing) && knowsThing(note)))
    const tellsMore =
      this.areNamed &&
      !isWhole &&
      (isOneOfSome || this.hasOwners) &&
      place !== this.whole &&
      !isRest.test(head) &&
      !isSum.test(head) &&
      !isPay.some((form) => form.test(head))
    return tellsMore ? bothOf(told, thing) : told
  }

  /** "小明转了我一半" beside "小明付": what one of them sends the other stays with the two. */
  private isBetween(note: string): boolean {
    const payers = this.arePayers ? this.things.map((place) => this.headOf(place).replace(isPaying, '')) : []
    return payers.some((name) => name && /^[转给还]/.test(note.replace(name, '')))
  }

  /** "现金" beside "加油" and "吃饭" may be what a driver has got on that day. */
  private isUnsure(place: number): boolean {
    return this.areNamed && !this.areGains.includes(true) && isMeans.test(this.headOf(place))
  }

  /** Others than the two have paid it. */
  private isOfOthers(place: number): boolean {
    const cell = this.headOf(place)
    if (!this.arePayers) return false
    if (this.head.some((other) => isOurs.test(other))) return !isOurs.test(cell)
    return isRelative.test(cell) && this.head.some((other) => other.startsWith('我'))
  }
}

/** "喷漆，保险赔" below "保养" tells who is to pay for it, and not that it was earned. */
const isPaidBy = /^\S{1,5}(报销?|赔付?|给)(了|的|钱|一半)*$/
function withoutPayers(note: string): string {
  const clauses = note.split(/[\s，,。；;]+/)
  return clauses.some((clause) => isPaidBy.test(clause))
    ? clauses.filter((clause) => !isPaidBy.test(clause)).join(' ')
    : note
}

const sumIn = (row: string[]) => row.find((cell) => isSum.test(cell)) ?? ''
