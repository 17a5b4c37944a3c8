import { type NoticeItemModel, NotificationSummary } from '../../../shared/records/notice'
import { ObservableList } from '../../core/ObservableList'
import { single } from '../../core/single'
import { apiGet } from '../../net/apiRequest'

/** What the partner wrote and chose, read or not. Bills are marked by it. */
export const notificationStore = single(() => new ObservableList<NoticeItemModel>())

const unread = 0

/** The newest notice about a bill that wasn't read; none when all were. */
export function noticeIdOfFlow(notices: readonly NoticeItemModel[], billId: number): number | null {
  return notices.find(({ flow_id, status }) => flow_id === billId && status === unread)?.id ?? null
}

export async function loadNotificationSummary(): Promise<void> {
  const summary = (await apiGet('/api/notifications', NotificationSummary)).dataOnSuccess
  if (summary) notificationStore().replaceObservableList(summary.user_message.notifications)
}
