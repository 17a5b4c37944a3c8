import type { Insertable } from 'kysely'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Tell } from '../../core/Api'
import type { Change, Database } from '../../core/database'
import type { NoticeTable } from '../../core/schema'
import { now } from '../account/store'

export async function notify(
  change: Change,
  tell: Tell,
  notice: Omit<Insertable<NoticeTable>, 'at'>,
): Promise<void> {
  await change
    .insertInto('notice')
    .values({ ...notice, at: now() })
    .execute()
  await tell(notice.user_id, { type: TMMessageBodyType.notification })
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
