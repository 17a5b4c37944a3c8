import type { BookMonth } from '../../../shared/months'
import type { Book } from '../../core/book'
import type { Database } from '../../core/database'

/** What the pair wants of a month; 0 where it has set nothing. */
export async function targetsOf(db: Database, { pair }: Book, { year, month }: BookMonth) {
  const target = await db
    .selectFrom('month_target')
    .selectAll()
    .where('pair_id', '=', pair?.id ?? 0)
    .where('year', '=', year)
    .where('month', '=', month)
    .executeTakeFirst()
  return {
    income_target: target?.income ?? 0,
    expense_target: target?.expense ?? 0,
    store_target: target?.store ?? 0,
  }
}
