import { addDays } from '../../shared/dates'
import type { Change } from '../core/database'
import { today } from '../core/moments'
import type { ChallengeDay } from '../core/schema'
import { challengeLength } from '../features/challenge/rules'

/**
 * Begins somebody's challenge anew, as if today were that day of it. The last two days wait to be collected; before them
 * one day in ten was missed. On its last day only today's check-in is left to do.
 */
export async function putChallengeOn(change: Change, user_id: number, number: number): Promise<void> {
  const isLastDay = number === challengeLength
  const progressOf = (daysAgo: number): Partial<ChallengeDay> => {
    if (daysAgo === 0) return { has_bill: Number(isLastDay) }
    if (!isLastDay && daysAgo % 10 === 3) return {}
    const isMadeUp = daysAgo % 40 === 17
    const how = isMadeUp ? { is_made_up: 1, videos: 1 } : { has_check_in: 1, has_bill: 1 }
    return { ...how, is_received: Number(isLastDay || daysAgo > 2) }
  }
  const days = Array.from({ length: number }, (_, daysAgo) => ({
    user_id,
    day: addDays(today(), -daysAgo),
    ...progressOf(daysAgo),
  }))
  for (const table of ['habit_challenge', 'challenge_day'] as const)
    await change.deleteFrom(table).where('user_id', '=', user_id).execute()
  const start_day = addDays(today(), 1 - number)
  await change.insertInto('habit_challenge').values({ user_id, start_day }).execute()
  for (const day of days) await change.insertInto('challenge_day').values(day).execute()
}
