import { randomInt } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { type IncomingMessage, request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PassThrough } from 'node:stream'
import { json } from 'node:stream/consumers'
import { getRequestListener } from '@hono/node-server'
import { Hono } from 'hono'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { Api } from './core/Api'
import * as packing from './core/pack'
import { chatConnection } from './features/chat/connection'
import { sayText } from './features/chat/say'
import { takePort } from './listen'
import { aBill, costOf, leastOfEach, startTestServer, type TestServer } from './testing'

const folder = mkdtempSync(join(tmpdir(), 'pocket-'))
let server: TestServer
beforeAll(async () => {
  server = await startTestServer({ names: ['pocket.test'] })
})
afterAll(async () => {
  await server.stop()
  rmSync(folder, { recursive: true })
})

test('bad calls get a clear refusal and the server runs on', async () => {
  const { token } = await server.aPerson()
  const refusal = async (body: string, headers = {}) =>
    (await server.call('POST', '/api/flows', { token, body, headers })).msg
  expect(await refusal('{"amount":')).toBe('请求内容无法读取')
  expect(await refusal(JSON.stringify({ remark: 'x'.repeat(2 * 1024 * 1024) }))).toBe('请求内容过大')
  const strange = [`{"images":${'['.repeat(50_000)}${']'.repeat(50_000)}}`, `[${'[],'.repeat(300_000)}[]]`]
  for (const body of strange) expect(await refusal(body)).toBe('请求内容不正确')
  expect((await server.call('GET', '/api/flows/latest')).code).toBe(401)
  expect((await server.call('GET', '/api/no/such/thing', { token })).msg).toBe('该功能还没有开放，敬请期待~')
  expect((await server.call('GET', '/api/flows/latest', { token })).code).toBe(200)
})

test.each([
  ['in clear', { 'Accept-Encoding': 'gzip' }],
  ['encrypted', { AESEnable: 'YES', 'X-Accept-Packed': 'gzip' }],
])('what somebody has written to be packed for long keeps no files waiting: %s', async (_, headers) => {
  const { anna } = await server.aPair()
  const address = () =>
    `${server.address}/files/${Array.from({ length: 960 }, () => 'ab'[randomInt(2)]).join('')}`
  const list = Array.from({ length: 100 }, () => aBill({ images: [address(), address()] }))
  await anna.send('POST', '/api/flows/import/batch', { list })
  const askWith = (headers: Record<string, string>) => () =>
    costOf(async () => {
      for (let times = 0; times < 10; times += 1) {
        const url = `${server.address}/api/flows/date?date=2026-12-05`
        const answer = await fetch(url, { headers: { Authorization: `Bearer ${anna.token}`, ...headers } })
        expect((await answer.text()).length).toBeGreaterThan(20_000)
      }
    })
  const [packed = 0, usual = 0] = await leastOfEach(
    askWith(headers),
    askWith({ 'Accept-Encoding': 'identity' }),
  )
  // It took 60 times as long.
  expect(packed).toBeLessThan(8 * usual)
})

test('hundreds who ask for the drawings at once keep no files waiting', async () => {
  const names = readdirSync(new URL('web/icons', import.meta.url)).filter((name) => name.endsWith('.svg'))
  const { pack } = packing
  let [atOnce, most] = [0, 0]
  const packed = vi.spyOn(packing, 'pack').mockImplementation((text) => {
    atOnce += 1
    most = Math.max(most, atOnce)
    return pack(text).finally(() => {
      atOnce -= 1
    })
  })
  const ask = () =>
    fetch(`${server.address}/icons?names=${names}`, { headers: { 'Accept-Encoding': 'gzip' } })
  const answers = await Promise.all(Array.from({ length: 100 }, async () => (await ask()).json()))
  expect(new Set(answers.map((answer) => Object.keys(answer as object).length))).toEqual(new Set([50]))
  expect(most).toBe(1)
  packed.mockRestore()
})

