import { type Insertable, type Selectable, sql } from 'kysely'
import { addDays } from '../../../shared/dates'
import type { Change, Database } from '../../core/database'
import { now } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import type { RewardTable } from '../../core/schema'

type Reward = Selectable<RewardTable>

export const notEnough = { cash: '可提现余额不足', coins: '金币不足', points: '积分不足' }
/** SQLite takes only so many values at once. */
const perInsert = 500

/**
 * Books what people earn, or spend with a minus: the only way in which a balance changes. Refuses, and with it the whole
 * change, what somebody doesn't have. An amount of 0 leaves no record.
 */
export async function bookRewards(
  change: Change,
  rewards: (Omit<Insertable<RewardTable>, 'at'> & { at?: string })[],
): Promise<void> {
  const at = now()
  const rows = rewards.filter(({ amount }) => amount !== 0).map((reward) => ({ at, ...reward }))
  for (let start = 0; start < rows.length; start += perInsert)
    await change
      .insertInto('reward')
      .values(rows.slice(start, start + perInsert))
      .execute()
  for (const { amount, user_id, kind } of rows)
    if (amount < 0 && (await balancesOf(change, user_id))[kind] < 0) throw new Refusal(notEnough[kind])
}

/** What somebody has, and all cash that was ever earned. */
export async function balancesOf(db: Database, userId: number) {
  const { rows } = await sql<Record<Reward['kind'] | 'total_cash', number>>`
    select ${sumOf('cash')} as cash, ${sumOf('coins')} as coins, ${sumOf('points')} as points,
      coalesce(sum(amount) filter (where kind = 'cash' and amount > 0), 0) as total_cash
    from reward where user_id = ${userId}
  `.execute(db)
  return rows[0] ?? { cash: 0, coins: 0, points: 0, total_cash: 0 }
}

const sumOf = (kind: Reward['kind']) => sql`coalesce(sum(amount) filter (where kind = ${kind}), 0)`

const daysShown = 30

/** Of the last days, the newest first. */
export function latestRewards(db: Database, userId: number, kind: Reward['kind']): Promise<Reward[]> {
  const [day, time] = now().split(' ')
  return db
    .selectFrom('reward')
    .selectAll()
    .where('user_id', '=', userId)
    .where('kind', '=', kind)
    .where('at', '>=', `${addDays(day ?? '', -daysShown)} ${time}`)
    .orderBy('at', 'desc')
    .orderBy('id', 'desc')
    .execute()
}
