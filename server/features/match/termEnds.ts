import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { now } from '../../core/moments'

/** The mascot's term ends without a call of anybody: its people are told to look at their profile again. */
export async function tellTermEnds(api: Api): Promise<void> {
  await api.change(async (change, tell) => {
    const ended = await change
      .updateTable('pair')
      .set({ is_term_end_told: 1 })
      .where('is_term_end_told', '=', 0)
      .where('term_ends_at', '<=', now())
      .returning('id')
      .execute()
    for (const { id } of ended) {
      const left = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', id)
      for (const { user_id } of await left.where('ended_at', 'is', null).execute()) {
        await tell(user_id, { type: TMMessageBodyType.state })
      }
    }
  })
}
