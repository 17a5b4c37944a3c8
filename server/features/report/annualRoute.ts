import { daysOfYear } from '../../../shared/periods'
import type { Api } from '../../core/Api'
import { bookOf } from '../../core/book'
import { monthQuery } from '../../core/dateQueries'
import { figuresOf } from '../bill/shownBill'
import { sumsOf } from './figures'

const months = Array.from({ length: 12 }, (_, index) => index + 1)
const query = monthQuery.pick({ year: true })

/** A year month by month, as the calendar has them. */
export function annualRoute(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flows/annual', { query }, async ({ caller, query }) => {
    const book = await bookOf(db, caller.id)
    const sums = await sumsOf(db, book, daysOfYear(query.year))
    const yearOf = (isCounted: (owner: number | null) => boolean) => {
      const counted = sums.filter(({ owner_id }) => isCounted(owner_id))
      const list = months.map((month) => ({
        month,
        ...withRemain(counted.filter((sum) => Number(sum.month.slice(5)) === month)),
      }))
      return { ...withRemain(counted), list }
    }
    return {
      all: yearOf(() => true),
      both: yearOf((owner) => owner === null),
      self: yearOf((owner) => owner === caller.id),
      other: yearOf((owner) => owner !== null && owner !== caller.id),
    }
  })
}

function withRemain(sums: { flow_type: string; amount: number }[]) {
  const figures = figuresOf(sums)
  return { ...figures, remain: figures.income - figures.expense }
}
