import { formatDate, isToday } from '../../../../shared/dates'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { userService } from '../../account/UserService'
import {
  loadLocalMessages,
  loadMessages,
  sendConversation,
  setGroupMessagesAsRead,
} from '../../chat/conversations'
import {
  type ImMessage,
  type ImMessageBody,
  MXIMMessageStatus,
  MXIMMessageType,
  MXIMStatus,
} from '../../chat/imTypes'
import { mxim } from '../../chat/MXIM'
import { isOwnSideMessage } from './keeperMessages'

export type HistoryState = 'resting' | 'loading' | 'loaded' | 'failed' | 'complete'

/** ms. After a long absence hundreds of messages come at once, and the app stood still while it drew the list for each. */
const pauseBetweenLooks = 50

const { fail, normal, unread, revoke, undo } = MXIMMessageStatus
const hidden: MXIMMessageStatus[] = [fail, revoke, undo]

/** The messages of one conversation, the newest first: what the phone has, what comes in, and older ones on demand. */
export class ImMessageList extends BaseViewModel {
  readonly messages = new Observable<readonly ImMessageBody[]>([])
  /** How the way back to older messages goes. */
  readonly history = new Observable<HistoryState>('resting')
  /** What came while it was open. */
  readonly arrived = new Set<string>()
  /** What `messages` shows, or is about to. */
  private current: readonly ImMessageBody[] = []
  private nextLook: ReturnType<typeof setTimeout> | undefined

  constructor(readonly conversationId: string) {
    super()
  }

  override initViewModel(): void {
    const { log, status } = mxim()
    this.keep(
      mxim().addListener({
        onNewMessage: (message) => {
          log.info(`sendNewMessage lis : ${message.id}`)
          this.take(message.id, message)
        },
        onMessageUpdated: (formerId, message) => this.take(formerId, message, { isNew: false }),
        onMessageStatus: (id, status) => {
          const changed = this.current.find((message) => message.id === id)
          if (changed) changed.status = status
          this.follow(this.current)
        },
        onHistoryCleared: () => {
          this.show([])
          void this.loadNewest()
        },
      }),
      status.subscribe(() => {
        if (status.value === MXIMStatus.logout) this.show([])
        if (status.value === MXIMStatus.logined && this.current.length === 0) void this.loadNewest()
      }),
      () => void sendConversation(this.conversationId),
    )
    void this.loadNewest()
  }

  /** What the phone has, or else what the server has. */
  async loadNewest(): Promise<void> {
    mxim().log.info('初始化Widget，仅仅加载本地消息')
    const local = await loadLocalMessages(this.conversationId)
    if (local.length > 0) this.show(local)
    if (this.current.length > 0) return
    mxim().log.info('初始化Widget，本地消息为空，则再次加载，包含漫游消息')
    await this.loadOlder()
  }

  async loadOlder(): Promise<void> {
    if (this.history.value === 'loading') return
    this.history.value = 'loading'
    const before = this.current
    this.show(await loadMessages(this.conversationId))
    const isComplete = mxim().complete.has(this.conversationId)
    const hasGrown = this.current.length > before.length
    this.history.value = isComplete ? 'complete' : hasGrown ? 'loaded' : 'failed'
  }

  /** What others have written and nobody has seen here. */
  get unseen(): readonly ImMessageBody[] {
    return this.current.filter(
      (message) => message.status === unread && !isOwnSideMessage(this.wrapImMessage(message)),
    )
  }

  /** The newest message is in sight. Whoever has written hears of it, once. */
  markAsRead(): void {
    const { unseen } = this
    const [newest] = unseen
    if (!newest) return
    for (const message of unseen) message.status = normal
    void setGroupMessagesAsRead(newest, this.conversationId)
  }

  wrapImMessage(body: ImMessageBody): ImMessage {
    const sentByMe = this.sentByMe(body)
    const avatarUrl = sentByMe ? userService().getUserInfo()?.avatar : body.senderProfile?.avatarUrl
    return { body, sentByMe, avatarUrl: avatarUrl ?? '' }
  }

  private sentByMe = ({ sender }: ImMessageBody) => sender === mxim().chatUser?.userId

  private take(id: string, message: ImMessageBody, { isNew } = { isNew: true }): void {
    if (message.receiver !== this.conversationId) return
    const { current: messages } = this
    const place = [id, message.id]
      .map((known) => messages.findIndex((one) => one.id === known))
      .find((index) => index >= 0)
    if (place !== undefined) this.follow(messages.with(place, message))
    else if (isNew) {
      mxim().log.info(`insert new message:${message.id},status:${message.status}`)
      this.arrived.add(message.id)
      this.follow([message, ...messages])
    }
  }

  private show(messages: readonly ImMessageBody[]): void {
    this.current = dedupeSortMessages(messages)
    this.messages.value = this.current
  }

  /** The first change shows at once, those right behind it together. */
  private follow(messages: readonly ImMessageBody[]): void {
    this.current = dedupeSortMessages(messages)
    if (this.nextLook !== undefined) return
    this.messages.value = this.current
    this.nextLook = setTimeout(() => {
      this.nextLook = undefined
      this.messages.value = this.current
    }, pauseBetweenLooks)
  }
}

/** Messages stand as they were written, whatever the server's clock said. What isn't sent yet comes last. */
const placeOf = ({ source }: ImMessageBody) => Number(source?.id ?? Number.MAX_SAFE_INTEGER)

/** The newest first, each once, without what tells the app something, what was taken back, and what didn't go out. */
export function dedupeSortMessages(messages: readonly ImMessageBody[]): ImMessageBody[] {
  const shown = new Map<string, ImMessageBody>()
  for (const message of messages) {
    const isShown = message.source && message.type !== MXIMMessageType.cmd && !hidden.includes(message.status)
    if (isShown && !shown.has(message.id)) shown.set(message.id, message)
  }
  return [...shown.values()].sort((one, other) => placeOf(other) - placeOf(one) || other.time - one.time)
}

const pauseBetweenTimes = 5

/** Above the oldest message, and above each that came more than five whole minutes after the one before. */
export function messageTimeLabel(message: ImMessageBody, older: ImMessageBody | undefined): string | null {
  if (older && Math.trunc((message.time - older.time) / 60_000) <= pauseBetweenTimes) return null
  const time = new Date(message.time)
  return formatDate(time, isToday(time) ? 'HH:mm' : 'MM-dd HH:mm')
}
