import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type Person, startTestServer, type TestServer } from '../../server/testing'
import { record, strict } from '../../shared/record'
import { getLogger, listenToLog } from '../core/log'
import { setBuildSettings } from '../core/manifest'
import { registerService } from '../core/serviceRegistry'
import type { ApiResponse } from './ApiResponse'
import { apiGet, apiPost } from './apiRequest'
import { FixedKeyEncryptInterceptor } from './encryption'
import { notOfServer } from './envelope'
import { HttpClient, HttpError, type HttpRequest, type HttpResponse, urlOf } from './HttpClient'
import { defaultNetInterceptors, promotionAdmin } from './interceptors'
import { netClientManager } from './NetClientManager'
import { NetHostAdapter } from './NetHostAdapter'
import type { RequestTrace } from './RequestTrace'
import { loadServerSettings, serverSettings, setServerSettings } from './serverSettings'
import { memoryCaches } from './testing'

let server: TestServer
let person: Person
/** Of whoever is signed in. */
let token: string
const sent: HttpRequest[] = []
const told = vi.fn<(response: ApiResponse<unknown>) => void>()
const traced = vi.fn<(trace: RequestTrace) => void>()
/** What lies between app and server may change a reply. */
let onTheWay = (response: HttpResponse) => response

beforeAll(async () => {
  server = await startTestServer()
  person = await server.aPerson()
})
afterAll(() => server.stop())

beforeEach(async () => {
  sent.length = 0
  told.mockClear()
  traced.mockClear()
  onTheWay = (response) => response
  token = person.token
  setBuildSettings({ origin: server.address, debug: true })
  setServerSettings(await (await fetch(`${server.address}/app_settings`)).json())
  registerService(
    NetHostAdapter,
    () =>
      new (class extends NetHostAdapter {
        bearerToken = () => token
        pairId = () => 0
        handleSessionError = told
        handleRequestTrace = traced
      })(),
  )
  netClientManager().initNetClient({
    baseUrl: '',
    interceptors: defaultNetInterceptors(),
    timeouts: { connect: 1000, send: 1000, receive: 1000 },
    async transport(request) {
      sent.push(request)
      const { method, headers, body } = request
      const reply = await fetch(urlOf(request), {
        method,
        headers,
        ...(method !== 'GET' && { body: String(body) }),
      })
      const response = {
        request,
        status: reply.status,
        statusText: '',
        headers: Object.fromEntries(reply.headers),
        data: await reply.text(),
      }
      return onTheWay(response)
    },
  })
})

test('calls travel encrypted, each under a key of its own, and are answered', async () => {
  const code = await apiGet('/api/match/code')
  expect(code).toMatchObject({ code: 200, data: { code: expect.stringMatching(/^\d+$/) } })
  const refused = await apiPost('/api/match', { code: 'unknown' })
  expect(refused).toMatchObject({ code: 400, data: null, msg: '匹配码不存在，请检查后重试' })
  expect(told).toHaveBeenCalledExactlyOnceWith(refused, true)
  expect(sent[1]?.body).not.toContain('unknown')
  expect(sent[0]?.headers['X-Encryption-Key']).not.toBe(sent[1]?.headers['X-Encryption-Key'])
  expect(sent[0]?.query).toMatchObject({ app_locale: 'en_US', os: 'android' })
})

test('a long answer comes packed, and is read again when it was kept', async () => {
  vi.stubGlobal('caches', memoryCaches())
  const { data } = await person.send('GET', '/api/configs/v2')
  let length = 0
  onTheWay = (response) => {
    length = String(response.data).length
    return response
  }
  expect(await apiGet('/api/configs/v2')).toMatchObject({ code: 200, data })
  expect(length).toBeLessThan(JSON.stringify(data).length / 2)
  onTheWay = ({ request }) => {
    throw new HttpError('connect', 'refused', request)
  }
  await vi.waitFor(async () => expect(await apiGet('/api/configs/v2')).toMatchObject({ isKept: true, data }))
  vi.unstubAllGlobals()
})

test.each<[string, (response: HttpResponse) => HttpResponse]>([
  [
    'without a signature',
    (response) => ({ ...response, headers: {}, data: '{"code":200,"data":{"code":"1"}}' }),
  ],
  ['changed on its way', (response) => ({ ...response, data: `AAAA${response.data}` })],
])('a reply %s is never a success', async (_name, change) => {
  onTheWay = change
  expect(await apiGet('/api/match/code')).toMatchObject({ code: -1, data: null })
})

test('where a hotel answers in the server’s place, what was kept shows', async () => {
  vi.stubGlobal('caches', memoryCaches())
  const { data } = await apiGet('/api/match/code')
  onTheWay = (response) => ({ ...response, headers: { 'content-type': 'text/html' }, data: '<html>' })
  await vi.waitFor(async () => expect(await apiGet('/api/match/code')).toMatchObject({ isKept: true, data }))
  expect(await apiPost('/api/match', { code: '1' })).toMatchObject({ code: -1, msg: notOfServer })
  vi.unstubAllGlobals()
})

test('a header stays with its call', async () => {
  const headers = { 'X-Request-ID': 'draft', 'X-Other': '1' }
  await apiPost('/api/match', { code: '1' }, null, { headers, contentType: 'text/plain' })
  await apiGet('/api/match/code')
  expect(sent[0]?.headers).toMatchObject({ ...headers, 'Content-Type': 'text/plain' })
  expect(sent[1]?.headers['X-Request-ID']).toMatch(/^[0-9a-f]{32}$/)
  expect(sent[1]?.headers).not.toHaveProperty('X-Other')
})

