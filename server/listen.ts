import { createServer as createHttpServer, type RequestListener, type Server } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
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
const longestArrival = 60 * 60_000
/** Connections without a call. A phone that connects has one at once. */
const mostSilent = 500

/** The files that a process may have open are few, and each connection is one: the longest silent makes room. */
function limitSilent(server: Server): void {
  const silent = new Set<Socket>()
  const wait = (socket: Socket) => {
    if (socket.destroyed) return
    silent.add(socket)
    const [longest] = silent
    if (silent.size <= mostSilent || !longest) return
    silent.delete(longest)
    longest.destroy()
  }
  server.on('connection', (socket) => {
    socket.once('close', () => silent.delete(socket))
    wait(socket)
  })
  server.on('request', ({ socket }, response) => {
    silent.delete(socket)
    response.once('close', () => wait(socket))
  })
  server.on('upgrade', (_request, connection) => silent.delete(connection as Socket))
}

/** On this machine alone. It is taken before anything else is touched: another server may be using the data. */
export async function takePort(port: number, requestTimeout = longestArrival): Promise<Port> {
  let begin: (answer: RequestListener) => void
  const begun = new Promise<RequestListener>((done) => {
    begin = done
  })
  const server = createHttpServer({ ...patience, requestTimeout }, async (...call) => (await begun)(...call))
  server.setTimeout(longestPause)
  limitSilent(server)
  await new Promise<void>((ready, failed) => {
    server.once('error', failed)
    server.listen(port, '127.0.0.1', ready)
  })
  return {
    answer(answer, upgrade) {
      if (upgrade) server.on('upgrade', upgrade)
      begin(answer)
      return {
        port: (server.address() as AddressInfo).port,
        async stop() {
          const closed = new Promise((done) => server.close(done))
          server.closeAllConnections()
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
