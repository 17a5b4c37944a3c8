import type { Change } from '../core/database'
import { momentText, now } from '../core/moments'
import type { User } from '../core/schema'
import type { CashPoolSettings } from '../core/settingsFile/cashPoolSettings'
import { beginPool, dividePool, lastPool } from '../features/welfare/pool/store'
import { bookRewards } from '../features/welfare/store'

/** Nobody signs in as these. The tasks of each in the last three periods, the running one last. */
const others: [nickname: string, ...tasks: number[]][] = [
  ['林小满', 31, 28, 9],
  ['阿柴不加班', 24, 30, 8],
  ['桃子汽水', 19, 12, 8],
  ['周末去爬山的大橘', 17, 0, 6],
  ['K', 12, 15, 5],
  ['豆豆妈', 11, 9, 4],
  ['省钱小能手', 9, 14, 4],
  ['老王', 8, 8, 4],
  ['南风知我意', 6, 0, 2],
  ['芝士就是力量', 4, 5, 2],
  ['小鱼干', 2, 3, 1],
  ['一颗很长很长很长的昵称', 1, 1, 1],
]
const partners = [
  [10, 11, 4],
  [5, 7, 0],
]
const day = 86_400_000

/** Two periods that are over, of which both partners have heard, and one that runs since yesterday. */
export async function addSampleCashPool(
  change: Change,
  people: User[],
  settings: CashPoolSettings,
): Promise<void> {
  await endRunningPool(change)
  const users = await change
    .insertInto('user')
    .values(others.map(([nickname]) => ({ nickname, registered_at: now() })))
    .returning('id')
    .execute()
  const tasks = [...partners, ...others.map(([, ...tasks]) => tasks)]
  const participants = [...people, ...users].map(({ id }, index) => ({ id, tasks: tasks[index] ?? [] }))
  for (const period of [0, 1, 2]) {
    const isOver = period < 2
    const startedAt = Date.now() - day - (2 - period) * (settings.days + settings.pauseDays) * day
    const pool = await beginPool(change, settings, startedAt)
    const members = participants
      .map(({ id, tasks }) => ({ pool_id: pool.id, user_id: id, tasks: tasks[period] ?? 0 }))
      .filter(({ tasks }) => tasks > 0)
      // Whoever is named later got there earlier.
      .map((member, index) => ({
        ...member,
        last_task_at: startedAt + day / 2 - index * 60_000,
        is_announced: Number(isOver),
      }))
    await change.insertInto('cash_pool_member').values(members).execute()
    pool.total += members.reduce((sum, { tasks }) => sum + tasks, 0) * settings.perTask
    await change.updateTable('cash_pool').set({ total: pool.total }).where('id', '=', pool.id).execute()
    if (isOver) await dividePool(change, pool, momentText(pool.ends_at))
  }
  const withdrawal = { kind: 'cash' as const, amount: -500, title: '提现到支付宝' }
  await bookRewards(
    change,
    users.slice(0, 6).map(({ id }) => ({ ...withdrawal, user_id: id })),
  )
}

/** One in which nobody has done anything never was. */
async function endRunningPool(change: Change): Promise<void> {
  const running = await lastPool(change)
  if (!running || running.people !== null) return
  const members = change.selectFrom('cash_pool_member').select('user_id').where('pool_id', '=', running.id)
  const pool = change.updateTable('cash_pool').where('id', '=', running.id)
  if (await members.executeTakeFirst()) {
    await pool.set({ ends_at: Date.now() }).execute()
    await dividePool(change, running)
  } else {
    await change.deleteFrom('cash_pool').where('id', '=', running.id).execute()
  }
}
