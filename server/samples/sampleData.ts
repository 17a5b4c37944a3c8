import type { Database } from '../core/database'
import type { OperatorSettings } from '../core/settingsFile/SettingsFile'
import { findOrCreateUser } from '../features/account/store'
import { saveGoal } from '../features/assistant/goals'
import { createPair } from '../features/match/store'
import { fillSampleBook } from './sampleBook'
import { addSampleCashPool } from './sampleCashPool'
import { putChallengeOn } from './sampleChallenge'
import { fillSampleChat } from './sampleChat'
import { addSampleFeedback } from './sampleFeedback'
import { addEarlierPartners } from './sampleHistory'
import { addSampleRewards } from './sampleRewards'
import { chooseSampleLooks } from './sampleTasks'
import { openSampleVault } from './sampleVaults'

const people = [
  { phone: '+8613800000001', nickname: '安娜', gender: 2 },
  { phone: '+8613800000002', nickname: '小本', gender: 1 },
]

/**
 * Loads two matched people, with two years of bills or with an empty book. Run again it adds nothing. Gives what
 * happened, in words.
 */
export async function loadSampleData(
  db: Database,
  { cashPool, butler }: OperatorSettings,
  { isEmpty = false } = {},
): Promise<string> {
  const users = []
  for (const { phone, ...profile } of people) {
    const { id } = await db.transaction().execute((change) => findOrCreateUser(change, phone))
    const user = await db
      .updateTable('user')
      .set(profile)
      .where('id', '=', id)
      .returningAll()
      .executeTakeFirstOrThrow()
    users.push(user)
  }
  const [anna, ben] = users
  if (!anna || !ben) throw new Error('the sample needs two people')
  const isMatched = await db
    .selectFrom('pair_member')
    .select('pair_id')
    .where('user_id', '=', anna.id)
    .executeTakeFirst()
  if (isMatched) return 'The sample data is there already.'
  const bills = await db.transaction().execute(async (change) => {
    await saveGoal(change, anna.id, { goal_type: 'deposit' })
    await saveGoal(change, ben.id, { goal_type: 'record_life' })
    const pairId = await createPair(change, anna.id, ben.id)
    if (isEmpty) return 0
    await addSampleRewards(change, [anna, ben])
    await addSampleCashPool(change, [anna, ben], cashPool)
    await chooseSampleLooks(change, anna.id, ben.id)
    await openSampleVault(change, async () => {}, anna.id)
    await putChallengeOn(change, anna.id, 24)
    await putChallengeOn(change, ben.id, 9)
    await addSampleFeedback(change, anna)
    const count = await fillSampleBook(change, pairId, anna, ben)
    await addEarlierPartners(change, anna.id)
    await fillSampleChat(change, [anna, ben], butler)
    return count
  })
  const names = people.map(({ nickname, phone }) => `${nickname} ${phone.slice(3)}`)
  return `${names.join(' and ')} share ${bills} bills.`
}
