import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setBuildSettings } from '../core/manifest'
import { StoreBox, setStoreValue } from '../core/StoreBox'
import { registerService } from '../core/serviceRegistry'
import { apiRequest } from './apiRequest'
import { HttpError, type HttpRequest } from './HttpClient'
import { clearHttpCache } from './httpCache'
import { defaultNetInterceptors } from './interceptors'
import { netClientManager } from './NetClientManager'
import { NetHostAdapter } from './NetHostAdapter'
import { memoryCaches } from './testing'

/** What the server does with the next calls: an envelope, a status, or nothing at all. */
let server: { code?: number; data?: unknown; status?: number } | 'gone'
let token: string
let pair = 1
let onTheWay: () => unknown

beforeEach(() => {
  vi.stubGlobal('caches', memoryCaches())
  server = { data: 'first' }
  token = 'anna'
  onTheWay = () => {}
  setBuildSettings({ origin: 'http://pocket.test', debug: true })
  registerService(
    NetHostAdapter,
    () =>
      new (class extends NetHostAdapter {
        bearerToken = () => token
        pairId = () => pair
        handleSessionError = () => {}
        handleRequestTrace = () => {}
      })(),
  )
  netClientManager().initNetClient({
    baseUrl: '',
    interceptors: defaultNetInterceptors(),
    timeouts: { connect: 0, send: 0, receive: 0 },
    async transport(request: HttpRequest) {
      await onTheWay()
      if (server === 'gone') throw new HttpError('connect', 'gone', request)
      const { code = 200, data = null, status = 200 } = server
      const reply = { request, status, statusText: '', headers: {}, data: JSON.stringify({ code, data }) }
      if (status !== 200) throw new HttpError('status', String(status), request, reply)
      return reply
    },
  })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const call = async (method = 'GET', path = '/api/flows', query = {}) =>
  (await apiRequest({ method, path, query, encryptType: 'none' }, null)).dataOnSuccess

/** Replies are kept behind the caller's back. */
const settled = () => new Promise((done) => setTimeout(done, 20))

async function keepFirstReply() {
  await call()
  server = 'gone'
  await vi.waitFor(async () => expect(await call()).toBe('first'))
}

test.each([
  ['gone', 'first'],
  [{ status: 500 }, 'first'],
  [{ status: 404 }, null],
  [{ code: 500 }, null],
] as const)('a server that is %o is answered for by the last good reply: %o', async (state, expected) => {
  await keepFirstReply()
  server = state
  expect(await call()).toBe(expected)
  await settled()
  server = 'gone'
  expect(await call()).toBe('first')
})

test('a reply belongs to its question and its sign-in, not to the facts of the phone', async () => {
  await keepFirstReply()
  setStoreValue('2.0.0', 'appv', new StoreBox('device_info'))
  expect(await call()).toBe('first')
  expect(await call('GET', '/api/flows', { os: 'another' })).toBeNull()
  expect(await call('POST')).toBeNull()
  pair = 2
  expect(await call()).toBeNull()
  pair = 1
  token = 'ben'
  expect(await call()).toBeNull()
})

test.each([
  ['a sign-out', clearHttpCache],
  ['a week', () => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 8 * 24 * 3600 * 1000 })],
  [
    'a change',
    async () => {
      server = { data: 'changed' }
      await call('DELETE')
      await settled()
      server = 'gone'
    },
  ],
])('%s ends what was kept', async (_name, end) => {
  await keepFirstReply()
  await end()
  expect(await call()).toBeNull()
})

test('a reply that comes after the sign-out, credentials, parameters and rewards are never kept', async () => {
  onTheWay = () => {
    token = ''
    return clearHttpCache()
  }
  await call()
  await settled()
  token = 'anna'
  onTheWay = () => {}
  const neverKept = [
    '/file/token/tencent',
    '/config/get',
    '/api/reward/task/receive/7',
    '/api/status/plan/create/7',
    '/api/assistant',
    '/api/assistant/exists',
    '/api/keeper',
    '/api/keeper/task/reward/2',
    '/bug/fenmo/7/reply/remind',
  ]
  for (const path of neverKept) await call('GET', path)
  await settled()
  server = 'gone'
  expect(await call()).toBeNull()
  for (const path of neverKept) expect(await call('GET', path)).toBeNull()
})
