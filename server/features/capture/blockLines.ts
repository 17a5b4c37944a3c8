import { written } from './listLines'
import { withoutMembers } from './members'
import { anyDay, toldIn, withMonthDigits } from './moments'
import { addedUp, foreignCodes, foreignNames, moneyAtEnd } from './money'
import { isCity, namesNothing } from './names'
import { isAnyAccount, withOwnParts } from './ownBook'
import { dayAndMonth } from './paymentLines'
import { frame, isRefund, orderState, paidInAll, withoutNotes } from './payments'
import { hasLetters, ride } from './screenPayment'

/* What stands together in a list, in the form in which it is read. */

/** What such a list is called, or the ways to filter it. */
const ofOrders = /订单$|^全部.*待(付款|支付|[发收]货|使用|评价)/

/** The same for notes of one's own, orders, pages and lists. */
export function inOneForm(written: string[][]): string[][] {
  const blocks = withCutTrip(withCars(withoutNicknames(withoutMembers(written)))).map((block) =>
    withStations(block).map(withWay).map(addedUp),
  )
  const areOrders = blocks.slice(0, 2).some((block) => block.some((line) => ofOrders.test(line)))
  const whole = fromNotes(withCutMonth(withoutRefundTime(blocks)).map(besideNames))
    .map(withCurrency)
    .map((block) => withRefund(block, areOrders))
    .map(withWholeMoments)
  return areOrders ? whole : withOwnParts(whole)
}

/** "杭州东 09:10 → 衢州 10:02" */
const stations = /^(\p{Script=Han}{2,8})\s?(\d{1,2}:\d\d)\s?(?:→\s?)?(\p{Script=Han}{2,8})\s?\d{1,2}:\d\d$/u
const withWay = (line: string) => line.replace(stations, '$1→$3 $2')

const seat = /[一二商特务等动]等?座|[硬软动]卧|[硬软]座|无座/
const numberOfTrain = String.raw`[GDCZTKYS]?\d{1,4}次?[\s→>\-－—–]*`
const numberAlone = new RegExp(`^${numberOfTrain}$`)
const betweenStations = new RegExp(
  String.raw`^(\p{Script=Han}{2,8})\s(?:${numberOfTrain}\s?)?(\p{Script=Han}{2,8})$`,
  'u',
)
/** Of a ticket "深圳北 G6022 长沙南" tells from where to where; the number of the train may stand on a line of its own. */
function withStations(block: string[]): string[] {
  const isTicket =
    block.some((line) => seat.test(line)) &&
    block.some((line) => numberAlone.test(line) || /\s[GDCZTKYS]\d{1,4}/.test(line))
  const way = isTicket ? block.findIndex((line) => betweenStations.test(line)) : -1
  return way < 0 ? block : block.with(way, (block[way] ?? '').replace(betweenStations, '$1→$2'))
}

/** Of rides some apps tell only when and from where to where: who has gone somewhere comes from there, too. */
function withCars(blocks: string[][]): string[][] {
  const ends = blocks.map((block) => {
    const places = block
      .map((line) => moneyAtEnd(line)?.before ?? line)
      .filter((line) => /\p{Script=Han}{2}/u.test(line) && !toldIn(line, anyDay).time)
    const told = block.map((line) => toldIn(line, anyDay))
    const isTimed = told.some(({ time }) => time) && !told.some(({ rest }) => ride.test(rest))
    return isTimed && block.some(moneyAtEnd) ? places : []
  })
  const rides = ends.filter((places) => places.length > 0)
  const isPlace = (text: string) => !namesNothing(text) && !isAnyAccount.test(text)
  const areRides =
    rides.length > 1 &&
    rides.every((places) => places.length === 2 && places.every(isPlace)) &&
    rides.some(([from]) => rides.some(([, to]) => from === to))
  return areRides
    ? blocks.map((block, place) => (ends[place]?.length ? ['网约车', ...block] : block))
    : blocks
}

export const trip = /^\S{0,2}(火车|高铁|动车|汽车|客车|船|机)票/

