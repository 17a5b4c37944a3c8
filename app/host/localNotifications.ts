import { host } from './bridge'

export const localNotificationsChannelName = 'local_notifications'

/** What the app itself announces on the phone. */
export interface LocalNotification {
  /** One with the same id takes its place. */
  id: number
  title: string
  text: string
  /** What the app gets by a tap. */
  payload: string
  /** The heading of the phone's settings under which it stands. */
  channel: { id: string; name: string }
}

export const showLocalNotification = (notification: LocalNotification) =>
  host.invoke(localNotificationsChannelName, 'show', notification)
