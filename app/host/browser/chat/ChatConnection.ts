import type { ChatLine } from '../../../../shared/records/chat'
import { connectivityService } from '../../ConnectivityService'
import { offline } from '../../network'
import { chatCut } from './chatSettings'
import { inSeat } from './seats'

interface Options {
  address: string
  /** The name and the token of the chat login, with a colon between them. */
  credential: string
  /** Up to which number this window has the chat; none at the first login on a phone. */
  chatAfter: number | null
  take(line: ChatLine): void
  /** It was open, and tries again. */
  onLost(): void
}

const shortestPause = 500
const longestPause = 5000
/** The server shows every 5 s that it is there. */
const longestSilence = 12_000

/**
 * This window's only connection for what the server tells. It reconnects by itself and goes on after the last command
 * message and the last change of the chat that came; both belong to the window, because each tab has to hear everything.
 */
export class ChatConnection {
  private readonly ended = new AbortController()
  private lastCommand: number | null = null
  private chatAfter: number | null
  private isOpen = false
  /** Where many windows are open: once each time that somebody comes to this one. */
  private mayTakeSeat = document.visibilityState !== 'hidden'

  /** Done after the first try: true when the server has let this login in. */
  readonly firstTry: Promise<boolean>

  constructor(private readonly options: Options) {
    this.chatAfter = options.chatAfter
    const come = () => {
      this.mayTakeSeat = document.visibilityState === 'visible'
    }
    document.addEventListener('visibilitychange', come, { signal: this.ended.signal })
    this.firstTry = new Promise((tried) => void this.run(tried))
  }

  close(): void {
    this.ended.abort()
  }

  private async run(tried: (isOpen: boolean) => void): Promise<void> {
    const closed = this.ended.signal
    let pause = shortestPause
    while (!closed.aborted) {
      const started = Date.now()
      const taken = new AbortController()
      const listen = () => this.read([closed, taken.signal], () => tried(true)).catch(() => {})
      await inSeat(this.mayTakeSeat, listen, () => {
        this.mayTakeSeat = false
        taken.abort()
      })
      tried(false)
      if (this.isOpen && !closed.aborted) this.options.onLost()
      this.isOpen = false
      pause = Date.now() - started > longestPause ? shortestPause : Math.min(pause * 2, longestPause)
      await waitFor(pause, closed)
    }
  }

  private async read(ends: AbortSignal[], onOpen: () => void): Promise<void> {
    const isCut = () => offline.value || chatCut.value
    if (isCut()) return
    const silence = new AbortController()
    const cuts = [offline, chatCut].map((cut) => cut.subscribe(() => isCut() && silence.abort()))
    const close = () => silence.abort()
    for (const end of ends) end.addEventListener('abort', close)
    let timer: ReturnType<typeof setTimeout> | undefined
    const listen = () => {
      clearTimeout(timer)
      timer = setTimeout(() => silence.abort(), longestSilence)
    }
    try {
      listen()
      const known = { after: this.lastCommand, chatAfter: this.chatAfter }
      const query = Object.entries(known).flatMap(([name, id]) => (id === null ? [] : `${name}=${id}`))
      const response = await fetch(`${this.options.address}?${query.join('&')}`, {
        headers: { Authorization: `Bearer ${this.options.credential}` },
        signal: silence.signal,
      })
      const reader = response.body?.pipeThrough(new TextDecoderStream()).getReader()
      let rest = ''
      for (;;) {
        const piece = await reader?.read()
        if (!piece || piece.done || silence.signal.aborted) return
        listen()
        const lines = (rest + piece.value).split('\n')
        rest = lines.pop() ?? ''
        for (const line of lines) if (line) this.take(JSON.parse(line), onOpen)
      }
    } finally {
      clearTimeout(timer)
      for (const end of ends) end.removeEventListener('abort', close)
      for (const endCut of cuts) endCut()
    }
  }

  private take(line: ChatLine, onOpen: () => void): void {
    if ('newest' in line) {
      this.lastCommand ??= line.newest
      this.isOpen = true
      onOpen()
    }
    // A last word outside the series has no id of its own.
    if ('text' in line && line.id > 0) this.lastCommand = line.id
    if ('chatFrom' in line) this.chatAfter = line.chatFrom
    if ('messages' in line) this.chatAfter = line.messages.at(-1)?.number ?? this.chatAfter
    this.options.take(line)
  }
}

/** Ends early when the connection is closed, when the network is back, and when somebody comes to this window. */
function waitFor(ms: number, closed: AbortSignal): Promise<void> {
  const { isOnline } = connectivityService()
  return new Promise((done) => {
    const end = () => {
      clearTimeout(timer)
      closed.removeEventListener('abort', end)
      document.removeEventListener('visibilitychange', end)
      endOnline()
      done()
    }
    const timer = setTimeout(end, ms)
    closed.addEventListener('abort', end)
    document.addEventListener('visibilitychange', end)
    const endOnline = isOnline.subscribe(() => isOnline.value && end())
  })
}
