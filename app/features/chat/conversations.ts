import { chatPageSize } from '../../../shared/records/chat'
import { ChatSdkError, chatSdk, type SdkMessage, sdkMessageId } from '../../host/chatSdk'
import { userService } from '../account/UserService'
import { butlerService } from '../butler/ButlerService'
import { type ImMessageBody, MXIMChatType, MXIMMessageStatus } from './imTypes'
import { conversationKey, mxim } from './MXIM'
import { toImMessage } from './toImMessage'

/** The group of the two and their butler; empty without a partner. */
export const currentGroupId = (): string =>
  userService().getUserInfo()?.group_id || butlerService().currentButlerInfo?.group_id || ''

/** What the phone has of a conversation, the newest first. Nothing while nobody is signed in to the chat. */
export async function loadLocalMessages(conversationId: string): Promise<ImMessageBody[]> {
  const im = mxim()
  if (!(await im.ensureImLogin()) || !im.chatUser) {
    im.log.info('loadLocalMessages error : _userInfo is null')
    return []
  }
  const key = conversationKey(conversationId, im.chatUser.userId)
  if (!im.loaded.get(key)?.length) {
    const page = await loadLocalMessagePage(conversationId, '')
    im.loaded.set(key, page)
    const oldest = page.at(-1)
    if (oldest) setHistoryCursor(conversationId, oldest.id)
  }
  return messagesIn(conversationId, key)
}

/** Older than a message; the newest ones without it. */
export async function loadLocalMessagePage(
  conversationId: string,
  startId: string,
): Promise<ImMessageBody[]> {
  try {
    const page = await chatSdk.loadMessages({ conversation: conversationId, startId, count: chatPageSize })
    return newestFirst(page, 'unsupport msg')
  } catch (error) {
    mxim().log.warning(`loadMessages Exception : ${error}`)
    return []
  }
}

/** Loads older messages and gives everything that was loaded of the conversation, the newest first. */
export async function loadMessages(conversationId: string): Promise<ImMessageBody[]> {
  const im = mxim()
  if (!(await im.ensureImLogin()) || !im.chatUser) {
    im.log.info('loadMessages error : _userInfo is null')
    return []
  }
  const key = conversationKey(conversationId, im.chatUser.userId)
  const older = await loadOlderMessages(conversationId)
  const before = im.loaded.get(key) ?? []
  const known = new Set(before.map(({ id }) => id))
  im.loaded.set(key, [...before, ...older.filter(({ id }) => !known.has(id))])
  return messagesIn(conversationId, key)
}

const messagesIn = (conversationId: string, key: string) =>
  (mxim().loaded.get(key) ?? []).filter(({ receiver }) => receiver === conversationId)

/**
 * From the phone, then from the server. What fails can be tried again: the conversation doesn't count as complete, and
 * what was read until then counts.
 */
async function loadOlderMessages(conversationId: string): Promise<ImMessageBody[]> {
  const { log, complete, cursors } = mxim()
  if (complete.has(conversationId)) {
    log.info('no more his msgs')
    return []
  }
  const gathered: ImMessageBody[] = []
  let startId = cursors.get(conversationId) ?? ''
  const gather = async (load: typeof chatSdk.loadMessages, from: 'local' | 'remote') => {
    while (gathered.length < chatPageSize) {
      const page = await load({ conversation: conversationId, startId, count: chatPageSize })
      const [oldest] = page
      log.info(oldest ? `did load ${from} msgs(${page.length})` : `${from} empty.`)
      if (!oldest) return false
      gathered.push(...(await newestFirst(page)))
      startId = sdkMessageId(oldest)
    }
    return true
  }
  try {
    if (!(await gather(chatSdk.loadMessages, 'local')) && !(await gather(chatSdk.fetchHistory, 'remote')))
      complete.add(conversationId)
  } catch (error) {
    log.warning(`loadMessages Exception : ${error}`)
  }
  log.info(`Load Messages [${gathered.length}]`)
  if (startId) cursors.set(conversationId, startId)
  return gathered
}

async function newestFirst(
  page: readonly SdkMessage[],
  onUnknownKind = 'unsupported msg',
): Promise<ImMessageBody[]> {
  const messages: ImMessageBody[] = []
  for (const message of page.toReversed()) {
    const converted = await toImMessage(message)
    if (converted) messages.push(converted)
    else mxim().log.info(`${onUnknownKind} ${message.body.type}`)
  }
  return messages
}

/** The next older page begins there. */
export function setHistoryCursor(conversationId: string, id: string): void {
  mxim().cursors.set(conversationId, id)
  mxim().complete.delete(conversationId)
}

/** Takes an own message back on all phones. False when that didn't work. */
export async function revokeMessage(id: string): Promise<boolean> {
  try {
    await chatSdk.recallMessage(id)
  } catch (error) {
    mxim().log.warning(`revokeMessage Exception : ${error}`)
    return false
  }
  const message = mxim().findCachedMessage(id)
  if (message) {
    message.status = MXIMMessageStatus.revoke
    mxim().notifyMessageStatus(id, MXIMMessageStatus.revoke)
    await markMessageRevoked(message.source)
  }
  return true
}

/** A later load finds it taken back too. */
export async function markMessageRevoked(message: SdkMessage | null): Promise<void> {
  if (!message) return
  message.attributes = { ...message.attributes, revoke: true }
  await chatSdk.updateMessage(message)
}

/** The author hears that this message was read. */
export async function setGroupMessagesAsRead({ id }: ImMessageBody, groupId: string): Promise<void> {
  try {
    await chatSdk.ackGroupRead({ id, group: groupId })
  } catch (error) {
    mxim().log.warning(`setGroupMessagesAsRead Exception : ${error}`)
  }
}

export async function ackGroupReadForOwnMessage(message: ImMessageBody): Promise<void> {
  if (message.sender === userService().getUserInfo()?.im_name)
    await setGroupMessagesAsRead(message, currentGroupId())
}

/** Everything in the group counts as read, as when somebody leaves the chat. */
export async function sendConversation(groupId: string): Promise<void> {
  try {
    await chatSdk.markConversationRead(groupId)
    await mxim().refreshUnreadCount(groupId, MXIMChatType.groupChat)
  } catch (error) {
    mxim().log.warning(`sendConversation Exception ${error}`)
  }
}

/**
 * Empties the chat on this phone, and of the group that is named also this person's copy on the server. The partner
 * keeps theirs. False when it didn't work.
 */
export async function clearAllChatHistory(group = ''): Promise<boolean> {
  // A start may learn that the partnership has ended before the phone has its chat.
  if (!(await mxim().ready.promise)) return false
  try {
    await chatSdk.deleteAllMessages(group ? { group } : {})
  } catch (error) {
    const why = error instanceof ChatSdkError ? `${error.code}, ${error.message}` : error
    mxim().log.warning(`deleteAllMessageAndConversation error: ${why}`)
    return false
  }
  forgetHistory()
  return true
}

export function forgetHistory(): void {
  mxim().forgetLoaded()
  mxim().tellListeners((listener) => listener.onHistoryCleared?.())
}
