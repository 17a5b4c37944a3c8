import { addDays, formatDate } from '../../../shared/dates'
import { bookMonthBefore, bookMonthOfDay } from '../../../shared/months'
import { mondayOf, type Period } from '../../../shared/periods'
import { type Book, billsOf, daysOfMonth, isWithin, listedKinds, startDayOf } from '../../core/book'
import type { Database } from '../../core/database'

export interface AskedPeriod {
  kind: 'week' | 'month'
  /** The one before that of today. */
  isLast: boolean
}

export function periodOfSummary(book: Book, { kind, isLast }: AskedPeriod, today: string): Period {
  if (kind === 'week') {
    const from = addDays(mondayOf(today), isLast ? -7 : 0)
    return { from, until: addDays(from, 7) }
  }
  const month = bookMonthOfDay(today, startDayOf(book))
  return daysOfMonth(book, isLast ? bookMonthBefore(month) : month)
}

const namesOf = {
  week: { now: '本周', last: '上周' },
  month: { now: '本月', last: '上月' },
}

/** What a card of the kind "summary" shows: all bills of the two together, then those of each. */
export async function summaryOf(
  db: Database,
  book: Book,
  asked: AskedPeriod,
  today = formatDate(new Date()),
) {
  const period = periodOfSummary(book, asked, today)
  const name = namesOf[asked.kind][asked.isLast ? 'last' : 'now']
  const sums = await billsOf(db, book)
    .where(isWithin(period))
    .where('flow_type', 'in', listedKinds)
    .select(['owner_id', 'flow_type'])
    .select(({ fn }) => [fn.countAll<number>().as('count'), fn.sum<number>('amount').as('amount')])
    .groupBy(['owner_id', 'flow_type'])
    .execute()
  const figuresOf = (ofPerson: typeof sums) => {
    const kinds = listedKinds.map((kind) => {
      const ofKind = ofPerson.filter(({ flow_type }) => flow_type === kind)
      const total = (key: 'count' | 'amount') => ofKind.reduce((sum, row) => sum + row[key], 0)
      return [kind, { flow_count: total('count'), total_amount: total('amount') }] as const
    })
    const { income, expense } = Object.fromEntries(kinds)
    return {
      ...Object.fromEntries(kinds),
      remain: (income?.total_amount ?? 0) - (expense?.total_amount ?? 0),
    }
  }
  const people = [book.userId, book.partner?.id].filter((id) => id !== undefined)
  return {
    title: `${name}记账小结`,
    tip: `查看${name}报表 >`,
    route: '',
    start_time: period.from,
    period: asked.kind,
    items: [
      figuresOf(sums),
      ...people.map((user_id) => ({
        user_id,
        ...figuresOf(sums.filter(({ owner_id }) => owner_id === user_id)),
      })),
    ],
  }
}
