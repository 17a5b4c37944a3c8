import type { IsTenth } from '../figures'
import { isSame, type Message, messageOf, narrow } from '../Message'
import { type Sum, sumsOf } from '../sums'
import type { Example } from './examples'

/** An example with the figure that each bill comes from. */
export interface Solved {
  example: Example
  message: Message
  /** For each figure its place among the meanings, and how the bill's amount comes from it. */
  meanings: number[]
  sums: (Sum | null)[]
  /** For each figure the bill that it makes, -1 for none. */
  bills: number[]
  /** The days that each figure's bills name, "" for today. */
  days: string[][]
}

/** None where the amounts can't be worked out from the figures: then the example can't teach. */
export function solve(example: Example, isTenth: IsTenth): Solved | null {
  const message = messageOf(example.text, isTenth)
  const { figures, text } = message
  const bills = figures.map(() => -1)
  const sums: (Sum | null)[] = figures.map(() => null)
  const ways = example.bills.flatMap((bill, index) => {
    const wanted = Math.abs(bill.amount) / 100
    return figures.flatMap((figure, place) => {
      const distance = distanceTo(text, narrow(bill.name ?? ''), figure) / 10
      const order = Math.abs(place / figures.length - index / example.bills.length) / 2
      const bare = figure.currency || figure.value % 1 ? 0 : 0.3
      return sumsOf(message, place)
        .filter(({ value }) => isSame(value, wanted))
        .map((sum) => ({ index, place, sum, cost: sum.cost + distance + order + bare }))
    })
  })
  const found = new Set<number>()
  for (const { index, place, sum } of ways.sort((one, other) => one.cost - other.cost)) {
    if (found.has(index) || bills[place] !== -1) continue
    found.add(index)
    bills[place] = index
    sums[place] = sum
  }
  const days = bills.map((bill) => (bill < 0 ? [] : [example.bills[bill]?.day ?? '']))
  for (const [index, bill] of example.bills.entries()) {
    if (found.has(index)) continue
    // One figure may have been paid on several days.
    const place = bills.findIndex((other) => {
      const first = example.bills[other]
      return first && first.amount === bill.amount && first.name === bill.name && first.day !== bill.day
    })
    if (place < 0) return null
    days[place]?.push(bill.day)
  }
  const meanings = bills.map((bill) => (bill < 0 ? 0 : (example.bills[bill]?.amount ?? 0) < 0 ? 1 : 2))
  return { example, message, meanings, sums, bills, days }
}

/** How many characters lie between a name and a figure, at the place where it is nearest. */
function distanceTo(text: string, name: string, { from, to }: { from: number; to: number }): number {
  let nearest = Number.POSITIVE_INFINITY
  for (let place = text.indexOf(name); name && place >= 0; place = text.indexOf(name, place + 1))
    nearest = Math.min(nearest, place >= to ? place - to : Math.max(0, from - place - name.length) * 0.8)
  return Number.isFinite(nearest) ? nearest : 0
}
