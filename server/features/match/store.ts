import { sql } from 'kysely'
import { addDays } from '../../../shared/dates'
import { bookOf, hasRealPartner, isApart } from '../../core/book'
import type { Change } from '../../core/database'
import { momentText, now, today } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { renewMatchCode } from '../account/store'
import { bringCategories, setCategoriesAside, takeCategoriesAlong } from '../category/store'
import { isClosed } from '../file/credentials'
import { forgetPartner } from '../notice/push'
import { addStockWishes } from '../wish/store'
import {
  bringCommonThings,
  bringOwnThings,
  lastMascotOf,
  takeOwnThingsBack,
  takeRulesOver,
} from './ownThings'
import { settingsOfNewBook } from './settingsOfNewBook'

/** Two people become partners. The mascot steps back, and its book with it. */
export async function createPair(change: Change, ...userIds: [number, number]): Promise<number> {
  for (const userId of userIds) {
    // The account may have been closed while its call had to wait.
    if (await isClosed(change, userId)) throw new Refusal('这个账号已经注销了', 401)
    const book = await bookOf(change, userId)
    if (hasRealPartner(book)) throw new Refusal('对方已经有搭子啦~')
    if (book.pair) await endPair(change, book.pair.id)
  }
  // What somebody has written to be reminded by is for nobody else.
  await change
    .updateTable('notify_settings')
    .set(({ ref }) => ({ remind_user_id: ref('user_id') }))
    .where('user_id', 'in', userIds)
    .where('remind_text', '<>', '')
    .execute()
  return startPair(change, userIds, null)
}

/** What each has entered without any partner joins the new book. */
async function startPair(
  change: Change,
  userIds: [number, number],
  term_ends_at: string | null,
): Promise<number> {
  // The mascot has never been in another book.
  const people = term_ends_at ? userIds.slice(0, 1) : userIds
  const { id } = await change
    .insertInto('pair')
    .values({ ...(await settingsOfNewBook(change, people)), started_at: now(), term_ends_at })
    .returning('id')
    .executeTakeFirstOrThrow()
  await change
    .insertInto('pair_member')
    .values(userIds.map((user_id) => ({ pair_id: id, user_id })))
    .execute()
  await addStockWishes(change, id)
  const [first, second] = userIds
  await bringOwnThings(change, id, first, second)
  await bringOwnThings(change, id, second, first)
  await bringCommonThings(change, id, userIds)
  await bringCategories(change, id, userIds)
  return id
}

/** Its bills stay with it, and so do the faces of the two: their profiles may change or go. */
export async function endPair(change: Change, pairId: number): Promise<void> {
  await takeCategoriesAlong(change, pairId)
  const ofTwoPeople = change.selectFrom('pair').where('id', '=', pairId).where('term_ends_at', 'is', null)
  if (await ofTwoPeople.select('id').executeTakeFirst()) await partPeople(change, pairId)
  await sql`update pair_member set ended_at = ${now()}, (nickname, avatar, gender) =
    (select nickname, avatar, gender from user where id = user_id) where pair_id = ${pairId}`.execute(change)
}

/** Nobody comes back by a code that is known from before. */
async function partPeople(change: Change, pairId: number): Promise<void> {
  const members = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', pairId)
  const two = (await members.execute()).map(({ user_id }) => user_id)
  for (const [index, userId] of two.entries()) {
    await renewMatchCode(change, userId)
    await forgetPartner(change, userId)
    await takeOwnThingsBack(change, pairId, userId, two[1 - index] ?? 0)
  }
  // Those that both have made there wait for the two to come back.
  const yesterday = addDays(today(), -1)
  await change
    .updateTable('regular_rule')
    .set({ end_day: yesterday })
    .where('pair_id', '=', pairId)
    .where(({ eb, or }) => or([eb('end_day', 'is', null), eb('end_day', '>', yesterday)]))
    .execute()
}

/** The mascot keeps somebody company for some days. An ended term begins anew, in the same book, also after a match. */
export async function bindMascot(change: Change, userId: number, days: number): Promise<void> {
  const book = await bookOf(change, userId)
  if (hasRealPartner(book)) throw new Refusal('你已经有搭子啦~')
  const { pair } = book
  if (pair?.term_ends_at && pair.term_ends_at > now()) return
  const term_ends_at = momentText(Date.now() + days * 24 * 60 * 60_000)
  const last = await lastMascotOf(change, userId)
  if (last) {
    const term = { term_ends_at, is_term_end_told: 0 }
    await change.updateTable('pair').set(term).where('id', '=', last.pair_id).execute()
    if (!pair) await resumeMascot(change, userId, last)
    return
  }
  // A user who never signs in: it can own bills like any partner.
  const mascot = await change
    .insertInto('user')
    .values({ nickname: '小啾朵', gender: 1, registered_at: now() })
    .returning('id')
    .executeTakeFirstOrThrow()
  await startPair(change, [userId, mascot.id], term_ends_at)
}

/**
 * After a pairing of two people the mascot comes back to each with whom it has days left, also for a second time.
 * Returns their ids. Its book is there again also for whoever had kept it without the mascot.
 */
export async function resumeMascots(change: Change, endedPairId: number): Promise<number[]> {
  const members = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', endedPairId)
  const accompanied: number[] = []
  for (const { user_id } of await members.execute()) {
    const withMascot = await lastMascotOf(change, user_id)
    const hasDaysLeft = withMascot !== undefined && withMascot.term_ends_at > now()
    if (!withMascot || !(hasDaysLeft || (await wasLeftBehind(change, user_id, withMascot, endedPairId)))) {
      await takeRulesOver(change, user_id)
      continue
    }
    await resumeMascot(change, user_id, withMascot)
    if (hasDaysLeft) accompanied.push(user_id)
  }
  return accompanied
}

/**
 * Whether somebody had gone on alone in the mascot's book until a match of some days: a stranger with the match code could
 * take it away within a second.
 */
async function wasLeftBehind(
  change: Change,
  userId: number,
  home: { pair_id: number; term_ends_at: string },
  endedPairId: number,
): Promise<boolean> {
  const pairs = change.selectFrom('pair').selectAll()
  const pair = await pairs.where('id', '=', endedPairId).executeTakeFirstOrThrow()
  if (!isApart({ pair }) || home.term_ends_at > pair.started_at) return false
  const earlier = change.selectFrom('pair_member').select('pair_id').where('user_id', '=', userId)
  const last = earlier
    .where('pair_id', '!=', endedPairId)
    .orderBy('ended_at', 'desc')
    // Another match may have ended in the same second.
    .orderBy(({ eb }) => eb('pair_id', '=', home.pair_id), 'desc')
    .limit(1)
  return (await last.executeTakeFirst())?.pair_id === home.pair_id
}

async function resumeMascot(
  change: Change,
  userId: number,
  { pair_id, mascot_id }: { pair_id: number; mascot_id: number },
): Promise<void> {
  await change.updateTable('pair_member').set({ ended_at: null }).where('pair_id', '=', pair_id).execute()
  await bringOwnThings(change, pair_id, userId, mascot_id)
  await setCategoriesAside(change, pair_id, userId)
  await bringCategories(change, pair_id, [userId])
}
