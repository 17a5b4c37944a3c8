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
export async function listen(services: Services, app: Hono, port: number, before?: RequestListener) {
  const answer = getRequestListener(app.fetch)
  const server: Server = createHttpServer(before ?? answer)
  await new Promise<void>((ready, failed) => {
    server.once('error', failed)
    server.listen(port, '127.0.0.1', ready)
  })
  const running: RunningServer = {
    port: (server.address() as AddressInfo).port,
    async stop() {
      services.live.endAll()
      const closed = new Promise((done) => server.close(done))
      server.closeAllConnections()
      await closed
      await services.db.destroy()
    },
  }
  return running
}
