import { formatDate, minutePattern } from '../../shared/dates'
import { generateCompactUuid } from '../../shared/records/message'
import { appLocaleManager } from '../core/AppLocaleManager'
import { getLogger } from '../core/log'
import { single } from '../core/single'
import { deviceInfoMap } from '../host/device'
import { CacheFallbackInterceptor, CacheInterceptor } from './cacheInterceptors'
import type { RequestParams } from './commonParams'
import { EncryptInterceptor } from './encryption'
import type { HttpError, HttpRequest, HttpResponse, Interceptor } from './HttpClient'
import { manifestBaseUrl } from './manifestBaseUrl'
import { bearerHeader } from './NetHostAdapter'
import { describeRequest, NetLogInterceptor } from './NetLogInterceptor'
import { ErrorPhaseInterceptor, TraceInterceptor } from './tracing'

/** Adds the facts of the phone to the query, where what the caller asks for wins, and the time that the phone shows. */
export class DeviceParamsInterceptor implements Interceptor {
  onRequest(request: HttpRequest): void {
    request.headers['X-Phone-Time'] = formatDate(new Date(), minutePattern)
    request.extras.ownQuery = request.query
    request.query = { ...deviceInfoMap(), ...request.query }
  }
}

/** The id by which a call is found in every log. */
class RequestIdInterceptor implements Interceptor {
  onRequest({ headers }: HttpRequest): void {
    headers['X-Request-ID'] ||= generateCompactUuid()
  }
}

class LocaleInterceptor implements Interceptor {
  onRequest(request: HttpRequest): void {
    request.query = { ...request.query, app_locale: appLocaleManager().currentMessageLocale }
  }
}

class BaseUrlInterceptor implements Interceptor {
  onRequest(request: HttpRequest): void {
    if (request.extras.adaptBaseUrl) request.baseUrl = manifestBaseUrl(request.extras.bizType)
  }
}

/** Tells who calls: the person who is signed in, or whom the client's own parameters name. */
export class TokenInterceptor implements Interceptor {
  constructor(private readonly params?: RequestParams) {}

  onRequest(request: HttpRequest): void {
    const { params } = this
    const authorization = params ? params.token && `Bearer ${params.token}` : bearerHeader()
    if (authorization) request.headers.Authorization = authorization
    if (params) console.debug('TokenInterceptor:')
  }
}

export const requestFailed = '请求异常, 稍后重试'

/** Turns every failure into a reply, so that no call of the app throws. */
class ErrorFallbackInterceptor implements Interceptor {
  onError({ request, response }: HttpError): HttpResponse {
    const data = { code: -1, data: null, msg: requestFailed }
    return response ?? { request, status: -1, statusText: requestFailed, headers: {}, data }
  }
}

/** Opens the calls for operators: "name:password" in base64. Never stored; the operator's tool asks for it. */
export const promotionAdmin = single(() => ({ credential: '' }))

class TokenHeaderInterceptor implements Interceptor {
  private readonly log = getLogger('TokenHeaderInterceptor')

  onRequest(request: HttpRequest): void {
    this.log.info(describeRequest(request))
    const { path, headers } = request
    const { credential } = promotionAdmin()
    if (credential && path.includes('/admin/promotion')) headers.Authorization = `Basic ${credential}`
  }
}

/** The hooks of every client that is set up from the shared configuration, in their fixed order. */
export const defaultNetInterceptors = single((): Interceptor[] => [
  new TraceInterceptor(),
  new DeviceParamsInterceptor(),
  new RequestIdInterceptor(),
  new LocaleInterceptor(),
  new BaseUrlInterceptor(),
  new TokenInterceptor(),
  new EncryptInterceptor(),
  new NetLogInterceptor(),
  new ErrorPhaseInterceptor(),
  // Behind the log and the measuring: what it answers in the server's place has failed all the same.
  new CacheFallbackInterceptor(),
  new ErrorFallbackInterceptor(),
  new CacheInterceptor(),
  new TokenHeaderInterceptor(),
])
