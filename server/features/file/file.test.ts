import { readdirSync, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { type Person, startTestServer, type TestServer } from '../../testing'
import type { IssuedCredentials } from './StorageCredentials'
import { removeHalfFiles } from './store'

let server: TestServer
let anna: Person
beforeAll(async () => {
  server = await startTestServer()
  anna = await server.aPerson()
})
afterAll(() => server.stop())

async function credentials(changes = {}): Promise<Record<string, string>> {
  const { data } = await anna.send<IssuedCredentials>('GET', '/file/token/tencent')
  return {
    'X-Cos-Secret-Id': data.secret_id,
    'X-Cos-Secret-Key': data.secret_key,
    'X-Cos-Security-Token': data.token,
    ...changes,
  }
}

async function put(key: string, content: string, headers: Record<string, string>) {
  const reply = await fetch(`${server.address}/files/${key}`, { method: 'PUT', body: content, headers })
  const answer = (await reply.json()) as { accessUrl?: string; eTag?: string; errorCode?: string }
  return { status: reply.status, ...answer }
}

test.each([
  ['picture.png', 'image/png', null],
  ['song.mp3', 'audio/mpeg', null],
  ['IMG_0001.MOV', 'video/quicktime', null],
  ['page.html', 'application/octet-stream', 'attachment'],
  ['drawing.SVG', 'application/octet-stream', 'attachment'],
  ['nothing', 'application/octet-stream', 'attachment'],
])('everyone can read %s as %s, and no script runs', async (name, type, disposition) => {
  const { accessUrl = '', eTag } = await put(`fenmo/${name}`, '<script>', await credentials())
  expect(eTag).toMatch(/^[0-9a-f]{32}$/)
  const reply = await fetch(accessUrl)
  const { headers } = reply
  expect(await reply.text()).toBe('<script>')
  expect(headers.get('Content-Type')).toBe(type)
  expect(headers.get('Content-Disposition')).toBe(disposition)
  expect(headers.get('X-Content-Type-Options')).toBe('nosniff')
})

test('behind a proxy that speaks https all pictures do; nobody else is believed', async () => {
  const proxied = await startTestServer({ isBehindProxy: true })
  const schemeAt = async ({ send }: Person) => {
    const headers = { 'X-Forwarded-Proto': 'https' }
    const { data } = await send('GET', '/api/config/icon', undefined, headers)
    return JSON.stringify(data).match(/https?(?=:)/)?.[0]
  }
  expect([await schemeAt(await proxied.aPerson()), await schemeAt(anna)]).toEqual(['https', 'http'])
  await proxied.stop()
})

test('a file is stored once and for good, and below its folder', async () => {
  const valid = await credentials()
  expect(await put('a/b.png', 'first', valid)).toMatchObject({ status: 200 })
  const refused: [string, number, string][] = [
    ['a/b.png', 409, 'PathConflict'],
    ['a/b.png/c.png', 409, 'PathConflict'],
    ['..%2F..%2Fbook.db', 400, 'InvalidObjectName'],
    ['a%2F%2Fb', 400, 'InvalidObjectName'],
    ['.hidden', 400, 'InvalidObjectName'],
    ['名'.repeat(90), 400, 'InvalidObjectName'],
  ]
  for (const [key, status, errorCode] of refused) {
    expect(await put(key, 'second', valid), key).toEqual({ status, errorCode })
  }
  expect(await (await fetch(`${server.address}/files/a/b.png`)).text()).toBe('first')
})

test('a video has a picture: the one that came with it, else a neutral one', async () => {
  const frame = async (name: string) => {
    const reply = await fetch(`${server.address}/files/${name}?vframe/jpg/offset/1`)
    expect(reply.headers.get('Content-Type')).toBe('image/jpeg')
    return reply.text()
  }
  for (const video of ['a.mp4', 'b.mp4']) await put(video, 'video', await credentials())
  await put('a.mp4?vframe/jpg/offset/1', 'frame', await credentials())
  expect(await frame('a.mp4')).toBe('frame')
  expect(await frame('b.mp4')).toContain('JFIF')
  expect(await (await fetch(`${server.address}/files/a.mp4`)).text()).toBe('video')
})

test('only who holds valid credentials may store', async () => {
  expect((await server.call('GET', '/file/token/tencent')).code).toBe(401)
  const unknown = { status: 403, errorCode: 'AccessDenied' }
  expect(await put('c.png', '', {})).toEqual(unknown)
  expect(await put('c.png', '', await credentials({ 'X-Cos-Secret-Key': 'guessed' }))).toEqual(unknown)

  const old = await credentials()
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 60 * 1000)
  expect(await put('c.png', '', old)).toEqual({ status: 400, errorCode: 'ExpiredToken' })
  vi.restoreAllMocks()
  expect((await fetch(`${server.address}/files/c.png`)).status).toBe(404)
})

test('nobody fills the disk: a person uploads only so much a day', async () => {
  const valid = await credentials()
  const much = { kind: 'upload', subject: String(anna.id), at: Date.now(), size: 1024 ** 3 }
  await server.services.db.insertInto('attempt').values(much).execute()
  expect(await put('d.png', '', valid)).toEqual({ status: 402, errorCode: 'PaymentRequired' })
  await server.services.db.deleteFrom('attempt').execute()
  expect(await put('d.png', '', valid)).toMatchObject({ status: 200 })
})

test('an upload that breaks off leaves nothing, a crash only until the next start', async () => {
  const { filesFolder } = server.services
  const headers = { ...(await credentials()), 'Content-Length': 1000 }
  const upload = request(`${server.address}/files/half.zip`, { method: 'PUT', headers }).on('error', () => {})
  upload.write('the beginning')
  await vi.waitFor(() => expect(readdirSync(filesFolder).join()).toMatch(/(^|,)\./))
  upload.destroy()
  await vi.waitFor(() => expect(readdirSync(filesFolder).join()).not.toMatch(/(^|,)\./))
  expect((await fetch(`${server.address}/files/half.zip`)).status).toBe(404)

  writeFileSync(join(filesFolder, '.half'), '')
  removeHalfFiles(filesFolder)
  expect(readdirSync(filesFolder)).not.toContain('.half')
})

test('a file above the limit is refused before it has come', async () => {
  const headers = { ...(await credentials()), 'Content-Length': 200 * 1024 * 1024 + 1 }
  const status = await new Promise((answered, failed) => {
    const upload = request(`${server.address}/files/large.zip`, { method: 'PUT', headers }, (reply) => {
      answered(reply.statusCode)
      upload.destroy()
    })
    upload.on('error', failed)
    upload.write('the beginning')
  })
  expect(status).toBe(400)
})
