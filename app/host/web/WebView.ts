import { isJsonObject, type JsonObject, readJsonMap, readJsonString } from '../../../shared/json'
import { getLogger } from '../../core/log'
import { ValueNotifier } from '../../core/Observable'
import { isWebAddress } from '../../core/webRoute'
import { endedProcesses, loadErrors } from './webViewSettings'

interface WebRequest {
  address: string
  /** Sent with the request by POST. */
  form?: Record<string, string> | undefined
  referer?: string | undefined
}

export interface WebViewError {
  type: 'webContentProcessTerminated' | 'connect' | 'unknown'
  code: number
  description: string
  address: string
}

/** What a web view tells whoever shows it. */
export interface WebViewClient {
  /** A message on the page's script channel. */
  onMessage(text: string, origin: string, reply: (callback: string, answer: JsonObject) => void): void
  onConsoleLine(level: string, message: string): void
  onLinkTap(address: string): void
  onPageFinished(): void
  onError(error: WebViewError): void
}

/**
 * A frame plays the web view of a phone. Its pages would mix with the app's own history, so the visited ones are
 * kept here and the frame's address is always replaced. Pages that include the script of the web site tell what a
 * phone sees by itself; others only show.
 */
export class WebView {
  /** A new number draws a new frame. */
  readonly frameKey = new ValueNotifier(0)
  readonly state = new ValueNotifier<'loading' | 'shown' | 'failed'>('loading')
  private visited: WebRequest[] = []
  private frame: HTMLIFrameElement | null = null
  /** The page shown has told where it is. */
  private isHeard = false
  private readonly releases: (() => void)[]

  constructor(private readonly client: WebViewClient) {
    window.addEventListener('message', this.onWindowMessage)
    this.releases = [
      () => window.removeEventListener('message', this.onWindowMessage),
      endedProcesses.subscribe(() => this.fail('webContentProcessTerminated', 'the page ended')),
      loadErrors.subscribe(() => this.fail('unknown', 'the page failed to load')),
    ]
  }

  dispose(): void {
    for (const release of this.releases) release()
  }

  /** Only web addresses; any other leaves the view as it is, and a new one without a page. */
  load(request: WebRequest): void {
    if (!isWebAddress(request.address)) {
      if (!this.shown) this.state.value = 'failed'
      return
    }
    const { address, referer } = request
    // A frame can't send another one.
    if (referer) getLogger('phone').info(`${address} opens with the Referer ${referer}`)
    const next = { ...request, address: new URL(address).href }
    const from = this.shown
    // A link to the place that is shown is no further visit.
    if (from?.address === next.address) this.visited.pop()
    this.visited.push(next)
    this.show(from)
  }

  reload(): void {
    this.frameKey.value += 1
  }

  /** False when the first page is shown. */
  goBack(): boolean {
    if (this.visited.length < 2) return false
    this.show(this.visited.pop())
    return true
  }

  readonly attach = (frame: HTMLIFrameElement | null): void => {
    if (!frame || frame === this.frame) return
    this.frame = frame
    frame.addEventListener('load', () => void this.onLoad(frame))
    this.show()
  }

  private get shown(): WebRequest | undefined {
    return this.visited.at(-1)
  }

  private show(from?: WebRequest): void {
    const { frame, shown } = this
    if (!frame?.contentWindow || !shown) return
    if (this.state.value === 'shown' && from && isWithinPage(from.address, shown.address)) {
      frame.contentWindow.location.replace(shown.address)
      return
    }
    this.state.value = 'loading'
    this.isHeard = false
    frame.setAttribute('sandbox', sandboxOf(shown.address))
    if (shown.form) post(shown.address, shown.form, frame.name)
    else frame.contentWindow.location.replace(shown.address)
  }

  private readonly onWindowMessage = ({ source, origin, data }: MessageEvent<unknown>): void => {
    // Frames inside the page have windows of their own.
    if (!source || source !== this.frame?.contentWindow || !isJsonObject(data)) return
    const event = readJsonMap(data, 'webView')
    const text = (key: string) => readJsonString(event, key)
    if (event.kind === 'place') this.arriveAt(text('address'))
    if (event.kind === 'link') this.client.onLinkTap(text('address'))
    if (event.kind === 'console') this.client.onConsoleLine(text('level'), text('message'))
    if (event.kind === 'message') {
      this.client.onMessage(text('text'), origin, (callback, answer) =>
        source.postMessage({ callback, reply: JSON.stringify(answer) }, { targetOrigin: origin }),
      )
    }
  }

  /** Pages also move by themselves: by a redirect, a script, or the browser's own way back. */
  private arriveAt(address: string): void {
    // It will be loaded again, and a page may tell anything.
    if (!isWebAddress(address)) return
    const isAskedFor = this.state.value === 'loading' && !this.isHeard
    this.isHeard = true
    this.state.value = 'shown'
    if (address === this.shown?.address) return
    if (isAskedFor || address === this.visited.at(-2)?.address) this.visited.pop()
    if (address !== this.shown?.address) this.visited.push({ address })
  }

  /** A frame loads the browser's error page like any other, so a silent one is asked for once more. */
  private async onLoad(frame: HTMLIFrameElement): Promise<void> {
    const { shown } = this
    if (!shown) return
    this.client.onPageFinished()
    const isReachable = this.isHeard || (await answers(shown.address))
    if (this.frame !== frame || this.shown !== shown) return
    if (isReachable) this.state.value = 'shown'
    else this.fail('connect', 'no answer')
  }

  private fail(type: WebViewError['type'], description: string): void {
    if (!this.shown) return
    this.state.value = 'failed'
    this.client.onError({ type, code: -1, description, address: this.shown.address })
  }
}

/** Only the part behind "#" changes: the browser loads nothing, and no event comes. */
function isWithinPage(from: string, to: string): boolean {
  return to.includes('#') && from.split('#')[0] === to.split('#')[0]
}

/**
 * No page may replace the app's window. One of the app's own origin loses it, or its scripts could reach the app
 * and its storage.
 */
function sandboxOf(address: string): string {
  const isForeign = new URL(address).origin !== location.origin
  return `allow-scripts allow-forms${isForeign ? ' allow-same-origin' : ''}`
}

function post(address: string, fields: Record<string, string>, target: string): void {
  const form = document.createElement('form')
  Object.assign(form, { action: address, method: 'post', target, hidden: true })
  for (const [name, value] of Object.entries(fields)) {
    form.append(Object.assign(document.createElement('input'), { name, value }))
  }
  document.body.append(form)
  form.submit()
  form.remove()
}

async function answers(address: string): Promise<boolean> {
  return fetch(address, { method: 'HEAD', mode: 'no-cors', cache: 'no-store' }).then(
    () => true,
    () => false,
  )
}
