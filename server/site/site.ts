import { fileURLToPath } from 'node:url'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'

const folder = fileURLToPath(new URL('./pages', import.meta.url))

/** Pages behind "index.html?mxredirect=…" that are built. The stand-in plays every other one. */
const builtPages: Record<string, string> = {
  '/points_help': 'points-help.html',
  '/contact': 'contact.html',
}

/** The web pages that the app shows inside its own screens, and that its links lead to. */
export function createSite(): Hono {
  const site = new Hono()
  site.get(
    '*',
    serveStatic({
      root: folder,
      rewriteRequestPath(path, context) {
        const [name = ''] = (context.req.query('mxredirect') ?? '').split('?')
        const page = /^\/tumo_app\/(index\.html)?$/.test(path) && Object.hasOwn(builtPages, name)
        return page ? `/tumo_app/${builtPages[name]}` : path.replace(/^\/tumo_h5_map(?=\/|$)/, '/tumo_app')
      },
      onFound: (_path, context) => context.header('Cache-Control', 'no-cache'),
    }),
  )
  return site
}
