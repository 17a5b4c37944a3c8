import { enumeration, type MemberOf } from '../enumeration'
import type { JsonObject } from '../json'
import { lenient, optionalListOf, record, strict, type ValueOf } from '../record'

/** What a message of the app's own kinds shows. Its value stands in the parameter "msg_type". */
export const CustomMessageType = enumeration('CustomMessageType', {
  time: { value: 'time_stamp' },
  save: { value: 'save' },
  flow: { value: 'flow' },
  summary: { value: 'summary' },
  notice: { value: 'notice' },
  link: { value: 'link' },
  /** It leads the person alone to a page. */
  hint: { value: 'system_link' },
  ocr: { value: 'ocr' },
  savePlan: { value: 'plan' },
  audio: { value: 'audio' },
  image: { value: 'image' },
  unknown: { value: 'unknown' },
})
export type CustomMessageType = MemberOf<typeof CustomMessageType>

/** The name and the token by which somebody is signed in to the chat. */
export const ImAccountModel = record({ id: strict.int, im_name: strict.text, im_token: strict.text })
export type ImAccountModel = ValueOf<typeof ImAccountModel>

/** A question that the butler can answer: what it shows as, and what is sent. */
export const ChatTextModel = record({ content: lenient.text, chat_text: lenient.text })
export type ChatTextModel = ValueOf<typeof ChatTextModel>

export const ChatTextListModel = record({ list: optionalListOf(ChatTextModel) })
export type ChatTextListModel = ValueOf<typeof ChatTextListModel>

type ChatMessageBody =
  | { type: 'text'; text: string }
  /** One of the app's own kinds. */
  | { type: 'custom'; params: Record<string, string> }

/** A message as the chat service hands it out. */
export interface SentChatMessage {
  /** A later message has a greater one. */
  id: number
  /** Its own id at first; each change gives it a greater one. */
  number: number
  group: string
  from: string
  /** ms since the epoch */
  at: number
  body: ChatMessageBody
  /** What goes along: how it is announced, and "revoke" once it was taken back. */
  attributes: JsonObject
}

/** How far the chat of a group was read. */
export interface ChatReadState {
  group: string
  unread: number
  /** The newest message that its reader has seen, and that the others have. */
  read: number
  readByOthers: number
  /** What is older its reader has cleared away. */
  cleared: number
}

/** Why the service ends a connection for good. */
export type ChatRefusal = 'kicked' | 'signedOut'

/** One line of a phone's connection to the chat service. */
export type ChatLine =
  /**
   * Everything up to this number is known, or was never asked for. `isLost` says that the server no longer has what the
   * phone knows, as after a backup was brought back: the phone forgets it.
   */
  | { chatFrom: number; isLost: boolean }
  /** The connection runs. The newest command message has this id. */
  | { newest: number; time: string }
  /** A command message. */
  | { id: number; text: string }
  | { messages: SentChatMessage[]; isMissed: boolean }
  /** None while the person is in no group. */
  | { readState: ChatReadState | null }
  /** Everything that was missed has come. */
  | { isSynced: true }
  | { refusal: ChatRefusal }

/** The butler writes under a name that begins so; no person's does. */
export const keeperNamePrefix = 'keeper'

/** How many messages of the history come at once. */
export const chatPageSize = 50
