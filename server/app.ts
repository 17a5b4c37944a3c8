import { mkdirSync, mkdtempSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { Api, type Services } from './core/Api'
import { openDatabase } from './core/database'
import { ServerKeys } from './core/keys'
import { LiveMessages } from './core/LiveMessages'
import { liveRoute } from './core/liveRoute'
import { SettingsFile } from './core/SettingsFile'
import { accountRoutes } from './features/account/routes'
import { signInRoutes } from './features/account/signInRoutes'
import { assistantRoutes } from './features/assistant/routes'
import { receiptRoute } from './features/bill/receiptRoute'
import { billRoutes } from './features/bill/routes'
import { searchRoute } from './features/bill/searchRoute'
import { summaryRoutes } from './features/bill/summaryRoutes'
import { talkRoutes } from './features/bill/talkRoutes'
import { budgetRoutes } from './features/budget/routes'
import { categoryRoutes } from './features/category/routes'
import { fileRoutes } from './features/file/routes'
import { matchRoutes } from './features/match/routes'
import { bookSettingsRoutes } from './features/match/settingsRoutes'
import { noticeRoutes } from './features/notice/routes'
import { parameterRoutes } from './features/operator/parameterRoutes'
import { phoneReportRoutes } from './features/operator/phoneReportRoutes'
import { forgetOldReports } from './features/operator/store'
import { planRoutes } from './features/plan/routes'
import { regularRoutes } from './features/regular/routes'
import { vaultRoutes } from './features/vault/routes'

export interface ServerOptions {
  /** Where book, keys and files lie; none keeps the book in memory and the files among the temporary ones. */
  dataFolder: string | null
  debug: boolean
  site: Services['site']
  contact: Services['contact']
  log?(line: string): void
}

export async function openServices({
  dataFolder,
  debug,
  site,
  contact,
  log = console.log,
}: ServerOptions): Promise<Services> {
  const db = await openDatabase(dataFolder)
  const live = new LiveMessages(db)
  await live.forgetOld()
  const filesFolder = join(dataFolder ?? mkdtempSync(join(tmpdir(), 'pocket-')), 'files')
  mkdirSync(filesFolder, { recursive: true })
  await forgetOldReports(db)
  return {
    db,
    live,
    keys: ServerKeys.open(dataFolder),
    settingsFile: new SettingsFile(dataFolder, log),
    filesFolder,
    debug,
    site,
    contact,
    log,
  }
}

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const immutable = 'public, max-age=31536000, immutable'

/** Everything the server answers, without a port. */
export function createServer(services: Services) {
  const app = new Hono()
  const api = new Api(app, services)

  app.use(compress())
  // A web page inside the app may lead its frame here: that must not bring it to the app's storage.
  app.use(async (context, next) => {
    await next()
    const isFramed = context.req.header('Sec-Fetch-Dest') === 'iframe' && context.req.path !== '/host.html'
    if (isFramed) context.header('Content-Security-Policy', 'sandbox allow-scripts allow-forms')
  })
  app.get('/app_settings', (context) =>
    context.json(
      {
        debug: services.debug,
        rsaPublicKey: services.keys.rsaPublicKey,
        aesBodyKey: services.keys.aesBodyKey,
        siteUrl: services.site.url,
        trustedOrigins: services.site.trustedOrigins,
        contactMail: services.contact.mail,
        contactService: services.contact.service,
      },
      200,
      { 'Cache-Control': 'no-store' },
    ),
  )
  app.get('/live', liveRoute(api))

  signInRoutes(api)
  accountRoutes(api)
  matchRoutes(api)
  bookSettingsRoutes(api)
  categoryRoutes(api)
  billRoutes(api)
  summaryRoutes(api)
  talkRoutes(api)
  searchRoute(api)
  receiptRoute(api)
  regularRoutes(api)
  budgetRoutes(api)
  planRoutes(api)
  assistantRoutes(api)
  noticeRoutes(api)
  fileRoutes(api, app)
  parameterRoutes(api)
  phoneReportRoutes(api)
  vaultRoutes(api)
  const icons = serveStatic({
    root: here('./web'),
    onFound: (_path, context) => context.header('Cache-Control', 'public, max-age=86400'),
  })
  app.use('/icons/*', icons)
  return { app, api }
}

/** The built app: its assets for ever, its two pages always fresh. Any other location is a page of the app. */
export function serveBuiltApp(app: Hono): void {
  const dist = here('../dist')
  const assets = serveStatic({
    root: dist,
    onFound: (_path, context) => context.header('Cache-Control', immutable),
  })
  app.use('/assets/*', assets)
  const fresh = (name: string, type: string) => async () =>
    new Response(await readFile(`${dist}/${name}`), {
      headers: { 'Content-Type': `${type}; charset=utf-8`, 'Cache-Control': 'no-cache' },
    })
  app.get('/host.html', fresh('host.html', 'text/html'))
  app.get('/service-worker.js', fresh('service-worker.js', 'text/javascript'))
  const index = fresh('index.html', 'text/html')
  app.get('*', (context, next) => (context.req.header('Accept')?.includes('text/html') ? index() : next()))
}