test.each([
  [{}, true],
  [{ 'Sec-Fetch-Site': 'same-origin' }, true],
  [{ 'Sec-Fetch-Site': 'cross-site' }, false],
  [{ 'Sec-Fetch-Site': 'same-site' }, false],
  [{ Host: 'pocket.test', Origin: 'https://pocket.test' }, true],
  [{ Host: 'localhost:5180', Origin: 'https://pocket.test' }, true],
  [{ Host: 'pocket.test', Origin: 'https://evil.test' }, false],
  [{ Host: 'pocket.test', Origin: 'null' }, false],
  [{ Host: `${'a'.repeat(64)}.localhost` }, false],
  [{ Host: 'rebind.test', Origin: 'http://rebind.test' }, false],
])('only the own pages change something or open a socket: %o', async (headers, isOwn) => {
  const call = request(`${server.address}/logout`, { method: 'POST', headers }).end()
  const [answer] = await once(call, 'response')
  const socket = new WebSocket(`${server.address.replace('http', 'ws')}/push`, { headers })
  const opened = await new Promise((done) => {
    socket.once('open', () => done(true)).once('error', () => done(false))
  })
  socket.terminate()
  expect([answer.statusCode === 200, opened]).toEqual([isOwn, isOwn])
})

test('no browser keeps what somebody has read there until the sign-out', async () => {
  const { anna } = await server.aPair()
  const { credential, close } = await anna.openChat()
  close()
  const ask = async (method: string, path: string, token = anna.token) =>
    (await fetch(server.address + path, { method, headers: { Authorization: `Bearer ${token}` } })).headers
  for (const [path, token] of [
    ['/api/flows?year=2026&month=12'],
    ['/api/flows/export?start_date=2026-12-01&end_date=2026-12-31'],
    ['/im/messages?group=1', credential],
  ] as const)
    expect((await ask('GET', path, token)).get('Cache-Control'), path).toBe('no-store')
  expect((await ask('POST', '/logout')).get('Clear-Site-Data')).toBe('"cache"')
})

test('drawings come together, and no other file of the server does', async () => {
  const names = 'food.svg,asset/cash.svg,gone.svg,../app.svg,LICENSE.txt'
  const drawings = await (await fetch(`${server.address}/icons?names=${names}`)).json()
  expect(Object.keys(drawings)).toEqual(['food.svg', 'asset/cash.svg'])
  expect(drawings['food.svg']).toMatch(/^<svg/)
})

test('a content that comes in thousands of single bytes is refused', async () => {
  // The server ends the connection, perhaps before all is written.
  const call = request(`${server.address}/logout`, { method: 'POST' }).on('error', () => {})
  const answer = new Promise<IncomingMessage>((answered) => call.on('response', answered))
  for (let count = 0; count < 1100; count += 1) call.write(' ')
  call.end('{}')
  expect(await json(await answer)).toMatchObject({ code: 400 })
})

test('a call whose content stops coming is given up', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const call = request(`${server.address}/api/phone/logs`, { method: 'POST' })
  const answer = new Promise<IncomingMessage>((answered) => call.on('response', answered))
  call.write('{"text":"')
  await vi.waitUntil(() => vi.getTimerCount() > 0)
  vi.advanceTimersByTime(15_000)
  vi.useRealTimers()
  expect(await json(await answer)).toMatchObject({ code: 408 })
  call.destroy()
})

test('calls whose content stops coming at the same moment are refused one by one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let round = 0
  const count = () => {
    round += 1
    if (rounds.length < calls.length) setImmediate(count)
  }
  const rounds: number[] = []
  const { keys } = server.services
  const sign = keys.sign.bind(keys)
  vi.spyOn(keys, 'sign').mockImplementation((text) => {
    rounds.push(round)
    return sign(text)
  })
  const calls = Array.from({ length: 10 }, () => {
    const call = request(`${server.address}/logout`, { method: 'POST', headers: { AESEnable: 'YES' } })
    call.write('half')
    return call
  })
  // Each has one for a pause, and one for all of it.
  await vi.waitUntil(() => vi.getTimerCount() >= 2 * calls.length)
  const answers = calls.map((call) => once(call, 'response'))
  count()
  vi.advanceTimersByTime(15_000)
  vi.useRealTimers()
  await Promise.all(answers)
  expect(new Set(rounds).size).toBe(calls.length)
  for (const call of calls) call.destroy()
})

test('many calls whose content stops coming make room for others, and one that breaks off is no fault', async () => {
  const log = vi.spyOn(server.services, 'log')
  const half = Buffer.alloc(1_000_000, 'a')
  const calls = Array.from({ length: 42 }, (_, index) => {
    const path = ['/api/phone/logs', '/login/phone', '/api/flows'][index % 3]
    const call = request(server.address + path, { method: 'POST' }).on('error', () => {})
    call.write(half)
    return call
  })
  const [answer] = await Promise.race(calls.map((call) => once(call, 'response')))
  expect(await json(answer)).toMatchObject({ code: 503 })
  expect((await server.call('POST', '/logout')).code).toBe(200)
  for (const call of calls) call.destroy()
  await new Promise((later) => setTimeout(later, 100))
  expect(log).not.toHaveBeenCalled()
})

