import type { JsonObject } from '../../../shared/json'

/** How the phone shows what the app itself announces, and under which heading of its settings new messages stand. */
export const notificationIcon = { defaultIcon: 'mipmap/ic_launcher' }
export const newMessageChannel = { id: 'newMessage', name: 'New message' }

interface ChatMessage {
  /** Of a text message. */
  text?: string
  /** Of one of the app's own kinds. */
  extension?: JsonObject
}

/** What the phone shows of a message that comes while nobody looks at the chat. */
export function newMessageNotificationText({ text, extension }: ChatMessage): string {
  const content = text ?? extension?.content
  return typeof content === 'string' && content ? content : '您有一条新消息'
}
