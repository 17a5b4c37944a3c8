import { type JsonObject, readJsonMap } from '../../../shared/json'
import type { Api } from '../../core/Api'
import type { ChatMessage } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { push } from '../notice/push'
import { isRecalled, lastNumber, textOf } from './store'

/**
 * Phones whose app has no connection get new messages as pushes. The returned function does so for what came since it
 * was called last.
 */
export function pushMessages(api: Api): () => Promise<void> {
  const { db, connections } = api.services
  let last: number | null = null
  return async () => {
    const newest = await lastNumber(db)
    const since = last ?? newest
    last = newest
    if (since === newest) return
    const news = await db
      .selectFrom('chat_message')
      .innerJoin('pair_member', 'pair_member.pair_id', 'chat_message.pair_id')
      .selectAll('chat_message')
      .select('user_id')
      .where('id', '>', since)
      .where('ended_at', 'is', null)
      .where(({ eb, ref }) => eb('sender_id', 'is not', ref('user_id')))
      .orderBy('id')
      .execute()
    for (const { user_id, ...message } of news) {
      const content = connections.hasApp(user_id) ? null : pushOf(message)
      if (!content) continue
      await othersFirst()
      await api.change(async (change, tell) => {
        await push(change, user_id, 'chat', content)
        await tell(user_id)
      })
    }
  }
}

/** Nothing for what no phone announces. */
function pushOf(message: ChatMessage) {
  const attributes: JsonObject = JSON.parse(message.attributes)
  if (attributes.em_ignore_notification === true || isRecalled(message)) return null
  const first = (list: unknown) => (Array.isArray(list) && typeof list[0] === 'string' ? list[0] : '')
  const { content = '', isKeeper } = JSON.parse(message.body) as { content?: string; isKeeper?: boolean }
  // The app that posts what the butler had scheduled may not choose its words.
  const template = isKeeper ? {} : readJsonMap(attributes, 'em_push_template')
  return {
    title: first(template.title_args) || '新消息',
    text: first(template.content_args) || textOf(message) || content || '您有一条新消息',
    route: '/butler/butler_v2',
  }
}
