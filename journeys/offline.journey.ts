import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { expect, test, vi } from 'vitest'
import type { Database } from '../server/core/database'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let db: Database
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  db = await world.database()
  ;({ anna, ben } = await world.pair({ isInstalled: true }))
  await anna.addBill({ category: '餐饮', amount: '12.5', remark: '早饭' })
  await anna.keeps('早饭')
})

/** The events that have reached the server, by kind and name. */
async function arrived(kind: string, name: string) {
  const reports = await db.selectFrom('phone_report').select('content').where('kind', '=', kind).execute()
  return reports.map(({ content }) => JSON.parse(content)).filter(({ ev }) => ev === name)
}

/** What is kept beside the app's own files. */
const keptAddresses = (phone: Phone) =>
  phone.page.evaluate(async () => {
    const names = (await caches.keys()).filter((name) => !name.startsWith('app-'))
    const kept = await Promise.all(names.map(async (name) => (await caches.open(name)).keys()))
    return kept.flat().map(({ url }) => new URL(url).pathname)
  })

/** A phone fetches those of the categories once in each run: what comes in between would leave it without them. */
const hasPictures = ({ page }: Phone) =>
  expect
    .poll(() =>
      page.evaluate(async () => Boolean(await caches.match(`${location.origin}/icons/digital.svg`))),
    )
    .toBe(true)

test('without a connection the month is there, and a bill waits in the editor for it', async () => {
  await anna.switchHost('No connection', true)
  await anna.open()
  await anna.bill('早饭').filter({ hasText: '-¥12.50' }).waitFor()

  await anna.startBill()
  await anna.fillBill({ category: '水果', amount: '8', remark: '苹果' })
  await anna.tap('保存')
  await anna.sees('请检查网络连接~')
  expect(await anna.page.getByLabel('金额').textContent()).toBe('¥8')

  await anna.switchHost('No connection', false)
  await anna.tap('保存')
  await anna.bill('苹果').waitFor()
  await expect.poll(() => anna.figure('支出')).toBe('¥20.50')
})

test('what happened meanwhile is told once', async () => {
  const failedSaves = async () =>
    (await arrived('trackT', 'http_request_event')).filter(
      ({ arg }) => arg.method === 'POST' && arg.url.includes('/api/flows') && arg.error_phase === 'connect',
    )
  await expect.poll(failedSaves).toHaveLength(1)
  expect(await arrived('track', 'to_account_bottom_ck')).toHaveLength(2)
})

test('a phone without room to keep a picture shows it all the same', async () => {
  const { page, address } = anna
  const isControlled = () => page.evaluate(() => navigator.serviceWorker.controller !== null)
  await vi.waitFor(async () => {
    // What installs the app may have been cut off when the page was opened anew: the next start goes on with it.
    if (!(await isControlled())) await anna.open()
    await vi.waitUntil(isControlled, 10_000)
  }, 50_000)
  const settings = await page.context().newCDPSession(page)
  await settings.send('Storage.overrideQuotaForOrigin', { origin: address, quotaSize: 1 })
  const width = await page.evaluate(async () => {
    const picture = new Image()
    picture.src = '/icons/books.svg'
    await picture.decode()
    return picture.naturalWidth
  })
  expect(width).toBeGreaterThan(0)
  await settings.detach()
})

test('in a network that leads nowhere the installed app opens all the same', async () => {
  world.holdServer(true)
  await anna.open().finally(() => world.holdServer(false))
  await anna.bill('苹果').waitFor()
})

test('behind a proxy that finds no server the month is there too', async () => {
  await anna.keeps('苹果')
  await anna.page.route('**/api/**', (route) => route.fulfill({ status: 502, body: '<html>' }))
  await anna.open()
  await anna.bill('苹果').waitFor()
  await anna.page.unroute('**/api/**')
})

test('a first start whose script doesn’t come goes on by itself once it does', async () => {
  const cora = await world.phone('cora')
  const broken = [
    { status: 502, body: '<html>' },
    { contentType: 'text/html', body: '<html>a hotel' },
  ]
  for (const reply of broken) {
    await cora.page.route('**/assets/start-*.js', (route) => route.fulfill(reply))
    await cora.open()
    await cora.page.waitForTimeout(500)
    await cora.page.unroute('**/assets/start-*.js')
    await cora.button('同意').waitFor()
  }
})

test('a newer app whose files don’t come leaves the installed one in its place', async () => {
  await hasPictures(ben)
  await world.killServer()
  const page = readFileSync('dist/app/index.html', 'utf8').replaceAll(/(?<=\/assets\/start-)[\w-]+/g, 'newer')
  const update = createServer(({ url }, reply) => {
    if (url === '/') reply.setHeader('Content-Type', 'text/html').end(page)
    else reply.writeHead(502, { 'Content-Type': 'text/html' }).end('<html>')
  })
  await new Promise<void>((ready) => update.listen(world.port, ready))
  await anna.open()
  await anna.bill('苹果').waitFor()
  update.closeAllConnections()
  await new Promise((closed) => update.close(closed))
  await world.startServer()
})

test('with the server gone the installed app starts and shows the month, and the categories', async () => {
  await hasPictures(ben)
  await world.killServer()
  for (const phone of [anna, ben]) await phone.open()
  await anna.bill('苹果').waitFor()
  // Nobody has entered a bill on this phone yet.
  await ben.tap('记一笔')
  const picture = ben.button('数码').locator('img')
  await soon(async () =>
    expect(await picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0),
  )
  await world.startServer()
})

test('a sign-out leaves nothing of it on the phone', async () => {
  await anna.canTouchHome()
  await anna.openLocation('/export')
  await anna.tap('导出')
  await anna.page.getByRole('link', { name: /^下载/ }).waitFor()
  await anna.open()
  expect(await keptAddresses(anna)).toEqual(
    expect.arrayContaining(['/api/flows', expect.stringContaining('export')]),
  )
  await anna.signOut()
  await anna.button('获取验证码').waitFor()
  await expect.poll(() => keptAddresses(anna)).toEqual([])
})