test('a phone that leaves before its live stream has begun leaves nothing running', async () => {
  const { token, openChat } = await server.aPerson()
  const { credential, close } = await openChat()
  close()
  const app = new Hono().get('/live', chatConnection(server.api))
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const headers = { Authorization: `Bearer ${credential}` }
  const connection = { incoming: { socket: new PassThrough() }, outgoing: new PassThrough() }
  const stream = await app.request('/live', { headers }, connection)
  expect(stream.status).toBe(200)
  await stream.body?.cancel()
  await server.call('GET', '/api/flows/latest', { token })
  const running = vi.getTimerCount()
  vi.useRealTimers()
  expect(running).toBe(0)
})

test('a window that reads nothing gets no more, and goes on where it was', async () => {
  const { anna } = await server.aPair()
  const { credential, close } = await anna.openChat()
  close()
  const { id } = await server.services.db
    .selectFrom('pair')
    .select('id')
    .orderBy('id', 'desc')
    .executeTakeFirstOrThrow()
  const app = new Hono().get('/live', chatConnection(server.api))
  const headers = { Authorization: `Bearer ${credential}` }
  const connection = { incoming: { socket: new PassThrough() }, outgoing: new PassThrough() }
  const { body } = await app.request('/live', { headers }, connection)
  const pause = () => new Promise((done) => setTimeout(done, 300, 'nothing more'))
  const told = Array.from({ length: 20 }, (_, number) => `${number} ${'x'.repeat(50_000)}`)
  for (const text of told) {
    await server.api.change((change, tell) => sayText(change, tell, id, text))
    await new Promise((done) => setTimeout(done, 10))
  }
  const reader = (body as ReadableStream<Uint8Array>).getReader()
  let read = ''
  let ready: number | undefined
  while (!read.includes(told.at(-1) ?? '')) {
    const next = reader.read()
    if (ready === undefined && (await Promise.race([next, pause()])) === 'nothing more') ready = read.length
    read += new TextDecoder().decode((await next).value)
  }
  expect(ready).toBeLessThan(300_000)
  expect(told.filter((text) => !read.includes(text))).toEqual([])
  await reader.cancel()
})

test('what was confirmed is there after a restart, with the same keys', async () => {
  const first = await startTestServer({ dataFolder: folder })
  const person = await first.aPerson()
  await person.send('POST', '/api/flows', aBill())
  const settings = await (await fetch(`${first.address}/app_settings`)).json()
  await first.stop()

  const second = await startTestServer({ dataFolder: folder })
  const { data } = await second.call('GET', '/api/flows?year=2026&month=12', { token: person.token })
  expect(data).toMatchObject({ total_expense: 1250 })
  expect(await (await fetch(`${second.address}/app_settings`)).json()).toEqual(settings)
  await second.stop()
})

test('a code shows nowhere on a server for the public', async () => {
  const release = await startTestServer({ hasStandIns: false })
  const sent = await release.call('POST', '/sms/login/send', { body: { to: '+8613800000001' } })
  expect(sent).toEqual({ code: 200, data: null, msg: '' })
  await release.stop()
})

test('whoever reads no answers loses some of them, and nobody else does', async () => {
  const app = new Hono()
  new Api(app, server.services).on('GET', '/long', {}, async () => 'x'.repeat(10 * 1024 * 1024))
  const port = (await takePort(0)).answer(getRequestListener(app.fetch))
  const ask = async (token: string) => {
    const headers = { Authorization: `Bearer ${token}` }
    const call = request({ port: port.port, path: '/long', headers }).end()
    const [answer] = (await once(call, 'response')) as [IncomingMessage]
    return answer.on('error', () => {})
  }
  const [anna, carla] = [await server.aPerson(), await server.aPerson()]
  const annas = await ask(anna.token)
  const carlas: IncomingMessage[] = []
  for (let count = 0; count < 10; count += 1) carlas.push(await ask(carla.token))
  expect(await json(annas)).toMatchObject({ code: 200 })
  for (const answer of carlas) await new Promise((done) => answer.resume().once('close', done))
  expect(carlas.filter(({ complete }) => complete)).toHaveLength(7)
  await port.stop()
})
