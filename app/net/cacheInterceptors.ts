import { getLogger } from '../core/log'
import { selectEnvelopeParser } from './envelope'
import type { HttpError, HttpResponse, Interceptor } from './HttpClient'
import { dropCachedReplies, readCachedReply, storeReply } from './httpCache'
import { bearerHeader } from './NetHostAdapter'

const log = getLogger('CacheInterceptor')
const changes = ['PUT', 'PATCH', 'DELETE']
/** Credentials that end soon, and parameters that have a store of their own: an old copy would pass for a new one. */
const neverKept = ['/file/token/tencent', '/config/get']

function isSuccess(response: HttpResponse): boolean {
  try {
    const { bizType = '' } = response.request.extras
    return Math.trunc(selectEnvelopeParser(bizType, response)(response).code / 100) === 2
  } catch {
    return false
  }
}

/** Keeps the last good reply to each GET. Behind the decryption, so that what is kept can be read again. */
export class CacheInterceptor implements Interceptor {
  /** Nobody waits for it. */
  onResponse(response: HttpResponse): void {
    this.keep(response).catch((error) => log.warning(`a reply can't be kept: ${error}`))
  }

  private async keep(response: HttpResponse): Promise<void> {
    const { request, untrusted } = response
    const { method, path, headers } = request
    if (untrusted) return
    if (method === 'GET' && !neverKept.includes(path)) {
      const isSameSignIn = () => (headers.Authorization ?? '') === bearerHeader()
      await storeReply(response, () => isSameSignIn() && isSuccess(response))
    }
    if (changes.includes(method) && isSuccess(response)) await dropCachedReplies(request)
  }
}

/** Answers a GET that found no server, or a broken one, with the last good reply. */
export class CacheFallbackInterceptor implements Interceptor {
  async onError({ kind, request, response }: HttpError): Promise<HttpResponse | undefined> {
    if (request.method !== 'GET' || kind === 'cancel' || (response && response.status !== 500)) return
    log.info(`request: ${request.path} error, try read cache.`)
    const reply = await readCachedReply(request).catch(() => null)
    if (!reply) return
    log.info(`request: ${request.path} hit cache`)
    return reply
  }
}
