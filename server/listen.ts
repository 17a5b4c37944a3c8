import { createServer as createHttpServer, type RequestListener } from 'node:http'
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

interface Port {
  /** Whatever has come until then is answered too. */
  answer(answer: RequestListener, upgrade?: Sockets['upgrade']): RunningServer
}

/** On this machine alone. It is taken before anything else is touched: another server may be using the data. */
export async function takePort(port: number): Promise<Port> {
  let begin: (answer: RequestListener) => void
  const begun = new Promise<RequestListener>((done) => {
    begin = done
  })
  const server = createHttpServer(async (...call) => (await begun)(...call))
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
