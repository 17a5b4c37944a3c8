import type { JsonObject } from '../../../shared/json'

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
