import { sql } from 'kysely'
import { formatDate } from '../../../../shared/dates'
import type { Change, Database } from '../../../core/database'
import { now as present } from '../../../core/moments'
import { Refusal } from '../../../core/Refusal'
import type { CashPool } from '../../../core/schema'
import type { CashPoolSettings } from '../../../core/settingsFile/cashPoolSettings'
import { noteVideo } from '../noteVideo'
import { bookRewards } from '../store'
import { sharesOf } from './rules'

const day = 86_400_000

/** The period that runs, or else the one that has ended last. */
export function lastPool(db: Database): Promise<CashPool | undefined> {
  return db.selectFrom('cash_pool').selectAll().orderBy('id', 'desc').limit(1).executeTakeFirst()
}

/**
 * Does what the clock says, also after days without a server: divides what has ended, and begins the next period. Gives
 * the one that runs.
 */
export async function keepCashPool(change: Change, settings: CashPoolSettings): Promise<CashPool | null> {
  const now = Date.now()
  const last = await lastPool(change)
  if (last && last.ends_at > now) return last
  if (last && last.people === null) await dividePool(change, last)
  const isTime = !last || last.ends_at + settings.pauseDays * day <= now
  return isTime ? beginPool(change, settings) : null
}

export async function beginPool(
  change: Change,
  { days, firstSum }: CashPoolSettings,
  starts_at = Date.now(),
): Promise<CashPool> {
  return change
    .insertInto('cash_pool')
    .values({ starts_at, ends_at: starts_at + days * day, total: firstSum })
    .returningAll()
    .executeTakeFirstOrThrow()
}

/** Everybody who took part gets a share, and with it the whole pool is given away. */
export async function dividePool(change: Change, { id, total }: CashPool, at = present()): Promise<void> {
  const members = await inPlaces(change, id).select('user_id').execute()
  const shares = sharesOf(total, members.length)
  const given = members.map(({ user_id }, ahead) => ({ user_id, amount: shares[ahead] ?? 0 }))
  // The plus has SQLite look each member up, instead of all members for each share.
  await sql`
    update cash_pool_member set share = given.value ->> 'amount'
    from json_each(${JSON.stringify(given)}) as given
    where +pool_id = ${id} and user_id = given.value ->> 'user_id'
  `.execute(change)
  await change
    .updateTable('cash_pool')
    .set({ people: members.length, most_cash: shares[0] ?? 0 })
    .where('id', '=', id)
    .execute()
  const record = { kind: 'cash' as const, title: `第${id}期瓜分现金`, at }
  await bookRewards(
    change,
    given.map((share) => ({ ...record, ...share })),
  )
}

/** Those who have done more tasks come first; of those with as many, whoever got there first. */
export function inPlaces(db: Database, poolId: number) {
  return db
    .selectFrom('cash_pool_member')
    .where('pool_id', '=', poolId)
    .orderBy('tasks', 'desc')
    .orderBy('last_task_at')
    .orderBy('user_id')
}

export function memberOf(db: Database, poolId: number, userId: number) {
  return db
    .selectFrom('cash_pool_member')
    .selectAll()
    .where('user_id', '=', userId)
    .where('pool_id', '=', poolId)
    .executeTakeFirst()
}

/** Counts a task that somebody has done in the period that runs. */
export async function countTask(
  change: Change,
  settings: CashPoolSettings,
  poolId: number,
  user_id: number,
): Promise<void> {
  const now = Date.now()
  const pool = await lastPool(change)
  if (pool?.id !== poolId || pool.ends_at <= now) throw new Refusal('本期瓜分活动已结束')
  const member = await memberOf(change, poolId, user_id)
  const isFirstToday = !member || formatDate(new Date(member.last_task_at)) !== formatDate(new Date(now))
  const tasks_today = isFirstToday ? 1 : member.tasks_today + 1
  if (tasks_today > settings.tasksPerDay) throw new Refusal('今天的任务已经完成啦，明天再来吧~')
  await noteVideo(change, settings, user_id)
  const tasks = (member?.tasks ?? 0) + 1
  const row = { pool_id: poolId, user_id, tasks, tasks_today, last_task_at: now }
  await change.replaceInto('cash_pool_member').values(row).execute()
  const total = pool.total + settings.perTask
  await change.updateTable('cash_pool').set({ total }).where('id', '=', poolId).execute()
}

/**
 * Before an account is closed: its tasks go with it, and what they have added. Somebody could sign up again and again, each
 * time for the tasks of a day.
 */
export async function leavePool(
  change: Change,
  { perTask }: CashPoolSettings,
  userId: number,
): Promise<void> {
  const pool = await lastPool(change)
  const member = pool?.people === null && (await memberOf(change, pool.id, userId))
  if (!pool || !member) return
  const total = Math.max(0, pool.total - member.tasks * perTask)
  await change.updateTable('cash_pool').set({ total }).where('id', '=', pool.id).execute()
  await change
    .deleteFrom('cash_pool_member')
    .where('pool_id', '=', pool.id)
    .where('user_id', '=', userId)
    .execute()
}
