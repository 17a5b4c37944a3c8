import { knowsThing } from '../../category/categoryByWords'
import { currencyOfHead, moneyOf } from '../money'
import { isPerson } from '../names'
import { creditAlone, isSum, paidByOthers } from '../payments'
import { Columns } from './columns'
import {
  earnedIn,
  filled,
  haveMore,
  haveWhole,
  isBack,
  isLeft,
  isNoThing,
  isOneEach,
  isPartOfSum,
  isWay,
} from './gridSums'
import { namesNothing } from './namingColumns'
import { thingsIn as thingsOfNote } from './notes'
import { hasDays, isCustomer, isTakings, ownDayOf } from './places'
import { isDay as isWrittenDay } from './plainColumns'
import { mostRows } from './plainSums'
import type { Table } from './tables'

/* Sheets by hand whose amounts stand in several columns: one for each day, for each thing, or for each of the two. */

/** A row for each amount: where it stands, its day, what it is for, how much, what became of it, and a note. */
type Amounts = [number: number, day: string, name: string, amount: string, state: string, note?: string][]

const isDay = /^(\d{1,2}[日号]?|(20\d{2}[年\-/.])?\d{1,2}[月\-/]\d{1,2}日?( 00:00:00)?)$/
/** Above its days. */
export const isMonth = /^(20\d{2}年)?\d{1,2}月份?$/
const hasNames =
  /^[课班]$|课程|项目|摘要|^订单$|^商品$|品名|^货品?$|东西|[小细]项|用途|内容|事项|名称|明细|产品|服务|路线|事由|什么|干[嘛啥]/
/** "小明付", but not what is still to be paid. */
const isPaying = /(付|出|花|给)(了|的|款|钱)?$/
const isPayer = new RegExp(`^[^应未待还预]{1,6}${isPaying.source}`)
/** Beside it stands what other families have paid, who aren't in the book. */
const isOurs = /^(我们|我家|咱)/
const isOneself = /^(我|自己|本人)$/
const isRelative = /^[大小二三]?(公|婆|爸|妈|父母|爷|奶|哥|姐|弟|妹|室友|舍友|同[事学]|朋友|闺蜜|邻居)/
/** "场地费", but neither "花费" nor "自费". */
const isFee = /^(\p{L}{0,3}[^经消花自免公\P{L}]费|挂号|检查)$/u
/** Beside "绿萝" it tells nothing more. */
const isBareSum = /^([收本]|成交价|价[格钱]|费用|金额|花[费销]|.{0,2}[进成售买卖]价?本?)$|多少/
/** What a part of something was paid for. */
const isPart = /^(材料|配件|人工|[料工])$|(?<!发)票钱?$|.(租|费|零件)$|^吃[喝住]$/
/** "我爸妈" and "他爸妈", "大人" and "小孩" */
const isForWhom = /^给?[我他她]?(爸妈|父母|公婆|[娘婆]家|大人|小孩|老人|孩子|[大二]宝)$/
/** "衣", "食", "住" and "行" */
const isNeed = /^[衣食住行吃穿喝用玩学医]的?$/
/** Above what was eaten then, or paid for. */
const thingOf = (head = '') =>
  head
    .replace(/^(收入|支出)(?=.)/, '')
    .replace(/^[早午中晚]$/, '$&饭')
    .replace('中饭', '午饭')
    .replace(isFlat, '$&房租')
    .replace(/(?<=..)(金额|花了)$/, '')
/** Also "其他是什么" */
const hasNotes = /^(支出)?(备注|说明|用途|notes?)$|^其[他它].*(什么|啥|说明|备注|内容|明细|项目?)$/i
const isPrice = /(钱|金额|花费|花了|价格|价钱|多少钱|费用)$/
/** "微信收入", "收钱" and "卖货" */
const hasCome =
  /^分红$|^股息$|^\S{1,5}收[入款]$|^(工程|服务)款$|^收(到|的)?钱$|^收(?![据件货条入]|.*价$)\p{Script=Han}{1,3}$|^(家里|父母|[爸妈]+)给的?$|^(进账|入账|营业|收租|卖(?!.*[什啥价])\p{Script=Han}{1,3})$/u
