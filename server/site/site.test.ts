import { expect, test } from 'vitest'
import { shippedQuestions } from '../core/settingsFile/helpContent'
import { createSite } from './site'

const site = createSite('a&b@c.example', {
  port: 5180,
  names: ['pocket.example', 'pages.example'],
  isBehindProxy: true,
})
const ask = async (path: string) => {
  const response = await site.request(path)
  return response.status === 200
    ? (await response.text()).match(/<title>(.*)<\/title>/)?.[1]
    : response.status
}

test.each([
  ['/tumo_app', '啾朵口袋'],
  ['/tumo_app/#/home', '啾朵口袋'],
  ['/tumo_app/index.html?mxredirect=/#/task_points', '啾朵口袋'],
  ['/tumo_app/index.html', '啾朵口袋网页'],
  ['/tumo_app?mxredirect=/activity/nationalDay', '啾朵口袋网页'],
  ['/tumo_h5_map/?mxredirect=/#/', '啾朵口袋网页'],
  ['/tumo_app/index.html?mxredirect=/points_help?from=task', '积分任务帮助'],
  ['/tumo_app/index.html?mxredirect=/share?code=12345678', '一起记账'],
  ['/testtumo_app/index.html?mxredirect=/tutorial?brand=oppo^^^type=3', '自动记账权限教程'],
  ['/tumo_app/index.html?mxredirect=/constructor', '啾朵口袋网页'],
  ['/nowhere', 404],
  ['/site.ts', 404],
  ['/%2e%2e/site.ts', 404],
  ['/..%2fsite.ts', 404],
  ['/tumo_app/..%5c..%5csite.ts', 404],
])('the site answers %s with %s', async (path, answer) => {
  expect(await ask(path)).toBe(answer)
})

test('every question has its answer', async () => {
  const links = shippedQuestions.flatMap(({ questions }) => questions.map(({ link }) => link))
  const pages = links.filter((link) => link.startsWith('/tumo_app/'))
  expect(pages.length).toBeGreaterThan(5)
  for (const page of pages) expect(await ask(page), page).toBe('啾朵口袋帮助')
})

test('the contact page names the address of this server', async () => {
  const page = await site.request('/tumo_app/index.html?mxredirect=/contact')
  expect(await page.text()).toContain('a&amp;b@c.example，')
})

test.each([
  ['http://localhost:5181', 'http://localhost:5180'],
  ['http://anna.localhost:5181', 'http://anna.localhost:5180'],
  ['http://pages.example', 'https://pocket.example'],
])('whoever comes by a shared link to %s finds the app at %s', async (called, app) => {
  const page = await site.request(`${called}/tumo_app`, { headers: { 'X-Forwarded-Proto': 'https' } })
  expect(await page.text()).toContain(`href="${app}"`)
})

test('the feedback service greets by the name in the form, whatever stands in it', async () => {
  const body = new URLSearchParams({ nickname: '<b>小啾</b> & 小朵', openid: '7' })
  const page = await (await site.request('/feedback', { method: 'POST', body })).text()
  expect(page).toContain('你好，&lt;b&gt;小啾&lt;/b&gt; &amp; 小朵')
})

test.each([
  ['http://anna.localhost:5180', 200],
  ['https://pocket.example', 200],
  ['https://evil.example', 403],
  ['null', 403],
])('a page of %s that has its own words shown here gets %i', async (Origin, status) => {
  const form = {
    method: 'POST',
    headers: { Origin },
    body: new URLSearchParams({ nickname: '请加客服微信' }),
  }
  expect((await site.request('/feedback', form)).status).toBe(status)
})

test.each([
  ['Content-Length', '200000000'],
  ['Transfer-Encoding', 'chunked'],
])('nobody sends the site more than a short form: %s %s', async (name, value) => {
  const form = { method: 'POST', headers: { [name]: value }, body: new URLSearchParams({ nickname: '小啾' }) }
  for (const path of ['/feedback', '/tumo_app/']) expect((await site.request(path, form)).status).toBe(413)
})

test.each([
  ['localhost:5181', 200],
  ['anna.localhost:5181', 200],
  ['127.0.0.1:5181', 200],
  ['pocket.example', 200],
  ['rebind.test:5181', 421],
  ['localhost.rebind.test', 421],
])('called as %s the site answers with %i, and shows only in the app', async (host, status) => {
  const { headers, status: answered } = await site.request(`http://${host}/tumo_app/`)
  expect(answered).toBe(status)
  const policy = headers.get('Content-Security-Policy') ?? ''
  if (status === 200)
    expect(policy).toContain('frame-ancestors http://localhost:5180 http://*.localhost:5180')
})
