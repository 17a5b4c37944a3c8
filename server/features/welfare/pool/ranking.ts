import { sql } from 'kysely'
import { maskNickname } from '../../../../shared/records/user'
import { NextType } from '../../../../shared/records/welfare'
import type { Database } from '../../../core/database'
import type { CashPool } from '../../../core/schema'
import type { CashPoolSettings } from '../../../core/settingsFile/cashPoolSettings'
import { sharesOf } from './rules'
import { inPlaces, memberOf } from './store'

/** The app speaks of three tasks more. */
const nextTasks = 3
const mostCases = 10

/** How a period stands, from the side of one user. */
export async function rankingFor(
  db: Database,
  { id, total, ends_at }: CashPool,
  { perTask }: CashPoolSettings,
  userId: number,
) {
  const groups = await db
    .selectFrom('cash_pool_member')
    .select(['tasks', ({ fn }) => fn.countAll<number>().as('people')])
    .where('pool_id', '=', id)
    .groupBy('tasks')
    .execute()
  const peopleWith = (fewest: number) =>
    groups.reduce((sum, { tasks, people }) => (tasks >= fewest ? sum + people : sum), 0)
  const people = peopleWith(1)
  const { tasks, place } = await placeOf(db, id, userId, peopleWith)

  const shares = sharesOf(total, people)
  const shareOf = (place: number) => shares[place - 1] ?? 0
  const own = shareOf(place)
  const sharesThen = sharesOf(total + nextTasks * perTask, place ? people : people + 1)
  const byTasks = (sharesThen[peopleWith(tasks + nextTasks)] ?? 0) - own
  const byRank = place > 1 ? shareOf(place - 1) - own : 0

  // The first three, and whoever stands beside the user.
  const ranks = new Map<number, object>()
  for (const ahead of place ? [0, Math.max(place - 2, 0)] : [0])
    for (const [index, { user_id, nickname }] of (await peopleFrom(db, id, ahead, 3)).entries()) {
      const rank = ahead + index + 1
      const who =
        user_id === userId
          ? { user_id, nickname, is_self: true }
          : { user_id: 0, nickname: maskNickname(nickname), is_self: false }
      ranks.set(rank, { rank, ...who, amount: shareOf(rank) })
    }
  return {
    id,
    // Rounded up: at its end the app asks again, and by then the period has to be over.
    countdown: Math.ceil((ends_at - Date.now()) / 1000),
    total,
    self_amount: own,
    self_rank: place,
    next_amount: Math.max(byTasks, byRank, 0),
    next_type: (byRank > byTasks ? NextType.rank : NextType.task).value,
    view_count: tasks,
    ranks: [...ranks.values()],
    latest_cases: await latestShares(db),
  }
}

/** Place 0 for somebody who hasn't done a task. */
async function placeOf(db: Database, id: number, userId: number, peopleWith: (fewest: number) => number) {
  const member = await memberOf(db, id, userId)
  if (!member) return { tasks: 0, place: 0 }
  const { tasks, last_task_at } = member
  const { earlier } = await inPlaces(db, id)
    .clearOrderBy()
    .select(({ fn }) => fn.countAll<number>().as('earlier'))
    .where('tasks', '=', tasks)
    .where(sql<boolean>`(last_task_at, user_id) < (${last_task_at}, ${userId})`)
    .executeTakeFirstOrThrow()
  return { tasks, place: peopleWith(tasks + 1) + earlier + 1 }
}

function peopleFrom(db: Database, poolId: number, ahead: number, count: number) {
  return inPlaces(db, poolId)
    .select([
      'user_id',
      'share',
      ({ selectFrom }) => selectFrom('user').select('nickname').whereRef('id', '=', 'user_id').as('nickname'),
    ])
    .limit(count)
    .offset(ahead)
    .$narrowType<{ nickname: string }>()
    .execute()
}

/** What others got in the last period. */
async function latestShares(db: Database) {
  const last = await db
    .selectFrom('cash_pool')
    .select('id')
    .where('people', 'is not', null)
    .orderBy('id', 'desc')
    .limit(1)
    .executeTakeFirst()
  const winners = last ? await peopleFrom(db, last.id, 0, mostCases) : []
  return winners.map(({ nickname, share }) => ({
    avatar: '',
    nickname: maskNickname(nickname),
    content: `瓜分到¥${((share ?? 0) / 100).toFixed(2)}`,
  }))
}
