import { TMMessageBodyType } from '../../../shared/records/message'
import type { Tell } from '../../core/Api'
import type { Book } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { DueWork } from '../../core/everyMinute'
import type { LiveMessage } from '../../core/LiveMessages'
import { today } from '../../core/moments'
import type { Butler, ButlerTask } from '../../core/schema'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'
import { dotsOf, incubationEnd, phaseOf, type Task, taskStatus, tasksOfPhase } from './rules'

/** Of the pairing that lasts: whoever has parted sees no butler any more. */
export async function butlerOf(db: Database, { pair }: Book): Promise<Butler | undefined> {
  if (!pair) return undefined
  return db.selectFrom('butler').selectAll().where('pair_id', '=', pair.id).executeTakeFirst()
}

/** An egg. Two people may adopt at the same moment: false when there is a butler already. */
export async function adopt(change: Change, pair_id: number, settings: ButlerSettings): Promise<boolean> {
  const { meters, personalities, relationships } = settings
  const added = await change
    .insertInto('butler')
    .values({
      pair_id,
      hatches_at: incubationEnd(settings),
      character_id: personalities[0]?.id ?? 0,
      relationship_id: relationships[0]?.id ?? 0,
      mood: meters.start,
      satiety: meters.start,
      meters_at: Date.now(),
    })
    .onConflict((conflict) => conflict.doNothing())
    .executeTakeFirst()
  return added.numInsertedOrUpdatedRows === 1n
}

export async function updateButler(
  change: Change,
  { pair_id }: Butler,
  values: Partial<Omit<Butler, 'pair_id'>>,
): Promise<Butler> {
  return change
    .updateTable('butler')
    .set(values)
    .where('pair_id', '=', pair_id)
    .returningAll()
    .executeTakeFirstOrThrow()
}

/** Both look after it: what one does shows to the other at once. */
export async function tellPair(
  change: Change,
  tell: Tell,
  pairId: number,
  ...messages: LiveMessage[]
): Promise<void> {
  const members = await change
    .selectFrom('pair_member')
    .select('user_id')
    .where('pair_id', '=', pairId)
    .execute()
  for (const { user_id } of members) for (const message of messages) await tell(user_id, message)
}

export const butlerChanged: LiveMessage = { type: TMMessageBodyType.butlerChange }

/** What has to change of the red dots, as a meter becomes low, or isn't any more. */
function newDots(butler: Butler, settings: ButlerSettings) {
  const { mood, satiety } = dotsOf(butler, settings)
  const dots = { has_mood_dot: Number(mood), has_satiety_dot: Number(satiety) }
  const areSame = dots.has_mood_dot === butler.has_mood_dot && dots.has_satiety_dot === butler.has_satiety_dot
  return areSame ? null : dots
}

export async function tellDots(
  change: Change,
  tell: Tell,
  butler: Butler,
  settings: ButlerSettings,
): Promise<void> {
  const dots = newDots(butler, settings)
  if (!dots) return
  await updateButler(change, butler, dots)
  await tellPair(change, tell, butler.pair_id, { type: TMMessageBodyType.butlerRedDotState })
}

/** Meters sink without a call of anybody. */
export const tellLowMeters =
  (settings: () => ButlerSettings): DueWork =>
  async ({ db, one }) => {
    const lasting = db.selectFrom('pair_member').select('pair_id').where('ended_at', 'is', null)
    const hatched = db.selectFrom('butler').selectAll().where('is_hatched', '=', 1)
    const butlers = await hatched.where('pair_id', 'in', lasting).execute()
    for (const { pair_id } of butlers.filter((butler) => newDots(butler, settings())))
      await one(`pair ${pair_id}`, async (change, tell) => {
        const butler = await change
          .selectFrom('butler')
          .selectAll()
          .where('pair_id', '=', pair_id)
          .executeTakeFirst()
        if (butler) await tellDots(change, tell, butler, settings())
      })
  }

export async function nicknamesOf(db: Database, pairId: number): Promise<Map<number, string>> {
  const rows = await db.selectFrom('butler_nickname').selectAll().where('pair_id', '=', pairId).execute()
  return new Map(rows.map(({ user_id, nickname }) => [user_id, nickname]))
}

export async function saveNickname(
  change: Change,
  { pair_id }: Butler,
  user_id: number,
  nickname: string,
): Promise<void> {
  await change.replaceInto('butler_nickname').values({ pair_id, user_id, nickname }).execute()
}

/** Of today, by task. */
export async function progressOf(db: Database, pairId: number): Promise<Map<number, ButlerTask>> {
  const rows = await db
    .selectFrom('butler_task')
    .selectAll()
    .where('pair_id', '=', pairId)
    .where('day', '=', today())
    .execute()
  return new Map(rows.map((row) => [row.task_id, row]))
}

export async function noteProgress(
  change: Change,
  { pair_id }: Butler,
  { id: task_id }: Task,
  progress: Partial<Omit<ButlerTask, 'pair_id' | 'day' | 'task_id'>> & { done: number },
): Promise<void> {
  await change
    .insertInto('butler_task')
    .values({ pair_id, day: today(), task_id, ...progress })
    .onConflict((again) => again.columns(['pair_id', 'day', 'task_id']).doUpdateSet(progress))
    .execute()
}

/** Somebody has entered a bill by hand, which the butler's tasks ask for. */
export async function countBill(
  change: Change,
  tell: Tell,
  book: Book,
  settings: ButlerSettings,
): Promise<void> {
  const butler = await butlerOf(change, book)
  if (!butler) return
  const progress = await progressOf(change, butler.pair_id)
  const open = tasksOfPhase(phaseOf(butler), settings).filter(
    (task) => task.asksFor === 'account' && taskStatus(task, progress.get(task.id)) === 0,
  )
  for (const task of open)
    await noteProgress(change, butler, task, { done: (progress.get(task.id)?.done ?? 0) + 1 })
  if (open.length) await tellPair(change, tell, butler.pair_id, butlerChanged)
}