/** Above other rides and tickets the edge may hide what the first one was: of it two places are left. */
function withCutTrip(blocks: string[][]): string[][] {
  const [first = [], ...others] = blocks.filter((block) => block.some(moneyAtEnd))
  const isTrip = (block: string[]) => block.some((line) => ride.test(line) || trip.test(line))
  const trips = others.filter(isTrip).length
  const places = first.flatMap((line) => {
    const name = moneyAtEnd(line)?.before ?? line
    return /\p{Script=Han}{2}/u.test(name) && !toldIn(name, anyDay).day ? [name.trim()] : []
  })
  const [from = '', to = ''] = places
  // "酒店 已确认" is none.
  const isPlace = (text: string) => !text.includes(' ') && (!namesNothing(text) || isCity(text))
  const isCut =
    places.length === 2 && places.every(isPlace) && !isTrip(first) && !first.join('').includes('→')
  if (!isCut || trips * 2 <= others.length) return blocks
  const rest = first.flatMap((line) => line.replace(from, '').replace(to, '').trim() || [])
  return blocks.map((block) => (block === first ? [`${from}→${to}`, ...rest] : block))
}

const amongPeople = /^(我(买到|卖出)|(已|我)?售出)的(宝贝|闲置|商品)?$/

/** Above each thing that people sell to each other stands who has it now, or had it before: only what became of it tells. */
function withoutNicknames(blocks: string[][]): string[][] {
  if (!blocks.slice(0, 2).some((block) => block.some((line) => amongPeople.test(line)))) return blocks
  return blocks.map((block) => {
    const [first = '', second = ''] = block
    const [, name = '', state = ''] = /^(.+) (\S+)$/.exec(first) ?? []
    const isState = state.replace(orderState, '') === '' || isRefund.test(state)
    const isNamedBelow = hasLetters.test(moneyAtEnd(second)?.before ?? second) && !paidInAll.test(second)
    return name && isState && isNamedBelow && !/店$/.test(name) ? [state, ...block.slice(1)] : block
  })
}

const fewestWritten = 3

/** Nothing but such lines: elsewhere they tell more of a payment. */
function fromNotes(blocks: string[][]): string[][] {
  const lines = blocks.flat().map(withoutNotes)
  // "2026-12-26 实付款 ¥68.90" stands below an order.
  const isOther = (line: string) =>
    paidInAll.test(line) || (moneyAtEnd(line) && !written.test(line) && !frame.test(line))
  const notes = lines.filter((line) => written.test(line))
  // Where all have a unit, that tells the amounts.
  const haveUnits = notes.every((line) => /\d元/.test(line))
  if (lines.some(isOther) || notes.length < fewestWritten || haveUnits) return blocks
  // "3号" below "十二月花的钱", or below when that was written.
  const head = lines
    .slice(
      0,
      lines.findIndex((line) => written.test(line)),
    )
    .map(withMonthDigits)
  const month = head.toReversed().flatMap((line) => /(?:20\d{2}年)?\d{1,2}月/.exec(line) ?? [])[0] ?? ''
  return blocks.flatMap((block) => {
    const first = block.findIndex((line) => written.test(withoutNotes(line)))
    const own = block.map((line) =>
      line.replace(written, (_, day, name, amount) => {
        const whole = day.replaceAll('.', '/').replace(/号$/, '日')
        return `${/^\d+日$/.test(whole) ? month : ''}${whole} ${name} ${amount}元`
      }),
    )
    // Above them stand a title, and when somebody has written it.
    const above = own
      .slice(0, Math.max(first, 0))
      .filter((line) => !toldIn(line, { today: '2024-12-31' }).time)
    return [above, own.slice(Math.max(first, 0))]
  })
}

const currencyAlone = new RegExp(`(?:^|\\s)(人民币元?|RMB|CNY|${foreignCodes}|${foreignNames})$`)

