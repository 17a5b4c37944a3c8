import { sql } from 'kysely'
import {
  type ChatReadState,
  CustomMessageType,
  chatPageSize,
  keeperNamePrefix,
  type SentChatMessage,
} from '../../../shared/records/chat'
import type { Tell } from '../../core/Api'
import { withShownAddresses } from '../../core/addresses'
import { anyOf } from '../../core/anyOf'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { ChatMessage, Pair } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { cardParams, type StoredCard, subjectsOf } from './cards'

export const messagesAtOnce = 25
/** A plan that is deleted may have a card for each day of years. */
const mostAlike = 100

/** Both people of a pairing and the butler share one group. */
export const groupIdOf = (pair: Pick<Pair, 'id'> | null) => (pair ? String(pair.id) : '')

/** Words, one of the app's own kinds, or what a developer has made an app send. */
type StoredBody = { text: string } | StoredCard | { params: Record<string, string> }

export interface NewMessage {
  pairId: number
  /** None for the butler. */
  senderId: number | null
  body: StoredBody
  /** What a card shows. */
  bills?: number[]
  plans?: number[]
  attributes?: object
  /** ms since the epoch; now unless told */
  at?: number
}

export async function writeMessage(
  change: Change,
  tell: Tell,
  { pairId, senderId, body, bills = [], plans = [], attributes = {}, at = Date.now() }: NewMessage,
): Promise<number> {
  const id = await nextNumber(change)
  const row = { id, number: id, pair_id: pairId, sender_id: senderId, at }
  await change
    .insertInto('chat_message')
    .values({ ...row, body: JSON.stringify(body), attributes: JSON.stringify(attributes) })
    .execute()
  const subjects = [
    ...bills.map((subject_id) => ({ kind: 'bill' as const, subject_id })),
    ...plans.map((subject_id) => ({ kind: 'plan' as const, subject_id })),
  ]
  const cards = subjects.map((subject, position) => ({ ...subject, position, message_id: id }))
  if (cards.length > 0) await change.insertInto('chat_card').values(cards).execute()
  await tellGroup(change, tell, pairId)
  return id
}

/** For a message and each change of one. A phone asks for everything above the last number that it has got. */
async function nextNumber(change: Change): Promise<number> {
  const { last } = await change
    .updateTable('chat_series')
    .set(({ eb }) => ({ last: eb('last', '+', 1) }))
    .returning('last')
    .executeTakeFirstOrThrow()
  return last
}

async function tellGroup(change: Change, tell: Tell, pairId: number): Promise<void> {
  const members = change.selectFrom('pair_member').select('user_id').where('pair_id', '=', pairId)
  for (const { user_id } of await members.execute()) await tell(user_id)
}

const isFor = (userId: number) => sql<boolean>`ifnull(json_extract(body, '$.onlyFor'), ${userId}) = ${userId}`
const isHint = sql<boolean>`json_extract(body, '$.kind') is ${CustomMessageType.hint.value}`

/**
 * Of the group in which somebody is now, without what that person has cleared, and what is for the partner alone. In this
 * order SQLite begins behind what was cleared, which may be very much.
 */
function messagesFor(db: Database, userId: number) {
  return db
    .selectFrom('pair_member')
    .leftJoin('chat_reader', (join) =>
      join
        .onRef('chat_reader.pair_id', '=', 'pair_member.pair_id')
        .onRef('chat_reader.user_id', '=', 'pair_member.user_id'),
    )
    .innerJoin('chat_message', 'chat_message.pair_id', 'pair_member.pair_id')
    .leftJoin('user', 'user.id', 'sender_id')
    .selectAll('chat_message')
    .select('im_name')
    .where('pair_member.user_id', '=', userId)
    .where('ended_at', 'is', null)
    .where('chat_message.id', '>', clearedId)
    .where(isFor(userId))
    .where(({ eb, or, not }) => or([eb('sender_id', '=', userId), not(isHint)]))
}

const clearedId = sql<number>`coalesce(cleared_id, 0)`

/** Empty for a card, and once it was taken back. */
export function textOf({ body }: ChatMessage): string {
  const stored: StoredBody = JSON.parse(body)
  return 'text' in stored ? stored.text : ''
}

/** What the butler hears of a recording; null for everything else. */
export function spokenWordsOf({ body }: ChatMessage): string | null {
  const { kind, words = '' }: Partial<StoredCard> = JSON.parse(body)
  return kind === CustomMessageType.audio.value ? words : null
}

type Row = ChatMessage & { im_name: string | null }

/** A tap on what a phone tells of a message opens the chat. */
const payload = { em_push_ext: { custom: { route: '/butler/butler_v2' } } }

