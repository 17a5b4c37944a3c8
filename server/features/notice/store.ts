import { type Insertable, type SelectQueryBuilder, sql } from 'kysely'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Tell } from '../../core/Api'
import { type Book, billsOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { now } from '../../core/moments'
import type { Notice, NoticeTable, Schema } from '../../core/schema'
import { keepNewest } from './keepNewest'

const noticesShown = 200

/** Of one person and kind. */
const mostNotices = 1000

export async function notify(
  change: Change,
  tell: Tell,
  notice: Omit<Insertable<NoticeTable>, 'at'>,
): Promise<void> {
  const { user_id, kind = 'message' } = notice
  await keepNewest(change, 'notice', sql`user_id = ${user_id} and kind = ${kind}`, mostNotices)
  await change
    .insertInto('notice')
    .values({ ...notice, at: now() })
    .execute()
  await tell(notice.user_id, { type: TMMessageBodyType.notification })
}

/** In place of an earlier one with that title: however often it happens, one is enough. */
export async function notifyAnew(
  change: Change,
  tell: Tell,
  notice: Omit<Insertable<NoticeTable>, 'at'> & { title: string },
): Promise<void> {
  await change
    .deleteFrom('notice')
    .where('user_id', '=', notice.user_id)
    .where('title', '=', notice.title)
    .execute()
  await notify(change, tell, notice)
}

/** The newest of a kind. Bills of a former book can't be opened any more. */
export function noticesOf(db: Database, book: Book, kind: Notice['kind']): Promise<Notice[]> {
  return db
    .selectFrom('notice')
    .selectAll()
    .where('user_id', '=', book.userId)
    .where('kind', '=', kind)
    .where(({ eb, exists, or }) =>
      or([
        eb('bill_id', 'is', null),
        exists(billsOf(db, book).select('id').where('id', '=', sql<number>`bill_id`)),
      ]),
    )
    .orderBy('id', 'desc')
    .limit(noticesShown)
    .execute()
}

/** Whoever has opened a bill knows what was said about it. */
export async function readNoticesOfBill(db: Database, userId: number, billId: number): Promise<void> {
  await db
    .updateTable('notice')
    .set({ is_read: 1 })
    .where('user_id', '=', userId)
    .where('bill_id', '=', billId)
    .where('is_read', '=', 0)
    .execute()
}

/** Whoever has come to that page by another way needs no notice of it. */
export async function readNoticesTo(
  change: Change,
  tell: Tell,
  userId: number,
  route: string,
): Promise<void> {
  const { numUpdatedRows } = await change
    .updateTable('notice')
    .set({ is_read: 1 })
    .where('user_id', '=', userId)
    .where('route', '=', route)
    .where('is_read', '=', 0)
    .executeTakeFirst()
  if (numUpdatedRows > 0) await tell(userId, { type: TMMessageBodyType.notification })
}

/** Before bills are deleted, as their notices go with them: whoever hasn't read one has fewer now. */
export async function tellNoticesGo(
  change: Change,
  tell: Tell,
  bills: SelectQueryBuilder<Schema, 'bill', object>,
): Promise<void> {
  const readers = await change
    .selectFrom('notice')
    .select('user_id')
    .distinct()
    .where('is_read', '=', 0)
    .where('bill_id', 'in', bills.select('bill.id'))
    .execute()
  for (const { user_id } of readers) await tell(user_id, { type: TMMessageBodyType.notification })
}

export async function deleteNoticeOfComment(change: Change, tell: Tell, commentId: number): Promise<void> {
  const notice = await change
    .deleteFrom('notice')
    .where('comment_id', '=', commentId)
    .returning(['user_id', 'is_read'])
    .executeTakeFirst()
  if (notice && !notice.is_read) await tell(notice.user_id, { type: TMMessageBodyType.notification })
}
