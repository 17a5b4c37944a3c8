import { type RawBuilder, sql } from 'kysely'
import { countPlanPeriods } from '../../../shared/planPeriods'
import { anyOf } from '../../core/anyOf'
import { bookOf, isApart, presentMonthOf } from '../../core/book'
import type { Change } from '../../core/database'
import { today } from '../../core/moments'
import type { Plan } from '../../core/schema'
import { changeRulesOver } from '../category/store'
import { termsOf } from '../plan/rules'
import { isFree, mostPlans, savedIn, savings } from '../plan/store'
import { mostWishes } from '../wish/store'
import { bringSavings } from './bringBills'
import { bringBudgets, moveBudgets, takeBudgetsBack } from './ownBudgets'

/** A way from other books into one. */
interface Move {
  from: RawBuilder<unknown>
  pairId: number
  /** Who brings it, and who is the other one there. Nobody where the same two are together again. */
  userId: number | null
  otherId: number | null
}

/**
 * What somebody has made alone or beside the mascot goes along into each next match: scheduled bills, wishes, plans with
 * what was saved in them, and the own budget. The new partner takes the place of the mascot.
 */
export async function bringOwnThings(
  change: Change,
  pairId: number,
  userId: number,
  otherId: number,
): Promise<void> {
  const withMascots = sql`(select pair.id from pair_member join pair on pair.id = pair_id
    where user_id = ${userId} and term_ends_at is not null and pair.id <> ${pairId})`
  const move = { userId, from: withMascots, pairId, otherId }
  await sql`update regular_rule set pair_id = ${pairId}, brought_by = ${userId}, owner_id = ${ownerIn(move)}
    where author_id = ${userId} and (pair_id is null or pair_id in ${withMascots})`.execute(change)
  await movePlans(change, move, sql`1`)
  const isPlanned = sql`id in (select wish_id from plan where pair_id = ${pairId} and brought_by = ${userId})`
  await moveWishes(change, move, sql`(not is_stock or ${isPlanned})`)
  await bringBudgets(change, userId)
}

/** Rows that count as one match more of a day, and how many matches one counts for at most. */
const [ofOneMatch, mostCounted] = [1500, 10]

/**
 * For how many matches a match of somebody counts: others wait while that person's savings and budgets change hands. Two
 * busy people have some thousands, and match once.
 */
export async function weightOfMatch(change: Change, userId: number): Promise<number> {
  const ofUser = sql`from pair_member as own join pair on pair.id = own.pair_id`
  const { rows } = await sql<{ count: number }>`select
    (select count(*) ${ofUser} join plan on plan.pair_id = pair.id join deposit on plan_id = plan.id
      where own.user_id = ${userId} and term_ends_at is not null)
    + (select count(*) ${ofUser} join month_budget on month_budget.pair_id = pair.id
      join category_budget on budget_id = month_budget.id
      where own.user_id = ${userId} and coalesce(owner_id, ${userId}) = ${userId} and year >= ${new Date().getFullYear()}) as count`.execute(
    change,
  )
  return Math.min(mostCounted, 1 + Math.floor((rows[0]?.count ?? 0) / ofOneMatch))
}

/**
 * What the same two have made in earlier matches is in their new book again. Scheduled bills have ended: whoever still
 * needs one begins it anew, and none is booked beside one that has taken its place.
 */
export async function bringCommonThings(
  change: Change,
  pairId: number,
  [one, other]: [number, number],
): Promise<void> {
  const earlier = sql`(select own.pair_id from pair_member as own join pair_member as other using (pair_id)
    where own.user_id = ${one} and other.user_id = ${other} and own.pair_id <> ${pairId})`
  const move = { from: earlier, pairId, userId: null, otherId: null }
  // Each match may leave some behind: no more come than two people can make in one.
  const isAmongNewest = (table: 'plan' | 'wish', which: RawBuilder<unknown>, most: number) =>
    sql`id in (select id from ${sql.table(table)} where pair_id in ${earlier} and ${which}
      order by id desc limit ${most})`
  await movePlans(change, move, isAmongNewest('plan', sql`1`, mostPlans))
  await joinPlans(change, pairId)
  const isPlanned = sql`id in (select wish_id from plan where pair_id = ${pairId})`
  const isMade = sql`(not is_stock or completed_at is not null)`
  await moveWishes(change, move, sql`(${isPlanned} or ${isAmongNewest('wish', isMade, mostWishes)})`)
  await sql`update regular_rule set pair_id = ${pairId} where pair_id in ${earlier}`.execute(change)
  const last = sql`(select max(pair_id) from ${earlier})`
  const present = presentMonthOf(await bookOf(change, one))
  await moveBudgets(change, { ...move, from: last }, present)
  await sql`update month_target set pair_id = ${pairId}
    where pair_id in ${last} and (year, month) >= (${present.year}, ${present.month})`.execute(change)
  await moveButler(change, pairId, earlier)
}

