import { isJsonObject } from '../../shared/json'
import { offline } from '../host/browser/connectivity'
import { connectivityService } from '../host/ConnectivityService'

interface Options {
  path: string
  token(): string
  /** The stream runs: what changed before can be loaded now. */
  onOpen(): void
  onMessage(text: string): void
}

const shortestPause = 500
const longestPause = 5000
/** The server shows every 5 s that it is there. */
const longestSilence = 12_000

/**
 * The messages that the server sends to this window. It reconnects by itself and goes on after the last message
 * that came; that id belongs to the window, because each tab has to hear everything.
 */
export class LiveStream {
  private running: AbortController | null = null
  private lastId: number | null = null

  constructor(private readonly options: Options) {}

  /** Nothing when it runs already. */
  open(): void {
    if (this.running) return
    this.running = new AbortController()
    void this.run(this.running.signal)
  }

  close(): void {
    this.running?.abort()
    this.running = null
    this.lastId = null
  }

  private async run(closed: AbortSignal): Promise<void> {
    let pause = shortestPause
    while (!closed.aborted) {
      const started = Date.now()
      await this.read(closed).catch(() => {})
      pause = Date.now() - started > longestPause ? shortestPause : Math.min(pause * 2, longestPause)
      await waitFor(pause, closed)
    }
  }

  private async read(closed: AbortSignal): Promise<void> {
    if (offline.value) return
    const silence = new AbortController()
    const endSwitch = offline.subscribe(() => offline.value && silence.abort())
    let timer: ReturnType<typeof setTimeout> | undefined
    const listen = () => {
      clearTimeout(timer)
      timer = setTimeout(() => silence.abort(), longestSilence)
    }
    try {
      listen()
      const after = this.lastId === null ? '' : `?after=${this.lastId}`
      const response = await fetch(this.options.path + after, {
        headers: { Authorization: `Bearer ${this.options.token()}` },
        signal: AbortSignal.any([closed, silence.signal]),
      })
      const reader = response.body?.pipeThrough(new TextDecoderStream()).getReader()
      let rest = ''
      for (;;) {
        const piece = await reader?.read()
        if (!piece || piece.done || closed.aborted) return
        listen()
        const lines = (rest + piece.value).split('\n')
        rest = lines.pop() ?? ''
        for (const line of lines) if (line) this.take(JSON.parse(line))
      }
    } finally {
      clearTimeout(timer)
      endSwitch()
    }
  }

  private take(line: unknown): void {
    if (!isJsonObject(line)) return
    if (typeof line.newest === 'number') {
      this.lastId ??= line.newest
      this.options.onOpen()
    }
    if (typeof line.text === 'string') {
      // A last word outside the series has no id of its own.
      if (typeof line.id === 'number' && line.id > 0) this.lastId = line.id
      this.options.onMessage(line.text)
    }
  }
}

/** Ends early when the stream is closed, and when the network is back. */
function waitFor(ms: number, closed: AbortSignal): Promise<void> {
  const { isOnline } = connectivityService()
  return new Promise((done) => {
    const end = () => {
      clearTimeout(timer)
      closed.removeEventListener('abort', end)
      endOnline()
      done()
    }
    const timer = setTimeout(end, ms)
    closed.addEventListener('abort', end)
    const endOnline = isOnline.subscribe(() => isOnline.value && end())
  })
}
