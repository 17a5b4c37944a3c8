import { PanelSetting } from './PanelSetting'

/** Chosen in the host panel, as all that disturbs the network: every call fails and the phone has no connection. */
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

/** A request beside the app's calls, neither traced nor tracked: each report would cause the next. */
export function plainFetch(address: string, init: RequestInit = {}): Promise<Response> {
  if (offline.value) return Promise.reject(new Error('no connection'))
  return fetch(address, { signal: AbortSignal.timeout(10_000), ...init })
}

/** The message queue can't be reached; everything else can. */
export const queueCut = new PanelSetting('queueCut', false)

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
