import type { EncryptType } from './encryption'
import type { HttpCacheOptions } from './httpCache'
import type { RequestTrace } from './RequestTrace'

/** What travels with a request through all interceptors, unseen by the server. */
export interface RequestExtras {
  /** The manifest section whose address is used. */
  bizType?: string
  adaptBaseUrl?: boolean
  encryptType?: EncryptType
  /** Another public key than that of the app's own server. */
  rsaPubKey?: string
  /** Encrypts this request and its reply. */
  randomKey?: string
  /** What the caller asked for, without the facts of the phone. */
  ownQuery?: Record<string, unknown>
  /** How this reply is kept, if not as all others. */
  cacheOptions?: HttpCacheOptions
  /** The reply is a file: its data come as a `Blob`. */
  isFile?: boolean
  /** Whose reply it is: that of a sign-in, about one book. */
  owner?: string
  /** When the call began, in µs since 1970: its measures count from there. */
  'mx_net.trace.start_at_micros'?: number
  trace?: RequestTrace
}

export interface HttpRequest {
  method: string
  baseUrl: string
  path: string
  query: Record<string, unknown>
  headers: Record<string, string>
  /** JSON, a text that is sent as it is, or form data. */
  body: unknown
  extras: RequestExtras
}

export interface HttpResponse {
  request: HttpRequest
  /** -1 when the server didn't answer. */
  status: number
  statusText: string
  /** By lower-case name. */
  headers: Record<string, string>
  /** The text or file as received, until an interceptor has read it. */
  data: unknown
  /** What `data` was read from, as short as it came: for who keeps it. */
  bytes?: Uint8Array<ArrayBuffer>
  /** It isn't certain that the server said this. Never a success. */
  untrusted?: boolean
  /** No answer of now: the last good one to the same question. */
  isKept?: boolean
}

export class HttpError extends Error {
  override readonly name = 'HttpError'

  constructor(
    readonly kind: 'connect' | 'timeout' | 'cancel' | 'status' | 'other',
    message: string,
    readonly request: HttpRequest,
    readonly response?: HttpResponse,
  ) {
    super(message)
  }
}

/** Hooks around every request of a client. All run in the order of the client's list. */
export interface Interceptor {
  onRequest?(request: HttpRequest): void | Promise<void>
  onResponse?(response: HttpResponse): void | Promise<void>
  /** Answering with a response ends the call: later error hooks don't run. */
  onError?(error: HttpError): HttpResponse | undefined | Promise<HttpResponse | undefined>
}

/** ms without any progress; what has none waits as long as it takes. */
export interface Timeouts {
  /** Until the connection stands. A browser tells of it only by a body that is on its way. */
  connect?: number
  send?: number
  receive?: number
}

/** Brings a request to the server. Fails with an `HttpError`; an error status of the server is one too. */
export type Transport = (request: HttpRequest, timeouts: Timeouts) => Promise<HttpResponse>

export class HttpClient {
  baseUrl = ''
  interceptors: Interceptor[] = []
  timeouts: Timeouts = { connect: 15_000, send: 15_000, receive: 30_000 }

  constructor(public transport: Transport) {}

  async send(given: Partial<HttpRequest> & { method: string; path: string }): Promise<HttpResponse> {
    const request: HttpRequest = {
      baseUrl: this.baseUrl,
      query: {},
      headers: {},
      body: undefined,
      extras: {},
      ...given,
    }
    nameContentType(request)
    try {
      for (const interceptor of this.interceptors) await interceptor.onRequest?.(request)
      const response = await this.transport(request, this.timeouts)
      for (const interceptor of this.interceptors) await interceptor.onResponse?.(response)
      return response
    } catch (error) {
      const failure = error instanceof HttpError ? error : new HttpError('other', String(error), request)
      for (const interceptor of this.interceptors) {
        const response = await interceptor.onError?.(failure)
        if (response) return response
      }
      throw failure
    }
  }
}

/** By what is in clear: once it is encrypted, nobody can tell. Of form data the browser says it, with its boundary. */
function nameContentType({ headers, body }: HttpRequest): void {
  const hasType = Object.keys(headers).some((name) => name.toLowerCase() === 'content-type')
  if (hasType || body === undefined || body instanceof FormData || body instanceof Blob) return
  headers['Content-Type'] = 'application/json'
}

export function urlOf({ baseUrl, path, query }: Pick<HttpRequest, 'baseUrl' | 'path' | 'query'>): string {
  const url = new URL(`${baseUrl.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`)
  // Those of the address itself would write it anew with each value, and a start makes many calls.
  const values = new URLSearchParams(url.search)
  for (const [key, value] of Object.entries(query)) {
    if (value !== undefined && value !== null) values.set(key, String(value))
  }
  url.search = String(values)
  return url.href
}