/** A bank may write it below the amount, where it stands beside what tells more. */
function withCurrency(block: string[]): string[] {
  const paid = block.findIndex(moneyAtEnd)
  const place = block.findIndex((line, index) => index > paid && currencyAlone.test(line))
  const [, currency = ''] = currencyAlone.exec(block[place] ?? '') ?? []
  if (paid < 0 || !currency || moneyAtEnd(block[paid] ?? '')?.money.mark) return block
  return block
    .with(place, (block[place] ?? '').replace(currencyAlone, ''))
    .with(paid, `${block[paid]} ${currency}`)
    .filter(Boolean)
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
    const [above, moment] = [name, below].map((line) => toldIn(line, anyDay))
    return !above?.day && hasLetters.test(name) && Boolean(moment?.day || moment?.time)
  }
  return block.flatMap((line, index) =>
    isNamed(index) ? [] : isNamed(index + 1) ? [`${line} ${block[index + 1]}`] : [line],
  )
}

/** In large letters the time stands below its day. */
const withWholeMoments = (block: string[]) =>
  block.flatMap((line, index) => {
    const isTime = (text = '') => /^\d{2}[:：]\d{2}([:：]\d{2})?$/.test(text)
    const isDay = (text = '') => /^20\d{2}\D\d{1,2}\D\d{1,2}日?$/.test(text)
    if (isTime(line) && isDay(block[index - 1])) return []
    return isDay(line) && isTime(block[index + 1]) ? [`${line} ${block[index + 1]}`] : [line]
  })

/** Of what goes on month after month, only the rest isn't paid any more. */
const subscribed = /会员|订阅|续费|连续|包[月季年]|套餐|流量|业务/
const ticketBack = /(已退订|退订成功)$/

/** What has become of an order; elsewhere it stands beside the money that has come back. */
const withRefund = (block: string[], areOrders: boolean) =>
  areOrders || block.some((line) => paidInAll.test(line))
    ? block
        .map((line) =>
          block.some((one) => subscribed.test(one)) ? line : line.replace(ticketBack, '已退票'),
        )
        .map((line) => withoutPromises(line.replace(/退([款货]|货退款)(已?完成|成功)/, '已退款')))
    : block

/** "7天无理由退货", "退货包运费" and "退改" beside an order tell that money could come back, not that any has. */
const promise =
  /^\P{L}*((\d+天|无理由|极速|闪电|先行|免费|上门)\S*退[款货换]|退[货换]\S*(运费|险|宝|售后)|退改$)/u
const withoutPromises = (line: string) =>
  line
    .split(' ')
    .filter((part) => !promise.test(part))
    .join(' ')

/** Of what belongs to an order, where the sum of all stands below. */
export const withoutPrices = (lines: string[]) =>
  lines.some((line) => paidInAll.test(line))
    ? lines.map((line) => (paidInAll.test(line) ? line : withoutPrice(line)))
    : lines

/** Nor is "计算器-837" one, where that is left. */
function withoutPrice(line: string): string {
  const found = moneyAtEnd(line)
  return found ? withoutPrice(found.before) : line
}

/** Where the gaps don't tell it, a row begins with its name: beside the amount, or above. */
export function rowsOf(lines: string[]): string[][] {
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

const weekdays = '日一二三四五六'

/** Of "15" and "12月" beside the last payment the edge may have cut off the month, and of "16" and "周三" the weekday. */
function withCutMonth(blocks: string[][]): string[][] {
  const [last = [], above] = [blocks.at(-1), blocks.findLast(([line = '']) => dayAndMonth.test(line))]
  const [, before, month = '', weekday = ''] = dayAndMonth.exec(above?.[0] ?? '') ?? []
  const [first = '', ...others] = last
  // Its gap may be lost, but "10元店" is a shop.
  const [, day] =
    /^(\d{1,2}) \p{L}/u.exec(first) ?? /^(\d{2})(?![天元年月日号点分度折块个人])\p{L}/u.exec(first) ?? []
  if (!day || above === last) return blocks
  const ago = Number(before) - Number(day)
  const known = weekdays.indexOf(weekday.at(-1) ?? '?')
  if (known >= 0 && ago >= 0) {
    const own = `${day} 周${weekdays.at((known - ago) % 7)} `
    return [...blocks.slice(0, -1), [own + first.slice(day.length).trim(), ...others]]
  }
  if (!month) return blocks
  const own = Number(day) <= Number(before) ? month : `${((Number.parseInt(month, 10) + 10) % 12) + 1}月`
  return [...blocks.slice(0, -1), [first.replace(' ', ` ${own} `), ...others]]
}
