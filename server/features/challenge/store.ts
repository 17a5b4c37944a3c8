import { sql } from 'kysely'
import { addDays } from '../../../shared/dates'
import type { Change, Database } from '../../core/database'
import { today } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import type { ChallengeDay, HabitChallenge } from '../../core/schema'
import { challengeLength, lastDayOf } from './rules'

/** It begins when its owner looks at it for the first time, and stays after its end. */
export async function challengeOf(change: Change, user_id: number): Promise<HabitChallenge> {
  const challenge = change.selectFrom('habit_challenge').selectAll().where('user_id', '=', user_id)
  const begin = change.insertInto('habit_challenge').values({ user_id, start_day: today() }).returningAll()
  return (await challenge.executeTakeFirst()) ?? begin.executeTakeFirstOrThrow()
}

export async function requireChallenge(change: Change, userId: number, id: number): Promise<HabitChallenge> {
  const challenge = await change
    .selectFrom('habit_challenge')
    .selectAll()
    .where('id', '=', id)
    .where('user_id', '=', userId)
    .executeTakeFirst()
  if (!challenge) throw new Refusal('挑战不存在!', 404)
  return challenge
}

/** By the day. */
export async function challengeDays(
  db: Database,
  challenge: HabitChallenge,
): Promise<Map<string, ChallengeDay>> {
  const days = await db
    .selectFrom('challenge_day')
    .selectAll()
    .where('user_id', '=', challenge.user_id)
    .where('day', '>=', challenge.start_day)
    .where('day', '<=', lastDayOf(challenge))
    .execute()
  return new Map(days.map((day) => [day.day, day]))
}

type Progress = Partial<Omit<ChallengeDay, 'user_id' | 'day'>>

/** Adds to what was done on a day; nothing takes it away again. */
export async function noteProgress(
  change: Change,
  user_id: number,
  day: string,
  progress: Progress,
): Promise<void> {
  await change
    .insertInto('challenge_day')
    .values({ user_id, day, ...progress })
    .onConflict((conflict) => conflict.columns(['user_id', 'day']).doUpdateSet(progress))
    .execute()
}

/** Which run while that day isn't done, and nobody was reminded of it yet. */
export function openChallenges(db: Database, day: string) {
  const done = db
    .selectFrom('challenge_day')
    .select('user_id')
    .where('day', '=', day)
    .where(sql<boolean>`has_check_in and has_bill`)
  return db
    .selectFrom('habit_challenge')
    .select('user_id')
    .where('start_day', '<=', day)
    .where('start_day', '>', addDays(day, -challengeLength))
    .where('reminded_on', '<>', day)
    .where('user_id', 'not in', done)
}
