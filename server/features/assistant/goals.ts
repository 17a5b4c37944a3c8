import { z } from 'zod'
import { assistantGoals } from '../../../shared/records/assistant'
import type { Change, Database } from '../../core/database'

const answer = z.string('回答不正确').max(100, '回答过长').nullish()

/** What the guide has learnt. Whatever is null wasn't answered. */
export const goalBody = z.object({
  goal_type: z.enum(
    assistantGoals.map(({ value }) => value),
    '请选择一个目标',
  ),
  choice1: answer,
  choice2: answer,
  choice1_content: answer,
  choice2_content: answer,
  help_content: answer,
  match_content: answer,
  match_exp_content: answer,
  known_match_content: answer,
})

export const goalOf = (db: Database, userId: number) =>
  db.selectFrom('goal').selectAll().where('user_id', '=', userId).executeTakeFirst()

/** In place of an earlier one. From now on the app asks for none at a sign-in. */
export async function saveGoal(
  change: Change,
  userId: number,
  { goal_type, ...answers }: z.infer<typeof goalBody>,
): Promise<void> {
  const given = Object.entries(answers).filter(([, text]) => text !== null)
  const row = { user_id: userId, type: goal_type, answers: JSON.stringify(Object.fromEntries(given)) }
  await change.replaceInto('goal').values(row).execute()
  await change.updateTable('user').set({ is_registered: 1 }).where('id', '=', userId).execute()
}
