import { z } from 'zod'
import type { Api, Tell } from '../../core/Api'
import { countAttempt } from '../../core/attempts'
import { assetEntryKinds, bookOf } from '../../core/book'
import type { Change } from '../../core/database'
import { now } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { requireRoom } from '../../core/requireRoom'
import type { User } from '../../core/schema'
import { completeDailyTask } from '../assistant/dailyTasks'
import { push } from '../notice/push'
import { deleteNoticeOfComment, notify } from '../notice/store'
import { billChanged } from './messages'
import { reactionEmojis } from './reactionEmojis'
import { requireBill } from './store'

/** Of one person on one bill. */
const mostComments = 100

const billId = z.number('账单不存在!').int('账单不存在!')
const newComment = z.object({
  id: billId,
  text: z.string('评论不能为空哦~').trim().min(1, '评论不能为空哦~').max(200, '文字过长'),
})
const talkedMuch = new Refusal('今天的评论和表情太多啦，明天再来吧~')
const newReaction = z.object({
  id: billId,
  emoji: z.enum(
    reactionEmojis.map(({ emoji }) => emoji),
    '表情不正确',
  ),
})

/** Partners talk about a bill: they write comments and answer with an emoji. */
export function talkRoutes(api: Api): void {
  api.on('GET', '/api/flows/reaction/emoji', {}, async () => ({ list: reactionEmojis }))

  api.on('POST', '/api/flows/comment', { body: newComment }, (call) =>
    api
      .once<number>(call, async (change, tell, made) => {
        const { caller, body } = call
        const partner = await partnerAt(change, caller, body.id)
        if (made) {
          // The same comment in other words: what it said before goes, from the partner's notices too.
          await change.deleteFrom('comment').where('id', '=', made).where('bill_id', '=', body.id).execute()
          await change.deleteFrom('notice').where('comment_id', '=', made).execute()
        }
        const own = change
          .selectFrom('comment')
          .where('bill_id', '=', body.id)
          .where('author_id', '=', caller.id)
        await requireRoom(own, mostComments, '条评论')
        await countAttempt(change, 'talk', String(caller.id), talkedMuch)
        const { id } = await change
          .insertInto('comment')
          .values({ bill_id: body.id, author_id: caller.id, text: body.text, at: now() })
          .returning('id')
          .executeTakeFirstOrThrow()
        if (!made) await completeDailyTask(change, caller.id, 'comment')
        if (partner) {
          await tell(partner.id, billChanged(body.id))
          const content = `${caller.nickname}评论了账单：${body.text}`
          await notify(change, tell, { user_id: partner.id, bill_id: body.id, comment_id: id, content })
          const pushed = {
            title: `${caller.nickname}评论了账单`,
            text: body.text,
            route: '/bill/select_transaction_details',
            extra: { flow_id: body.id },
          }
          await push(change, partner.id, 'comment', pushed, { comment_id: id })
        }
        return id
      })
      .then(() => null),
  )

  const oneComment = '/api/flows/comment/:bill{[0-9]+}/:comment{[0-9]+}'
  api.on('DELETE', oneComment, {}, (call) =>
    api.once(call, async (change, tell) => {
      const { caller, param } = call
      const bill = Number(param('bill'))
      const partner = await partnerAt(change, caller, bill)
      const deleted = await change
        .deleteFrom('comment')
        .where('id', '=', Number(param('comment')))
        .where('bill_id', '=', bill)
        .where('author_id', '=', caller.id)
        .returning('id')
        .executeTakeFirst()
      if (!deleted) throw new Refusal('只能删除自己的评论哦~')
      await deleteNoticeOfComment(change, tell, deleted.id)
      if (partner) await tell(partner.id, billChanged(bill))
    }),
  )

  api.on('POST', '/api/flows/reaction', { body: newReaction }, (call) =>
    api.once(call, async (change, tell) => {
      const { caller } = call
      const { id, emoji } = call.body
      const partner = await partnerAt(change, caller, id)
      await change
        .insertInto('reaction')
        .values({ bill_id: id, emoji, at: now() })
        .onConflict((conflict) => conflict.columns(['bill_id', 'emoji']).doNothing())
        .execute()
      const reaction = await change
        .selectFrom('reaction')
        .selectAll()
        .where('bill_id', '=', id)
        .where('emoji', '=', emoji)
        .executeTakeFirstOrThrow()
      await join(change, tell, caller, partner, reaction)
    }),
  )

  /** The caller joins the others who chose this emoji, or leaves them. */
  const oneReaction = '/api/flows/reaction/:bill{[0-9]+}/:reaction{[0-9]+}/:from'
  api.on('PUT', oneReaction, {}, (call) =>
    api.once(call, async (change, tell) => {
      const { caller, param } = call
      const bill = Number(param('bill'))
      const partner = await partnerAt(change, caller, bill)
      const reaction = await change
        .selectFrom('reaction')
        .selectAll()
        .where('id', '=', Number(param('reaction')))
        .where('bill_id', '=', bill)
        .executeTakeFirst()
      if (!reaction) throw new Refusal('表情已撤回', 404)
      if (await leave(change, caller, reaction.id)) {
        if (partner) await tell(partner.id, billChanged(bill))
      } else {
        await join(change, tell, caller, partner, reaction)
      }
    }),
  )
}

/** The partner with whom the caller keeps this bill. Refused when the bill is gone or another pair's. */
async function partnerAt(change: Change, caller: User, billId: number): Promise<User | null> {
  const book = await bookOf(change, caller.id)
  const { flow_type } = await requireBill(change, book, billId)
  if (assetEntryKinds.includes(flow_type)) throw new Refusal('这条记录只有自己能看到哦~')
  return book.partner
}

async function join(
  change: Change,
  tell: Tell,
  caller: User,
  partner: User | null,
  { id, bill_id, emoji }: { id: number; bill_id: number; emoji: string },
): Promise<void> {
  await countAttempt(change, 'talk', String(caller.id), talkedMuch)
  const joined = await change
    .insertInto('reaction_user')
    .values({ reaction_id: id, user_id: caller.id })
    .onConflict((conflict) => conflict.doNothing())
    .returning('user_id')
    .executeTakeFirst()
  if (!joined || !partner) return
  await tell(partner.id, billChanged(bill_id))
  const content = `${caller.nickname}给账单回了一个${emoji}`
  await notify(change, tell, { user_id: partner.id, bill_id, reaction_id: id, content })
}

/** Whether the caller was there. A reaction without anybody goes. */
async function leave(change: Change, caller: User, reactionId: number): Promise<boolean> {
  const left = await change
    .deleteFrom('reaction_user')
    .where('reaction_id', '=', reactionId)
    .where('user_id', '=', caller.id)
    .returning('user_id')
    .executeTakeFirst()
  await change
    .deleteFrom('reaction')
    .where('id', '=', reactionId)
    .where(({ not, exists, selectFrom }) =>
      not(exists(selectFrom('reaction_user').select('user_id').where('reaction_id', '=', reactionId))),
    )
    .execute()
  return left !== undefined
}
