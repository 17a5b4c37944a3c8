import type { MqttClient } from 'mqtt'
import { enumeration, type MemberOf } from '../../shared/enumeration'
import { openQueueSocket } from '../host/network'

export const MXMQEvent = enumeration('MXMQEvent', {
  onConnected: {},
  onDisconnected: {},
  onSubscribed: {},
  onAutoReconnect: {},
  onAutoReconnected: {},
  onMqSocketError: {},
})
export type MXMQEvent = MemberOf<typeof MXMQEvent>

interface Configuration {
  url: string
  clientId: string
}

type TopicHandler = (text: string, topic: string) => unknown
type EventListener = (data?: Record<string, unknown>) => void

/** s */
const keepAlive = 20
/** ms */
const connectTimeout = 5000
const pauseBetweenTries = 1000
const mostTries = 5

const utf8 = new TextDecoder('utf-8', { fatal: true })

/** The message queue: one connection for the whole app. What is followed or published without it waits for it. */
export class MXMQ {
  logSink: ((line: string) => void) | null = null
  private config: Configuration | null = null
  /** From a login until it fails or is ended; in between it reconnects by itself. */
  private client: MqttClient | null = null
  /** A topic that was left has none. */
  private readonly topicHandlers = new Map<string, readonly TopicHandler[]>()
  /** On the present connection. */
  private readonly followed = new Set<string>()
  private readonly heldMessages = new Map<string, Uint8Array[]>()
  private cachedPublishes: { topic: string; text: string }[] = []
  private readonly eventListeners = new Map<MXMQEvent, EventListener[]>()

  initMqClient(config: Configuration): void {
    if (this.config) throw new Error('the message queue is set up already')
    this.config = config
  }

  addMqEventListener(event: MXMQEvent, listener: EventListener): void {
    this.eventListeners.set(event, [...(this.eventListeners.get(event) ?? []), listener])
  }

  /** It is set up, and nobody is logged in. */
  get awaitsLogin(): boolean {
    return this.config !== null && this.client === null
  }

  mqIsConnected(): boolean {
    return this.client?.connected === true
  }

  /** True once the queue has let this user in. */
  async connectMq(username: string, password: string, ended: AbortSignal): Promise<boolean> {
    if (!this.config) throw new Error('the message queue is not set up')
    const mqtt = await import('mqtt').catch(() => null)
    if (!mqtt || ended.aborted) return false
    const client = mqtt.connect(this.config.url, {
      clientId: this.config.clientId,
      username,
      password,
      keepalive: keepAlive,
      connectTimeout,
      reconnectPeriod: pauseBetweenTries,
      // Topics may be left while there is no connection: what is followed is known here.
      resubscribe: false,
      createWebsocket: openQueueSocket,
    })
    this.client = client
    this.listenTo(client)
    const problem = await firstAnswer(client)
    if (!problem) return true
    this.mqLog(problem)
    client.end(true)
    if (this.client === client) this.client = null
    return false
  }

  /** Forgets what was followed and what still waited to be published. */
  mqDisconnect(): void {
    this.client?.end(true)
    this.client = null
    this.topicHandlers.clear()
    this.heldMessages.clear()
    this.cachedPublishes = []
  }

  /** Whoever follows a topic already doesn't hear it twice. */
  mqSubscribe(topic: string, handler: TopicHandler): void {
    this.mqLog(`subscribe ${topic}`)
    this.topicHandlers.set(topic, [...new Set(this.handlersOf(topic)).add(handler)])
    if (this.mqIsConnected()) this.follow(topic, 'fail.')
    else this.mqLog('connect status check fail.')
    const held = this.heldMessages.get(topic) ?? []
    this.heldMessages.delete(topic)
    for (const payload of held) void this.deliver(topic, payload)
  }

  mqUnsubscribe(topic: string, handler: TopicHandler): void {
    this.mqLog(`unSubscribe ${topic}`)
    const others = this.handlersOf(topic).filter((other) => other !== handler)
    this.topicHandlers.set(topic, others)
    if (others.length === 0 && this.followed.delete(topic) && this.mqIsConnected())
      this.client?.unsubscribe(topic)
  }

