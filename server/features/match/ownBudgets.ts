import { type RawBuilder, sql } from 'kysely'
import { dayPattern } from '../../../shared/dates'
import { type BookMonth, bookMonthOfDay } from '../../../shared/months'
import { bookOf, isApart, presentMonthOf } from '../../core/book'
import type { Change } from '../../core/database'
import { today } from '../../core/moments'
import type { Pair } from '../../core/schema'
import { keepPresentBudget } from '../budget/store'
import { changeBudgetsOver } from '../category/store'

/** The own budgets come from the book with the mascot, or else from the last match. */
export async function bringBudgets(change: Change, userId: number): Promise<void> {
  const book = await bookOf(change, userId)
  const last = await change
    .selectFrom('pair_member')
    .innerJoin('pair', 'pair.id', 'pair_id')
    .selectAll('pair')
    .where('user_id', '=', userId)
    .where('ended_at', 'is not', null)
    .orderBy(({ eb }) => eb('term_ends_at', 'is', null))
    .orderBy('pair.id', 'desc')
    .limit(1)
    .executeTakeFirst()
  if (!book.pair || !last) return
  await keepPresentBudget(change, userId, { ...book, pair: last }, book)
  const move = { from: sql`(${last.id})`, pairId: book.pair.id, userId }
  // What is over in one of the two books stays where it is.
  const startDay = Math.min(last.start_day, book.pair.start_day)
  await moveBudgets(change, move, bookMonthOfDay(today(), startDay))
  // The categories that the two have had together come along into this book.
  const withOthers = sql`(select pair_id from pair_member where user_id = ${userId}
    except select pair_id from pair_member where user_id = ${book.partner?.id ?? 0})`
  await changeBudgetsOver(change, userId, { ...move, from: withOthers })
}

/**
 * Those of a match of some days belong to the months at home in which they were brought. Nobody reads them there before
 * `bringBudgets` has found their categories.
 */
export async function takeBudgetsBack(
  change: Change,
  userId: number,
  pair: Pair,
  home: { pair_id: number; start_day: number },
): Promise<void> {
  const move = { from: sql`(${pair.id})`, pairId: home.pair_id, userId }
  const firstDay = pair.started_at.slice(0, dayPattern.length)
  if (isApart({ pair })) await moveBudgets(change, move, bookMonthOfDay(firstDay, home.start_day))
  // One that has stayed at home was for other days than its month has now.
  else await moveBudgets(change, move, presentMonthOf({ pair }), 'replace')
}

/**
 * From that month on: what earlier ones cost stays with their bills. Where the book has one already, that has never left it.
 */
export async function moveBudgets(
  change: Change,
  { from, pairId, userId }: { from: RawBuilder<unknown>; pairId: number; userId: number | null },
  { year, month }: BookMonth,
  whereOneIs: 'ignore' | 'replace' = 'ignore',
): Promise<void> {
  await sql`update or ${sql.raw(whereOneIs)} month_budget set pair_id = ${pairId}
    where owner_id is ${userId} and pair_id in ${from} and (year, month) >= (${year}, ${month})`.execute(
    change,
  )
}
