import { enumeration, type MemberOf } from '../enumeration'
import { lenient, listOf, objectOf, record, type ValueOf } from '../record'

/** Something that the person may not have seen yet. */
export const NoticeItemModel = record({
  id: lenient.int,
  content: lenient.text,
  datetime: lenient.text,
  /** The app's route to open; it may hold a query. */
  route: lenient.text,
  /** A web address to open. */
  link: lenient.text,
  /** 0 unread, 1 read */
  status: lenient.int,
  title: lenient.text,
  image: lenient.text,
  /** The bill it is about, 0 for none. */
  flow_id: lenient.int,
  reaction_id: lenient.text,
})
export type NoticeItemModel = ValueOf<typeof NoticeItemModel>

export const NoticeGroupModel = record({
  unread: lenient.int,
  notifications: listOf(NoticeItemModel),
})
export type NoticeGroupModel = ValueOf<typeof NoticeGroupModel>

export const NotificationSummary = record({
  user_message: objectOf(NoticeGroupModel),
  system_message: objectOf(NoticeGroupModel),
  campaign_message: objectOf(NoticeGroupModel),
})
export type NotificationSummary = ValueOf<typeof NotificationSummary>

/** The tabs of the message centre, each with its group. */
export const NotificationType = enumeration('NotificationType', {
  message: { label: '消息', group: 'user_message' },
  system: { label: '系统', group: 'system_message' },
  campaign: { label: '活动', group: 'campaign_message' },
})
export type NotificationType = MemberOf<typeof NotificationType>
