import { type AddressInfo, connect, createServer, type Server, type Socket } from 'node:net'
import { connect as connectTls, createServer as createTlsServer } from 'node:tls'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ConnectionMetrics } from './ConnectionMetrics'
import { HttpDnsConnector } from './HttpDnsConnector'
import { HttpDnsResolver } from './HttpDnsResolver'
import { IpBlacklist } from './IpBlacklist'

/** Which local server stands behind an address. Nothing answers at any other. */
const ports = new Map<string, number>()
const servers: Server[] = []
const tried: string[] = []
const destroyed: Socket[] = []
const psk = Buffer.from('shared by both ends')
const tls = { ciphers: 'PSK', maxVersion: 'TLSv1.2' } as const
let now: number
let metrics: ConnectionMetrics
let pinned: string[]

beforeEach(() => {
  now = 0
  metrics = {}
  tried.length = 0
  destroyed.length = 0
  ports.clear()
})
afterEach(() => {
  for (const server of servers.splice(0)) server.close()
})

async function listenAt(address: string, server: Server = createServer((socket) => socket.end('no TLS'))) {
  servers.push(server)
  server.on('connection', (socket) => socket.on('error', () => {}))
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  ports.set(address, (server.address() as AddressInfo).port)
}

const listenWithTlsAt = (address: string) =>
  listenAt(address, createTlsServer({ ...tls, pskCallback: () => psk }))

const steps = {
  connect(address: string, _port: number, timeout: number) {
    tried.push(address)
    const port = ports.get(address)
    return new Promise<Socket>((done, fail) => {
      if (!port) return setTimeout(() => fail(new Error(`${address} is silent`)), timeout).unref()
      const socket = connect(port, '127.0.0.1', () => done(socket)).once('error', fail)
    })
  },
  secure: (socket: Socket, host: string) =>
    new Promise<Socket>((done, fail) => {
      const pskCallback = () => ({ psk, identity: host })
      const secured = connectTls({ ...tls, socket, pskCallback, checkServerIdentity: () => undefined })
      secured.once('secureConnect', () => done(secured)).once('error', fail)
    }),
  destroy(socket: Socket) {
    destroyed.push(socket.destroy())
  },
}

const log = () => {}

function connector() {
  const resolver = new HttpDnsResolver({
    systemLookup: async () => ['127.0.0.1', '10.0.0.1'],
    backupUrl: 'https://dns.test',
    pinnedAddresses: { 'pocket.test': pinned },
    getJson: () => Promise.reject(new Error('no service')),
    now: () => now,
    log,
  })
  const found = new HttpDnsConnector(steps, resolver, new IpBlacklist(() => now, log), log)
  const record = (part: ConnectionMetrics) => Object.assign(metrics, part)
  return (url: string, timeout = 10) => found.connectWithHttpDns(new URL(url), { timeout, record })
}

test('a dead address holds nobody up, and is left alone for five minutes', async () => {
  pinned = ['dead', 'live']
  await listenAt('live')
  const open = connector()
  const visit = async (timeout: number) => {
    tried.length = 0
    const socket = await open('http://pocket.test', timeout).socket
    socket.destroy()
    return [...tried]
  }
  expect(await visit(30_000)).toEqual(['dead', 'live'])
  expect(metrics).toMatchObject({ remoteIp: 'live', connectDuration: expect.any(Number), reusedConn: false })

  await vi.waitFor(async () => expect(await visit(10)).toEqual(['live']))
  now += 5 * 60_000 + 1
  expect(await visit(10)).toEqual(['dead', 'live'])
})

test('where the TLS step fails the next address serves', async () => {
  pinned = ['plain', 'secure']
  await listenAt('plain')
  await listenWithTlsAt('secure')
  const socket = await connector()('https://pocket.test').socket
  expect(metrics).toMatchObject({ remoteIp: 'secure', tlsDuration: expect.any(Number) })
  socket.destroy()
})

test('of two that answer one is kept and the other closed', async () => {
  pinned = ['one', 'two']
  await listenAt('one')
  await listenAt('two')
  const socket = await connector()('http://pocket.test').socket
  await vi.waitFor(() => expect(destroyed).toHaveLength(1))
  expect(destroyed).not.toContain(socket)
  socket.destroy()
})

test('with every address on the blacklist it still tries', async () => {
  pinned = ['late']
  const open = connector()
  await expect(open('http://pocket.test').socket).rejects.toThrow('late is silent')
  expect(metrics).toMatchObject({ errorPhase: 'connect', error: 'late is silent' })
  await listenAt('late')
  await open('http://pocket.test').socket.then((socket) => socket.destroy())
})

test('a host without an address fails as such', async () => {
  pinned = []
  await expect(connector()('http://pocket.test').socket).rejects.toThrow(
    'Failed to resolve host: pocket.test',
  )
  expect(metrics).toMatchObject({ errorPhase: 'dns', dnsDuration: expect.any(Number) })
})

test('a connection that nobody waits for any more is closed', async () => {
  pinned = ['live']
  await listenAt('live')
  const task = connector()('http://pocket.test')
  task.cancel()
  expect(destroyed).toEqual([await task.socket])
})
