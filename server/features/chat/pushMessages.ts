import { type JsonObject, readJsonMap } from '../../../shared/json'
import type { Api } from '../../core/Api'
import type { Database } from '../../core/database'
import type { ChatMessage } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { hasPushesLeft, push } from '../notice/push'
import { isRecalled, lastNumber, textOf } from './store'

/**
 * Phones whose app has no connection get new messages as pushes, one phone after the other. The returned function does so
 * for what came since it was called last.
 */
export function pushMessages(api: Api): () => Promise<void> {
  const { db, connections } = api.services
  let last: number | null = null
  /** Ids of messages, by whom they are for. */
  const waiting = new Map<number, number[]>()

  async function lookForNews(): Promise<void> {
    const newest = await lastNumber(db)
    const since = last ?? newest
    last = newest
    if (since === newest) return
    const news = await newsFor(db).select(['id', 'user_id']).where('id', '>', since).orderBy('id').execute()
    for (const { id, user_id } of news)
      if (!connections.hasApp(user_id)) waiting.set(user_id, [...(waiting.get(user_id) ?? []), id])
  }

  return async () => {
    for (await lookForNews(); waiting.size > 0; await lookForNews())
      for (const [userId, ids] of waiting) {
        const id = ids.shift() ?? 0
        if (ids.length === 0) waiting.delete(userId)
        await othersFirst()
        if (!(await pushMessage(api, userId, id))) waiting.delete(userId)
      }
  }
}

/** False when the phone gets no more for now. */
function pushMessage(api: Api, userId: number, id: number): Promise<boolean> {
  return api.change(async (change, tell) => {
    if (!(await hasPushesLeft(change, userId, 'chat'))) return false
    // Meanwhile it may have been taken back, or the match has ended.
    const message = await newsFor(change)
      .leftJoin('user as writer', 'writer.id', 'sender_id')
      .selectAll('chat_message')
      .select('writer.nickname as writer')
      .where('chat_message.id', '=', id)
      .where('user_id', '=', userId)
      .executeTakeFirst()
    const content = message && pushOf(message)
    if (!content) return true
    await push(change, userId, 'chat', content, { message_id: id })
    await tell(userId)
    return true
  })
}

/** ms. What was written earlier is no news, though it may have come just now, as with the samples. */
const newFor = 60 * 60_000

/** New messages of others, with each one who is in the group now. */
const newsFor = (db: Database) =>
  db
    .selectFrom('chat_message')
    .innerJoin('pair_member', 'pair_member.pair_id', 'chat_message.pair_id')
    .where('ended_at', 'is', null)
    .where('chat_message.at', '>', Date.now() - newFor)
    .where(({ eb, ref }) => eb('sender_id', 'is not', ref('user_id')))

/** Nothing for what no phone announces. */
function pushOf({ writer, ...message }: ChatMessage & { writer: string | null }) {
  const attributes: JsonObject = JSON.parse(message.attributes)
  if (attributes.em_ignore_notification === true || isRecalled(message)) return null
  const first = (list: unknown) => (Array.isArray(list) && typeof list[0] === 'string' ? list[0] : '')
  const { content = '', isKeeper } = JSON.parse(message.body) as { content?: string; isKeeper?: boolean }
  // The app that posts what the butler had scheduled may not choose its words.
  const template = isKeeper ? {} : readJsonMap(attributes, 'em_push_template')
  return {
    // Nobody takes the partner's words for those of the app.
    title: first(template.title_args) || (!isKeeper && writer) || '新消息',
    text: first(template.content_args) || textOf(message) || content || '您有一条新消息',
    route: '/butler/butler_v2',
  }
}