/** Beside what the goods have cost. */
const isSalePrice = /^([卖售]|出货)价$/
const isCostPrice = /^(成本|[进拿]货?价)$/
const isWage = /^\S{0,3}(工资|薪[水资]|退休金|养老金|补[贴助]|[饭餐车房话]补|津贴)$/
/** Whoever has them pays wages. */
const isOfBusiness = /材料|进货|食材|成本|货款|营业|人工/
const isEarned = (head: string) =>
  isTakings.test(head) ||
  hasCome.test(head) ||
  isSalePrice.test(head) ||
  (head.includes('收入') && !isLeft.test(head))
/** "301" or "2栋502室", above the rents of each month, but no year. */
const isFlat = /^(?!20\d\d$)([\dA-Z]{1,2}号?[楼栋幢座]?[-\s]?)?\d{3,4}(室|房)?$/i
/** Whoever drives a truck gets it, and pays for the road. */
const isFreight = /^运费(收入)?$/
const isOfRoad = /油费|加油|柴油|过路|过桥|高速/
const fewestDays = 3
const fewestThings = 2
/** Above the head are a title and some notes. */
const lastHead = 10

/** Nothing for a sheet with one column of amounts, or one for each kind. Of a known one only what was paid stands beside each thing. */
export function gridOf(name: string, rows: string[][], isKnown: boolean): Table | null {
  for (const [index, head] of rows.slice(0, lastHead).entries()) {
    const below = rows.slice(index + 1)
    const title = `${name} ${rows.slice(0, index).flat().join(' ')} ${head[0] ?? ''}`
    const amounts =
      amountsInWeeks(head, below) ??
      amountsInPairs(head, below) ??
      amountsInCells(head, below) ??
      (isKnown ? null : (amountsByDay(head, below, title) ?? amountsByThing(head, below)))
    const columns = amounts && Columns.of(['日期', '项目', '金额', '状态', '备注'])
    if (!columns) continue
    const numbers = amounts.map(([number]) => index + 2 + number)
    return {
      columns,
      title,
      sheetTitle: title,
      rows: amounts.map(([, ...row]) => row.map((cell) => cell ?? '')),
      numbers,
    }
  }
  return null
}

const daysOfWeek = 7
/** Below the days of a week what each of them has cost, as in a calendar. */
function amountsInWeeks(head: string[], rows: string[][]): Amounts | null {
  if (head.filter((cell) => /^(周|星期)?[一二三四五六日天]$/.test(cell)).length !== daysOfWeek) return null
  let [days, last]: [string[], number] = [[], 0]
  const amounts = rows.flatMap((row, number): Amounts => {
    const cells = row.filter(Boolean)
    if (cells.length > 0 && cells.every((cell, place) => Number.parseInt(cell, 10) === last + place + 1)) {
      days = row
      last += cells.length
      return []
    }
    return row.flatMap(
      (cell, place): Amounts =>
        cell && days[place] ? [[number, `${Number.parseInt(days[place], 10)}日`, '', cell, '']] : [],
    )
  })
  return amounts.length > 0 ? amounts : null
}

/** "早饭", "价格", "午饭" and "价格", or "上午" and "上午花费": each thing has its price beside it. */
function amountsInPairs(head: string[], rows: string[][]): Amounts | null {
  const days = head.flatMap((cell, place) => (hasDays.test(cell) ? [place] : []))
  const [day = -1] = days
  const prices = head.flatMap((cell, place) => (isPrice.test(cell) && place - 1 > day ? [place] : []))
  const ownName = (place: number) =>
    (head[place] ?? '').replace(head[place - 1] || ' ', '').replace(/^[早午中晚夜].{1,2}(?=钱$)/, '')
  const areAlike = new Set(prices.map(ownName)).size === 1
  const listed = rows.filter((row) => !isSum.test(row[day] ?? ''))
  const areNamed = prices.every((place) => !listed.some((row) => moneyOf(row[place - 1] ?? '')))
  if (days.length !== 1 || prices.length < 2 || !areAlike || !areNamed) return null
  const isGain = (place: number) => /^(收入|进账)/.test(head[place - 1] ?? '')
  const signOf = (place: number) => (isGain(place) ? '+' : prices.some(isGain) ? '-' : '')
  return rows.flatMap((row, number) =>
    filled(row, prices, row[day] ?? '').map((place): Amounts[number] => [
      number,
      row[day] ?? '',
      row[place - 1] || (head[place - 1] ?? ''),
      `${signOf(place)}${row[place]}`,
      '',
    ]),
  )
}

