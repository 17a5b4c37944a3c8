import { base64FromBytes } from '../../shared/base64'
import { getLogger } from '../core/log'
import { single } from '../core/single'
import { type HttpRequest, type HttpResponse, urlOf } from './HttpClient'
import { textOfBytes } from './packedText'

const log = getLogger('CacheInterceptor')
const folder = 'server-replies'
const storedAt = 'x-stored-at'
const pauseBeforeCleaning = 10_000
/** The status by which a server says that what is kept still holds. */
const notChanged = 304

type Priority = 'low' | 'normal' | 'high'

/** How replies are kept. A call may bring options of its own. */
export interface HttpCacheOptions {
  /** Every call goes to the server and every good reply is kept, whatever its headers say. */
  policy: 'refreshForceCache' | 'noCache'
  /** Statuses that the last good reply answers for, besides no answer at all. */
  hitCacheOnErrorStatuses: readonly number[]
  /** ms */
  maxStale: number
  priority: Priority
  store: { open(priority: Priority): Promise<Cache> }
}

const pending = single(() => ({ options: null as Promise<HttpCacheOptions> | null }))

/** The options of all calls. Made once, and again after the kept replies were cleared. */
export function createHttpCacheOptions(): Promise<HttpCacheOptions> {
  pending().options ??= (async () => {
    const options: HttpCacheOptions = {
      policy: 'refreshForceCache',
      hitCacheOnErrorStatuses: [500],
      maxStale: 7 * 24 * 3600 * 1000,
      priority: 'normal',
      store: { open: (priority) => caches.open(`${folder}-${priority}`) },
    }
    // The start has more urgent things to do.
    setTimeout(() => void cleanStaleHttpCache(options), pauseBeforeCleaning)
    return options
  })()
  return pending().options as Promise<HttpCacheOptions>
}

const optionsOf = async ({ extras }: HttpRequest) => extras.cacheOptions ?? createHttpCacheOptions()

const addressOf = ({ baseUrl, path, extras }: HttpRequest) =>
  urlOf({ baseUrl, path, query: extras.ownQuery ?? {} })

/** What was asked and who asked, about which book: others never meet these replies. */
async function keyOf(request: HttpRequest): Promise<string> {
  const owner = new TextEncoder().encode(request.extras.owner ?? '')
  const digest = await crypto.subtle.digest('SHA-256', owner)
  const key = new URL(addressOf(request))
  key.searchParams.set('owner', base64FromBytes(new Uint8Array(digest)))
  return key.href
}

const isStale = (reply: Response, { maxStale }: HttpCacheOptions) =>
  Date.now() - Number(reply.headers.get(storedAt)) > maxStale

/** The last good reply, when it may answer for a failure of this status. */
export async function readCachedReply(
  request: HttpRequest,
  failedStatus: number | undefined,
): Promise<HttpResponse | null> {
  const options = await optionsOf(request)
  if (options.policy === 'noCache') return null
  const mayAnswer =
    failedStatus === undefined || [notChanged, ...options.hitCacheOnErrorStatuses].includes(failedStatus)
  if (!mayAnswer) return null
  const cache = await options.store.open(options.priority)
  const reply = await cache.match(await keyOf(request))
  if (!reply || isStale(reply, options)) return null
  const { status, statusText, headers } = reply
  const data = await textOfBytes(new Uint8Array(await reply.arrayBuffer()))
  return { request, status, statusText, headers: Object.fromEntries(headers), data, isKept: true }
}

/** `isStillWanted` is asked at the last moment: a sign-out in the meantime leaves nothing behind. */
export async function storeReply(response: HttpResponse, isStillWanted: () => boolean): Promise<void> {
  const { request, status, headers, data, bytes = String(data) } = response
  const { policy, priority, store } = await optionsOf(request)
  if (policy === 'noCache') return
  const key = await keyOf(request)
  const cache = await store.open(priority)
  if (!isStillWanted()) return
  const type = headers['content-type'] ?? 'application/json'
  const kept = { 'content-type': type, [storedAt]: String(Date.now()) }
  await cache.put(key, new Response(bytes, { status, headers: kept }))
}

/** Drops every reply to this path, whatever else was asked with it. */
export async function dropCachedReplies(request: HttpRequest): Promise<void> {
  const { priority, store } = await optionsOf(request)
  await (await store.open(priority)).delete(addressOf(request), { ignoreSearch: true })
}

async function cleanStaleHttpCache(options: HttpCacheOptions): Promise<void> {
  try {
    for (const priority of ['low', 'normal', 'high'] as const) {
      const cache = await options.store.open(priority)
      for (const key of await cache.keys()) {
        const reply = await cache.match(key)
        if (reply && isStale(reply, options)) await cache.delete(key)
      }
    }
  } catch (error) {
    log.info(`ignore cache clean exception: ${error}`)
    log.info(String(error instanceof Error && error.stack))
  }
}

/** What this person has seen goes, the pictures too. Never fails: a sign-out goes on. */
export async function clearHttpCache(): Promise<void> {
  pending().options = null
  // The page goes on, and with the address of a photo anybody could open it.
  performance.clearResourceTimings()
  try {
    const names = (await caches.keys()).filter((name) => name === 'customCacheKey' || name.startsWith(folder))
    await Promise.all(names.map((name) => caches.delete(name)))
    log.info(names.length > 0 ? `cleared: ${names.join(', ')}` : `nothing to clear in ${folder}`)
  } catch (error) {
    log.severe(`the kept replies can't be cleared: ${error}`, error)
  }
}
