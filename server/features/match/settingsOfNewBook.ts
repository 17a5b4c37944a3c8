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

/** Whether somebody has planned or saved anything: it comes along as mere figures. */
async function hasFigures(change: Change, userId: number): Promise<boolean> {
  const ofUser = sql`from pair_member as own join pair on pair.id = own.pair_id`
  const { rows } = await sql<{ found: number }>`select
    exists (select 1 ${ofUser} join plan on plan.pair_id = pair.id where own.user_id = ${userId})
    or exists (select 1 ${ofUser} join month_budget on month_budget.pair_id = pair.id and owner_id = own.user_id
      where own.user_id = ${userId}) as found`.execute(change)
  return rows[0]?.found === 1
}

/** What one has chosen holds for who has kept the usual. Where both have chosen differently, the usual does. */
function agreed<Value>(values: Value[], usual: Value): Value {
  const [one = usual, ...others] = new Set(values.filter((value) => value !== usual))
  return others.length > 0 ? usual : one
}

/**
 * Two people go on as they last did together, or else as they have done alone. Nobody's savings and budgets get another
 * currency because the other one has chosen it.
 */
export async function settingsOfNewBook(change: Change, people: number[]): Promise<Settings> {
  const common = await lastSettings(change, people)
  if (common) return common
  const own: Settings[] = []
  let isUsualFixed = false
  for (const userId of people) {
    const settings = (await lastSettings(change, [userId])) ?? unchosen
    own.push(settings)
    isUsualFixed ||= settings.currency_code === unchosen.currency_code && (await hasFigures(change, userId))
  }
  const currencies = own.map(({ currency_code }) => currency_code)
  return {
    currency_code: isUsualFixed ? unchosen.currency_code : agreed(currencies, unchosen.currency_code),
    start_day: agreed(
      own.map(({ start_day }) => start_day),
      unchosen.start_day,
    ),
  }
}
