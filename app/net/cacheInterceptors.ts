import { getLogger } from '../core/log'
import { selectEnvelopeParser } from './envelope'
import type { HttpError, HttpRequest, HttpResponse, Interceptor } from './HttpClient'
import { dropCachedReplies, readCachedReply, storeReply } from './httpCache'
import { replyOwner } from './NetHostAdapter'
import { shortText } from './NetLogInterceptor'

const log = getLogger('CacheInterceptor')
const changes = ['PUT', 'PATCH', 'DELETE']
/**
 * Credentials that end soon, what has a store of its own, words of the day, what is saved as a whole, rewards that are
 * paid once, whom they are paid to, a countdown: an old copy would pass for a new one. Each with whatever lies below it.
 */
const neverKept = [
  '/file/token/tencent',
  '/config/get',
  '/api/flow/card',
  '/api/flows/feedback',
  '/api/flows/saved',
  '/api/settings/notify',
  '/api/reward/v2/cash/earning',
  '/api/reward/task/receive',
  '/api/reward/auth',
  '/api/vault/detail',
  '/api/user/member/challenge',
  '/api/status',
  '/api/assistant',
  '/api/flow_ocr',
  '/api/keeper',
  '/api/journal',
  '/bug/%1/%2/reply/remind',
  '/admin/promotion',
].map((path) => new RegExp(`^${path.replaceAll(/%\d/g, '[^/]*')}(/|$)`))
const mayKeep = (path: string) => !neverKept.some((one) => one.test(path))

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
  onRequest({ extras }: HttpRequest): void {
    extras.owner = replyOwner()
  }

  /** Nobody waits for it. */
  onResponse(response: HttpResponse): void {
    this.keep(response).catch((error) => log.warning(`a reply can't be kept: ${error}`))
  }

  private async keep(response: HttpResponse): Promise<void> {
    const { request, untrusted } = response
    const { method, path, extras } = request
    if (untrusted) return
    if (method === 'GET' && mayKeep(path)) {
      const isSameOwner = () => extras.owner === replyOwner()
      await storeReply(response, () => isSameOwner() && isSuccess(response))
    }
    if (changes.includes(method) && isSuccess(response)) await dropCachedReplies(request)
  }
}

const tellFailure = ({ path }: HttpRequest) => log.info(`request: ${path} error, try read cache.`)

/** For a GET that found no server, a broken one, or somebody else in its place. */
export async function lastGoodReply(
  request: HttpRequest,
  status?: number,
): Promise<HttpResponse | undefined> {
  tellFailure(request)
  if (request.method !== 'GET') return
  const reply = await readCachedReply(request, status).catch(() => null)
  if (!reply) return
  log.info(`request: ${request.path} hit cache, response: ${shortText(reply.data)}`)
  return reply
}

export class CacheFallbackInterceptor implements Interceptor {
  async onError({ kind, request, response }: HttpError): Promise<HttpResponse | undefined> {
    if (kind === 'cancel') return void tellFailure(request)
    return lastGoodReply(request, response?.untrusted ? undefined : response?.status)
  }
}