/** Others needn't wait until the bills on all cards are read. */
const billsAtOnce = 100

/** As phones read them. Others get their turn in between, where this goes on in a turn. */
export async function shownMessages(
  db: Database,
  userId: number,
  rows: Row[],
  origin: string,
): Promise<SentChatMessage[]> {
  const counts = await db
    .selectFrom('chat_card')
    .select(['message_id', ({ fn }) => fn.countAll<number>().as('count')])
    .where('message_id', 'in', anyOf(rows.map(({ id }) => id)))
    .groupBy('message_id')
    .execute()
  const countOf = new Map(counts.map(({ message_id, count }) => [message_id, count]))
  const shown: SentChatMessage[] = []
  let [some, bills] = [[] as Row[], 0]
  for (const row of rows) {
    const count = countOf.get(row.id) ?? 0
    if (bills > 0 && bills + count > billsAtOnce) {
      shown.push(...(await shownTogether(db, userId, some, origin)))
      await othersFirst()
      some = []
      bills = 0
    }
    some.push(row)
    bills += count
  }
  return [...shown, ...(await shownTogether(db, userId, some, origin))]
}

async function shownTogether(
  db: Database,
  userId: number,
  rows: Row[],
  origin: string,
): Promise<SentChatMessage[]> {
  const bodies = new Map(rows.map(({ id, body }): [number, StoredBody] => [id, JSON.parse(body)]))
  const cards = new Map([...bodies].filter((entry): entry is [number, StoredCard] => 'kind' in entry[1]))
  const subjects = cards.size > 0 ? await subjectsOf(db, userId, cards, origin) : new Map()
  return rows.map((row) => {
    const group = String(row.pair_id)
    const stored = bodies.get(row.id) ?? { text: '' }
    return {
      id: row.id,
      number: row.number,
      group,
      from: row.sender_id === null ? `${keeperNamePrefix}_${group}` : (row.im_name ?? ''),
      at: row.at,
      body:
        'text' in stored
          ? { type: 'text', text: stored.text }
          : 'params' in stored
            ? { type: 'custom', params: stored.params }
            : {
                type: 'custom',
                params: withShownAddresses(cardParams(stored, subjects.get(row.id)), origin),
              },
      attributes: { ...payload, ...JSON.parse(row.attributes) },
    }
  })
}

export async function lastNumber(db: Database): Promise<number> {
  return (await db.selectFrom('chat_series').select('last').executeTakeFirstOrThrow()).last
}

/** Whether it was given out by a book of which only an older copy is left. */
export async function isInGap(db: Database, number: number): Promise<boolean> {
  const before = db.selectFrom('chat_gap').select('up_to').where('after', '<', number)
  const gap = await before.orderBy('after', 'desc').limit(1).executeTakeFirst()
  return gap !== undefined && number < gap.up_to
}

/** The first of what is new or has changed since that number. To show them may take long: see `shownMessages`. */
export async function messagesAfter(db: Database, userId: number, number: number): Promise<Row[]> {
  // No number is below its id.
  const newer = messagesFor(db, userId).where('number', '>', sql<number>`max(${number}, ${clearedId})`)
  const first = await newer.orderBy('number').orderBy('chat_message.id').limit(messagesAtOnce).execute()
  const last = first.at(-1)
  if (!last || first.length < messagesAtOnce) return first
  // All cards of a thing that has changed have one number, from which a phone goes on.
  const alike = messagesFor(db, userId)
    .where('number', '=', last.number)
    .where('chat_message.id', '>', last.id)
  const newest = await alike.orderBy('chat_message.id', 'desc').limit(mostAlike).execute()
  return [...first, ...newest.reverse()]
}

/** A page of the history, the newest first. */
export async function messagesBefore(
  db: Database,
  userId: number,
  pairId: number,
  id: number,
  origin: string,
): Promise<SentChatMessage[]> {
  const older = messagesFor(db, userId)
    .where('chat_message.pair_id', '=', pairId)
    .where('chat_message.id', '<', id)
  const rows = await older.orderBy('chat_message.id', 'desc').limit(chatPageSize).execute()
  return shownMessages(db, userId, rows, origin)
}

/**
 * Another text whenever the read state may be another one. Each connection looks every two seconds, and to count what is
 * unread takes longer.
 */
export async function readMarksOf(db: Database, userId: number): Promise<string> {
  const { rows } = await sql<{ marks: string }>`
    select json_array(pair_id, read_id, cleared_id, ${readByOthers},
      (select max(number) from chat_message where pair_id = pair_member.pair_id)) as marks
    from pair_member left join chat_reader using (pair_id, user_id)
    where user_id = ${userId} and ended_at is null
  `.execute(db)
  return rows[0]?.marks ?? ''
}

