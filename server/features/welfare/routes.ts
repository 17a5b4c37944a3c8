import type { Api } from '../../core/Api'
import type { RewardTable } from '../../core/schema'
import { runningPool } from './pool/routes'
import { balancesOf, latestRewards } from './store'
import { rewardTasksFor } from './taskRoutes'

/** What people have earned, and what they spent of it. */
export function rewardRoutes(api: Api): void {
  const { db, settingsFile } = api.services

  const recordsOf = async (userId: number, kind: RewardTable['kind']) =>
    (await latestRewards(db, userId, kind)).map(({ title, amount, at }) => ({ title, amount, date: at }))

  api.on('GET', '/api/reward/earning/history', {}, async ({ caller }) => {
    await runningPool(api)
    return {
      cash_records: await recordsOf(caller.id, 'cash'),
      coin_records: await recordsOf(caller.id, 'coins'),
    }
  })

  api.on('GET', '/api/point/records', {}, async ({ caller }) =>
    (await latestRewards(db, caller.id, 'points')).map(({ title, amount, at }) => ({
      datetime: at,
      point: amount,
      reason: title,
    })),
  )

  api.on('GET', '/api/reward/homepage', {}, async ({ caller }) => {
    await runningPool(api)
    const { cash, coins } = await balancesOf(db, caller.id)
    return { cash, coins, tasks: await rewardTasksFor(db, settingsFile.read(), caller.id) }
  })
}
