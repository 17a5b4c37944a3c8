import { type Selectable, sql } from 'kysely'
import { groupBy } from '../../../shared/groupBy'
import { BugStatus, type FeedbackResourceModel, SopFileType } from '../../../shared/records/feedback'
import type { Tell } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import type { Change, Database } from '../../core/database'
import { now } from '../../core/moments'
import type { FeedbackReplyTable, FeedbackTable } from '../../core/schema'
import { notify, readNoticesTo } from '../notice/store'

export type Feedback = Selectable<FeedbackTable>
type Reply = Selectable<FeedbackReplyTable>

/** Where the app shows them. */
const answersRoute = '/sop_home/sop_recored'

/** What the app calls this business. */
export const business = 'fenmo'

export const attachmentsOf = (feedback: Feedback): FeedbackResourceModel[] => JSON.parse(feedback.attachments)

/** What honest people send in years. */
const mostShown = 300

/** What somebody has sent, newest first, with what was said to it. */
export async function feedbackOf(db: Database, userId: number): Promise<(Feedback & { replies: Reply[] })[]> {
  const sent = await db
    .selectFrom('feedback')
    .selectAll()
    .where('user_id', '=', userId)
    .orderBy('id', 'desc')
    .limit(mostShown)
    .execute()
  const replies = await db
    .selectFrom('feedback_reply')
    .selectAll()
    .where(
      'feedback_id',
      'in',
      sent.map(({ id }) => id),
    )
    .orderBy('id')
    .execute()
  const repliesTo = groupBy(replies, (reply) => reply.feedback_id)
  return sent.map((feedback) => ({ ...feedback, replies: repliesTo.get(feedback.id) ?? [] }))
}

/** As the app reads it. Moments go out without a zone: it shows them as they come. */
export function shownFeedback(feedback: Feedback & { replies: Reply[] }, origin: string) {
  const shown = ({ url, type }: FeedbackResourceModel) => ({ url: shownAddress(url, origin), type })
  const { replies } = feedback
  return {
    id: feedback.id,
    biz: business,
    desc: feedback.description,
    category: feedback.category,
    date: feedback.happened_at,
    resources: attachmentsOf(feedback).map(shown),
    status: (feedback.is_done ? BugStatus.conmpleted : BugStatus.inRepair).value,
    created_at: feedback.created_at,
    feedback_type: feedback.kind,
    // An empty list would draw a line.
    ...(replies.length > 0 && {
      reply: replies.map(({ text, picture, created_at }) => ({
        text,
        created_at,
        resources: picture ? [shown({ url: picture, type: SopFileType.image.name })] : [],
      })),
    }),
  }
}

/** Somebody may have sent far more than was ever answered. */
const isUnreadBy = (userId: number) => sql<boolean>`is_read = 0 and ${userId} =
  (select user_id from feedback where feedback.id = feedback_id)`

export async function countUnreadReplies(db: Database, userId: number): Promise<number> {
  const { count } = await db
    .selectFrom('feedback_reply')
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .where(isUnreadBy(userId))
    .executeTakeFirstOrThrow()
  return count
}

export async function markRepliesRead(change: Change, tell: Tell, userId: number): Promise<void> {
  await readNoticesTo(change, tell, userId, answersRoute)
  await change.updateTable('feedback_reply').set({ is_read: 1 }).where(isUnreadBy(userId)).execute()
}

/** The picture is a file of the storage, or none. A notice leads to the answer, which nobody would look for. */
export async function replyToFeedback(
  change: Change,
  tell: Tell,
  { id, user_id }: Pick<Feedback, 'id' | 'user_id'>,
  text: string,
  picture = '',
): Promise<void> {
  await change
    .insertInto('feedback_reply')
    .values({ feedback_id: id, text, picture, created_at: now() })
    .execute()
  const title = '你的反馈有回复啦'
  await notify(change, tell, { user_id, kind: 'system', title, content: text, route: answersRoute })
}
