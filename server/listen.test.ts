import { once } from 'node:events'
import type { ServerResponse } from 'node:http'
import { connect, type Socket } from 'node:net'
import { setTimeout as sleep } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { Sockets } from './core/Sockets'
import { takePort } from './listen'
import { startTestServer } from './testing'

beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval', 'performance'] }))
afterEach(() => void vi.useRealTimers())

const callFrom = (address: string, more = '') =>
  `GET / HTTP/1.1\r\nHost: here\r\nX-Forwarded-For: ${address}\r\n${more}\r\n`
const upgrade = 'Connection: Upgrade\r\nUpgrade: websocket\r\n'

function open(port: number, text: string): Socket {
  const connection = connect(port, '127.0.0.1')
  connection.on('error', () => {}).resume()
  connection.write(text)
  return connection
}

/** 500 may stay where they are. */
async function expectRoom(connections: Socket[]) {
  await vi.waitFor(() => {
    vi.advanceTimersByTime(1000)
    const ended = connections.filter(({ closed }) => closed)
    expect(ended.length).toBeGreaterThanOrEqual(connections.length - 500)
  })
}

test.each([
  ['connections without a word', ''],
  ['halves of calls', 'GET / HTTP/1.1\r\n'],
  ['answers that nobody takes', callFrom('6.6.6.6')],
  ['WebSockets that have sent one byte', callFrom('6.6.6.6', upgrade), 'x'],
  ['calls from a dozen addresses', callFrom('6.6.6.N')],
])(
  '%s make room for each other, and an earlier call of somebody else stays',
  async (_what, text, rest = '') => {
    const port = await takePort(0, { isBehindProxy: true })
    const begin: Sockets['upgrade'] = (_request, connection) => void connection.write('Begin.')
    const server = port.answer((_request, response) => void response.write('The rest comes later.'), begin)
    const annas = open(server.port, callFrom('1.2.3.4'))
    await once(annas, 'data')
    const strangers = Array.from({ length: 700 }, (_, index) =>
      open(server.port, text.replace('N', String(index % 12))),
    )
    for (const connection of strangers) connection.once('data', () => connection.write(rest))
    await expectRoom(strangers)
    expect(annas.closed).toBe(false)
    await server.stop()
  },
)

test('a proxy that a flood keeps busy may open a connection well before it says whose call it is', async () => {
  const port = await takePort(0, { isBehindProxy: true })
  const server = port.answer((_request, response) => void response.end('Done.'))
  const annas = open(server.port, '')
  await once(annas, 'connect')
  for (let count = 0; count < 1100; count += 1) open(server.port, '')
  // The server takes them in one after the other.
  await once(open(server.port, callFrom('6.6.6.6')), 'data')
  vi.advanceTimersByTime(1000)
  annas.write(callFrom('1.2.3.4'))
  await vi.waitFor(() => expect(annas.bytesRead).toBeGreaterThan(0))
  await server.stop()
})

test('the streams of people make room for nobody', async () => {
  const server = await startTestServer()
  const anna = await server.aPerson()
  const chat = await anna.openChat()
  const pushes = new WebSocket(`${server.address.replace('http', 'ws')}/push`)
  await once(pushes, 'open')
  pushes.send(anna.token)
  await chat.lines.next()
  await expectRoom(Array.from({ length: 700 }, () => open(server.port, '')))
  await anna.send('POST', '/api/user/im/register')
  expect(pushes.readyState).toBe(pushes.OPEN)
  await chat.lines.next()
  await server.stop()
})

test.each([
  ['is read by nobody', 3000, (_response: ServerResponse) => {}],
  ['goes on behind the answer', 10, (response: ServerResponse) => void response.end('Done.')],
])('a connection ends whose content comes byte by byte and %s', async (_what, pieces, answer) => {
  const port = await takePort(0)
  const server = port.answer((_request, response) => answer(response))
  const send = (content: string) =>
    open(server.port, `${callFrom('', 'Transfer-Encoding: chunked\r\n')}${content}`)
  const usual = send('5\r\nusual\r\n0\r\n\r\n')
  const strange = send('1\r\nx\r\n'.repeat(pieces))
  await once(strange, 'close')
  expect(usual.closed).toBe(false)
  await server.stop()
})

test('a WebSocket that stays open holds up no end', async () => {
  const port = await takePort(0)
  const asked = vi.fn()
  const server = port.answer(() => {}, asked)
  open(server.port, callFrom('', upgrade))
  await vi.waitFor(() => expect(asked).toHaveBeenCalled())
  await server.stop()
})

test('others come between the messages that a WebSocket sends in one piece', async () => {
  vi.useRealTimers()
  const server = await startTestServer()
  const rounds = new Set<number>()
  let round = 0
  const count = () => {
    round += 1
    if (rounds.size < 50) setImmediate(count)
  }
  const heard = new Promise<void>((done) => {
    server.services.sockets.on('/test', (socket) =>
      socket.on('message', () => {
        rounds.add(round)
        if (rounds.size === 50) done()
      }),
    )
  })
  const key = 'Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n'
  const connection = open(server.port, `GET /test HTTP/1.1\r\nHost: localhost\r\n${upgrade}${key}\r\n`)
  await once(connection, 'data')
  count()
  connection.write(Buffer.concat(Array(50).fill(Buffer.from([0x81, 0x80, 0, 0, 0, 0]))))
  await heard
  connection.destroy()
  await server.stop()
})

test('a connection that sends many calls at once ends, and one that sends some gets all answers', async () => {
  const port = await takePort(0)
  const server = port.answer((_request, response) => void response.end('Here.'))
  const some = open(server.port, callFrom('1.2.3.4').repeat(5))
  let answers = ''
  some.on('data', (piece) => {
    answers += piece
  })
  await vi.waitFor(() => expect(answers.split('Here.')).toHaveLength(6))
  const many = open(server.port, callFrom('6.6.6.6').repeat(100))
  await once(many, 'close')
  expect(some.closed).toBe(false)
  await server.stop()
})

test('what waits behind another answer on its connection ends with that', async () => {
  const port = await takePort(0)
  const asked: string[] = []
  let takeIt = () => {}
  const server = port.answer(({ url = '' }, response) => {
    asked.push(url)
    takeIt = () => response.end()
  })
  const callFor = (path: string) => `GET ${path} HTTP/1.1\r\nHost: here\r\n\r\n`
  const impatient = open(server.port, callFor('/first') + callFor('/second') + callFor('/third'))
  await vi.waitFor(() => expect(asked).toEqual(['/first']))
  takeIt()
  await vi.waitFor(() => expect(asked).toEqual(['/first', '/second']))
  impatient.destroy()
  const next = open(server.port, callFor('/next'))
  await vi.waitFor(() => expect(asked).toContain('/next'))
  expect(asked).toEqual(['/first', '/second', '/next'])
  next.destroy()
  await server.stop()
})

test('nothing is read for whoever has left before that begins', async () => {
  const { port, stop } = (await takePort(0)).answer(() => {})
  await stop()
  const begins = await takePort(port)
  const hasty = open(port, callFrom('6.6.6.6'))
  await once(hasty, 'connect')
  const patient = open(port, callFrom('1.2.3.4'))
  await sleep(100)
  hasty.resetAndDestroy()
  await sleep(100)
  const haveLeft: boolean[] = []
  const server = begins.answer((_request, response) => {
    haveLeft.push(response.closed)
    response.end('Here.')
  })
  await once(patient, 'data')
  expect(haveLeft).toEqual([false])
  await server.stop()
})
