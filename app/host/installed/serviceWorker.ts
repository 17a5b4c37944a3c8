/// <reference lib="webworker" />

/**
 * What installation does for a phone: the app's own files are there without a network, and so are the pictures that
 * it has shown. Calls to the server pass by untouched. Built into one file of its own, so it imports nothing.
 */
const worker = self as unknown as ServiceWorkerGlobalScope

/** From the build: the names of its files, and a word that changes with any of them. */
declare const appFiles: string[]
declare const appVersion: string

const appPrefix = 'app-'
const appCache = appPrefix + appVersion
const pages = ['/', '/host.html']
/** ms */
const longestWait = 3000
const pictures = 'customCacheKey'
/** Its name in earlier versions. */
const oldPictures = 'pictures'
/** Those that people have sent; the server's own stay. */
const mostPictures = 200
/** ms without being shown */
const longestKept = 7 * 24 * 60 * 60 * 1000
const shownAt = 'X-Shown-At'

/** Whoever answers in the server's place, such as a hotel that wants a sign-in, does so with a page. */
const isPage = ({ headers }: Response) => headers.get('Content-Type')?.includes('text/html') ?? false
/** A page of the app names them. */
const startFilesOf = (page: string) => [...new Set(page.match(/\/assets\/[\w.-]+/g))]

async function install(): Promise<void> {
  const cache = await caches.open(appCache)
  await Promise.all([
    ...appFiles.map(async (file) => cache.put(file, await fetchAppFile(file))),
    ...pages.map(async (page) => cache.put(page, await fetchOwnPage(page))),
  ])
  await worker.skipWaiting()
}

async function fetchAppFile(address: string): Promise<Response> {
  const reply = await fetch(address)
  if (!reply.ok || isPage(reply)) throw new Error(`${address} didn't come`)
  return reply
}

/** As it belongs to these files: the server may have a newer one by now. */
async function fetchOwnPage(address: string): Promise<Response> {
  const reply = await fetch(address, { headers: { Accept: 'text/html' } })
  const files = startFilesOf(await reply.clone().text())
  const isOwn = files.length > 0 && files.every((file) => appFiles.includes(file))
  if (!isOwn) throw new Error(`${address} is another app's`)
  return reply
}

async function takeOver(): Promise<void> {
  const versions = (await caches.keys()).filter((name) => name.startsWith(appPrefix))
  // The one before stays for the windows that still run it.
  for (const old of [oldPictures, ...versions.slice(0, -2)]) await caches.delete(old)
  await worker.clients.claim()
}

/**
 * The newest app when the server answers soon, else the installed one: a dead connection may take minutes to fail, and
 * a proxy without its server answers with a page of its own.
 */
async function openPage(request: Request): Promise<Response> {
  const isLate = new Promise<never>((_, fail) => setTimeout(fail, longestWait))
  try {
    return await Promise.race([newestPage(request), isLate])
  } catch {
    const { pathname } = new URL(request.url)
    const cache = await caches.open(appCache)
    return (await cache.match(pages.includes(pathname) ? pathname : '/')) ?? fetch(request)
  }
}

/** It has come once the files are there that it starts with. */
async function newestPage(request: Request): Promise<Response> {
  const reply = await fetch(request)
  if (reply.status >= 500) throw reply
  if (isPage(reply)) await Promise.all(startFilesOf(await reply.clone().text()).map(keepStartFile))
  return reply
}

async function keepStartFile(address: string): Promise<void> {
  if (appFiles.includes(address) || (await caches.match(address))) return
  const reply = await fetchAppFile(address)
  const cache = await caches.open(appCache)
  // A phone without room for it fetches it again. One that breaks off hasn't come.
  const isKept = cache.put(address, reply.clone()).catch(() => {})
  await Promise.all([reply.blob(), isKept])
}

async function appFile(request: Request): Promise<Response> {
  return (await caches.match(request)) ?? fetch(request)
}

/** At once as it was last shown; a newer one shows next time. */
async function picture(event: FetchEvent): Promise<Response> {
  const { request } = event
  // A sign-out drops it: a picture that comes later is kept nowhere.
  const cache = caches.open(pictures)
  const keep = async (reply: Response) => keepPicture(await cache, request, reply)
  const fresh = fetch(request).then((reply) => {
    // A phone without room for it shows it all the same.
    event.waitUntil(keep(reply.clone()).catch(() => {}))
    return reply
  })
  const kept = await caches.match(request, { cacheName: pictures })
  if (!kept) return fresh
  event.waitUntil(fresh.catch(() => {}))
  return kept
}

async function keepPicture(cache: Cache, request: Request, reply: Response): Promise<void> {
  if (!reply.ok || !reply.headers.get('Content-Type')?.startsWith('image/')) return
  if (!isSentByPeople(request)) return cache.put(request, reply)
  const headers = new Headers(reply.headers)
  headers.set(shownAt, String(Date.now()))
  await cache.put(request, new Response(reply.body, { headers }))
  const sent = (await cache.keys()).filter(isSentByPeople)
  for (const [index, oldest] of sent.entries()) {
    const kept = await cache.match(oldest)
    const isOld = Date.now() - Number(kept?.headers.get(shownAt)) > longestKept
    if (!isOld && sent.length - index <= mostPictures) return
    await cache.delete(oldest)
  }
}

const isSentByPeople = ({ url }: Request) => new URL(url).pathname.startsWith('/files/')

/** Those that the app will need, before they were ever shown. */
async function fetchPictures(addresses: string[]): Promise<void> {
  const cache = await caches.open(pictures)
  for (const address of addresses) {
    if (await cache.match(address)) continue
    await keepPicture(cache, new Request(address), await fetch(address))
  }
}

worker.addEventListener('message', (event) => event.waitUntil(fetchPictures(event.data).catch(() => {})))
/** What newer browsers do without waking the worker, which takes a while at a start. Others ask it each time. */
const routes = [
  { condition: { urlPattern: { pathname: '/assets/*' } }, source: 'cache' },
  {
    condition: { not: { or: [{ requestMode: 'navigate' }, { requestDestination: 'image' }] } },
    source: 'network',
  },
]

worker.addEventListener('install', (event) => {
  if ('addRoutes' in event) event.waitUntil((event.addRoutes as (rules: unknown) => Promise<void>)(routes))
  event.waitUntil(install())
})
worker.addEventListener('activate', (event) => event.waitUntil(takeOver()))
worker.addEventListener('fetch', (event) => {
  const { request } = event
  if (request.method !== 'GET') return
  const { origin, pathname } = new URL(request.url)
  // The server takes the app's rights from what a web page opens in its frame, and only it can.
  if (request.destination === 'iframe' && pathname !== '/host.html') return
  if (request.mode === 'navigate') event.respondWith(openPage(request))
  else if (origin !== worker.location.origin) return
  else if (pathname.startsWith('/assets/')) event.respondWith(appFile(request))
  else if (request.destination === 'image') event.respondWith(picture(event))
})