const readByOthers = sql`(select coalesce(max(read_id), 0) from chat_reader as other
  where other.pair_id = pair_member.pair_id and other.user_id <> pair_member.user_id)`

/** An app shows no more than "99+", and not all of those that are looked at count. */
const [mostCounted, mostLookedAt] = [100, 1000]

/** Nothing without a group. */
export async function readStateOf(db: Database, userId: number): Promise<ChatReadState | null> {
  const { rows } = await sql<ChatReadState>`
    select cast(pair_member.pair_id as text) as "group", coalesce(read_id, 0) as read,
      coalesce(cleared_id, 0) as cleared,
      (select count(*) from (select 1 from (
          select * from chat_message where pair_id = pair_member.pair_id
            and id > max(coalesce(read_id, 0), coalesce(cleared_id, 0))
          order by id desc limit ${mostLookedAt}
        )
        where (sender_id is not ${userId} or json_extract(body, '$.isKeeper'))
        and json_extract(attributes, '$.revoke') is null
        and ${isFor(userId)} and not ${isHint} limit ${mostCounted})) as unread,
      ${readByOthers} as "readByOthers"
    from pair_member left join chat_reader using (pair_id, user_id)
    where user_id = ${userId} and ended_at is null
  `.execute(db)
  return rows[0] ?? null
}

/** Refuses every group but that of the caller's present pairing. */
export async function requireMember(db: Database, userId: number, group: string): Promise<number> {
  const member = await db
    .selectFrom('pair_member')
    .select('pair_id')
    .where('user_id', '=', userId)
    .where('pair_id', '=', Number(group))
    .where('ended_at', 'is', null)
    .executeTakeFirst()
  if (!member) throw new Refusal('你不在这个聊天里', 403)
  return member.pair_id
}

/** Up to a message, or everything there is. What was read stays so. */
export async function markRead(
  change: Change,
  tell: Tell,
  userId: number,
  pairId: number,
  id = Number.MAX_SAFE_INTEGER,
): Promise<void> {
  await raise(change, userId, pairId, 'read_id', id)
  await tellGroup(change, tell, pairId)
}

/** For one of the two: the partner keeps everything. */
export async function clearHistory(
  change: Change,
  tell: Tell,
  userId: number,
  pairId: number,
): Promise<void> {
  await raise(change, userId, pairId, 'cleared_id', Number.MAX_SAFE_INTEGER)
  await tell(userId)
}

async function raise(
  change: Change,
  userId: number,
  pairId: number,
  mark: 'read_id' | 'cleared_id',
  id: number,
): Promise<void> {
  const newest = await change
    .selectFrom('chat_message')
    .select(({ fn }) => fn.max('id').as('id'))
    .where('pair_id', '=', pairId)
    .executeTakeFirst()
  const reached = Math.min(id, newest?.id ?? 0)
  await change
    .insertInto('chat_reader')
    .values({ pair_id: pairId, user_id: userId, [mark]: reached })
    .onConflict((conflict) =>
      conflict.columns(['pair_id', 'user_id']).doUpdateSet({
        [mark]: sql`max(${sql.ref(`chat_reader.${mark}`)}, ${reached})`,
      }),
    )
    .execute()
}

export const isRecalled = ({ attributes }: Pick<ChatMessage, 'attributes'>): boolean =>
  JSON.parse(attributes).revoke === true

/**
 * Only its author takes a message back. Its words are gone then, the bills that it has made stay. Gives the address of its
 * recording, if it was spoken.
 */
export async function recallMessage(
  change: Change,
  tell: Tell,
  userId: number,
  id: number,
): Promise<string | null> {
  const message = await change
    .selectFrom('chat_message')
    .select(['pair_id', 'body', 'attributes'])
    .where('id', '=', id)
    .where('sender_id', '=', userId)
    // An app has posted it, but the butler says it to both.
    .where(sql<boolean>`json_extract(body, '$.isKeeper') is not 1`)
    .executeTakeFirst()
  if (!message) throw new Refusal('只能撤回自己的消息', 403)
  // The partner's app would hear of it each time.
  if (isRecalled(message)) return null
  const recalled = {
    number: await nextNumber(change),
    body: JSON.stringify({ text: '' } satisfies StoredBody),
    attributes: JSON.stringify({ revoke: true }),
  }
  await change.updateTable('chat_message').set(recalled).where('id', '=', id).execute()
  await change.deleteFrom('push').where('message_id', '=', id).execute()
  await tellGroup(change, tell, message.pair_id)
  const { kind, data }: Partial<StoredCard> = JSON.parse(message.body)
  return kind === CustomMessageType.audio.value ? String(data?.url) : null
}
