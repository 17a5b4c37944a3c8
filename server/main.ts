import type { IncomingMessage, ServerResponse } from 'node:http'
import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import { createServer, openServices, serveBuiltApp } from './app'
import { clearOld } from './clearOld'
import { beginDueWork } from './core/everyMinute'
import { settings } from './core/settings'
import { remindOfTasks } from './features/assistant/reminder'
import { bookDueRules } from './features/bill/scheduled/booking'
import { tellLowMeters } from './features/butler/store'
import { answerWaiting } from './features/chat/answers'
import { tellButlerNews } from './features/chat/butlerNews'
import { pushMessages } from './features/chat/pushMessages'
import { scheduleMessages } from './features/chat/scheduled'
import { followFeatures } from './features/home/followFeatures'
import { bringRestOfAll } from './features/match/bringBills'
import { giveAccountsOfAllBack } from './features/match/giveAccountsBack'
import { tellTermEnds } from './features/match/termEnds'
import { remind } from './features/notice/reminders'
import { saveByPlans } from './features/vault/savings'
import { keepCashPool } from './features/welfare/pool/store'
import { listen, takePort } from './listen'
import { createSite } from './site/site'

// A line of the log that finds no room on a full disk, or no reader, is lost: the server goes on.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})

/** They bring short forms at most. */
const ofWebPages = { requestTimeout: 15_000 }
const { hasStandIns, network } = settings
const { isBehindProxy } = network
const ports = [
  takePort(settings.port, { isBehindProxy }),
  takePort(settings.sitePort, { isBehindProxy, limits: ofWebPages }),
] as const
const [port, sitePort] = await Promise.all(ports).catch((error) => {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${error.port} is in use already. Where 啾朵口袋 runs there, end it first.`)
  console.error('Else choose another: POCKET_PORT=5280 npm start')
  process.exit(1)
})
const services = await openServices(settings)
const { app, api } = createServer(services)

/** With --dev the app comes from its sources, on the same port: a change shows at once. */
async function developerPages() {
  const { createServer: createVite } = await import('vite')
  const vite = await createVite({
    configFile: fileURLToPath(new URL('../vite.config.ts', import.meta.url)),
    root: fileURLToPath(new URL('../app', import.meta.url)),
    server: { middlewareMode: true, allowedHosts: ['.localhost'] },
  })
  const answer = getRequestListener(app.fetch)
  const firstPart = (path = '') => path.split(/[/?]/)[1] ?? ''
  const ofServer = new Set(app.routes.map(({ path }) => firstPart(path)))
  return (request: IncomingMessage, response: ServerResponse) => {
    if (ofServer.has(firstPart(request.url))) void answer(request, response)
    else vite.middlewares(request, response)
  }
}

const isDevelopment = process.argv.includes('--dev')
if (!isDevelopment) serveBuiltApp(app, services.network)
api.refuseTheRest('*')
const { settingsFile } = services
await beginDueWork(api, [
  ['ends of matches', giveAccountsOfAllBack],
  ['beginnings of matches', bringRestOfAll],
  ['booking', bookDueRules],
  ['automatic savings', saveByPlans],
  ['reminders', remind],
  ['news of butlers', tellButlerNews],
  ['messages of butlers', scheduleMessages],
  ['open tasks', remindOfTasks(() => settingsFile.read())],
  ['butlers', tellLowMeters(() => settingsFile.read().butler)],
  ['cash pool', ({ one }) => one('period', (change) => keepCashPool(change, settingsFile.read().cashPool))],
  // It may take minutes, and nobody waits for it.
  ['clearing', clearOld(services)],
])
const pages = isDevelopment ? await developerPages() : undefined
const server = await listen(services, app, port, pages)
const site = sitePort.answer(
  getRequestListener(createSite(settings.contact.mail, { port: settings.port, ...network }).fetch),
)

function keepDoing(name: string, pause: number, work: () => Promise<void>): void {
  let isGoingOn = false
  const run = async () => {
    if (isGoingOn) return
    isGoingOn = true
    await work().catch((error) => services.log(`${name}: ${error}`))
    isGoingOn = false
  }
  setInterval(run, pause).unref()
}
keepDoing('terms', 10_000, () => tellTermEnds(api))
keepDoing('features', 2000, followFeatures(api))
keepDoing('answers', 250, () => answerWaiting(api))
keepDoing('chat pushes', 1000, pushMessages(api))

// A terminal tells every process of a command, and those tell each other: it comes several times.
const toldToStop = new Promise((stop) => {
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop)
})

const whoSeesCodes = !hasStandIns
  ? 'Sign-in codes show nowhere (POCKET_DEBUG=0).'
  : network.names.length === 0
    ? 'Sign-in codes show here and on the phone.'
    : `Sign-in codes show: whoever reaches ${network.names[0]} can sign in as anybody. POCKET_DEBUG=0 ends that.`
console.log(`
  啾朵口袋 runs.

  Anna's phone   http://anna.localhost:${server.port}
  Ben's phone    http://ben.localhost:${server.port}
  Web pages      ${settings.site.url}/tumo_app/

  ${whoSeesCodes}
`)

await toldToStop
await Promise.all([server.stop(), site.stop()])
process.exit(0)
