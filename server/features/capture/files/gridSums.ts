import { moneyOf } from '../money'
import { isSum } from '../payments'
import { likeNames } from './heads'
import { centsAt, mostRows } from './plainSums'

/* Several columns of sums stand beside each other: what each of them is to the others. */

/** As "现金" and "微信", above what was paid in each way, or "定金" above what was paid first. */
export const isWay =
  /^([定订]金|首付款?|[中尾补]款|现金|微信|支付宝|花呗|云闪付|刷卡|扫码|(银行|信用|储蓄)卡)(支付|付款)?$/
/** Beside what things have cost. */
export const isNoThing =
  /^已付|^欠|^\S{1,2}存(了|入)?$|^点?工$|^原[价来]|^买的?时候?|^当[时初年]|^[一每][天日晚次节]$|^(打算|计划|准备|想)[花卖]|^[油电水气]价|^[一每]\S多少|[未待]付|税额|应(承担|[付收缴交摊分出])|课[时次]|(?<![挂型卖])号码?$|^房间$|门牌|年月|每人|^\S?金额|(退款|优惠|折扣)金额|^应?退票|[(（][升度]|里程|量|公里|读数|余|预算|平均|人均|序号|几(?!块)|斤|重量|(?<!钱)数$|成绩|分$|龄$|身高|体[重温]|[天次件人单份]数|工[天时](?!费)|时长|多久|小时|数量|单价|[时日]薪/
/** Of what was earned, when its costs are paid. */
export const isLeft = /^([当今每本]?[日天月年])?([净纯](收入?|赚|利|剩|得|$)|毛?利润?$|到手|赚|剩|实得|结余$)/
export const isBack = /^([押定]金)?退([回还了]|[押定]金)|^返还/
const isAside = /^(押金|其[他它](费用|开[支销]|花[费销]|支出)?)$/

/** "押金" is no part of a price, nor is "其他费用" where that is less. */
export function haveMore(head: string[], rows: string[][], places: number[]): boolean {
  const isPrice = (place: number) => {
    const cell = head[place] ?? ''
    return !isAside.test(cell) && !isBack.test(cell) && (cell === '金额' || !isNoThing.test(cell))
  }
  const prices = places.filter(isPrice)
  const isApart = head.every((cell) => !/^[总共合]/.test(cell))
  return places.some(
    (aside) =>
      prices.length > 0 &&
      isAside.test(head[aside] ?? '') &&
      rows.some(
        (row) =>
          centsAt(row, aside) > 0 &&
          ((isApart && head[aside] === '押金') ||
            prices.every((place) => centsAt(row, place) < centsAt(row, aside))),
      ),
  )
}

const isInstalment = /^([定订]金|首付款?|[中尾补]款)/
/** "定金" beside the whole sum that it belongs to. */
export const isPartOfSum = (head: string[], rows: string[][], place: number): boolean =>
  isInstalment.test(head[place] ?? '') &&
  head.some(
    (cell, whole) =>
      !isWay.test(cell) &&
      !/预算|计划/.test(cell) &&
      rows.every((row) => !row[place] || centsAt(row, whole) >= Math.max(centsAt(row, place), 1)),
  )

const mostTold = 6

/** All that can be chosen of them. */
const choicesOf = (places: number[]) =>
  places.reduce<number[][]>((all, place) => all.concat(all.map((some) => [...some, place])), [[]])

/** "落袋" or "实收" behind them is what has come less what was paid of it, whatever it is called. */
export function leftOf(rows: string[][], places: number[], areGains: boolean[]): number | undefined {
  if (places.length > mostTold) return undefined
  const isLeft = (left: number, come: number) => {
    const listed = rows.slice(0, mostRows).filter((row) => centsAt(row, left) !== 0)
    const others = places.filter((place) => place < left && place !== come)
    return (
      listed.length > 1 &&
      choicesOf(others).some(
        (paid) =>
          paid.length > 0 &&
          listed.some((row) => paid.some((place) => centsAt(row, place) > 0)) &&
          listed.every(
            (row) =>
              centsAt(row, left) ===
              paid.reduce((sum, place) => sum - centsAt(row, place), centsAt(row, come)),
          ),
      )
    )
  }
  return places.find(
    (left) => !areGains[left] && places.some((come) => come < left && areGains[come] && isLeft(left, come)),
  )
}

/** "净得" is what has come less what it has cost: it tells of all columns beside it which have come. */
export function earnedIn(head: string[], rows: string[][], day: number): number[] {
  const isOther = (cell: string) => [isLeft, isNoThing, isSum].some((form) => form.test(cell))
  const all = head.flatMap((cell, place) =>
    place !== day && cell && !isOther(cell) && rows.some((row) => centsAt(row, place) !== 0) ? [place] : [],
  )
  const left = head.findIndex((cell) => isLeft.test(cell))
  const listed = rows.filter((row) => centsAt(row, left) !== 0)
  if (listed.length < 2) return []
  // Each of them has come, or gone. How all of it was paid may stand beside "营业额", or be all that has come.
  const comeOf = (places: number[]) => {
    const leftOf = (row: string[], come: number[]) =>
      places.reduce((sum, place) => sum + centsAt(row, place) * (come.includes(place) ? 1 : -1), 0)
    const isTold = (come: number[]) =>
      come.length < places.length && listed.every((row) => leftOf(row, come) === centsAt(row, left))
    return places.length > mostTold ? undefined : choicesOf(places).find(isTold)
  }
  return comeOf(all.filter((place) => !isWay.test(head[place] ?? ''))) ?? comeOf(all) ?? []
}

/** One of them is what all others make. */
export function haveWhole(rows: string[][], places: number[]): boolean {
  const sumOf = (row: string[]) => places.reduce((sum, place) => sum + centsAt(row, place), 0)
  return places.some((place) => rows.every((row) => 2 * centsAt(row, place) === sumOf(row)))
}

/** Above them stands who has paid, or where: mostly one of them has. "优惠" beside "数额" tells nobody. */
export function isOneEach(head: string[], rows: string[][], day: number, places: number[]): boolean {
  const paid = rows.filter((row) => row[day] && !isSum.test(row[day])).map((row) => filled(row, places, ''))
  return (
    places.length > 1 &&
    !places.some((place) => likeNames.amount?.test(head[place] ?? '')) &&
    places.every((place) => rows.some((row) => filled(row, [place], '').length > 0)) &&
    paid.filter(({ length }) => length > 1).length < paid.length / 2
  )
}

/** Which of these cells have something in them; of a row of sums only the first one. */
export function filled(row: string[], places: number[], name: string): number[] {
  const found = places.filter((place) => row[place] && moneyOf(row[place])?.cents !== 0)
  return isSum.test(name) ? found.slice(0, 1) : found
}
