import { readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { serveStatic } from '@hono/node-server/serve-static'
import { type Context, Hono } from 'hono'
import { html } from 'hono/html'
import { calledAddress, type Network } from '../core/addressOf'
import { isOwnName, ownNames } from '../core/ownNames'
import { answerPage } from './answers'
import { contactPage } from './contactPage'
import { welcomePage } from './welcomePage'

const folder = fileURLToPath(new URL('./pages', import.meta.url))
const icon = fileURLToPath(new URL('../web/icons/app/icon-192.png', import.meta.url))

/** Pages behind "index.html?mxredirect=…" that are built. The stand-in plays every other one. */
const builtPages: Record<string, string> = {
  '/export_bills': 'export-bills.html',
  '/points_help': 'points-help.html',
  '/share': 'share.html',
  '/tutorial': 'tutorial.html',
  '/vault_agreement': 'vault-agreement.html',
}

/** Bytes: a name and the address of a picture. */
const largestForm = 16 * 1024

/** "/share" of "index.html?mxredirect=/share?code=1". */
const nameOf = (context: Context) => (context.req.query('mxredirect') ?? '').split('?')[0] ?? ''

interface App extends Network {
  port: number
}

/** Through a proxy it has a name of its own, and no port. */
function addressOfApp(context: Context, app: App): string {
  const { hostname, protocol } = calledAddress(context, app)
  const other = app.names.includes(hostname) && app.names.find((name) => name !== hostname)
  return other ? `${protocol}//${other}` : `http://${hostname}:${app.port}`
}

/** The web pages that the app shows inside its own screens, and that its links lead to. */
export function createSite(contactMail: string, app: App): Hono {
  const site = new Hono()
  site.use(ownNames({ names: app.names, appPort: app.port }))
  site.use(async (context, next) => {
    // Browsers name the length of a form.
    const unknown = context.req.header('Transfer-Encoding') ? Number.POSITIVE_INFINITY : 0
    const length = Number(context.req.header('Content-Length') ?? unknown)
    return length > largestForm ? context.text('Too much for these pages.', 413) : next()
  })
  /** Plays the outside feedback service, which is told by a form who writes. Others would have their words stand here. */
  site.all('/feedback', async (context) => {
    const origin = context.req.header('Origin')
    const isOfApp = !origin || (URL.canParse(origin) && isOwnName(new URL(origin).hostname, app.names))
    if (!isOfApp) return context.text('Not for pages of others.', 403)
    const form = await context.req.parseBody().catch(() => ({}) as Record<string, string>)
    const { nickname = '', avatar = '', openid = '' } = form
    return context.html(
      html`<!doctype html>
        <html lang="zh-CN">
          <meta name="viewport" content="width=device-width, initial-scale=1" />
          <title>意见反馈</title>
          <link rel="stylesheet" href="/site.css" />
          ${/^https?:/.test(String(avatar)) && html`<img class="avatar" src="${avatar}" alt="" />`}
          <h1>你好，${nickname}</h1>
          <p class="address">用户 ${openid}</p>
          <div class="card"><p>这里是外部的反馈服务，演示环境不会提交内容。</p></div>
        </html>`,
    )
  })
  site.get('/tumo_app/*', (context, next) => {
    const name = nameOf(context)
    const { pathname } = new URL(context.req.url)
    if (name === '/contact') return context.html(contactPage(contactMail))
    if (name === '/housekeeper') return context.redirect('/tumo_app/#/home')
    if (name === '/' || (name === '' && /^\/tumo_app\/?$/.test(pathname)))
      return context.html(welcomePage(addressOfApp(context, app)))
    const answer = name.startsWith('/help/') && answerPage(name.slice('/help/'.length))
    return answer ? context.html(answer) : next()
  })
  /** Browsers ask for it by themselves. */
  site.get('/favicon.ico', async (context) =>
    context.body(await readFile(icon), 200, { 'Content-Type': 'image/png' }),
  )
  site.get(
    '*',
    serveStatic({
      root: folder,
      rewriteRequestPath(asked, context) {
        const path = asked.replace(/^\/test(?=tumo_app(\/|$))/, '/')
        const name = nameOf(context)
        const page = /^\/tumo_app\/(index\.html)?$/.test(path) && Object.hasOwn(builtPages, name)
        return page ? `/tumo_app/${builtPages[name]}` : path.replace(/^\/tumo_h5_map(?=\/|$)/, '/tumo_app')
      },
      onFound: (_path, context) => context.header('Cache-Control', 'no-cache'),
    }),
  )
  return site
}
