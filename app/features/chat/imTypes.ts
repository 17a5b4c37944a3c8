import { enumeration, type MemberOf } from '../../../shared/enumeration'
import type { JsonObject } from '../../../shared/json'
import type { SdkMessage } from '../../host/chatSdk'

/** What last happened to the chat's connection or login. */
export const MXIMStatus = enumeration('MXIMStatus', {
  init: {},
  connectOK: {},
  disconnect: {},
  kickoff: {},
  logined: {},
  logout: {},
  offlineMessagesSyncStart: {},
  offlineMessagesSyncFinish: {},
  tokenWillExpire: {},
  tokenDidExpire: {},
})
export type MXIMStatus = MemberOf<typeof MXIMStatus>

const chatTypes = { chat: {}, groupChat: {}, chatRoom: {} }
/** Of a conversation. */
export const MXIMChatType = enumeration('MXIMChatType', chatTypes)
export type MXIMChatType = MemberOf<typeof MXIMChatType>
/** Of a message. */
export const MXIMMessageChatType = enumeration('MXIMMessageChatType', chatTypes)
export type MXIMMessageChatType = MemberOf<typeof MXIMMessageChatType>

export const MXIMMessageType = enumeration('MXIMMessageType', {
  text: {},
  custom: {},
  cmd: {},
  buildin: {},
  unkonw: {},
})
export type MXIMMessageType = MemberOf<typeof MXIMMessageType>

export const MXIMMessageStatus = enumeration('MXIMMessageStatus', {
  create: {},
  sending: {},
  success: {},
  fail: {},
  unread: {},
  normal: {},
  /** Taken back by its author. */
  revoke: {},
  undo: {},
})
export type MXIMMessageStatus = MemberOf<typeof MXIMMessageStatus>

export const MXIMSendMSGStatus = enumeration('MXIMSendMSGStatus', { ok: {}, loginFail: {}, unknowFail: {} })
export type MXIMSendMSGStatus = MemberOf<typeof MXIMSendMSGStatus>

/** What the codes of the chat service mean. */
export const MXIMError = enumeration('MXIMError', {
  unknown: { code: -1 },
  notLoggedIn: { code: 201 },
  noPermission: { code: 210 },
  banned: { code: 215 },
  bannedAll: { code: 219 },
  userNotFriend: { code: 221 },
  serverNotReachable: { code: 300 },
  messageError: { code: 500 },
  messageIllegal: { code: 501 },
  userNotInWhiteList: { code: 507 },
  messageInterceptedByServer: { code: 508 },
  messageFrequencyLimit: { code: 509 },
  messageSizeLimit: { code: 510 },
  notJoinedGroup: { code: 602 },
  notJoinedChatroom: { code: 702 },
})
export type MXIMError = MemberOf<typeof MXIMError>

export type ImLoginResult = 'ok' | 'failLogout'

/** Somebody as the chat knows them. */
export interface ImUserInfo {
  userId: string
  nickname: string
  avatarUrl: string
}

/** A message of the chat. Caches and lists share it, so that a change of its status shows everywhere. */
export interface ImMessageBody {
  conversationId: string
  sender: string
  /** In a group its id. */
  receiver: string
  type: MXIMMessageType
  chatType: MXIMMessageChatType
  /** None for what the app built itself. */
  source: SdkMessage | null
  /** ms since the epoch, by the server's clock; 0 for what the app built itself */
  time: number
  isOnline: boolean
  status: MXIMMessageStatus
  /** Empty for what the app built itself. */
  id: string
  senderProfile: ImUserInfo | null
  /** What goes along; of the app's own kinds also their parameters. */
  extension: JsonObject | null
  text: string | null
}

/** One row of a list of messages. */
export interface ImMessage {
  body: ImMessageBody
  sentByMe: boolean
  /** Empty when unknown. */
  avatarUrl: string
}

/** What a list of messages, or whoever counts them, wants to hear. */
export interface ImClientListener {
  /** The client can be asked. */
  onReady?(): void
  onCommand?(command: ImMessageBody): unknown
  onNewMessage?(message: ImMessageBody): void
  /** It may have had another id until now. */
  onMessageUpdated?(formerId: string, message: ImMessageBody): void
  onMessageStatus?(id: string, status: MXIMMessageStatus): void
  onGroupRead?(): void
  onReactionsChanged?(): void
  onUnreadCount?(count: number): void
  onHistoryCleared?(): void
}
