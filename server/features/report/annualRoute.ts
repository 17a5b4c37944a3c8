import { daysOfYear } from '../../../shared/periods'
import type { Api } from '../../core/Api'
import { bookOf, sidesOf } from '../../core/book'
import { monthQuery } from '../../core/dateQueries'
import { figuresOf } from '../bill/shownBill'
import { type Sum, sumsOf } from './figures'

const months = Array.from({ length: 12 }, (_, index) => index + 1)
const query = monthQuery.pick({ year: true })

/** A year month by month, as the calendar has them. */
export function annualRoute(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flows/annual', { query }, async ({ caller, query }) => {
    const book = await bookOf(db, caller.id)
    const sums = await sumsOf(db, book, daysOfYear(query.year))
    const { self, ta, both } = sidesOf(sums, caller.id)
    return { all: yearOf(sums), both: yearOf(both), self: yearOf(self), other: yearOf(ta) }
  })
}

function yearOf(sums: Sum[]) {
  const list = months.map((month) => ({
    month,
    ...withRemain(sums.filter((sum) => Number(sum.month.slice(5)) === month)),
  }))
  return { ...withRemain(sums), list }
}

function withRemain(sums: Sum[]) {
  const figures = figuresOf(sums)
  return { ...figures, remain: figures.income - figures.expense }
}
