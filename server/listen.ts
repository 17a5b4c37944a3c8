import { createServer as createHttpServer, type RequestListener, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import type { Services } from './core/Api'

export interface RunningServer {
  port: number
  stop(): Promise<void>
}

/** On this machine alone. */
export async function openPort(port: number, answer: RequestListener): Promise<RunningServer> {
  const server: Server = createHttpServer(answer)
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
  const server = await openPort(port, before ?? getRequestListener(app.fetch))
  return {
    port: server.port,
    async stop() {
      services.live.endAll()
      await server.stop()
      await services.db.destroy()
    },
  }
}
