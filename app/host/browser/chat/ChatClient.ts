import type { ChatLine, ChatReadState, ChatRefusal, SentChatMessage } from '../../../../shared/records/chat'
import { getLogger } from '../../../core/log'
import { getStoreValue, removeStoreValue, setStoreValue } from '../../../core/StoreBox'
import { host } from '../../bridge'
import {
  ChatSdkError,
  type ChatSdkEvents,
  chatSdkChannelName,
  type HistoryPage,
  type SdkMessage,
  type SdkProfile,
} from '../../chatSdk'
import { hasExited } from '../../exitApp'
import { ChatConnection } from './ChatConnection'
import { ChatDatabase } from './ChatDatabase'
import { callChatService, chatLoginBox, chatLoginKey, serviceAddress } from './chatService'
import { chatReadState, nextHistoryFails, nextLoginFails, takeFailure } from './chatSettings'

const log = getLogger('phone')

/** ms */
const pauseBeforeRead = 200
const notReachable = 300
const wrongToken = 202

/** Plays the chat service's client: one connection, and what came by it in the browser's database. */
export class ChatClient {
  private readonly database = new ChatDatabase()
  private connection: ChatConnection | null = null
  private credential = getStoreValue('', chatLoginKey, chatLoginBox)
  private readonly readStates = new Map<string, ChatReadState>()
  /** Up to which message somebody has read here, until the server knows. */
  private readonly readHere = new Map<string, number>()
  /** The phone's own ids of what this window has sent, and of what the server doesn't have yet. */
  private readonly sent = new Set<string>()
  private readonly sending = new Set<string>()
  private readTimer: ReturnType<typeof setTimeout> | undefined
  /** What came is dealt with one after another. */
  private work: Promise<unknown> = Promise.resolve()
  /** New on this connection, so that a later change of one counts as a change. */
  private known = { upTo: 0, since: new Set<number>() }

  constructor() {
    // A phone that has closed the app hears nothing for it any more.
    hasExited.subscribe(() => hasExited.value && this.connection?.close())
  }

  get currentUser(): string | null {
    return this.credential.split(':')[0] || null
  }

  /** Goes on with the login of an earlier start, also while the server is away. */
  async start(): Promise<void> {
    if (this.credential) await this.connect(this.credential)
  }

  async login(name: string, token: string): Promise<void> {
    if (takeFailure(nextLoginFails)) throw new ChatSdkError(notReachable, 'the panel wants it so')
    this.credential = `${name}:${token}`
    const connection = await this.connect(this.credential)
    const isIn = await connection?.firstTry
    if (!connection || this.connection !== connection)
      throw new ChatSdkError(wrongToken, 'the login was ended')
    if (!isIn) {
      this.disconnect()
      this.credential = ''
      throw new ChatSdkError(notReachable, 'the chat service is not reachable')
    }
    setStoreValue(this.credential, chatLoginKey, chatLoginBox)
  }

  /** Nothing of the chat stays on this phone. */
  async logout(): Promise<void> {
    this.disconnect()
    if (this.forgetLogin()) await this.inOrder(() => this.database.clear())
  }

  /** False when another window has signed somebody else in meanwhile. */
  private forgetLogin(): boolean {
    const isOurs = getStoreValue('', chatLoginKey, chatLoginBox) === this.credential
    if (isOurs) removeStoreValue(chatLoginKey, chatLoginBox)
    this.credential = ''
    return isOurs
  }

  async fetchProfiles(names: string[]): Promise<SdkProfile[]> {
    return this.call('GET', `/im/users?names=${names.map(encodeURIComponent).join(',')}`)
  }

  unreadCount(conversation?: string): number {
    const states = [...this.readStates.values()]
    const counted = states.filter(({ group }) => conversation === undefined || group === conversation)
    return counted.reduce((sum, { unread }) => sum + unread, 0)
  }

  async loadMessages({ conversation, startId, count }: HistoryPage): Promise<SdkMessage[]> {
    const before = startId ? Number(startId) : undefined
    // A phone without room for its own copy has the server's.
    const page = await this.inOrder(() => this.database.pageBefore(conversation, before, count)).catch(
      () => [],
    )
    return page.map((message) => this.sdkMessage(message, false))
  }

