import { fileURLToPath } from 'node:url'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { html } from 'hono/html'

const folder = fileURLToPath(new URL('./pages', import.meta.url))

/** Pages behind "index.html?mxredirect=…" that are built. The stand-in plays every other one. */
const builtPages: Record<string, string> = {
  '/points_help': 'points-help.html',
  '/contact': 'contact.html',
  '/share': 'share.html',
}

/** The web pages that the app shows inside its own screens, and that its links lead to. */
export function createSite(): Hono {
  const site = new Hono()
  /** Plays the outside feedback service, which is told by a form who writes. */
  site.all('/feedback', async (context) => {
    const { nickname = '', openid = '' } = await context.req.parseBody()
    return context.html(
      html`<!doctype html>
        <html lang="zh-CN">
          <meta name="viewport" content="width=device-width, initial-scale=1" />
          <title>意见反馈</title>
          <link rel="stylesheet" href="/site.css" />
          <h1>你好，${nickname}</h1>
          <p class="address">用户 ${openid}</p>
          <div class="card"><p>这里是外部的反馈服务，演示环境不会提交内容。</p></div>
        </html>`,
    )
  })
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
