import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import { now } from './store'

/** Two people become partners, and what each entered alone joins their book. */
export async function createPair(change: Change, ...userIds: [number, number]): Promise<number> {
  const taken = await change
    .selectFrom('pair_member')
    .select('user_id')
    .where('user_id', 'in', userIds)
    .where('ended_at', 'is', null)
    .executeTakeFirst()
  if (taken) throw new Refusal('对方已经有搭子啦~')
  const { id } = await change
    .insertInto('pair')
    .values({ started_at: now() })
    .returning('id')
    .executeTakeFirstOrThrow()
  await change
    .insertInto('pair_member')
    .values(userIds.map((user_id) => ({ pair_id: id, user_id, ended_at: null })))
    .execute()
  await change
    .updateTable('bill')
    .set({ pair_id: id })
    .where('author_id', 'in', userIds)
    .where('pair_id', 'is', null)
    .execute()
  return id
}