  /** They stay on this phone. */
  async fetchHistory({ conversation, startId }: HistoryPage): Promise<SdkMessage[]> {
    if (takeFailure(nextHistoryFails)) throw new ChatSdkError(notReachable, 'the panel wants it so')
    const before = startId ? `&before=${startId}` : ''
    const page = await this.call<SentChatMessage[]>('GET', `/im/messages?group=${conversation}${before}`)
    await this.inOrder(() => this.database.keepHistory(page)).catch(noteFailure)
    return page.reverse().map((message) => this.sdkMessage(message, false))
  }

  async sendMessage(message: SdkMessage): Promise<void> {
    const { localId, conversation: group, body, attributes } = message
    this.sent.add(localId)
    this.sending.add(localId)
    const params = body.type === 'custom' ? body.params : {}
    const content = { group, params, attributes: { ...attributes, local_id: localId } }
    try {
      const id = await this.call<number>('POST', '/im/send', content)
      this.endSending(localId, { ...message, id: String(id), status: 'success', isRead: false })
    } catch (error) {
      if (!this.sending.delete(localId)) return
      // Perhaps only the answer was lost: then the message comes like anybody else's.
      this.sent.delete(localId)
      const { code, message: description } =
        error instanceof ChatSdkError ? error : new ChatSdkError(-1, `${error}`)
      this.tell('sendFailed', {
        localId,
        message: { ...message, status: 'fail' },
        error: { code, description },
      })
      throw error
    }
  }

  /** The answer and the message itself may come in any order. */
  private endSending(localId: string, message: SdkMessage): void {
    if (this.sending.delete(localId)) this.tell('sendSucceeded', { localId, message })
  }

  async recallMessage(id: string): Promise<void> {
    await this.call('POST', '/im/recall', { id: Number(id) })
  }

  async markRead(group: string, id?: string): Promise<void> {
    const newest = id ? Number(id) : (await this.database.pageBefore(group))[0]?.id
    if (!newest || newest <= (this.readHere.get(group) ?? this.readStates.get(group)?.read ?? 0)) return
    this.readHere.set(group, newest)
    this.tellReadSoon()
  }

  async deleteAllMessages(group?: string): Promise<void> {
    if (group) await this.call('POST', '/im/clear', { group })
    else this.readStates.clear()
    await this.inOrder(async () => {
      await this.database.clearMessages()
      if (!group) await this.database.clearReadStates()
    })
    this.tell('conversationUpdated', undefined)
  }

  private call<Data>(method: 'GET' | 'POST', path: string, body?: object): Promise<Data> {
    return callChatService(this.credential, method, path, body)
  }

  /** None when that login has ended meanwhile. */
  private async connect(credential: string): Promise<ChatConnection | null> {
    this.disconnect()
    const [name = ''] = credential.split(':')
    const chatAfter = await this.inOrder(() => this.database.begin(name)).catch(() => null)
    const readStates = await this.database.readStates().catch(() => [])
    if (this.credential !== credential) return null
    for (const state of readStates) this.readStates.set(state.group, state)
    const connection = new ChatConnection({
      address: serviceAddress('/live'),
      credential,
      chatAfter,
      take: (line) => {
        if (this.connection === connection) this.take(line, name)
      },
      onLost: () => this.tell('disconnected', undefined),
    })
    this.connection = connection
    return connection
  }

  private disconnect(): void {
    clearTimeout(this.readTimer)
    this.connection?.close()
    this.connection = null
    this.readStates.clear()
    this.readHere.clear()
    chatReadState.value = ''
  }

  private take(line: ChatLine, owner: string): void {
    if ('chatFrom' in line) {
      this.known = { upTo: line.chatFrom, since: new Set() }
      void this.inOrder(() => this.database.startSync(owner, line.chatFrom)).catch(noteFailure)
      if (line.isLost) void this.forgetMessages(line.chatFrom)
    } else if ('newest' in line) {
      this.tell('connected', undefined)
      this.tell('offlineSyncStarted', undefined)
      this.tellReadSoon()
    } else if ('text' in line) {
      this.tell('commandsReceived', [command(line)])
    } else if ('messages' in line) {
      void this.takeMessages(line.messages, !line.isMissed)
    } else if ('readState' in line) {
      void this.takeReadState(line.readState)
    } else if ('isSynced' in line) {
      void this.inOrder(async () => this.tell('offlineSyncFinished', undefined))
    } else {
      this.end(line.refusal)
    }
  }

