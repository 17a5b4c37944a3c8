import { createServer as createHttpServer, type RequestListener, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import type { Services } from './core/Api'
import { openMessageQueue } from './core/messageQueue'
import type { Sockets } from './core/Sockets'

interface RunningServer {
  port: number
  stop(): Promise<void>
}

interface Port {
  /** Whatever has come until then is answered too. */
  answer(answer: RequestListener, upgrade?: Sockets['upgrade']): RunningServer
}

/** ms. Whoever connects says soon what for. */
const patience = { headersTimeout: 10_000, connectionsCheckingInterval: 2000 }
/** Longer than any answer takes. */
const longestPause = 2 * 60_000
/** A large file may take its time, while some of it keeps coming. */
const ofTheApp = { requestTimeout: 60 * 60_000 }
/** Connections that wait to be taken in. Whoever finds no place among them tries again after 1, 3, 7 and 15 seconds. */
const mostArriving = 4096
/** Connections without a call, and WebSockets without a word. */
const mostSilent = 500

/**
 * The files that a process may have open are few, and each connection is one: those that have been silent longest make
 * room. Only between two looks has each been heard: many may come at once. The returned function is told which one has
 * spoken after all.
 */
function limitSilent(server: Server): (socket: Duplex) => void {
  const silent = new Map<Duplex, 'new' | 'known'>()
  const wait = (socket: Duplex) => {
    if (!socket.destroyed) silent.set(socket, 'new')
  }
  server.on('connection', (socket) => {
    socket.once('close', () => silent.delete(socket))
    wait(socket)
  })
  server.on('request', ({ socket }, response) => {
    silent.delete(socket)
    response.once('close', () => wait(socket))
  })
  const look = setInterval(() => {
    let tooMany = silent.size - mostSilent
    for (const [socket, state] of silent) {
      if (state === 'known' && tooMany > 0) socket.destroy()
      silent.set(socket, 'known')
      tooMany -= 1
    }
  }, 1000).unref()
  server.once('close', () => clearInterval(look))
  return (socket) => silent.delete(socket)
}

/** On this machine alone. It is taken before anything else is touched: another server may be using the data. */
export async function takePort(port: number, limits: Partial<Server> = ofTheApp): Promise<Port> {
  let begin: (answer: RequestListener) => void
  const begun = new Promise<RequestListener>((done) => {
    begin = done
  })
  const server = createHttpServer(patience, async (...call) => (await begun)(...call))
  Object.assign(server, limits).setTimeout(longestPause)
  const hear = limitSilent(server)
  const open = new Set<Duplex>()
  server.on('connection', (socket) => {
    open.add(socket)
    socket.once('close', () => open.delete(socket))
  })
  await new Promise<void>((ready, failed) => {
    server.once('error', failed)
    server.listen(port, '127.0.0.1', mostArriving, ready)
  })
  return {
    answer(answer, upgrade) {
      // Where nobody listens for it, such a call is answered as any other.
      if (upgrade)
        server.on('upgrade', (request, connection, head) => {
          connection.once('data', () => hear(connection))
          upgrade(request, connection, head)
        })
      begin(answer)
      return {
        port: (server.address() as AddressInfo).port,
        async stop() {
          const closed = new Promise((done) => server.close(done))
          // Also those that have become something else than calls.
          for (const socket of open) socket.destroy()
          await closed
        },
      }
    },
  }
}

/** The bookkeeping server. It takes its database with it when it stops. */
export async function listen(
  services: Services,
  app: Hono,
  port: Port,
  before?: RequestListener,
): Promise<RunningServer> {
  const { db, live, connections, sockets } = services
  const closeQueue = await openMessageQueue(services)
  const server = port.answer(before ?? getRequestListener(app.fetch), sockets.upgrade)
  return {
    port: server.port,
    async stop() {
      live.stop()
      connections.endAll()
      closeQueue()
      sockets.endAll()
      await server.stop()
      await db.destroy()
    },
  }
}
