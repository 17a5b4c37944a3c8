import {
  type MqMessage,
  mqLogTopic,
  mqPairTopic,
  mqUserName,
  parseMqMessage,
  unbindNotice,
  userMqTopic,
} from '../../../shared/records/queueMessage'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { hasStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { deviceId } from '../../host/device'
import { MXMQ, MXMQEvent } from '../../net/MXMQ'
import { currentLoginToken } from '../account/LoginAuthStore'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { handleLogPullMessage } from './handleLogPullMessage'

type MessageListener = (message: MqMessage) => unknown

const mostLogins = 15
/** ms */
const shortestPause = 3000

/** Ids of the messages that were dealt with. */
const handledBox = new StoreBox('mq_message_queue')

/** What the message queue brings to the signed-in user and the pair, beside the live messages. */
export class MQService {
  private readonly log = getLogger('MQService')
  private readonly queue = new MXMQ()
  private readonly listeners = new Map<string, MessageListener>()
  /** How the last login went. */
  connected = false
  /** While it tries to log in. */
  private login: AbortController | null = null

  initMQService(): void {
    this.log.info('MQ 开始初始化操作')
    this.queue.logSink = (line) => this.log.info(line)
    this.queue.initMqClient({ url: queueUrl(), clientId: clientId() })
    for (const name of ['onAutoReconnected', 'onSubscribed', 'onConnected', 'onDisconnected'] as const)
      this.queue.addMqEventListener(MXMQEvent[name], () => this.log.info(`MQStateMessageBody. ${name}`))
  }

  /** Nothing when nobody is signed in. */
  async loginStoredUser(): Promise<void> {
    const [userId, token] = [userService().currentUserId(), currentLoginToken()]
    if (userId && token) await this.loginMQ(userId, token)
  }

  /** Nothing when that is done or going on. */
  async loginMQ(userId: number, token: string): Promise<void> {
    if (this.login || !this.queue.awaitsLogin) return
    this.login = new AbortController()
    const { signal } = this.login
    const userName = mqUserName(manifestValue('biz'), userId)
    for (let logins = 0; logins < mostLogins; logins += 1) {
      this.log.info('loginMQ')
      const isConnected = await this.queue.connectMq(userName, token, signal)
      if (signal.aborted) return
      this.connected = isConnected
      if (isConnected) break
      this.log.info('连接mq通知服务失败,重试')
      await pause(shortestPause + Math.floor(Math.random() * 10) * 1000, signal)
      if (signal.aborted) return
    }
    this.login = null
    this.setupUserTopics(userId)
  }

  /** Also while it still tries to connect: the next user's login must not find this one's. */
  logoutMq(): void {
    if (this.queue.mqIsConnected()) this.log.info('logOutMQ')
    this.login?.abort()
    this.login = null
    this.queue.mqDisconnect()
    this.connected = false
  }

  /** Follows what concerns a pair, or ends that. Nothing for the pair 0. */
  setPairTopicSubscription(pairId: number, subscribe: boolean): void {
    if (pairId === 0) return
    const topic = mqPairTopic(pairId)
    if (subscribe) this.queue.mqSubscribe(topic, this.takeMessage)
    else this.queue.mqUnsubscribe(topic, this.takeMessage)
  }

  /** Tells the former partner's phone that the partnership has ended. */
  sendUnbindNotice(partnerId: number): void {
    this.queue.mqPublish(userMqTopic(partnerId), JSON.stringify(unbindNotice()))
  }

  /** A listener under a name that is taken replaces the older one. The returned function removes this one only. */
  addMessageListener(listener: MessageListener, name: string): () => void {
    this.listeners.set(name, listener)
    return () => {
      if (this.listeners.get(name) === listener) this.listeners.delete(name)
    }
  }

  private setupUserTopics(userId: number): void {
    this.queue.mqSubscribe(mqLogTopic(userId), this.takeLogRequest)
    this.queue.mqSubscribe(userMqTopic(userId), this.takeMessage)
    if (userService().isMatched()) this.setPairTopicSubscription(userStore().readMatchInfo()?.id ?? 0, true)
  }

  private readonly takeLogRequest = (reason: string, topic: string) => {
    void handleLogPullMessage(reason, userService().currentUserId() ?? 0)
    this.queue.clearRetainedMessage(topic)
  }

  private readonly takeMessage = (text: string, topic: string) => {
    this.queue.clearRetainedMessage(topic)
    return this.handleListenerMsg(text)
  }

  /** Messages may come twice. */
  private async handleListenerMsg(text: string): Promise<void> {
    this.log.info(`_handleListenerMsg: ${text}`)
    const message = parseMqMessage(text)
    if (hasStoreValue(message.msg_id, handledBox)) {
      this.log.info(`重复消息${message.msg_id} 丢弃`)
      return
    }
    setStoreValue(true, message.msg_id, handledBox)
    for (const [name, listener] of [...this.listeners]) {
      try {
        await listener(message)
      } catch (error) {
        this.log.severe(`消息转发异常:${name} ${error}`, error)
      }
    }
  }
}

/** Each tab has an id of its own: of two with the same one the queue lets only the last in. */
const clientId = () => `${manifestValue('biz')}@${deviceId()}@web@${crypto.randomUUID()}`

/** A browser opens no other port than that of the server. */
function queueUrl(): string {
  const url = new URL('/mqtt', manifestValue('api/url'))
  url.hostname = manifestValue('rtl/url')
  url.protocol = url.protocol.replace('http', 'ws')
  return url.href
}

function pause(ms: number, ended: AbortSignal): Promise<void> {
  return new Promise((done) => {
    const timer = setTimeout(done, ms)
    ended.addEventListener('abort', () => {
      clearTimeout(timer)
      done()
    })
  })
}

export const mqService = single(() => new MQService())