/** It has got hungry since. What it said stays in the chat of then. */
async function moveButler(change: Change, pairId: number, earlier: RawBuilder<unknown>): Promise<void> {
  const butler = await change
    .selectFrom('butler')
    .selectAll()
    .where(sql<boolean>`pair_id in ${earlier}`)
    .orderBy('pair_id', 'desc')
    .limit(1)
    .executeTakeFirst()
  if (!butler) return
  await change
    .insertInto('butler')
    .values({ ...butler, pair_id: pairId })
    .execute()
  await change
    .updateTable('butler_nickname')
    .set({ pair_id: pairId })
    .where('pair_id', '=', butler.pair_id)
    .execute()
  await change.deleteFrom('butler').where('pair_id', '=', butler.pair_id).execute()
}

/**
 * After a match each takes back what they have brought: into the book with the mascot, where it waits for the next match
 * if the mascot has gone too, and scheduled bills go on alone. What the partner has put into a plan stays with the plan,
 * and the own part goes on in another one. A wish that has come true in the match is a memory of both.
 */
export async function takeOwnThingsBack(
  change: Change,
  pairId: number,
  userId: number,
  otherId: number,
): Promise<void> {
  const isBrought = sql`brought_by = ${userId}`
  await sql`update regular_rule set pair_id = null where pair_id = ${pairId} and ${isBrought}`.execute(change)
  await changeRulesOver(change, userId)
  const home = await lastMascotOf(change, userId)
  if (!home) return
  const move = { userId, from: sql`(${pairId})`, pairId: home.pair_id, otherId: home.mascot_id }
  const pair = await change.selectFrom('pair').selectAll().where('id', '=', pairId).executeTakeFirstOrThrow()
  const start = pair.started_at
  // Also what the partner has saved on the other side, ahead or in a match of some days: it may be for hundreds of days.
  const isPartners = sql`(author_id = ${otherId} and (deposit.owner_id = ${otherId} or deposit.day > ${today()}
      or ${Number(isApart({ pair }))} and at >= ${start})
    or deposit.owner_id = ${otherId} and at > ${start})`
  await dividePlans(change, pairId, userId, isPartners)
  const hasPartnersMoney = sql`exists (select 1 from ${savings} as deposit
    where plan_id = plan.id and ${isPartners})`
  await movePlans(change, move, sql`${isBrought} and not ${hasPartnersMoney}`)
  await moveWishes(change, move, sql`${isBrought} and coalesce(completed_at <= ${start}, 1)`)
  // Whatever was planned and saved in a longer match is meant in its currency and months.
  const { currency_code, start_day } = pair
  if (!isApart({ pair }))
    await change
      .updateTable('pair')
      .set({ currency_code, start_day })
      .where('id', '=', home.pair_id)
      .execute()
  await takeBudgetsBack(change, userId, pair, home)
}

/** What a scheduled bill had booked for the other one is the own, where no mascot takes that place again. */
export const takeRulesOver = (change: Change, userId: number) =>
  sql`update regular_rule set owner_id = ${userId}
    where author_id = ${userId} and pair_id is null and owner_id is not null`.execute(change)

/** Gives the partner's part of each plan that the partner has put money into a plan of its own. */
async function dividePlans(
  change: Change,
  pairId: number,
  userId: number,
  isPartners: RawBuilder<unknown>,
): Promise<void> {
  const copied = sql`pair_id, initiator_id, name, cover, method, target, unit, start_day, end_day, is_confirmed,
    completed_at, item, brought_by`
  const { rows } = await sql<{ plan_id: number }>`select distinct plan_id from ${savings} as deposit
    join plan on plan.id = plan_id
    where plan.pair_id = ${pairId} and plan.brought_by = ${userId} and ${isPartners} order by plan_id`.execute(
    change,
  )
  if (rows.length === 0) return
  const divided = anyOf(rows.map(({ plan_id }) => plan_id))
  // All at once: there may be hundreds. Their parts get their ids in the same order.
  const parts = await sql<{ id: number }>`insert into plan (${copied})
    select ${copied} from plan where id in ${divided} order by id returning id`.execute(change)
  const ids = parts.rows.map(({ id }) => id).sort((one, other) => one - other)
  const pairs = rows.map(({ plan_id }, index) => ({ plan_id, part_id: ids[index] }))
  await sql`update deposit set plan_id = value ->> 'part_id' from json_each(${JSON.stringify(pairs)}),
      bill indexed by bill_of_saving
    where deposit.plan_id = value ->> 'plan_id' and bill.id = bill_id and flow_type = 'store' and ${isPartners}`.execute(
    change,
  )
  await goOnWithPlans(change, userId, divided)
}