/** "买菜32，打车18" below "花销", or "包子4" below "早饭": each cell tells what was bought and how much it was. */
function amountsInCells(head: string[], rows: string[][]): Amounts | null {
  const day = head.findIndex((cell) => hasDays.test(cell))
  const first = day < 0 ? [] : rows.slice(0, mostRows).filter((row) => isWrittenDay(row[day] ?? ''))
  if (first.length < 2) return null
  const listed = rows.filter((row) => row[day] && !isSum.test(row[day]))
  const cellsAt = (place: number) =>
    listed.flatMap((row) => (/\d/.test(row[place] ?? '') ? row[place] : []) ?? [])
  const isTold = (place: number) => cellsAt(place).every((cell) => thingsOfNote(cell).length > 0)
  const isNoted = (place: number) => place !== day && cellsAt(place).length > 0 && isTold(place)
  const all = head.flatMap((_, place) => (isNoted(place) ? [place] : []))
  const named = all.filter((place) => !hasNotes.test(head[place] ?? ''))
  const places = named.length > 0 ? named : all
  const hasAmounts = head.some(
    (cell, place) => place !== day && !isNoThing.test(cell) && cellsAt(place).some((text) => moneyOf(text)),
  )
  const things = places.flatMap((place) => cellsAt(place).flatMap(thingsOfNote))
  const known = things.filter(({ name, hasUnit }) => hasUnit || knowsThing(name))
  if (hasAmounts || things.length < listed.length || known.length <= things.length / 2) return null
  return rows.flatMap((row, number) =>
    places.flatMap((place) =>
      thingsOfNote(row[place] ?? '').map(({ name, amount, note }): Amounts[number] => [
        number,
        row[day] ?? '',
        name,
        amount,
        '',
        note,
      ]),
    ),
  )
}

/** What things cost on each day. "3日" needs a month above. */
function amountsByDay(written: string[], rows: string[][], title: string): Amounts | null {
  // "周一14日"
  const head = written.map((cell) => cell.replace(/\s*[(（]?(周|星期)[一二三四五六日天][)）]?\s*/, ''))
  const days = head.flatMap((cell, place) => (place > 0 && isDay.test(cell) ? [place] : []))
  const numbers = days.map((place) => Number.parseInt(head[place] ?? '', 10))
  const needsMonth = days.some((place) => /^\d+\D?$/.test(head[place] ?? ''))
  const areInTurn = numbers.every((number, place) => place === 0 || number === Number(numbers[place - 1]) + 1)
  if (days.length < fewestDays || (needsMonth && !(areInTurn && /\d月/.test(title)))) return null
  return rows.flatMap((row, number) => {
    const name = row.slice(0, days[0]).findLast(Boolean) ?? ''
    return filled(row, days, name).map((place): Amounts[number] => {
      const day = (head[place] ?? '').replace(/^(\d+)号?$/, '$1日')
      return [number, isSum.test(name) ? '' : day, name, row[place] ?? '', '']
    })
  })
}

