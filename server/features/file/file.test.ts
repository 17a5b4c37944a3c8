import { readdirSync, statfsSync, truncateSync, watch, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import { dirname, join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { type Person, startTestServer, type TestServer } from '../../testing'
import type { credentialsOf } from './credentials'
import { countUpload, removeHalfFiles } from './store'

vi.mock('node:fs', async (load) => {
  const fs = await load<typeof import('node:fs')>()
  return { ...fs, statfsSync: vi.fn(fs.statfsSync) }
})

let server: TestServer
let anna: Person
beforeAll(async () => {
  server = await startTestServer()
  anna = await server.aPerson()
})
afterAll(() => server.stop())

async function credentials(changes = {}): Promise<Record<string, string>> {
  const { data } = await anna.send<ReturnType<typeof credentialsOf>>('GET', '/file/token/tencent')
  return {
    'X-Cos-Secret-Id': data.secret_id,
    'X-Cos-Secret-Key': data.secret_key,
    'X-Cos-Security-Token': data.token,
    ...changes,
  }
}

/** Below the own folder. */
const own = (name: string) => `fenmo/image/${anna.id}/${name}`

async function put(key: string, content: string | Buffer<ArrayBuffer>, headers: Record<string, string>) {
  const reply = await fetch(`${server.address}/files/${key}`, { method: 'PUT', body: content, headers })
  const answer = (await reply.json()) as { accessUrl?: string; eTag?: string; errorCode?: string }
  return { status: reply.status, ...answer }
}

const download = 'attachment; filename="file.bin"'

test.each([
  ['picture.png', 'image/png', null],
  ['song.mp3', 'audio/mpeg', null],
  ['IMG_0001.MOV', 'video/quicktime', null],
  ['page.html', 'application/octet-stream', download],
  ['drawing.SVG', 'application/octet-stream', download],
  ['app.apk', 'application/octet-stream', download],
  ['nothing', 'application/octet-stream', download],
])('everyone can read %s as %s, and no script or program runs', async (name, type, disposition) => {
  const { accessUrl = '', eTag } = await put(own(name), '<script>', await credentials())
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

test('a link shows nobody the picture of a stranger under the name of the app, and pages show it', async () => {
  const named = await startTestServer({ names: ['127.0.0.1'] })
  writeFileSync(join(named.services.filesFolder, 'win.png'), '')
  const look = async (place: string) => {
    const headers = { 'Sec-Fetch-Dest': place }
    return (await fetch(`${named.address}/files/win.png`, { headers })).headers.get('Content-Disposition')
  }
  // The installed app asks for a link's page itself, and what was fetched ahead may become one.
  for (const place of ['document', 'empty']) expect(await look(place)).toBe('attachment')
  for (const place of ['image', 'video']) expect(await look(place)).toBe(null)
  await named.stop()
})

test('who leaves fifty files lying on their way gets no other one, and everybody else does', async () => {
  const proxied = await startTestServer({ isBehindProxy: true })
  const file = join(proxied.services.filesFolder, 'long.mp4')
  writeFileSync(file, '')
  // More than the connection takes by itself.
  truncateSync(file, 50_000_000)
  const askFrom = (address: string) => {
    const headers = { 'X-Forwarded-For': address }
    const asked = request(`${proxied.address}/files/long.mp4`, { headers, agent: false }).on(
      'error',
      () => {},
    )
    asked.end()
    return new Promise((begun) => asked.on('response', () => begun('begun')))
  }
  await Promise.all(Array.from({ length: 50 }, () => askFrom('6.6.6.6')))
  const next = askFrom('6.6.6.6')
  expect(await askFrom('1.2.3.4')).toBe('begun')
  expect(await Promise.race([next, 'waits'])).toBe('waits')
  await proxied.stop()
})

test('a file is stored once and for good, and nobody takes the place of others', async () => {
  const valid = await credentials()
  const next = anna.id + 1
  expect(await put(own('b.png'), 'first', valid)).toMatchObject({ status: 200 })
  expect(await put(own('b.png'), 'second', valid)).toEqual({ status: 409, errorCode: 'PathConflict' })
  for (const key of [
    ...[`fenmo/image/${next}/a.png`, `fenmo/image/${next}`, `fenmo/image/avatar/${next}`, `voice/${next}`],
    // Only the server writes recordings.
    ...[
      `voice/${anna.id}/a.mp4`,
      'fenmo/video',
      'a.png',
      `a/${anna.id}/a.png`,
      `a/fenmo/image/${anna.id}/a.png`,
    ],
    ...[
      own('folder/a.png'),
      own('..%2F..%2F..%2F..%2Fbook.db'),
      own(`..%2F${next}%2Fa.png`),
      own('%2Fa.png'),
    ],
    ...[own('.hidden'), own('名'.repeat(90))],
  ])
    expect(await put(key, 'second', valid), key).toEqual({ status: 400, errorCode: 'InvalidObjectName' })
  expect(await (await fetch(`${server.address}/files/${own('b.png')}`)).text()).toBe('first')
})

test.each([
  ['PNG', '89504e470d0a1a0a0000000d49484452 0000SIDE 0000SIDE', 'BE'],
  ['JPEG', 'ffd8 ffe0000400000000 ffffc0001108 SIDE SIDE 03', 'BE'],
  ['GIF with a large frame', '474946383961 0100 0100 000000 21fe0161 00 2c 0000 0000 SIDE SIDE 00', 'LE'],
  ['WebP', '524946460000000057454250565038580a000000 00000000 SIDE00 SIDE00', 'LE'],
  [
    'AVIF',
    '00000014667479706176696600000000 61766966 0000001c6d657461 69737065 00000000 0000SIDE 0000SIDE 00',
    'BE',
  ],
  [
    'AVIF in long parts',
    `0000000166747970 000000000000001c 6176696600000000 61766966
      0000001c6d657461 69737065 00000000 0000SIDE 0000SIDE 00`,
    'BE',
  ],
  [
    'AVIF that hides it',
    `00000080667479706d69663100000000 ${'6d696166'.repeat(27)} 61766966
      000000206d657461 69737065 00000000 0000SIDE 0000SIDE 69737065 00`,
    'BE',
  ],
])('no %s is stored that would take all memory of whoever is shown it', async (name, hex, order) => {
  const picture = (side: number) => {
    const bytes = Buffer.alloc(2)
    if (order === 'BE') bytes.writeUInt16BE(side)
    else bytes.writeUInt16LE(side)
    return Buffer.from(hex.replaceAll('SIDE', bytes.toString('hex')).replace(/\s/g, ''), 'hex')
  }
  const valid = await credentials()
  const tooLarge = { status: 400, errorCode: 'ImageResolutionExceed' }
  expect(await put(own(`large ${name}`), picture(16_000), valid)).toEqual(tooLarge)
  expect(await put(own(`usual ${name}`), picture(8000), valid)).toMatchObject({ status: 200 })
})

test.each([
  ['whose size nothing tells', 'ff0afc7621030012'],
  ['whose size stands elsewhere', '0000000c6a5020200d0a870a'],
  [
    'that has the phones which play it call other servers',
    Buffer.from('#EXTM3U\nhttp://a.test/1.ts').toString('hex'),
  ],
])('nothing is stored %s', async (_, hex) => {
  const stored = await put(own('any.mp4'), Buffer.from(hex, 'hex'), await credentials())
  expect(stored).toMatchObject({ status: 400 })
})

test('a video has a picture: the one that came with it, else a neutral one', async () => {
  const frame = async (name: string) => {
    const reply = await fetch(`${server.address}/files/${own(name)}?vframe/jpg/offset/1`)
    expect(reply.headers.get('Content-Type')).toBe('image/jpeg')
    return reply.text()
  }
  for (const video of ['a.mp4', 'b.mp4']) await put(own(video), 'video', await credentials())
  await put(own('a.mp4?vframe/jpg/offset/1'), 'frame', await credentials())
  expect(await frame('a.mp4')).toBe('frame')
  expect(await frame('b.mp4')).toContain('JFIF')
  expect(await (await fetch(`${server.address}/files/${own('a.mp4')}`)).text()).toBe('video')
})

test('only who holds valid credentials may store', async () => {
  expect((await server.call('GET', '/file/token/tencent')).code).toBe(401)
  const unknown = { status: 403, errorCode: 'AccessDenied' }
  expect(await put(own('c.png'), '', {})).toEqual(unknown)
  expect(await put(own('c.png'), '', await credentials({ 'X-Cos-Secret-Key': 'guessed' }))).toEqual(unknown)

  const old = await credentials()
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 60 * 1000)
  expect(await put(own('c.png'), '', old)).toEqual({ status: 400, errorCode: 'ExpiredToken' })
  vi.restoreAllMocks()

  const ofThisSignIn = await credentials()
  anna = await server.aPerson(anna.phone)
  expect(await put(own('c.png'), '', ofThisSignIn)).toEqual(unknown)
  expect((await fetch(`${server.address}/files/${own('c.png')}`)).status).toBe(404)
})

test('nobody fills the disk: a person uploads only so much a day', async () => {
  const valid = await credentials()
  await server.services.db.deleteFrom('attempt').execute()
  const much = { kind: 'upload', subject: `phone ${anna.phone}`, at: Date.now(), size: 1024 ** 3 - 500_000 }
  await server.services.db.insertInto('attempt').values(much).execute()
  expect(await put(own('small.png'), '', valid)).toMatchObject({ status: 200 })
  expect(await put(own('d.png'), '', valid)).toEqual({ status: 402, errorCode: 'PaymentRequired' })
  // A former partner may keep what was stored: whoever signs up again has no other day.
  await anna.send('DELETE', '/api/user')
  anna = await server.aPerson(anna.phone)
  expect(await put(own('d.png'), '', await credentials())).toMatchObject({ status: 402 })
  await server.services.db.deleteFrom('attempt').execute()
  expect(await put(own('d.png'), '', await credentials())).toMatchObject({ status: 200 })
})

test.each([
  ['of an address', '192.0.2.1', 0],
  ['of the disk', null, 4 * 1024 ** 3],
])(
  'whoever takes most %s leaves a hundred pictures a day to each of the others',
  async (_, address, free) => {
    const { db } = server.services
    await db.deleteFrom('attempt').execute()
    const much = { kind: 'upload-from-address', subject: '192.0.2.1', at: Date.now(), size: 10 * 1024 ** 3 }
    await db.insertInto('attempt').values(much).execute()
    const disk = statfsSync('/')
    if (free) vi.mocked(statfsSync).mockReturnValue({ ...disk, bsize: 1, bavail: free })
    const upload = () => countUpload(server.services, { userId: anna.id, address }, 1, new Error('full'))
    for (let count = 0; count < 100; count += 1) await upload()
    await expect(upload()).rejects.toThrow('full')
    vi.mocked(statfsSync).mockReturnValue(disk)
    if (free) await upload()
  },
)

test('a file whose sign-in has ended on its way never appears: it could be made a face, and be replaced', async () => {
  await put(own('before.png'), '', await credentials())
  const appeared: (string | null)[] = []
  const place = join(server.services.filesFolder, dirname(own('late.png')))
  const watcher = watch(place, (_event, name) => appeared.push(name))
  const headers = { ...(await credentials()), 'Content-Length': 8 }
  const upload = request(`${server.address}/files/${own('late.png')}`, { method: 'PUT', headers })
  const status = new Promise((tell) => upload.on('response', ({ statusCode }) => tell(statusCode)))
  upload.write('late')
  await vi.waitFor(() => expect(readdirSync(server.services.filesFolder).join()).toMatch(/(^|,)\./))
  anna = await server.aPerson(anna.phone)
  upload.end('late')
  expect(await status).toBe(403)
  await put(own('after.png'), '', await credentials())
  await vi.waitFor(() => expect(appeared).toContain('after.png'))
  expect(appeared).not.toContain('late.png')
  watcher.close()
})

test('an upload that breaks off leaves nothing and takes no room, a crash only until the next start', async () => {
  const { filesFolder, db } = server.services
  await db.deleteFrom('attempt').execute()
  const headers = { ...(await credentials()), 'Content-Length': 100_000_000 }
  const upload = request(`${server.address}/files/${own('half.zip')}`, { method: 'PUT', headers }).on(
    'error',
    () => {},
  )
  upload.write('the beginning')
  await vi.waitFor(() => expect(readdirSync(filesFolder).join()).toMatch(/(^|,)\./))
  upload.destroy()
  await vi.waitFor(() => expect(readdirSync(filesFolder).join()).not.toMatch(/(^|,)\./))
  expect((await fetch(`${server.address}/files/${own('half.zip')}`)).status).toBe(404)
  const counted = async () => {
    const rows = await db.selectFrom('attempt').select('size').where('kind', '=', 'upload').execute()
    return rows.reduce((sum, { size }) => sum + size, 0)
  }
  expect(await counted()).toBeLessThan(1_000_000)
  await put(own('whole.zip'), 'a'.repeat(5_000_000), await credentials())
  expect(await counted()).toBeGreaterThan(5_000_000)

  writeFileSync(join(filesFolder, '.half'), '')
  removeHalfFiles(filesFolder)
  expect(readdirSync(filesFolder)).not.toContain('.half')
})

test('a file above the limit is refused before it has come', async () => {
  const headers = { ...(await credentials()), 'Content-Length': 200 * 1024 * 1024 + 1 }
  const status = await new Promise((answered, failed) => {
    const upload = request(
      `${server.address}/files/${own('large.zip')}`,
      { method: 'PUT', headers },
      (reply) => {
        answered(reply.statusCode)
        upload.destroy()
      },
    )
    upload.on('error', failed)
    upload.write('the beginning')
  })
  expect(status).toBe(400)
})

test('files and logs leave room on the disk for the book', async () => {
  const disk = statfsSync('/')
  for (const [bavail, status] of [
    [250_000, 500],
    [270_000, 200],
  ] as const) {
    vi.mocked(statfsSync).mockReturnValue({ ...disk, bsize: 4096, bavail })
    expect(await put(own('last.png'), 'x', await credentials())).toMatchObject({ status })
    const log = { id: `log${bavail}`, device_id: 'phone', gzip: gzipSync('x').toString('base64') }
    expect(await server.call('POST', '/api/phone/logs', { body: log })).toMatchObject({ code: status })
  }
  vi.mocked(statfsSync).mockReturnValue(disk)
})
