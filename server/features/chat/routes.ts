import { z } from 'zod'
import { CustomMessageType } from '../../../shared/records/chat'
import type { Api, Call } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import { bookOf, requirePair } from '../../core/book'
import { Refusal } from '../../core/Refusal'
import { isOwnKey, keyOf, removeObject } from '../file/store'
import { chatSignInOf, chatTokenOf, openChatAccount } from './accounts'
import { sampleCard } from './sampleCards'
import { hintAt, sayCard, sayText } from './say'
import { postScheduled } from './scheduled'
import { clearHistory, markRead, messagesBefore, recallMessage, requireMember, writeMessage } from './store'

const group = z.string().max(20)
const id = z.number().int()
/** By which an app knows its own message again, how phones announce it, and what a rule has marked. */
const sentAttributes = z.object({
  local_id: z.string().max(40),
  em_push_template: z
    .record(z.string().max(20), z.union([z.string().max(100), z.array(z.string().max(100)).max(5)]))
    .optional(),
  riskModel: z
    .record(z.string().max(20), z.union([z.string().max(500), z.number()]))
    .refine((model) => Object.keys(model).length <= 20)
    .optional(),
})
const sent = z.object({
  group,
  params: z.record(z.string().max(40), z.string().max(100_000)),
  attributes: sentAttributes,
})
const digits = z.coerce.number().int()

export function chatRoutes(api: Api): void {
  const { db, keys, hasStandIns, filesFolder } = api.services

  api.on('POST', '/api/user/im/register', {}, async ({ caller, token }) => ({
    id: caller.id,
    im_name: await openChatAccount(db, caller),
    im_token: chatTokenOf(keys, keys.hash(token)),
  }))

  /** A call of the chat service itself: it knows people by their names and tokens in the chat. */
  function onChat<Body = undefined, Query = undefined>(
    method: 'GET' | 'POST',
    path: string,
    schemas: { body?: z.ZodType<Body>; query?: z.ZodType<Query> },
    handle: (call: Omit<Call<Body, Query>, 'caller'>, userId: number) => Promise<unknown>,
  ): void {
    const userOf = async (token: string) => {
      const signIn = await chatSignInOf(api.services, token)
      return typeof signIn === 'string' ? null : signIn.user
    }
    api.open(method, path, { ...schemas, userOf }, async (call) => {
      const user = await userOf(call.token)
      if (!user) throw new Refusal('聊天登录已失效', 401)
      return handle(call, user.id)
    })
  }

  const page = z.object({ group, before: digits.default(Number.MAX_SAFE_INTEGER) })
  onChat('GET', '/im/messages', { query: page }, async ({ query, origin }, userId) => {
    const pairId = await requireMember(db, userId, query.group)
    return messagesBefore(db, userId, pairId, query.before, origin)
  })

  /** Nicknames and faces of people in the caller's group. */
  const names = z.object({ names: z.string().max(400) })
  onChat('GET', '/im/users', { query: names }, async ({ query, origin }, userId) => {
    const groups = db.selectFrom('pair_member').select('pair_id').where('user_id', '=', userId)
    const people = await db
      .selectFrom('user')
      .select(['im_name', 'user.nickname', 'user.avatar'])
      .distinct()
      .innerJoin('pair_member', 'pair_member.user_id', 'user.id')
      .where('im_name', 'in', query.names.split(','))
      .where('pair_id', 'in', groups.where('ended_at', 'is', null))
      .execute()
    return people.map(({ im_name, nickname, avatar }) => ({
      userId: im_name,
      nickname,
      avatarUrl: shownAddress(avatar, origin),
    }))
  })

  const upTo = z.object({ group, id: id.optional() })
  onChat('POST', '/im/read', { body: upTo }, async ({ body }, userId) => {
    await api.change(async (change, tell) => {
      await markRead(change, tell, userId, await requireMember(change, userId, body.group), body.id)
    })
  })

  onChat('POST', '/im/recall', { body: z.object({ id }) }, async ({ body }, userId) => {
    const recording = await api.change((change, tell) => recallMessage(change, tell, userId, body.id))
    const key = keyOf(recording ?? '')
    if (isOwnKey(key, userId)) await removeObject(filesFolder, key)
  })

  if (hasStandIns) {
    const kinds = [
      ...CustomMessageType.members.map(({ value }) => value),
      'deposit',
      'text',
      'unreadable',
    ] as const
    /** The host panel lets the butler write anything. */
    onChat('POST', '/im/stand-in', { body: z.object({ kind: z.enum(kinds) }) }, async ({ body }, userId) => {
      await api.change(async (change, tell) => {
        const book = await bookOf(change, userId)
        const { id } = requirePair(book, '聊天')
        if (body.kind === 'text') await sayText(change, tell, id, '今天也要好好记账哦～')
        else if (body.kind === 'unreadable')
          await sayCard(change, tell, id, { kind: 'flow', isDamaged: true })
        else if (body.kind === CustomMessageType.hint.value)
          await hintAt(change, tell, id, userId, '小管家给你留了一张小纸条')
        else await sayCard(change, tell, id, await sampleCard(change, book, body.kind))
      })
    })
  }

  /**
   * An app posts what the butler had scheduled, or for the host panel a message of its own: nobody else writes in
   * the butler's name.
   */
  onChat('POST', '/im/send', { body: sent }, async ({ body }, userId) => {
    const { group, params, attributes } = body
    return api.change(async (change, tell) => {
      const pairId = await requireMember(change, userId, group)
      if (hasStandIns && params.stand_in === 'true') {
        const own = { params: { ...params, isKeeper: 'false' } }
        return writeMessage(change, tell, { pairId, senderId: userId, body: own, attributes })
      }
      // Nobody adds words of their own to what the butler says.
      const { local_id } = attributes
      return postScheduled(change, tell, await bookOf(change, userId), Number(params.id), { local_id })
    })
  })

  onChat('POST', '/im/clear', { body: z.object({ group }) }, async ({ body }, userId) => {
    await api.change(async (change, tell) => {
      await clearHistory(change, tell, userId, await requireMember(change, userId, body.group))
    })
  })
}
