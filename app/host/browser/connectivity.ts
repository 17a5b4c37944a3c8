import { type ChannelMethods, host } from '../bridge'
import { PanelSetting } from '../PanelSetting'

export const connectionKinds = ['wifi', 'mobile', 'ethernet', 'bluetooth', 'vpn', 'other', 'none'] as const
export type ConnectionKind = (typeof connectionKinds)[number]

export const connectivityChannelName = 'connectivity'

/** Every call fails and the phone says that it has no connection. */
export const offline = new PanelSetting<boolean>('offline', false)

/** Every answer comes that much later. */
export const slow = new PanelSetting('slow', false)
const slowness = 8000

/** Answers take up to that long, each another time, so that they overtake each other. */
export const uneven = new PanelSetting('uneven', false)
const longestUneven = 3000

/** How late an answer comes. */
export function answerDelay(): number {
  if (slow.value) return slowness
  return uneven.value ? Math.random() * longestUneven : 0
}

/** The server carries out the next change, and the phone never hears of it. */
export const nextAnswerGetsLost = new PanelSetting('nextAnswerGetsLost', false)

/** Those to a GET arrive: the app asks again and again by itself. */
export function isAnswerLost(method: string): boolean {
  if (method === 'GET' || !nextAnswerGetsLost.value) return false
  nextAnswerGetsLost.value = false
  return true
}

/** What the phone says of a connection that works. */
export const connectionKind = new PanelSetting<ConnectionKind>('connectionKind', 'wifi')

/** The browser only knows the networks around this machine: a server on it answers without any. */
const hasNetwork = () => navigator.onLine || /localhost$|^127\./.test(location.hostname)

const current = (): ConnectionKind => (hasNetwork() && !offline.value ? connectionKind.value : 'none')

/** The phone's connection: the browser's own state, unless the panel says offline. */
export const connectivityChannel: ChannelMethods = {
  current,
  watch() {
    const tell = () => void host.call(connectivityChannelName, 'changed', current())
    window.addEventListener('online', tell)
    window.addEventListener('offline', tell)
    offline.subscribe(tell)
    connectionKind.subscribe(tell)
  },
}

/** The message queue can't be reached; everything else can. */
export const queueCut = new PanelSetting('queueCut', false)

/** A WebSocket to the message queue over the phone's connection. */
export function openQueueSocket(url: string, protocols: string[]): WebSocket {
  const socket = new WebSocket(url, protocols)
  const closeIfCut = () => {
    if (offline.value || queueCut.value) socket.close()
  }
  const ends = [offline, queueCut].map((cut) => cut.subscribe(closeIfCut))
  socket.addEventListener('close', () => {
    for (const end of ends) end()
  })
  closeIfCut()
  return socket
}