  /** The queue keeps the last text of each topic for those who come later. */
  mqPublish(topic: string, text: string, isQueued = true): void {
    if (/[#+]/.test(topic)) throw new Error(`"${topic}" stands for many topics`)
    if (this.mqIsConnected()) {
      this.mqLog(`publish topic ${topic} with msg[${text}]`)
      this.client?.publish(topic, text, { qos: 1, retain: true })
    } else if (isQueued) {
      this.cachedPublishes.push({ topic, text })
    }
  }

  clearRetainedMessage(topic: string): void {
    this.mqLog(`clean retain msg ${topic}`)
    this.mqPublish(topic, '')
  }

  private listenTo(client: MqttClient): void {
    let wasConnected = false
    client.on('connect', () => {
      this.followed.clear()
      this.mqLog(wasConnected ? '_onAutoReconnected done' : '_onConnected')
      this.flushCachedPublishes()
      this.postMqEvent(wasConnected ? MXMQEvent.onAutoReconnected : MXMQEvent.onConnected)
      wasConnected = true
      // After what waited: a message that was dealt with is cleared by then, and doesn't come again.
      for (const [topic, handlers] of this.topicHandlers)
        if (handlers.length > 0) this.follow(topic, 'fail when login.')
    })
    client.on('reconnect', () => {
      if (!wasConnected) return
      this.mqLog('_onAutoReconnect')
      this.postMqEvent(MXMQEvent.onAutoReconnect)
    })
    client.on('message', (topic, payload) => {
      if (client === this.client) this.onMqMessage(topic, payload)
    })
    client.on('close', () => {
      this.mqLog('_onDisconnected')
      this.postMqEvent(MXMQEvent.onDisconnected)
    })
    client.on('error', (error) => {
      this.mqLog(`_onMqSocketError:${error}`)
      this.postMqEvent(MXMQEvent.onMqSocketError, { error })
      // This sign-in has ended: the client doesn't try again.
      if (isRefusal(error) && client === this.client) this.client = null
    })
  }

  private follow(topic: string, onFailure: string): void {
    if (this.followed.has(topic)) return
    this.followed.add(topic)
    this.client?.subscribe(topic, { qos: 1 }, (error) => {
      if (error) {
        this.followed.delete(topic)
        this.mqLog(`sub ${topic} ${onFailure}`)
        return
      }
      this.mqLog(`_onSubscribed ${topic}`)
      this.postMqEvent(MXMQEvent.onSubscribed, { topic })
    })
  }

  private flushCachedPublishes(): void {
    for (const { topic, text } of this.cachedPublishes.splice(0)) {
      this.mqLog(`_handleCachePubMsg ${topic}`)
      this.mqPublish(topic, text, false)
    }
  }

  private onMqMessage(topic: string, payload: Uint8Array): void {
    this.mqLog(`new msg arrive ${topic}`)
    if (this.topicHandlers.has(topic)) return void this.deliver(topic, payload)
    this.mqLog(`no subs for topic ${topic}.cache it`)
    this.heldMessages.set(topic, [...(this.heldMessages.get(topic) ?? []), payload])
  }

  private async deliver(topic: string, payload: Uint8Array): Promise<void> {
    const text = utf8.decode(payload)
    if (!text) return this.mqLog('get empty msg.ignore')
    this.mqLog(`get pub msg ${topic} ${text}`)
    for (const handler of this.handlersOf(topic)) {
      try {
        await handler(text, topic)
      } catch (error) {
        this.mqLog(`!!!!!!!!pub msg ${topic} ${text} to subscriber exception:[${error}]`)
      }
    }
  }

  private handlersOf(topic: string): readonly TopicHandler[] {
    return this.topicHandlers.get(topic) ?? []
  }

  private postMqEvent(event: MXMQEvent, data?: Record<string, unknown>): void {
    for (const listener of this.eventListeners.get(event) ?? []) listener(data)
  }

  private mqLog(text: string): void {
    this.logSink?.(`[MXMQ]${text}`)
  }
}

const isRefusal = (error: Error) => 'code' in error && typeof error.code === 'number'

/** Nothing when the queue has let the client in, else what it says or that it can't be reached. */
function firstAnswer(client: MqttClient): Promise<string | null> {
  let tries = 0
  return new Promise((done) => {
    client.once('connect', () => done(null))
    client.once('end', () => done('MQ登录异常 exception - ended'))
    client.on('error', (error) => isRefusal(error) && done(`MQ登录异常 exception - ${error}`))
    client.on('close', () => {
      tries += 1
      if (tries === mostTries) done(`MQ连接异常 ::socket exception - no answer after ${tries} tries`)
    })
  })
}
