import { moneyOf } from '../money'
import { names } from './heads'
import { mayBeHead } from './places'
import { plainHeads } from './plainHeads'

/* Columns of sums that are known by what stands in them, whatever they are called. */

export function centsAt(row: string[], place: number): number {
  const money = moneyOf(row[place] ?? '')
  return money ? money.cents * (money.sign || 1) : 0
}

/** They tell enough of the others. */
export const mostRows = 200

export const isLeft = /余额|结[余存]|剩余金额|balance/i

/** What is left in an account grows by one column and shrinks by another, whatever they are called. */
export function withPlainSides(rows: string[][]): string[][] {
  const start = rows.findIndex((row) => mayBeHead(row) && row.some((cell) => isLeft.test(cell)))
  const head = rows[start] ?? []
  const balance = head.findIndex((cell) => isLeft.test(cell))
  if (start < 0) return rows
  const heads = plainHeads(head)
  if ([names.income, names.expense].every((some) => heads.some((head) => some.includes(head)))) return rows
  const listed = rows.slice(start + 1, start + mostRows).filter((row) => moneyOf(row[balance] ?? ''))
  // The newest may stand above.
  for (const step of [-1, 1]) {
    const changes = listed.map((row, index) => {
      const other = listed[index + step]
      return other ? centsAt(row, balance) - centsAt(other, balance) : null
    })
    const placesOf = (sign: 1 | -1) =>
      head.flatMap((_, place) => {
        const told = changes.flatMap((change, index) => {
          const cents = centsAt(listed[index] ?? [], place)
          return change !== null && cents !== 0 ? [change === sign * cents] : []
        })
        const isPart = told.length > 0 && told.length < changes.length - 1
        return place !== balance && isPart && told.filter(Boolean).length >= told.length * 0.8 ? [place] : []
      })
    const [incomes, expenses] = [placesOf(1), placesOf(-1)]
    const [income, expense] = [incomes[0] ?? -1, expenses[0] ?? -1]
    if (incomes.length === 1 && expenses.length === 1)
      return rows.with(start, head.with(income, '收入').with(expense, '支出'))
  }
  return rows
}

/** Not "优惠后", which was paid. */
const isOff = /^(?!.*[后实]).*(优惠|打折|折扣|折让|券|红包|减|省|便宜|抵|补贴|促销)/

/** "运费" and "打包费" beside the price of what was sent, but no insurance of that, what a ticket or a room has cost besides, and the "利息" of a loan. */
const isOnTop =
  /^\S{0,2}([运邮]|快递|配送|派送|包装|打包|餐盒|服务|手续|税)费(?!险)|^\S{0,3}(利息|罚息|复利)$/
/** Whoever sells something pays for it out of the price. */
const isLeftOfSale = /到手|到账|结算|[收净赚剩得]/

/** Where something came off a price or on top of it, what that made was paid, whatever it is called. */
export function withPaidPrice(rows: string[][]): string[][] {
  const isBeside = (cell: string) => isOff.test(cell) || isOnTop.test(cell)
  const start = rows.findIndex((row) => mayBeHead(row) && row.some(isBeside))
  const head = rows[start] ?? []
  const listed = rows.slice(start + 1, start + mostRows).filter((row) => row.filter(Boolean).length > 2)
  const asides = head.flatMap((cell, place) => (isBeside(cell) ? [place] : []))
  const changeIn = (row: string[]) =>
    asides.reduce(
      (sum, place) => sum + Math.abs(centsAt(row, place)) * (isOff.test(head[place] ?? '') ? -1 : 1),
      0,
    )
  if (start < 0 || !listed.some(changeIn) || plainHeads(head).includes('实付金额')) return rows
  const isPaidFor = (price: number, paid: number) =>
    !isLeftOfSale.test(head[price] ?? '') &&
    listed.every(
      (row) => centsAt(row, paid) > 0 && centsAt(row, paid) === centsAt(row, price) + changeIn(row),
    )
  const others = head.flatMap((_, place) => (asides.includes(place) ? [] : [place]))
  const paid = others.find((place) => others.some((price) => isPaidFor(price, place))) ?? -1
  return paid < 0 ? rows : rows.with(start, head.with(paid, '实付金额'))
}

/**
 * Which of several sums was paid, where no head is known: neither how many pieces there were, nor the price before
 * something came off, nor what that was.
 */
export function paidAmong(head: string[], rows: string[][], places: number[]): number | undefined {
  if (places.length < 2) return places[0]
  if (!places.some((place) => /价|金额|钱|[付扣缴]|元|[¥￥]/.test(head[place] ?? ''))) return undefined
  const haveCents = places.filter((place) => rows.some((row) => /\.\d{2}(?!\d)/.test(row[place] ?? '')))
  const sumOf = (place: number) => rows.reduce((sum, row) => sum + centsAt(row, place), 0)
  const [most = -1, paid, off = -1, ...others] = (haveCents.length > 0 ? haveCents : places).toSorted(
    (one, other) => sumOf(other) - sumOf(one) || other - one,
  )
  if (paid === undefined) return most
  const isPrice = rows.every((row) => {
    const left = centsAt(row, most) - centsAt(row, paid)
    return off < 0 ? left >= 0 : left === centsAt(row, off)
  })
  return isPrice && others.length === 0 && sumOf(paid) > sumOf(most) / 2 ? paid : undefined
}
