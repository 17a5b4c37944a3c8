import { html } from 'hono/html'

type Markup = ReturnType<typeof html>

/** A page in the looks of the site, which can talk to the app around it. */
export const sitePage = (title: string, body: Markup | Markup[]) => html`<!doctype html>
  <html lang="zh-CN">
    <head>
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title}</title>
      <link rel="stylesheet" href="/site.css" />
      <script src="/mx-js-channel.js"></script>
    </head>
    <body>
      ${body}
    </body>
  </html>`
