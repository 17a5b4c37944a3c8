import { mkdirSync, mkdtempSync, readdirSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { serveStatic } from '@hono/node-server/serve-static'
import { type Context, Hono } from 'hono'
import { Api, type Services } from './core/Api'
import { calledAddress, type Network } from './core/addressOf'
import { Connections } from './core/Connections'
import { openDatabase } from './core/database'
import { ServerKeys } from './core/keys'
import { LiveMessages } from './core/LiveMessages'
import { logTo } from './core/output'
import { ownNames, refuseForeignPages } from './core/ownNames'
import { pack } from './core/pack'
import { passLostNumbers } from './core/passLostNumbers'
import { Sockets } from './core/Sockets'
import { SettingsFile } from './core/settingsFile/SettingsFile'
import { OutsideCompanies } from './features/account/OutsideCompanies'
import { accountRoutes } from './features/account/routes'
import { isSignedIn } from './features/account/sessions'
import { signInRoutes } from './features/account/signInRoutes'
import { assetRoutes } from './features/asset/routes'
import { assistantRoutes } from './features/assistant/routes'
import { clearRoute } from './features/bill/clearRoute'
import { exportRoute } from './features/bill/exportRoute'
import { historyRoutes } from './features/bill/historyRoutes'
import { nudgeRoutes } from './features/bill/nudgeRoutes'
import { receiptRoute } from './features/bill/receiptRoute'
import { billRoutes } from './features/bill/routes'
import { scheduledBillRoutes } from './features/bill/scheduled/routes'
import { searchRoute } from './features/bill/searchRoute'
import { summaryRoutes } from './features/bill/summaryRoutes'
import { talkRoutes } from './features/bill/talkRoutes'
import { budgetRoutes } from './features/budget/routes'
import { targetRoutes } from './features/budget/targetRoutes'
import { butlerRoutes } from './features/butler/routes'
import { billFileRoutes } from './features/capture/files/routes'
import { captureRoutes } from './features/capture/routes'
import { categoryRoutes } from './features/category/routes'
import { challengeRoutes } from './features/challenge/routes'
import { butlerChatRoutes } from './features/chat/butlerChatRoutes'
import { chatConnection } from './features/chat/connection'
import { chatRoutes } from './features/chat/routes'
import { feedbackRoutes } from './features/feedback/routes'
import { fileRoutes } from './features/file/routes'
import { homeRoutes } from './features/home/routes'
import { journalRoutes } from './features/journal/routes'
import { matchRoutes } from './features/match/routes'
import { bookSettingsRoutes } from './features/match/settingsRoutes'
import { notifySettingsRoutes } from './features/notice/notifySettingsRoutes'
import { pushSocket } from './features/notice/pushSocket'
import { noticeRoutes } from './features/notice/routes'
import { parameterRoutes } from './features/operator/parameterRoutes'
import { phoneReportRoutes } from './features/operator/phoneReportRoutes'
import { promotionRoutes } from './features/operator/promotionRoutes'
import { planRoutes } from './features/plan/routes'
import { annualRoute } from './features/report/annualRoute'
import { categoryBillsRoute } from './features/report/categoryBillsRoute'
import { monthlyReportRoutes } from './features/report/monthly/routes'
import { reportRoutes } from './features/report/routes'
import { alipayRoutes } from './features/vault/alipayRoutes'
import { vaultRoutes } from './features/vault/routes'
import { cashPoolRoutes } from './features/welfare/pool/routes'
import { rewardRoutes } from './features/welfare/routes'
import { rewardTaskRoutes } from './features/welfare/taskRoutes'
import { withdrawRoutes } from './features/welfare/withdrawRoutes'
import { widgetRoutes } from './features/widget/routes'
import { wishRoutes } from './features/wish/routes'

interface ServerOptions {
  /** Where book, keys and files lie; none keeps the book in memory and the files among the temporary ones. */
  dataFolder: string | null
  network: Network
  debug: boolean
  hasStandIns: boolean
  site: Services['site']
  contact: Services['contact']
  filings: Services['filings']
  log?(line: string): void
}

export async function openServices({
  dataFolder,
  network,
  debug,
  hasStandIns,
  site,
  contact,
  filings,
  log = logTo(console.log),
}: ServerOptions): Promise<Services> {
  const db = await openDatabase(dataFolder)
  await passLostNumbers(db)
  const connections = new Connections((tokenHash) => isSignedIn(db, tokenHash))
  const live = new LiveMessages(db, connections, log)
  const folder = dataFolder ?? mkdtempSync(join(tmpdir(), 'pocket-'))
  const [filesFolder, logsFolder] = [join(folder, 'files'), join(folder, 'logs')]
  for (const path of [filesFolder, logsFolder]) mkdirSync(path, { recursive: true })
  return {
    db,
    live,
    connections,
    sockets: new Sockets(network.names),
    keys: ServerKeys.open(dataFolder),
    settingsFile: new SettingsFile(dataFolder, log),
    filesFolder,
    logsFolder,
    network,
    debug,
    hasStandIns,
    site,
    contact,
    filings,
    log,
  }
}

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
/** They are packed already: to do so for each call would take long. */
const immutable = 'public, max-age=31536000, immutable, no-transform'

/** What a browser calls the ways in which a page shows another one. */
const frames = ['iframe', 'frame', 'object', 'embed']

/** Everything the server answers, without a port. */
export function createServer(services: Services) {
  const app = new Hono()
  const api = new Api(app, services)
  const companies = new OutsideCompanies()

  app.use(ownNames(services.network))
  app.use(refuseForeignPages(services.network.names))
  app.use(async (context, next) => {
    await next()
    // A window that a foreign page opens has no hold on the app.
    context.header('Cross-Origin-Opener-Policy', 'same-origin')
    // A web page inside the app may lead its frame here: that must not bring it to the app's storage.
    const isFramed = frames.includes(context.req.header('Sec-Fetch-Dest') ?? '')
    if (isFramed && context.req.path !== '/host.html')
      context.header('Content-Security-Policy', 'sandbox allow-scripts allow-forms', { append: true })
  })
  app.get('/app_settings', (context) => {
    const { botMention, vendorKeys } = services.settingsFile.read()
    const settings = {
      debug: services.debug,
      rsaPublicKey: services.keys.rsaPublicKey,
      aesBodyKey: services.keys.aesBodyKey,
      siteUrl: services.site.url,
      trustedOrigins: services.site.trustedOrigins,
      contactMail: services.contact.mail,
      contactService: services.contact.service,
      feedbackService: services.contact.feedback,
      filings: services.filings,
      botMention,
      vendorKeys,
    }
    return context.json(settings, 200, { 'Cache-Control': 'no-store' })
  })
  app.get('/live', chatConnection(api))
  /** The photos that somebody has seen go from the browser. */
  app.post('/logout', async (context, next) => {
    await next()
    context.header('Clear-Site-Data', '"cache"')
  })

  signInRoutes(api, companies)
  accountRoutes(api)
  matchRoutes(api)
  bookSettingsRoutes(api)
  categoryRoutes(api)
  billFileRoutes(api)
  billRoutes(api)
  summaryRoutes(api)
  talkRoutes(api)
  nudgeRoutes(api)
  searchRoute(api)
  receiptRoute(api)
  clearRoute(api)
  exportRoute(api)
  historyRoutes(api)
  scheduledBillRoutes(api)
  captureRoutes(api)
  assetRoutes(api)
  budgetRoutes(api)
  targetRoutes(api)
  planRoutes(api)
  wishRoutes(api)
  journalRoutes(api)
  widgetRoutes(api)
  reportRoutes(api)
  annualRoute(api)
  categoryBillsRoute(api)
  monthlyReportRoutes(api)
  assistantRoutes(api)
  homeRoutes(api)
  chatRoutes(api)
  butlerChatRoutes(api)
  noticeRoutes(api)
  pushSocket(api)
  notifySettingsRoutes(api)
  fileRoutes(api, app)
  feedbackRoutes(api)
  parameterRoutes(api)
  phoneReportRoutes(api)
  promotionRoutes(api)
  rewardRoutes(api)
  rewardTaskRoutes(api)
  withdrawRoutes(api, companies)
  cashPoolRoutes(api)
  challengeRoutes(api)
  butlerRoutes(api)
  vaultRoutes(api)
  alipayRoutes(api)
  app.get('/icons', async (context) => {
    const text = JSON.stringify(await drawings(context.req.query('names') ?? ''))
    const isPacked = !isPacking && context.req.header('Accept-Encoding')?.includes('gzip')
    const headers = { 'Content-Type': 'application/json', Vary: 'Accept-Encoding' }
    if (!isPacked) return context.body(text, 200, headers)
    return context.body(await packAlone(text), 200, { ...headers, 'Content-Encoding': 'gzip' })
  })
  const pictures = serveStatic({
    root: here('./web'),
    onFound: (_path, context) => context.header('Cache-Control', 'public, max-age=86400'),
  })
  for (const folder of ['icons', 'fenmo']) app.use(`/${folder}/*`, pictures)
  return { app, api }
}

/** Everybody's files wait for the same threads: meanwhile other answers go out as they are. */
let isPacking = false

async function packAlone(text: string) {
  isPacking = true
  return pack(text).finally(() => {
    isPacking = false
  })
}

const mostDrawings = 50
/** Anybody may ask again and again, also for what isn't there: the disk isn't asked for that. */
const drawingNames = new Set(readdirSync(here('./web/icons'), { recursive: true }).map(String))
/** By name, once somebody has asked for them. Hundreds who do so at the same moment wait for the same reading. */
const readDrawings = new Map<string, Promise<string>>()

function drawingOf(name: string): Promise<string> {
  const drawing = readDrawings.get(name) ?? readFile(here(`./web/icons/${name}`), 'utf8')
  readDrawings.set(name, drawing)
  drawing.catch(() => readDrawings.delete(name))
  return drawing
}

/** For a phone that has none of them yet. */
async function drawings(names: string): Promise<Record<string, string>> {
  const drawn = names.split(',').filter((name) => name.endsWith('.svg') && drawingNames.has(name))
  const known = drawn.slice(0, mostDrawings)
  const texts = await Promise.all(known.map(drawingOf))
  return Object.fromEntries(known.map((name, index) => [name, texts[index] ?? '']))
}

/** The built app: its assets for ever, everything else always fresh. Any other location is a page of the app. */
export function serveBuiltApp(app: Hono, network: Network): void {
  const dist = here('../dist/app')
  const assets = serveStatic({
    root: dist,
    precompressed: true,
    onFound: (_path, context) => context.header('Cache-Control', immutable),
  })
  app.use('/assets/*', assets)
  const fresh = (name: string, type: string) => async () =>
    new Response(await readFile(`${dist}/${name}`), {
      headers: { 'Content-Type': `${type}; charset=utf-8`, 'Cache-Control': 'no-cache' },
    })
  /** Who shows a link's picture wants its whole address. */
  const index = async (context: Context) => {
    const page = await readFile(`${dist}/index.html`, 'utf8')
    const preview = '/icons/app/preview.jpg'
    return context.html(page.replace(preview, new URL(preview, calledAddress(context, network)).href), 200, {
      'Cache-Control': 'no-cache',
    })
  }
  app.get('/', index)
  app.get('/host.html', fresh('host.html', 'text/html'))
  app.get('/commit.json', fresh('commit.json', 'application/json'))
  app.get('/service-worker.js', fresh('service-worker.js', 'text/javascript'))
  app.get('*', (context, next) =>
    context.req.header('Accept')?.includes('text/html') ? index(context) : next(),
  )
}
