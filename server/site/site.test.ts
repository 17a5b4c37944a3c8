import { expect, test } from 'vitest'
import { createSite } from './site'

const site = createSite()
const ask = async (path: string) => {
  const response = await site.request(path)
  return response.status === 200
    ? (await response.text()).match(/<title>(.*)<\/title>/)?.[1]
    : response.status
}

test.each([
  ['/tumo_app/index.html?mxredirect=/#/task_points', '啾朵口袋网页'],
  ['/tumo_app/#/home', '啾朵口袋网页'],
  ['/tumo_app?mxredirect=/activity/nationalDay', '啾朵口袋网页'],
  ['/tumo_h5_map/?mxredirect=/#/', '啾朵口袋网页'],
  ['/tumo_app/index.html?mxredirect=/points_help?from=task', '积分任务帮助'],
  ['/tumo_app/index.html?mxredirect=/share?code=12345678', '一起记账'],
  ['/tumo_app/index.html?mxredirect=/constructor', '啾朵口袋网页'],
  ['/nowhere', 404],
  ['/site.ts', 404],
  ['/%2e%2e/site.ts', 404],
  ['/..%2fsite.ts', 404],
  ['/tumo_app/..%5c..%5csite.ts', 404],
])('the site answers %s with %s', async (path, answer) => {
  expect(await ask(path)).toBe(answer)
})

test('the feedback service greets by the name in the form, whatever stands in it', async () => {
  const body = new URLSearchParams({ nickname: '<b>小啾</b> & 小朵', openid: '7' })
  const page = await (await site.request('/feedback', { method: 'POST', body })).text()
  expect(page).toContain('你好，&lt;b&gt;小啾&lt;/b&gt; &amp; 小朵')
})
