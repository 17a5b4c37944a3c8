import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { isOfForeignPage, isOwnName } from './ownNames'

const largestMessage = 64 * 1024
/** ms. Proxies end what has been silent for a minute. */
const pauseBetweenPings = 30_000

/** The WebSockets on the server's port. */
export class Sockets {
  private readonly server = new WebSocketServer({
    noServer: true,
    maxPayload: largestMessage,
    maxFragments: 100,
    // Thousands may come in one piece, with nothing in them: each waits for the next round of the event loop.
    allowSynchronousEvents: false,
  })
  private readonly takers = new Map<string, (socket: WebSocket, request: IncomingMessage) => void>()

  private readonly pinging = setInterval(() => {
    for (const socket of this.server.clients) socket.ping()
  }, pauseBetweenPings).unref()

  constructor(private readonly names: readonly string[] = []) {}

  on(path: string, take: (socket: WebSocket, request: IncomingMessage) => void): void {
    this.takers.set(path, take)
  }

  readonly upgrade = (request: IncomingMessage, connection: Duplex, head: Buffer): void => {
    const take = this.takers.get(request.url?.split('?')[0] ?? '')
    if (!take || !this.isForUs(request)) return void connection.destroy()
    this.server.handleUpgrade(request, connection, head, (socket) => {
      // A phone that goes away in the middle of a message ends only its own connection.
      socket.on('error', () => socket.terminate())
      take(socket, request)
    })
  }

  private isForUs({ headers }: IncomingMessage): boolean {
    const header = (name: string) => headers[name]?.toString()
    const hostname = header('host')?.replace(/:\d+$/, '') ?? ''
    return isOwnName(hostname, this.names) && !isOfForeignPage(header, this.names)
  }

  endAll(): void {
    clearInterval(this.pinging)
    for (const socket of this.server.clients) socket.terminate()
  }
}
