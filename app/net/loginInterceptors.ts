import { getLogger } from '../core/log'
import { parseDefaultEnvelope } from './envelope'
import type { HttpError, HttpRequest, HttpResponse, Interceptor } from './HttpClient'

const loginLog = getLogger('mxlogin网络日志')

/** Calls around a sign-in travel in clear, and with the sign-in that is just being made. */
export class LoginTokenInterceptor implements Interceptor {
  constructor(private readonly token: () => string) {}

  onRequest({ headers }: HttpRequest): void {
    headers.AESEnable = 'NO'
    const token = this.token()
    if (token) headers.Authorization ||= `Bearer ${token}`
    else loginLog.info('mxMidLoginToken nil')
  }
}

/** Every call ends with an envelope. Its data may hold a code or a token: only the rest is logged. */
export class EnvelopeInterceptor implements Interceptor {
  onResponse(response: HttpResponse): void {
    const { code, msg } = parseDefaultEnvelope(response)
    loginLog.info(`${response.request.path}: ${code} ${msg}`)
  }

  onError({ request, message }: HttpError): HttpResponse {
    loginLog.warning(`${request.path}: ${message}`)
    const data = { code: -1, data: null, msg: '连接异常' }
    return { request, status: -1, statusText: '', headers: {}, data }
  }
}
