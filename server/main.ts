import type { IncomingMessage, ServerResponse } from 'node:http'
import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import { createServer, openServices, serveBuiltApp } from './app'
import { settings } from './core/settings'
import { tellTermEnds } from './features/match/termEnds'
import { bookEveryDay } from './features/regular/booking'
import { listen, openPort } from './listen'
import { createSite } from './site/site'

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
  const ofServer = /^\/(api|sms|login|live|app_settings|icons|files?|config|mxops|user|stand-in)(\/|$|\?)/
  return (request: IncomingMessage, response: ServerResponse) => {
    if (ofServer.test(request.url ?? '')) void answer(request, response)
    else vite.middlewares(request, response)
  }
}

const isDevelopment = process.argv.includes('--dev')
if (!isDevelopment) serveBuiltApp(app)
api.refuseTheRest('*')
await bookEveryDay(api)
const pages = isDevelopment ? await developerPages() : undefined
const [server, site] = await Promise.all([
  listen(services, app, settings.port, pages),
  openPort(settings.sitePort, getRequestListener(createSite().fetch)),
]).catch((error) => {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${error.port} is in use already. Choose another: POCKET_PORT=5280 npm start`)
  process.exit(1)
})

const termEndsEvery = 10_000
setInterval(() => tellTermEnds(api).catch((error) => services.log(`terms: ${error}`)), termEndsEvery).unref()

console.log(`
  啾朵口袋 runs.

  Anna's phone   http://anna.localhost:${server.port}
  Ben's phone    http://ben.localhost:${server.port}
  Web pages      ${settings.site.url}/tumo_app/

  ${settings.debug ? 'Sign-in codes show here and on the phone.' : 'Sign-in codes show nowhere (POCKET_DEBUG=0).'}
`)

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void Promise.all([server.stop(), site.stop()]).then(() => process.exit(0)))
}