/** What has been paid for each thing, or by each of the two, on the days in the first column. */
function amountsByThing(head: string[], rows: string[][]): Amounts | null {
  const areDays = rows.filter(([first = '']) => isDay.test(first)).length >= fewestDays
  const day = head.findIndex(
    (cell, place) => hasDays.test(cell) || (place === 0 && areDays && (isMonth.test(cell) || cell === '号')),
  )
  if (day < 0) return null
  const holdsAmounts = (place: number) => {
    const cells = rows.map((row) => row[place]).filter(Boolean)
    return cells.length > 0 && cells.every((cell) => moneyOf(cell ?? ''))
  }
  const isThing = (place: number) =>
    [isPayer, isFee, isNeed, isFlat, /^[收购].{0,2}价$/].some((form) => form.test(head[place] ?? '')) ||
    creditAlone.test(head[place] ?? '') ||
    knowsThing(head[place] ?? '')
  // Beside them stands what was paid to earn them.
  const isTruck = head.some((cell) => isOfRoad.test(cell))
  const paysWages = head.some((cell) => [isOfBusiness, hasCome, isTakings].some((form) => form.test(cell)))
  const areCustomers = head.some((cell) => isCustomer.test(cell) || /成本$/.test(cell))
  const haveTenants = head.some((cell) => /^([房租]客|租户)(姓名)?$/.test(cell))
  const earned = earnedIn(head, rows, day)
  // "是否收到" stands beside what others pay.
  const received = head.findIndex(
    (cell, place) => /^(是否)?(已?收到?|到账)了?(吗|没有?)?$/.test(cell) && !holdsAmounts(place),
  )
  const isGain = (cell: string) =>
    received >= 0 ||
    earned.some((place) => cell === head[place]) ||
    isBack.test(cell) ||
    (areCustomers && /^([定订]金|首付款?|[中尾]款|货款)$/.test(cell)) ||
    (/^(小费|打赏|奖励|冲单奖)$/.test(cell) && head.some(isEarned)) ||
    (haveTenants && /租|押金|水|电|气|物业|网|金额|费用/.test(cell)) ||
    isTakings.test(cell) ||
    isFlat.test(cell) ||
    /^收([入到]|$)/.test(cell) ||
    hasCome.test(cell) ||
    (isSalePrice.test(cell) && head.some((other) => isCostPrice.test(other))) ||
    (!paysWages &&
      (isWage.test(cell) ||
        (/^(提成|奖金|小费|加班费)$/.test(cell) && head.some((one) => isWage.test(one))))) ||
    (isTruck && isFreight.test(cell)) ||
    (isWay.test(cell) && head.some((other) => /..收款$/.test(other)))
  const areTakings = head.some(isGain)
  const signOf = (place: number) => (isGain(head[place] ?? '') ? '+' : areTakings ? '-' : '')
  const amounts = head.flatMap((cell, place) => (place !== day && cell && holdsAmounts(place) ? [place] : []))
  const areMore = haveMore(head, rows, amounts)
  const isOther = (cell: string) =>
    (isNoThing.test(cell) && !(areMore && cell === '金额')) ||
    isSum.test(cell) ||
    ((isLeft.test(cell) || cell === '提现') && (earned.length > 0 || head.some(isEarned))) ||
    // All of it stands there too.
    (isWay.test(cell) && head.some((other) => isTakings.test(other)))
  const things = amounts.filter((place) => !isOther(head[place] ?? '') && !isPartOfSum(head, rows, place))
  const areWho = things.some((place) => isOneself.test(head[place] ?? ''))
  const isWho = (cell: string) =>
    isPayer.test(cell) ||
    (areWho && (isOneself.test(cell) || isPerson(cell) || (cell.length < 4 && isRelative.test(cell))))
  const arePayers = things.length > 1 && things.every((place) => isWho(head[place] ?? ''))
  const named = head.findIndex(
    (cell, place) => hasNames.test(cell) && !hasNotes.test(cell) && !holdsAmounts(place),
  )
  const isText = (cell: string, place: number) =>
    place !== day &&
    cell !== '' &&
    !isSum.test(cell) &&
    rows.some((row) => row[place]) &&
    !holdsAmounts(place) &&
    !isNoThing.test(cell)
  const areCosts = things.length > 1 && things.some((place) => signOf(place))
  const areOneEach = isOneEach(head, rows, day, things)
  const areKnown =
    areCosts ||
    (areMore && things.length > 1) ||
    things.filter(isThing).length >= fewestThings ||
    (!areOneEach &&
      things.filter((place) => isThing(place) || isPart.test(head[place] ?? '')).length >= fewestThings &&
      !haveWhole(rows, things))
  const areWays = things.length > 1 && things.every((place) => isWay.test(head[place] ?? ''))
  const areApart =
    !areKnown &&
    !areWays &&
    (areOneEach || (things.length > 1 && things.every((place) => isForWhom.test(head[place] ?? ''))))
  // "野生动物园" stands beside "门票" and "停车".
  const paidRows = rows.filter((row) => row[day] && !isSum.test(row[day]))
  const owner = head.findIndex(
    (cell, place) =>
      isText(cell, place) &&
      !hasNotes.test(cell) &&
      !namesNothing.test(cell) &&
      paidRows.every((row) => row[place] && !isDay.test(row[place])) &&
      new Set(paidRows.flatMap((row) => (/\p{L}{2}/u.exec(row[place] ?? '') ? row[place] : []))).size >
        paidRows.length * 0.8,
  )
  // Who has paid doesn't tell what for.
  const names =
    named < 0 && (arePayers || areApart || (areWays && !head.some((cell) => isSum.test(cell))))
      ? head.findIndex(isText)
      : named < 0 && things.length > 1
        ? owner
        : named
  const noted = head.findIndex(
    (cell, place) => hasNotes.test(cell) && place !== names && !things.includes(place),
  )
  if (!areKnown && !(names >= 0 && (areWays || (areWho && arePayers) || areApart))) return null
  const whole = amounts.find((place) => isSum.test(head[place] ?? '')) ?? -1
  const areShared = arePayers && head.some((cell) => isOurs.test(cell))
  const payers = arePayers ? things.flatMap((place) => head[place]?.replace(isPaying, '') || []) : []
  // "小明转了我一半" beside "小明付": what one of them sends the other stays with the two.
  const isBetween = (note: string) => payers.some((name) => /^[转给还]/.test(note.replace(name, '')))
  const isOthers = (cell: string) =>
    areShared
      ? !isOurs.test(cell)
      : arePayers && isRelative.test(cell) && head.some((one) => one.startsWith('我'))
  return rows.flatMap((row, number) => {
    const [date = '', name = ''] = [row[day], row[names]]
    // Below the list stand sums, and who owes whom how much.
    const sum = row.find((cell) => isSum.test(cell)) ?? ''
    const parts = filled(row, things, date || name || sum)
    // A "保养" that has cost "配件" and "工时费" is one, and "加油" beside it may have nothing but its sum.
    const isOne = date && name && parts.every((place) => isPart.test(head[place] ?? ''))
    const cells = isOne && row[whole] ? [whole] : parts
    // Beside what it was in yuan stands what it has cost abroad.
    const inYuan = cells.filter((place) => /^(人民币|CNY|RMB)/.test(currencyOfHead(head[place])))
    const paid = inYuan.length > 0 && cells.every((place) => currencyOfHead(head[place])) ? inYuan : cells
    // A note beside several amounts may be of any, but "其他" tells nothing without it.
    const isRest = (place: number) => /^其[他它]/.test(head[place] ?? '')
    // "支出说明" tells of no income.
    const isOwn = (place: number) => !isGain(head[place] ?? '') || !head[noted]?.startsWith('支出')
    const own = paid.filter(isOwn)
    const noteOf = (place: number) =>
      ((own.length === 1 && own.includes(place)) || isRest(place)) &&
      !isBetween(row[noted] ?? '') &&
      row[noted]
    const nameOf = (place: number) => {
      if (/^\D+$/.test(date)) return ''
      if (!date && sum) return sum
      const [thing, told] = [thingOf(head[place]), name || noteOf(place)]
      if (!told && /^(我们?)?([买花用付给]了?|收到)$/.test(thing)) return ''
      // "钢管" may stand beside what was paid to carry it.
      const isPay = [hasCome, isBareSum, /支出$|^[他她我]?[先代]?[垫花付交][付了的]?(金额)?$/].some((form) =>
        form.test(head[place] ?? ''),
      )
      return told &&
        (paid.length > 1 || (names === owner && named < 0)) &&
        areKnown &&
        !arePayers &&
        !areWays &&
        !isRest(place) &&
        !isPay
        ? `${told} ${thing}`
        : told || thing
    }
    const dayOf = (place: number) => row[ownDayOf(head, place)] || date
    return paid.map((place): Amounts[number] => [
      number,
      dayOf(place),
      nameOf(place),
      `${signOf(place)}${/^\d/.test(row[place] ?? '') ? currencyOfHead(head[place]) : ''}${row[place]}`,
      /\d/.test(date) && isOthers(head[place] ?? '') ? paidByOthers : (row[received] ?? ''),
      (name && noteOf(place)) || '',
    ])
  })
}
