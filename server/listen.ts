import { once } from 'node:events'
import {
  createServer as createHttpServer,
  type IncomingMessage,
  type RequestListener,
  type Server,
  type ServerResponse,
} from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import type { Services } from './core/Api'
import { callerOf } from './core/addressOf'
import { noteArrival } from './core/arrivals'
import { beginInTurn } from './core/callers'
import { openMessageQueue } from './core/messageQueue'
import { limitPieces } from './core/requestBody'
import type { Sockets } from './core/Sockets'
import { limitStrangers } from './core/strangers'

interface RunningServer {
  port: number
  stop(): Promise<void>
}

interface Port {
  /** Whatever has come until then is answered too. */
  answer(answer: RequestListener, upgrade?: Sockets['upgrade']): RunningServer
}

/** ms. Whoever connects says soon what for. A proxy keeps its connections for a minute, and ends them first. */
const patience = { headersTimeout: 10_000, connectionsCheckingInterval: 2000, keepAliveTimeout: 75_000 }
/** Longer than any answer takes. */
const longestPause = 2 * 60_000
/** A large file may take its time, while some of it keeps coming. */
const ofTheApp = { requestTimeout: 60 * 60_000 }
/**
 * Connections that wait to be taken in: as many as Linux lets wait. Whoever finds no place among them tries again after 1,
 * 3, 7 and 15 seconds.
 */
const mostArriving = 4096

/** Calls on one connection that have no answer yet. Browsers and proxies wait for each before they send the next one. */
const mostUnanswered = 5

const isReading = ({ method }: IncomingMessage) => method === 'GET' || method === 'HEAD'

/** On this machine alone. It is taken before anything else is touched: another server may be using the data. */
export async function takePort(
  port: number,
  { isBehindProxy = false, limits = ofTheApp as Partial<Server> } = {},
): Promise<Port> {
  let begin: (answer: RequestListener) => void
  const begun = new Promise<RequestListener>((done) => {
    begin = done
  })
  const unanswered = new WeakMap<Duplex, number>()
  /** The last of these calls. */
  const latest = new WeakMap<Duplex, ServerResponse>()
  const count = (socket: Duplex, more: number) => {
    const calls = (unanswered.get(socket) ?? 0) + more
    unanswered.set(socket, calls)
    return calls
  }
  const server = createHttpServer(patience, async (request, response) => {
    const { socket } = request
    limitPieces(request, response)
    response.once('close', () => {
      count(socket, -1)
      if (latest.get(socket) === response) latest.delete(socket)
    })
    // Thousands that come at once would all be read before anything else goes on.
    if (count(socket, 1) > mostUnanswered) return void socket.destroy()
    const before = latest.get(socket)
    latest.set(socket, response)
    // While it waits behind another answer nobody would hear that the connection ends.
    if (before) await once(before, 'close')
    if (before && socket.destroyed) return
    const answer = await begun
    const begin = () => {
      // Nobody would hear any more that whoever asked has left already. What they wanted changed is.
      if (!response.closed || !isReading(request)) answer(request, response)
    }
    if (!beginInTurn(request, callerOf(request, isBehindProxy), begin)) response.writeHead(503).end()
  })
  Object.assign(server, limits).setTimeout(longestPause)
  const hear = limitStrangers(server, isBehindProxy)
  const open = new Set<Duplex>()
  server.on('connection', (socket) => {
    noteArrival()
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
          hear(request)
          // A phone that goes away before its turn.
          connection.on('error', () => connection.destroy())
          const begin = () => upgrade(request, connection, head)
          if (!beginInTurn(request, callerOf(request, isBehindProxy), begin)) connection.destroy()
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
