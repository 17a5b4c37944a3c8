import type { JsonObject } from '../../shared/json'
import { host } from './bridge'

export const chatSdkChannelName = 'chat_sdk'

/** What a message holds. The service also knows kinds that this app never writes. */
type SdkMessageBody =
  | { type: 'text'; text: string }
  | { type: 'cmd'; action: string }
  | { type: 'custom'; event: string; params: Record<string, string> }
  | { type: 'image' | 'video' | 'location' | 'voice' | 'file' | 'combined' }

export type SdkChatType = 'chat' | 'groupChat' | 'chatRoom'

/** A message as the phone keeps it. */
export interface SdkMessage {
  /** None until it was sent. */
  id: string | null
  localId: string
  conversation: string
  from: string
  /** In a group its id. */
  to: string
  /** ms since the epoch, by the server's clock */
  at: number
  chatType: SdkChatType
  status: 'create' | 'progress' | 'success' | 'fail'
  isRead: boolean
  /** False for what came while this phone was away. */
  isOnline: boolean
  attributes: JsonObject
  body: SdkMessageBody
}

/** By which it is known: the id of a message that wasn't sent yet is the phone's own. */
export const sdkMessageId = ({ id, localId }: SdkMessage) => id ?? localId

export interface SdkProfile {
  userId: string
  nickname: string
  avatarUrl: string
}

/** Why the service or the phone refuses something. */
export class ChatSdkError extends Error {
  override readonly name = 'ChatSdkError'

  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

/** What the phone tells of the chat, and what comes with it. */
export interface ChatSdkEvents {
  connected: undefined
  disconnected: undefined
  loggedInOnOtherDevice: string
  kickedByOtherDevice: undefined
  tokenWillExpire: undefined
  tokenDidExpire: undefined
  offlineSyncStarted: undefined
  offlineSyncFinished: undefined
  messagesReceived: SdkMessage[]
  commandsReceived: SdkMessage[]
  messagesRead: SdkMessage[]
  groupMessagesRead: SdkMessage[]
  messagesRecalled: { id: string; message: SdkMessage | null }[]
  messageContentChanged: SdkMessage
  conversationUpdated: undefined
  /** In another window, or on the server. */
  historyCleared: undefined
  conversationRead: { from: string; to: string }
  reactionsChanged: JsonObject[]
  sendSucceeded: { localId: string; message: SdkMessage }
  sendFailed: { localId: string; message: SdkMessage; error: { code: number; description: string } }
}

export interface HistoryPage {
  conversation: string
  /** The page holds what is older than this message; the newest ones without it. */
  startId: string
  count: number
}

const ask =
  <Argument = void, Answer = void>(method: string) =>
  (argument: Argument) =>
    host.invoke<Answer>(chatSdkChannelName, method, argument)

/** The chat service's own client on the phone. */
export const chatSdk = {
  initialise: ask<JsonObject>('initialise'),
  /** From now on it tells what happens. */
  startCallback: ask('startCallback'),
  currentUser: ask<void, string | null>('currentUser'),
  isLoggedInBefore: ask<void, boolean>('isLoggedInBefore'),
  login: ask<{ userId: string; pwdOrToken: string; isPassword: false }>('login'),
  /** No push of the chat reaches this phone any more. */
  logout: () => ask<{ unbindToken: boolean }>('logout')({ unbindToken: true }),
  updateImPushStyle: ask<{ pushStyle: number }>('updateImPushStyle'),
  updatePushNickname: ask<{ nickname: string }>('updatePushNickname'),
  fetchProfiles: ask<string[], SdkProfile[]>('fetchProfiles'),
  /** Of one conversation, or of all. */
  unreadCount: ask<{ conversation?: string; chatType?: SdkChatType }, number>('unreadCount'),
  /** Both give a page in the order of time. */
  loadMessages: ask<HistoryPage, SdkMessage[]>('loadMessages'),
  fetchHistory: ask<HistoryPage, SdkMessage[]>('fetchHistory'),
  /** Its end comes as `sendSucceeded` or `sendFailed`. */
  sendMessage: ask<SdkMessage>('sendMessage'),
  recallMessage: ask<string>('recallMessage'),
  updateMessage: ask<SdkMessage>('updateMessage'),
  ackGroupRead: ask<{ id: string; group: string }>('ackGroupRead'),
  markConversationRead: ask<string>('markConversationRead'),
  /** On this phone, and of that group also this person's copy on the server. */
  deleteAllMessages: ask<{ group?: string }>('deleteAllMessages'),
}

/** Takes what the phone tells. A later call takes the place of the one before. */
export function handleChatSdkEvents(
  handlers: {
    [Event in keyof ChatSdkEvents]: (argument: ChatSdkEvents[Event]) => unknown
  },
): void {
  host.handle(chatSdkChannelName, (event, argument) =>
    handlers[event as keyof ChatSdkEvents]?.(argument as never),
  )
}
