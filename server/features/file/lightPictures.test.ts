import { mkdirSync, writeFileSync } from 'node:fs'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

/** The beginnings of pictures, before any point. */
const png = (width: number, height: number, next = 'IDAT') => {
  const start = Buffer.from('89504e470d0a1a0a0000000d49484452', 'hex')
  const size = Buffer.alloc(8)
  size.writeUInt32BE(width)
  size.writeUInt32BE(height, 4)
  return Buffer.concat([start, size, Buffer.alloc(13), Buffer.from(next)])
}
const applePng = Buffer.from(
  '89504e470d0a1a0a00000004436742490000000000000000000000004944415400000000',
  'hex',
)
const jpeg = (side: string, before = '') =>
  Buffer.from(`ffd8${before}ffe000044a46ffc0001108${side}${side}03`, 'hex')
/** Behind a mark without a length stands what would be one. */
const hidden = Buffer.alloc(0x1_0000)
jpeg('2cec', 'ffd0').copy(hidden)
jpeg('0258').copy(hidden, 4 + 0xffe0, 8)
/** A whole one, of one color: 10 bytes have all of it drawn anew. */
const drawn = (times: number) =>
  Buffer.from(`ffd8ffc2000b080258025801011100${'ffda0008010100003f00'.repeat(times)}ffd9`, 'hex')

const faces = 'fenmo/image/avatar'

test.each([
  ['a small PNG', png(600, 600), true],
  ['a small JPEG', jpeg('0258'), true],
  ['a PNG that needs more memory than a phone has', png(11_500, 11_500), false],
  ['such a JPEG', jpeg('2cec'), false],
  ['such a JPEG that hides it', hidden, false],
  ['a progressive JPEG with a video behind it', Buffer.concat([drawn(14), drawn(5000)]), true],
  ['a JPEG that keeps the phone busy for minutes', drawn(5000), false],
  ["a PNG of Apple's own kind, with its size elsewhere", applePng, false],
  ['a PNG that moves', png(600, 600, 'acTL'), false],
  ['a file of 6 MB', Buffer.concat([png(600, 600), Buffer.alloc(6_000_000)]), false],
  ['what may be anything', Buffer.from('GIF89a'), false],
  ['what is still to be uploaded', null, false],
  ['a picture among reports, whose place may become free', png(600, 600), false, 'mx_sop/fenmo'],
])("a face that opens on the partner's phone: %s", async (name, content, isTaken, kind = faces) => {
  const { anna, ben } = await server.aPair()
  const folder = `${kind}/${anna.id}`
  const place = `${server.services.filesFolder}/${folder}`
  mkdirSync(place, { recursive: true })
  if (content) writeFileSync(`${place}/${name}.png`, content)
  const avatar = `${server.address}/files/${folder}/${encodeURIComponent(name)}.png`
  const { msg } = await anna.send('PATCH', '/api/user/profile', { avatar })
  expect(msg).toBe(isTaken ? '' : '头像地址不正确')
  const { data } = await ben.send<{ ta: { avatar: string } }>('GET', '/api/user/profile')
  expect(data.ta.avatar).toBe(isTaken ? avatar : '')
})
