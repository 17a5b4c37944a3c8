import { z } from 'zod'
import type { Api, Call } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import { Refusal } from '../../core/Refusal'
import { chatSignInOf, chatTokenOf, openChatAccount } from './accounts'
import { clearHistory, markRead, messagesBefore, recallMessage, requireMember } from './store'

const group = z.string().max(20)
const id = z.number().int()
const digits = z.coerce.number().int()

export function chatRoutes(api: Api): void {
  const { db, keys } = api.services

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
    api.open(method, path, schemas, async (call) => {
      const signIn = await chatSignInOf(api.services, call.token)
      if (typeof signIn === 'string') throw new Refusal('聊天登录已失效', 401)
      return handle(call, signIn.user.id)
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
      .select(['im_name', 'nickname', 'avatar'])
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

  onChat('POST', '/im/recall', { body: z.object({ id }) }, ({ body }, userId) =>
    api.change((change, tell) => recallMessage(change, tell, userId, body.id)),
  )

  onChat('POST', '/im/clear', { body: z.object({ group }) }, async ({ body }, userId) => {
    await api.change(async (change, tell) => {
      await clearHistory(change, tell, userId, await requireMember(change, userId, body.group))
    })
  })
}
