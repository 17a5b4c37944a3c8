import { generateCompactUuid } from '../../shared/records/message'
import { appLocaleManager } from '../core/AppLocaleManager'
import { CacheFallbackInterceptor, CacheInterceptor } from './cacheInterceptors'
import { deviceInfoMap } from './deviceInfo'
import { EncryptInterceptor } from './encryption'
import type { HttpError, HttpRequest, HttpResponse, Interceptor } from './HttpClient'
import { manifestBaseUrl } from './manifestBaseUrl'
import { bearerHeader } from './NetHostAdapter'

/** Adds the facts of the phone to the query, and the id by which a call is found in every log. */
class RequestIdInterceptor implements Interceptor {
  onRequest(request: HttpRequest): void {
    request.extras.ownQuery = request.query
    request.query = { ...deviceInfoMap(), ...request.query }
    request.headers['X-Request-ID'] ||= generateCompactUuid()
  }
}

class LocaleInterceptor implements Interceptor {
  onRequest(request: HttpRequest): void {
    request.query = { ...request.query, app_locale: appLocaleManager().appLocaleParam }
  }
}

class BaseUrlInterceptor implements Interceptor {
  onRequest(request: HttpRequest): void {
    if (request.extras.adaptBaseUrl) request.baseUrl = manifestBaseUrl(request.extras.bizType)
  }
}

class TokenInterceptor implements Interceptor {
  onRequest(request: HttpRequest): void {
    const authorization = bearerHeader()
    if (authorization) request.headers.Authorization = authorization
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

/** The hooks of every client that is set up from the shared configuration, in their fixed order. */
export function defaultNetInterceptors(): Interceptor[] {
  return [
    new RequestIdInterceptor(),
    new LocaleInterceptor(),
    new BaseUrlInterceptor(),
    new TokenInterceptor(),
    new EncryptInterceptor(),
    new CacheFallbackInterceptor(),
    new ErrorFallbackInterceptor(),
    new CacheInterceptor(),
  ]
}
