import { createServer as createHttpServer, type RequestListener, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import type { Services } from './core/Api'
import { openMessageQueue } from './core/messageQueue'
import type { Sockets } from './core/Sockets'

interface RunningServer {
  port: number
  stop(): Promise<void>
}

/** On this machine alone. */
export async function openPort(
  port: number,
  answer: RequestListener,
  upgrade?: Sockets['upgrade'],
): Promise<RunningServer> {
  const server: Server = createHttpServer(answer)
  if (upgrade) server.on('upgrade', upgrade)
  await new Promise<void>((ready, failed) => {
    server.once('error', failed)
    server.listen(port, '127.0.0.1', ready)
  })
  return {
    port: (server.address() as AddressInfo).port,
    async stop() {
      const closed = new Promise((done) => server.close(done))
      server.closeAllConnections()
      await closed
    },
  }
}

/** The bookkeeping server. It takes its database with it when it stops. */
export async function listen(
  services: Services,
  app: Hono,
  port: number,
  before?: RequestListener,
): Promise<RunningServer> {
  const { db, live, connections, sockets } = services
  const closeQueue = await openMessageQueue(services)
  const server = await openPort(port, before ?? getRequestListener(app.fetch), sockets.upgrade)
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