  private async takeMessages(messages: SentChatMessage[], isOnline: boolean): Promise<void> {
    await this.inOrder(() => this.database.takeNews(messages)).catch(noteFailure)
    const received: SdkMessage[] = []
    for (const message of messages) {
      const shown = this.sdkMessage(message, isOnline)
      const { upTo, since } = this.known
      const isNew = message.id > upTo && !since.has(message.id)
      since.add(message.id)
      const localId = String(message.attributes.local_id ?? '')
      if (this.sending.has(localId)) this.endSending(localId, shown)
      else if (isNew && !this.sent.has(localId)) received.push(shown)
      else if (message.attributes.revoke)
        this.tell('messagesRecalled', [{ id: String(message.id), message: shown }])
      else this.tell('messageContentChanged', shown)
    }
    if (received.length > 0) this.tell('messagesReceived', received)
  }

  private async takeReadState(state: ChatReadState | null): Promise<void> {
    const before = this.readStates.get(state?.group ?? '')
    // People are in one group at a time. What they never read in a former one would count for ever.
    this.readStates.clear()
    if (!state) {
      chatReadState.value = ''
      await this.inOrder(() => this.database.clearReadStates()).catch(noteFailure)
      return this.tell('conversationUpdated', undefined)
    }
    this.readStates.set(state.group, state)
    chatReadState.value = `Unread: ${state.unread}. Read here up to ${state.read}, by the partner up to ${state.readByOthers}.`
    if ((this.readHere.get(state.group) ?? 0) <= state.read) this.readHere.delete(state.group)
    await this.inOrder(() => this.database.keepReadState(state)).catch(noteFailure)
    if (before && state.cleared > before.cleared) await this.forgetMessages()
    this.tell('conversationUpdated', undefined)
    const since = before?.readByOthers ?? 0
    if (state.readByOthers <= since) return
    const read = await this.database.between(state.group, since, state.readByOthers).catch(() => [])
    const own = read.filter(({ from }) => from === this.currentUser)
    const shown = own.map((message) => this.sdkMessage(message, true))
    if (shown.length === 0) return
    this.tell('messagesRead', shown)
    this.tell('groupMessagesRead', shown)
  }

  private async forgetMessages(knownUpTo?: number): Promise<void> {
    await this.inOrder(() => this.database.clearMessages(knownUpTo)).catch(noteFailure)
    this.tell('historyCleared', undefined)
  }

  /** The server has ended this login. The app has heard a last word and signs out by itself. */
  private end(refusal: ChatRefusal): void {
    this.disconnect()
    this.forgetLogin()
    if (refusal === 'kicked') this.tell('kickedByOtherDevice', undefined)
  }

  /** Once for all messages that come into sight together. What doesn't arrive is told with the next connection. */
  private tellReadSoon(): void {
    clearTimeout(this.readTimer)
    this.readTimer = setTimeout(() => {
      for (const [group, id] of this.readHere)
        void this.call('POST', '/im/read', { group, id }).catch(noteFailure)
    }, pauseBeforeRead)
  }

  private inOrder<Result>(task: () => Promise<Result>): Promise<Result> {
    const result = this.work.then(task)
    this.work = result.catch(() => {})
    return result
  }

  private tell<Event extends keyof ChatSdkEvents>(event: Event, argument: ChatSdkEvents[Event]): void {
    host.call(chatSdkChannelName, event, argument).catch(noteFailure)
  }

  private sdkMessage(
    { id, group, from, at, body, attributes }: SentChatMessage,
    isOnline: boolean,
  ): SdkMessage {
    const { read = 0, readByOthers = 0 } = this.readStates.get(group) ?? {}
    const readUpTo = from === this.currentUser ? readByOthers : Math.max(read, this.readHere.get(group) ?? 0)
    return {
      id: String(id),
      localId: String(id),
      conversation: group,
      from,
      to: group,
      at,
      chatType: 'groupChat',
      status: 'success',
      isRead: id <= readUpTo,
      isOnline,
      attributes,
      body: body.type === 'custom' ? { ...body, event: '' } : body,
    }
  }
}

function command({ id, text }: { id: number; text: string }): SdkMessage {
  const of = { conversation: 'server', from: 'server', to: '', chatType: 'chat', status: 'success' } as const
  const body = { type: 'cmd', action: text } as const
  return {
    ...of,
    id: String(id),
    localId: String(id),
    at: 0,
    isRead: true,
    isOnline: true,
    attributes: {},
    body,
  }
}

const noteFailure = (error: unknown) => log.warning(`chat: ${error}`)
