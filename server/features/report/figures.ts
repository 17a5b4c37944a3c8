import { sql } from 'kysely'
import { addDays } from '../../../shared/dates'
import {
  averagePerDay,
  averagePerMonth,
  budgetMonthOf,
  movePeriodStart,
  type Period,
} from '../../../shared/periods'
import { CalenderType } from '../../../shared/records/billChoices'
import { statisticKeys } from '../../../shared/records/report'
import { spentOfBudgets } from '../../../shared/spentOfBudgets'
import { type Book, billsOf, daysOfMonth, isWithin, listedKinds, sidesOf, startDayOf } from '../../core/book'
import type { Database } from '../../core/database'
import { budgetTotals } from '../budget/targets'

export interface Sum {
  owner_id: number | null
  flow_type: string
  month: string
  amount: number
}

/** By owner, kind and calendar month. Somebody without a partner has bills, but no report. */
export async function sumsOf(db: Database, book: Book, period: Period): Promise<Sum[]> {
  if (!book.pair) return []
  return billsOf(db, book)
    .where(isWithin(period))
    .where('flow_type', 'in', listedKinds)
    .select(['owner_id', 'flow_type', sql<string>`substr(day, 1, 7)`.as('month')])
    .select(({ fn }) => fn.sum<number>('amount').as('amount'))
    .groupBy(['owner_id', 'flow_type', 'month'])
    .execute()
}

const totalOf = (sums: Sum[]) => sums.reduce((total, { amount }) => total + amount, 0)
const monthlyAverageOf = (sums: Sum[]) =>
  averagePerMonth(new Set(sums.map(({ month }) => month)).size, totalOf(sums))

/** In percent, with one decimal. */
function changeOf(now: number, before: number): number {
  if (before === 0) return now === 0 ? 0 : 100
  return Math.round(((now - before) / before) * 1000) / 10
}

/** What a period came to for each scope, beside the one before it, and what is left of the month's budgets. */
export async function trendsOf(db: Database, book: Book, kind: CalenderType, period: Period, today: string) {
  const isYear = kind === CalenderType.year
  const before = { from: movePeriodStart(period.from, kind, -1), until: period.from }
  const [yesterday, tomorrow] = [addDays(today, -1), addDays(today, 1)]
  const month = budgetMonthOf(period.from, kind, startDayOf(book), today)
  const sums = {
    now: await sumsOf(db, book, period),
    before: await sumsOf(db, book, before),
    today: await sumsOf(db, book, { from: today, until: tomorrow }),
    yesterday: await sumsOf(db, book, { from: yesterday, until: today }),
    month: await sumsOf(db, book, daysOfMonth(book, month)),
  }

  const scopeOf = (budget: number, spent: number, side?: 'self' | 'ta' | 'both') => {
    const figures: Record<string, number> = {}
    const put = (key: string, now: number, earlier: number) => {
      figures[key] = Math.round(now)
      figures[`${key}_change`] = changeOf(now, earlier)
    }
    const of = (list: Sum[], kind: string) =>
      (side ? sidesOf(list, book.userId)[side] : list).filter(({ flow_type }) => flow_type === kind)
    for (const value of ['expense', 'income', 'store'] as const) {
      const keys = statisticKeys(kind, { value })
      const [now, earlier] = [of(sums.now, value), of(sums.before, value)]
      put(keys.total, totalOf(now), totalOf(earlier))
      put(
        keys.dailyAverage,
        averagePerDay(period, totalOf(now), today),
        averagePerDay(before, totalOf(earlier), today),
      )
      if (isYear) put(keys.monthlyAverage, monthlyAverageOf(now), monthlyAverageOf(earlier))
      put(keys.today, totalOf(of(sums.today, value)), totalOf(of(sums.yesterday, value)))
    }
    return {
      ...figures,
      total_daily_expense: figures.today_expense,
      total_daily_change: figures.today_expense_change,
      ...(!isYear && budget > 0 && { remaining_target: budget - spent }),
    }
  }
  const budgets = await budgetTotals(db, book, month)
  const { self, ta, both } = budgets
  const expenses = sums.month.filter(({ flow_type }) => flow_type === 'expense')
  const sides = sidesOf(expenses, book.userId)
  const spent = { self: totalOf(sides.self), ta: totalOf(sides.ta), all: totalOf(expenses) }
  const all = scopeOf(self + ta + both, spentOfBudgets(budgets, spent))
  return {
    all,
    both: scopeOf(both, totalOf(sides.both), 'both'),
    self: scopeOf(self, spent.self, 'self'),
    ta: scopeOf(ta, spent.ta, 'ta'),
    ...('remaining_target' in all && { remaining_target: all.remaining_target }),
  }
}
