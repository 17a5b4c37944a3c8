import { html } from 'hono/html'

/** How people reach the makers. */
export const contactPage = (mail: string) => html`<!doctype html>
  <html lang="zh-CN">
    <head>
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>联系我们</title>
      <link rel="stylesheet" href="/site.css" />
      <script src="/mx-js-channel.js"></script>
    </head>
    <body>
      <h1>联系我们</h1>
      <div class="card">
        <h3>写信给我们</h3>
        <p>${mail}，一般一个工作日内回复。</p>
      </div>
      <div class="card">
        <h3>说得越具体，解决得越快</h3>
        <p>告诉我们你在哪个页面、点了什么、看到了什么，有截图更好。</p>
      </div>
    </body>
  </html>`
