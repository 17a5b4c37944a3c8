import { html } from 'hono/html'
import { sitePage } from './sitePage'

/** How people reach the makers. */
export const contactPage = (mail: string) =>
  sitePage(
    '联系我们',
    html`
      <div class="card">
        <h3>写信给我们</h3>
        <p>${mail}，一般一个工作日内回复。</p>
      </div>
      <a class="card" href="mailto:${mail}">写邮件</a>
      <div class="card">
        <h3>说得越具体，解决得越快</h3>
        <p>告诉我们你在哪个页面、点了什么、看到了什么，有截图更好。</p>
      </div>
    `,
  )
