import { base64FromBytes } from '../../shared/base64'
import { getLogger } from '../core/log'
import { type HttpRequest, type HttpResponse, urlOf } from './HttpClient'

const log = getLogger('CacheInterceptor')
const cacheName = 'server-replies'
const longestAge = 7 * 24 * 3600 * 1000
const storedAt = 'x-stored-at'

const addressOf = ({ baseUrl, path, extras }: HttpRequest) =>
  urlOf({ baseUrl, path, query: extras.ownQuery ?? {} })

/** What was asked and who asked: another sign-in never meets these replies. */
async function keyOf(request: HttpRequest): Promise<string> {
  const signIn = new TextEncoder().encode(request.headers.Authorization ?? '')
  const digest = await crypto.subtle.digest('SHA-256', signIn)
  const key = new URL(addressOf(request))
  key.searchParams.set('signIn', base64FromBytes(new Uint8Array(digest)))
  return key.href
}

const isStale = (reply: Response) => Date.now() - Number(reply.headers.get(storedAt)) > longestAge

export async function readCachedReply(request: HttpRequest): Promise<HttpResponse | null> {
  const cache = await caches.open(cacheName)
  const reply = await cache.match(await keyOf(request))
  if (!reply || isStale(reply)) return null
  const { status, statusText, headers } = reply
  return { request, status, statusText, headers: Object.fromEntries(headers), data: await reply.text() }
}

/** `isStillWanted` is asked at the last moment: a sign-out in the meantime leaves nothing behind. */
export async function storeReply(response: HttpResponse, isStillWanted: () => boolean): Promise<void> {
  const { request, status, headers, data } = response
  const key = await keyOf(request)
  const cache = await caches.open(cacheName)
  if (!isStillWanted()) return
  const type = headers['content-type'] ?? 'application/json'
  const kept = { 'content-type': type, [storedAt]: String(Date.now()) }
  await cache.put(key, new Response(String(data), { status, headers: kept }))
}

/** Drops every reply to this path, whatever else was asked with it. */
export async function dropCachedReplies(request: HttpRequest): Promise<void> {
  const cache = await caches.open(cacheName)
  await cache.delete(addressOf(request), { ignoreSearch: true })
}

export async function cleanStaleHttpCache(): Promise<void> {
  try {
    const cache = await caches.open(cacheName)
    for (const key of await cache.keys()) {
      const reply = await cache.match(key)
      if (reply && isStale(reply)) await cache.delete(key)
    }
  } catch (error) {
    log.info(`ignore cache clean exception: ${error}`)
  }
}

/** What this person has seen goes, the pictures too; the files of the app stay. Never fails: a sign-out goes on. */
export async function clearHttpCache(): Promise<void> {
  try {
    const names = (await caches.keys()).filter((name) => !name.startsWith('app-'))
    await Promise.all(names.map((name) => caches.delete(name)))
    log.info(`cleared: ${names.join(', ') || 'nothing was kept'}`)
  } catch (error) {
    log.severe(`the kept replies can't be cleared: ${error}`, error)
  }
}
