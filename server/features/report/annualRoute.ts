import type { Api } from '../../core/Api'
import { type Book, billsOf, bookOf, daysOfYear, isWithin, monthNumber } from '../../core/book'
import type { Database } from '../../core/database'
import { monthQuery } from '../../core/dateQueries'
import { figuresOf, listedKinds } from '../bill/shownBill'

const months = Array.from({ length: 12 }, (_, index) => index + 1)
const query = monthQuery.pick({ year: true })

/** A year month by month, as the months of the book are counted. */
export function annualRoute(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flows/annual', { query }, async ({ caller, query }) => {
    const book = await bookOf(db, caller.id)
    const sums = book.pair ? await sumsOf(db, book, query.year) : []
    const yearOf = (isCounted: (owner: number | null) => boolean) => {
      const counted = sums.filter(({ owner_id }) => isCounted(owner_id))
      const list = months.map((month) => ({
        month,
        ...withRemain(counted.filter((sum) => sum.month === month)),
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

function sumsOf(db: Database, book: Book, year: number) {
  return billsOf(db, book)
    .where(isWithin(daysOfYear(book, year)))
    .where('flow_type', 'in', listedKinds)
    .select(['owner_id', 'flow_type', monthNumber(book).as('month')])
    .select(({ fn }) => fn.sum<number>('amount').as('amount'))
    .groupBy(['owner_id', 'flow_type', 'month'])
    .execute()
}