/** Without the partner's savings a plan that was completed may lack own ones. */
async function goOnWithPlans(change: Change, userId: number, ids: RawBuilder<number>): Promise<void> {
  const completed = change.selectFrom('plan').selectAll().where('completed_at', 'is not', null)
  const plans = await completed.where('id', 'in', ids).execute()
  const saved = await savedIn(
    change,
    plans.map(({ id }) => id),
  )
  const own = new Map(saved.filter(({ owner_id }) => owner_id === userId).map((one) => [one.plan_id, one]))
  const isHalfDone = (plan: Plan) => {
    const { amount = 0, periods = 0 } = own.get(plan.id) ?? {}
    return isFree(plan) ? 2 * amount >= plan.target : periods === countPlanPeriods(termsOf(plan))
  }
  const open = anyOf(plans.filter((plan) => !isHalfDone(plan)).map(({ id }) => id))
  await change.updateTable('plan').set({ completed_at: null }).where('id', 'in', open).execute()
}

/**
 * What one had put into a plan of the other, and `dividePlans` has kept in their book, is in that plan again. But not what
 * was saved in the other's name: it would go home with the plan, also after a match of a moment.
 */
async function joinPlans(change: Change, pairId: number): Promise<void> {
  const terms = sql`initiator_id, name, method, target, unit, start_day, end_day`
  const alike = (broughtBy: RawBuilder<unknown>) => sql`(select *,
      row_number() over (partition by ${terms} order by id) as place, count(*) over (partition by ${terms}) as count
    from plan where pair_id = ${pairId} and brought_by is ${broughtBy})`
  // Of several that look alike each has one: somebody may have hundreds.
  const { rows } = await sql<{
    part_id: number
    plan_id: number
    user_id: number
  }>`select part.id as part_id, plan.id as plan_id, plan.brought_by as user_id
    from ${alike(sql`null`)} as part join ${alike(sql`not null`)} as plan using (${terms})
    where plan.place = min(part.place, plan.count)`.execute(change)
  const parts = sql`json_each(${JSON.stringify(rows)})`
  // They may have saved for the same period since.
  await sql`update or ignore deposit set plan_id = value ->> 'plan_id' from ${parts}, bill indexed by bill_of_saving
    where deposit.plan_id = value ->> 'part_id' and bill.id = bill_id and flow_type = 'store'
      and (deposit.owner_id <> value ->> 'user_id' or author_id = deposit.owner_id)`.execute(change)
  await sql`delete from plan where id in (select value ->> 'part_id' from ${parts})
    and not exists (select 1 from deposit where plan_id = plan.id)`.execute(change)
}

/** The book in which somebody was with the mascot last. */
export async function lastMascotOf(change: Change, userId: number) {
  const { rows } = await sql<{ pair_id: number; mascot_id: number; term_ends_at: string; start_day: number }>`
    select own.pair_id, other.user_id as mascot_id, term_ends_at, start_day from pair_member as own
    join pair on pair.id = own.pair_id join pair_member as other on other.pair_id = own.pair_id
    where own.user_id = ${userId} and other.user_id <> ${userId} and term_ends_at is not null
    order by own.pair_id desc limit 1`.execute(change)
  return rows[0]
}

/** Whoever isn't the person is the other one, in whatever book. */
const ownerIn = ({ userId, otherId }: Move) =>
  userId ? sql`iif(owner_id <> ${userId}, ${otherId}, owner_id)` : sql`owner_id`

async function movePlans(change: Change, move: Move, which: RawBuilder<unknown>): Promise<void> {
  const { from, pairId, userId, otherId } = move
  const { rows } = await sql<{ id: number }>`update plan set pair_id = ${pairId}, brought_by = ${userId}
    where pair_id in ${from} and ${which} returning id`.execute(change)
  const moved = sql`(select value from json_each(${JSON.stringify(rows.map(({ id }) => id))}))`
  if (userId)
    await sql`update deposit set owner_id = ${otherId} where plan_id in ${moved} and owner_id <> ${userId}`.execute(
      change,
    )
  await bringSavings(change, pairId)
}

/** A plan and its wish that come into different books part. */
async function moveWishes(change: Change, move: Move, which: RawBuilder<unknown>): Promise<void> {
  const { from, pairId, userId } = move
  const { rows } = await sql<{ id: number }>`update wish set pair_id = ${pairId}, brought_by = ${userId}
    where pair_id in ${from} and ${which} returning id`.execute(change)
  const moved = sql`(select value from json_each(${JSON.stringify(rows.map(({ id }) => id))}))`
  await sql`update plan set wish_id = null where wish_id in ${moved} and pair_id <> ${pairId}`.execute(change)
  // One that every book begins with came along with its plan: it is there twice now.
  await sql`delete from wish where pair_id = ${pairId} and is_stock and id not in ${moved}
    and title in (select title from wish where is_stock and id in ${moved})
    and id not in (select wish_id from plan where wish_id is not null)`.execute(change)
}
