import { TMMessageBodyType } from '../../shared/records/message'
import type { Tell } from '../core/Api'
import { bookOf } from '../core/book'
import type { Change } from '../core/database'
import { today } from '../core/moments'
import type { Butler } from '../core/schema'
import type { ButlerSettings } from '../core/settingsFile/butlerSettings'
import { adopt, butlerChanged, butlerOf, tellDots, tellPair, updateButler } from '../features/butler/store'

/** What "egg 5" or "bear 20 80" means; nothing for other words. */
function valuesOf(state: string, { incubationHours, meters }: ButlerSettings): Partial<Butler> | null {
  const [figure, ...words] = state.split(' ')
  const [first, second] = words.map(Number)
  if (words.some((word) => !(Number(word) >= 0))) return null
  const at = Date.now()
  if (figure === 'egg') {
    const seconds = first ?? incubationHours * 3600
    return { is_hatched: 0, hatches_at: Math.round(at + seconds * 1000) }
  }
  if (figure !== 'bear') return null
  const mood = Math.min(100, first ?? meters.start)
  return { is_hatched: 1, mood, satiety: Math.min(100, second ?? mood), meters_at: at }
}

/** Gives two people a butler with fresh tasks, or takes it. Open windows follow as if the two had done it. */
export async function giveButler(
  change: Change,
  tell: Tell,
  userId: number,
  state: string,
  settings: ButlerSettings,
): Promise<string> {
  const book = await bookOf(change, userId)
  if (!book.pair) return 'The person has no partner to keep a butler with.'
  const pairId = book.pair.id
  const values = valuesOf(state, settings)
  if (!values && state !== 'none')
    return 'A butler is "egg 5" (seconds until it hatches), "bear 20 80" (mood and satiety) or "none".'

  await change.deleteFrom('butler_task').where('pair_id', '=', pairId).where('day', '=', today()).execute()
  if (values) await adopt(change, pairId, settings)
  else await change.deleteFrom('butler').where('pair_id', '=', pairId).execute()
  const butler = await butlerOf(change, book)
  if (butler && values) await tellDots(change, tell, await updateButler(change, butler, values), settings)
  await tellPair(change, tell, pairId, butlerChanged, { type: TMMessageBodyType.pickButler })
  return values ? `The two have a butler: ${state}.` : 'The two have no butler any more.'
}
