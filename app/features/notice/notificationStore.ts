import { type NoticeItemModel, NotificationSummary, NotificationType } from '../../../shared/records/notice'
import { AnswerOrder } from '../../core/AnswerOrder'
import { ValueNotifier } from '../../core/Observable'
import { ObservableList } from '../../core/ObservableList'
import { single } from '../../core/single'
import { apiGet } from '../../net/apiRequest'
import { replyOwner } from '../../net/NetHostAdapter'
import { Retry } from '../../net/Retry'

/** What the partner wrote and chose, read or not. Bills are marked by it. */
export const notificationStore = single(() => new ObservableList<NoticeItemModel>())

const unread = 0

/** The newest notice about a bill, read or not. Notices about no bill name the bill 0. */
export function noticeIdOfFlow(notices: readonly NoticeItemModel[], billId: number): number | null {
  if (billId === 0) return null
  return notices.find(({ flow_id }) => flow_id === billId)?.id ?? null
}

export const hasUnreadNoticeForFlow = (notices: readonly NoticeItemModel[], billId: number): boolean =>
  billId !== 0 && notices.some(({ flow_id, status }) => flow_id === billId && status === unread)

/** How many notices of all kinds were not read yet. */
export const unreadNoticeCount = single(() => new ValueNotifier(0))

const loads = single(() => new AnswerOrder())
const retry = single(() => new Retry(loadNotificationSummary))

/** As they last came; none until they have. */
export const newestNotices = single(() => new ValueNotifier<NotificationSummary | null>(null))

/** Whether the server points to a page that the person hasn't opened since. */
export const hasNoticeTo = (summary: NotificationSummary | null, route: string): boolean =>
  summary?.system_message.notifications.some(
    (notice) => notice.route === route && notice.status === unread,
  ) ?? false

/** All notices as they are now; none when they didn't come. */
export async function loadNotificationSummary(): Promise<NotificationSummary | null> {
  const answer = loads().ask()
  const owner = replyOwner()
  const reply = await apiGet('/api/notifications', NotificationSummary)
  retry().heed(reply)
  const { dataOnSuccess: summary, isKept } = reply
  if (!summary || owner !== replyOwner()) return null
  // In an answer that was kept nothing has been read since.
  if (answer.isLate() || (isKept && newestNotices().value)) return newestNotices().value
  answer.take()
  newestNotices().value = summary
  unreadNoticeCount().value = NotificationType.members.reduce(
    (sum, { group }) => sum + summary[group].unread,
    0,
  )
  notificationStore().replaceObservableList(summary.user_message.notifications)
  return summary
}

/** They belong to one person and one book. */
export function forgetNotices(): void {
  newestNotices().value = null
  notificationStore().clearList()
  unreadNoticeCount().value = 0
}
