import { formatDate } from '../../../../shared/dates'
import type { Api } from '../../../core/Api'
import type { CashPool } from '../../../core/schema'
import { balancesOf } from '../store'
import { rewardTasksFor } from '../taskRoutes'
import { rankingFor } from './ranking'
import { countTask, keepCashPool, lastPool } from './store'

export function cashPoolRoutes(api: Api): void {
  const { db, settingsFile } = api.services

  /** The welfare centre. */
  api.on('GET', '/api/reward/v2/homepage', {}, async ({ caller }) => {
    const pool = await runningPool(api)
    const { cash, total_cash, coins } = await balancesOf(db, caller.id)
    const cash_pool = pool && (await rankingFor(db, pool, settingsFile.read().cashPool, caller.id))
    const tasks = await rewardTasksFor(db, settingsFile.read(), caller.id)
    return { cash, total_cash, coins, tasks, ...(cash_pool && { cash_pool }) }
  })

  api.on('POST', '/api/reward/v2/task/:id{[0-9]+}', {}, async (call) => {
    await runningPool(api)
    const { cashPool } = settingsFile.read()
    await api.once(call, (change) => countTask(change, cashPool, Number(call.param('id')), call.caller.id))
  })

  /** Told once; the cash was booked when the period ended. */
  api.on('GET', '/api/reward/v2/cash/earning/:id{[0-9]+}', {}, async (call) => {
    await runningPool(api)
    const amount = await api.once<number>(call, async (change) => {
      const told = await change
        .updateTable('cash_pool_member')
        .set({ is_announced: 1 })
        .where('pool_id', '=', Number(call.param('id')))
        .where('user_id', '=', call.caller.id)
        .where('share', 'is not', null)
        .where('is_announced', '=', 0)
        .returning('share')
        .executeTakeFirst()
      return told?.share ?? 0
    })
    return { amount, earning_type: 'cash', tag: '', is_finished: true }
  })

  api.on('GET', '/api/reward/v2/cash/records', {}, async ({ caller }) => {
    await runningPool(api)
    const pools = await db
      .selectFrom('cash_pool')
      .leftJoin('cash_pool_member as self', (join) =>
        join.onRef('pool_id', '=', 'id').on('user_id', '=', caller.id),
      )
      .select(['id', 'starts_at', 'ends_at', 'total', 'people', 'most_cash', 'share'])
      .where('people', 'is not', null)
      .orderBy('id', 'desc')
      .execute()
    return {
      list: pools.map(({ id, starts_at, ends_at, total, people, most_cash, share }) => ({
        pool_id: id,
        start_date: formatDate(new Date(starts_at)),
        end_date: formatDate(new Date(ends_at)),
        total_cash: total,
        avg_cash: people ? Math.floor(total / people) : 0,
        most_cash,
        self_cash: share ?? 0,
      })),
    }
  })
}

/** The period that runs, if one does. Whatever the clock says is done before it answers. */
export async function runningPool(api: Api): Promise<CashPool | null> {
  const { db, settingsFile } = api.services
  const last = await lastPool(db)
  if (last && last.ends_at > Date.now()) return last
  return api.change((change) => keepCashPool(change, settingsFile.read().cashPool))
}