test('the credential of operators goes to their calls alone', async () => {
  promotionAdmin().credential = 'b3BlcmF0b3I6c2VjcmV0'
  await apiGet('/api/admin/promotions')
  await apiGet('/api/match/code')
  expect(sent.map(({ headers }) => headers.Authorization)).toEqual([
    'Basic b3BlcmF0b3I6c2VjcmV0',
    `Bearer ${person.token}`,
  ])
})

test('nothing is sent when it cannot be encrypted, and a lost connection is a reply', async () => {
  onTheWay = ({ request }) => {
    throw new HttpError('connect', 'refused', request)
  }
  expect(await apiGet('/api/match/code')).toMatchObject({ code: -1, msg: '请求异常, 稍后重试' })
  sent.length = 0
  setServerSettings({ debug: true, rsaPublicKey: 'no key', aesBodyKey: '' })
  expect(await apiPost('/api/match', { code: '1' })).toMatchObject({ code: -1 })
  expect(sent).toEqual([])
})

test('who asks for news and gets what was kept is told that there are none', async () => {
  onTheWay = (response) => ({ ...response, isKept: true })
  const kept = { code: 200, isKept: true }
  expect(await apiGet('/api/match/code')).toMatchObject(kept)
  expect(told).not.toHaveBeenCalled()
  expect(await apiGet('/api/match/code', null, {}, { isAsked: true })).toMatchObject(kept)
  expect(told).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ code: -1 }), true)
})

test('an answer to an earlier sign-in tells the present one nothing, and ends it least of all', async () => {
  const signedOut = await apiPost('/api/match', { code: 'unknown' })
  expect(told).toHaveBeenCalledExactlyOnceWith(signedOut, true)
  onTheWay = (response) => {
    token = 'of the next one'
    return response
  }
  expect(await apiPost('/api/match', { code: 'unknown' })).toMatchObject({ code: 400 })
  expect(told).toHaveBeenCalledOnce()
})

test('a reply that does not fit its record is a failure, and the log shows both', async () => {
  const lines: string[] = []
  const end = listenToLog(({ message }) => lines.push(message))
  expect(await apiGet('/api/match/code', record({ code: strict.int }))).toMatchObject({
    code: -1,
    data: null,
    msg: expect.stringContaining('响应数据异常'),
  })
  end()
  expect(
    lines.filter((line) => /原始数据:\{"code":\*\*\*\}|解析异常的类：record of code/.test(line)),
  ).toHaveLength(2)
})

test('a client may use the shared key alone', async () => {
  const { transport } = netClientManager().clientForBizType()
  const client = new HttpClient(transport)
  client.baseUrl = server.address
  client.interceptors = [new FixedKeyEncryptInterceptor(true, getLogger('fixed'))]
  const body = { to: '+8613912340000' }
  const { data } = await client.send({ method: 'POST', path: '/sms/login/send', body })
  expect(JSON.parse(String(data))).toMatchObject({ code: 200, data: expect.stringMatching(/^\d{6}$/) })
  expect(sent[0]?.body).not.toContain('139')
})

test.each([
  ['an error page', { rsaPublicKey: 'x', aesBodyKey: 'y' }, 502],
  ['something else', { ok: true }, 200],
])('%s in place of the settings changes no key', async (_name, page, status) => {
  const { aesBodyKey } = serverSettings()
  vi.stubGlobal('fetch', async () => Response.json(page, { status }))
  await loadServerSettings()
  vi.unstubAllGlobals()
  expect([aesBodyKey.length, serverSettings().aesBodyKey]).toEqual([16, aesBodyKey])
})

test('every call leaves one whole report without a secret, and its measures', async () => {
  const lines: string[] = []
  const end = listenToLog(({ logger, message }) => logger === '网络日志' && lines.push(message))
  await Promise.all([apiGet('/api/match/code'), apiPost('/api/match', { code: 'unknown' })])
  onTheWay = ({ request }) => {
    throw new HttpError('connect', 'refused', request)
  }
  await apiGet('/api/match/code')
  end()

  const reports = lines.filter((line) => line.startsWith('🌐'))
  expect(reports).toHaveLength(3)
  for (const report of reports) expect(new Set(report.match(/(?<=ID:).+/g)).size).toBe(1)
  expect(reports[2]).toContain('错误内容: refused')
  for (const secret of [person.token, ...sent.map(({ headers }) => headers['X-Encryption-Key'])])
    expect(lines.join()).not.toContain(secret)

  const measures = traced.mock.calls.map(([{ metrics }]) => metrics)
  expect(measures[0]).toMatchObject({ statusCode: 200, responseBytes: expect.any(Number) })
  expect(measures[2]).toMatchObject({ errorPhase: 'connect', error: 'refused' })
})

test('an answer that comes after a sign-out stands in no log', async () => {
  const lines: string[] = []
  const end = listenToLog(({ message }) => lines.push(message))
  await apiGet('/api/configs/v2')
  expect(lines.splice(0).join()).toContain('餐饮')
  onTheWay = (response) => {
    token = ''
    return response
  }
  await apiGet('/api/configs/v2')
  end()
  expect(lines.join()).not.toContain('餐饮')
})
