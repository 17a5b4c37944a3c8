import { sql } from 'kysely'
import type { Change } from '../../core/database'
import type { Pair } from '../../core/schema'
import { currencyOf } from './currencies'

type Settings = Pick<Pair, 'currency_code' | 'start_day'>

const unchosen: Settings = { currency_code: currencyOf(undefined).code, start_day: 1 }

/** Of the last book in which all of these people were: after a match of a second the one with the mascot. */
async function lastSettings(change: Change, people: number[]): Promise<Settings | undefined> {
  const books = people.map((id) => sql`select pair_id from pair_member where user_id = ${id}`)
  const { rows } = await sql<Settings>`select currency_code, start_day
    from pair_member join pair on pair.id = pair_id where pair_id in (${sql.join(books, sql` intersect `)})
    order by ended_at desc, term_ends_at desc, pair_id desc limit 1`.execute(change)
  return rows[0]
}

/**
 * Savings and budgets come along as mere figures. So their currency goes on, and the day on which their months begin: as the
 * two last had them together, or else where both have had the same.
 */
export async function settingsOfNewBook(change: Change, people: number[]): Promise<Settings> {
  const common = await lastSettings(change, people)
  if (common) return common
  const own: Settings[] = []
  for (const userId of people) own.push((await lastSettings(change, [userId])) ?? unchosen)
  const [one = unchosen, other = one] = own
  return {
    currency_code: (one.currency_code === other.currency_code ? one : unchosen).currency_code,
    start_day: (one.start_day === other.start_day ? one : unchosen).start_day,
  }
}
