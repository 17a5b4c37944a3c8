import { sql } from 'kysely'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { now } from '../../core/moments'
import { othersFirst } from '../../core/Turns'

/** Terms of many may end at once. */
const atOnce = 100

/** The mascot's term ends without a call of anybody: its people are told to look at their profile again. */
export async function tellTermEnds(api: Api): Promise<void> {
  for (let count = atOnce; count === atOnce; await othersFirst()) count = await tellSomeEnds(api)
}

const tellSomeEnds = (api: Api) =>
  api.change(async (change, tell) => {
    const untold = change
      .selectFrom('pair')
      .select('id')
      // As the index has it: matches of all people are many.
      .where(sql<boolean>`is_term_end_told = 0`)
      .where('term_ends_at', '<=', now())
      .limit(atOnce)
    const ended = await change
      .updateTable('pair')
      .set({ is_term_end_told: 1 })
      .where('id', 'in', untold)
      .returning('id')
      .execute()
    for (const { id } of ended) {
      const left = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', id)
      for (const { user_id } of await left.where('ended_at', 'is', null).execute()) {
        await tell(user_id, { type: TMMessageBodyType.state })
      }
    }
    return ended.length
  })
