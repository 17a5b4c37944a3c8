import { jsonMapOf } from '../../shared/json'
import { getLogger } from '../core/log'
import { type Envelope, objectOf, parseDefaultEnvelope } from './envelope'
import { type HttpError, type HttpRequest, type HttpResponse, type Interceptor, urlOf } from './HttpClient'

/** What is told when the server has said nothing. */
export const noAnswer = '连接异常'

const loginLog = getLogger('mxlogin网络日志')

/** What a call around a sign-in ends with. */
export interface LoginApiResponse extends Envelope {
  /** What kept the call from being answered. */
  error: unknown
  headers: Record<string, string[]> | null
}

/** Calls around a sign-in travel in clear, and with the sign-in that is just being made. */
export class LoginTokenInterceptor implements Interceptor {
  constructor(private readonly token: () => string) {}

  onRequest({ headers }: HttpRequest): void {
    headers.AESEnable = 'NO'
    if (headers.Authorization) return
    const token = this.token()
    if (token) headers.Authorization = `Bearer ${token}`
  }
}

/** Every call ends with an envelope. Its data may hold a code or a token: only the rest is logged. */
export class EnvelopeInterceptor implements Interceptor {
  /** `showMessage` takes what the server tells under the code 1000. */
  constructor(private readonly showMessage: (text: string) => void) {}

  onResponse(response: HttpResponse): void {
    const { code, msg } = parseDefaultEnvelope(response)
    loginLog.info(`url:${urlOf(response.request)}  , responseJson: ${JSON.stringify({ code, msg })}`)
    const headers = Object.entries(response.headers).map(([name, value]) => [name, [value]])
    response.data = { ...objectOf(response.data), http_headers: Object.fromEntries(headers) }
    if (code === 1000 && msg) this.showMessage(msg)
  }

  onError(error: HttpError): HttpResponse {
    const { request, message } = error
    loginLog.warning(`${request.path}: ${message}`)
    const data = { code: -1, data: null, error, http_headers: null, msg: noAnswer }
    return { request, status: -1, statusText: '', headers: {}, data }
  }
}

export function readLoginReply(response: HttpResponse): LoginApiResponse {
  const { error = null, http_headers } = jsonMapOf(response.data)
  const headers = http_headers as LoginApiResponse['headers']
  return { ...parseDefaultEnvelope(response), error, headers }
}
