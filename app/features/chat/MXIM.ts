import { completer } from '../../core/completer'
import { getLogger } from '../../core/log'
import { ValueNotifier } from '../../core/Observable'
import { single } from '../../core/single'
import { chatSdk } from '../../host/chatSdk'
import type { ImClientConfig } from './imConfig'
import {
  type ImClientListener,
  type ImLoginResult,
  type ImMessageBody,
  type ImUserInfo,
  MXIMChatType,
  type MXIMMessageStatus,
  MXIMStatus,
} from './imTypes'
import type { MessageInterceptor } from './interceptors'

interface PendingLogin {
  ended: AbortController
  result: Promise<ImLoginResult>
}

/**
 * The app's chat client. It knows who is signed in to the chat, what was loaded of it, and who wants to hear of it.
 * Sign-in: `imSignIn`; what comes in: `incoming`; the history: `conversations`.
 */
export class MXIM {
  readonly log = getLogger('MX_Open_IM')
  config: ImClientConfig | null = null
  readonly status = new ValueNotifier<MXIMStatus>(MXIMStatus.init)
  /** True once the phone's client runs, false when it can't. */
  readonly ready = completer<boolean>()
  readonly requestInterceptors: MessageInterceptor[] = []
  readonly responseInterceptors: MessageInterceptor[] = []
  /** By `conversationKey`, the newest first. */
  readonly loaded = new Map<string, ImMessageBody[]>()
  /** Where the next older page of a conversation begins. */
  readonly cursors = new Map<string, string>()
  /** Conversations of which everything was loaded. */
  readonly complete = new Set<string>()
  readonly profiles = new Map<string, ImUserInfo>()
  /** None while nobody is signed in to the chat. */
  chatUser: ImUserInfo | null = null
  /** Who is signed in to the chat, or about to be, and by which token. */
  chatAccount = ''
  pendingLogin: PendingLogin | null = null
  /** Pages on which somebody is looking at the chat. */
  readonly pagesInView = new Set<object>()
  readonly unreadCount = new ValueNotifier(0)
  private readonly listeners = new Set<ImClientListener>()

  /** Ends with the returned function. */
  addListener(listener: ImClientListener): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  tellListeners(tell: (listener: ImClientListener) => void): void {
    for (const listener of [...this.listeners]) tell(listener)
  }

  onImStatusChanged(status: MXIMStatus): void {
    this.log.info(`_didChangeIMStatus ${status}`)
    this.status.value = status
    this.log.info(`_onStatusChanged ${status}`)
  }

  /** Whether somebody is signed in to the chat, once a login that is under way has ended. It starts none. */
  async ensureImLogin(): Promise<boolean> {
    if (this.chatUser) return true
    if (!(await this.ready.promise)) return false
    return (await this.pendingLogin?.result) === 'ok'
  }

  /** Also ends a login that still tries. */
  async logoutIm(): Promise<boolean> {
    this.log.info('will logout')
    this.pendingLogin?.ended.abort()
    this.pendingLogin = null
    this.chatUser = null
    this.chatAccount = ''
    this.forgetLoaded()
    this.profiles.clear()
    this.unreadCount.value = 0
    try {
      await chatSdk.logout()
      this.onImStatusChanged(MXIMStatus.logout)
      return true
    } catch (error) {
      this.log.warning(`LogOut Exception : ${error}`)
      return false
    }
  }

  /** What was loaded of the chat is loaded anew. */
  async resetImConversation(conversationId: string): Promise<boolean> {
    if (!(await this.ensureImLogin())) return false
    this.loaded.clear()
    this.markConversationClosed(conversationId)
    return true
  }

  /** The next load begins with the newest messages again. An empty id means all conversations. */
  markConversationClosed(conversationId: string): void {
    if (!conversationId) {
      this.cursors.clear()
      this.complete.clear()
    }
    this.cursors.delete(conversationId)
    this.complete.delete(conversationId)
  }

  forgetLoaded(): void {
    this.loaded.clear()
    this.markConversationClosed('')
  }

  /** Of one conversation, or of all. */
  async refreshUnreadCount(
    conversationId?: string,
    chatType: MXIMChatType = MXIMChatType.chat,
  ): Promise<void> {
    const of = conversationId === undefined ? {} : { conversation: conversationId, chatType: chatType.name }
    const count = conversationId === '' ? 0 : await chatSdk.unreadCount(of)
    this.unreadCount.value = count
    this.tellListeners((listener) => listener.onUnreadCount?.(count))
  }

  findCachedMessage(id: string): ImMessageBody | null {
    for (const messages of this.loaded.values()) {
      const found = messages.find((message) => message.id === id)
      if (found) return found
    }
    return null
  }

  notifyMessageStatus(id: string, status: MXIMMessageStatus): void {
    this.tellListeners((listener) => listener.onMessageStatus?.(id, status))
  }

  /** Nobody while nobody is signed in, and for somebody who isn't in the group. */
  async getImUserInfo(userId: string): Promise<ImUserInfo | null> {
    const known = this.profiles.get(userId)
    if (known) return known
    if (!(await this.ensureImLogin())) return null
    try {
      const [profile] = await chatSdk.fetchProfiles([userId])
      if (profile) this.profiles.set(userId, profile)
      return profile ?? null
    } catch (error) {
      this.log.warning(`getUserInfo Exception : ${error}`)
      return null
    }
  }
}

export const mxim = single(() => new MXIM())

/** Under which the messages of a conversation are kept: a group's id, or the two people of a chat. */
export function conversationKey(first: string, second: string): string {
  const isNumber = (id: string) => /^[+-]?\d+$/.test(id)
  if (isNumber(second)) return second
  return isNumber(first) ? first : [first, second].sort().join('_')
}
