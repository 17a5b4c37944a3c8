import type { IncomingMessage, Server } from 'node:http'
import type { Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { callerOf, withNeighbours } from './addressOf'
import { callingPerson } from './callers'

/** Connections at once. A file on its way to somebody takes a second one of those few that a process may have open. */
const most = 1000
/** So many of them may stay that have been still for a while (ms). */
const mostStill = 500
const aWhile = 5000
/** ms; when many come they are looked at earlier. */
const betweenLooks = 1000
const many = 200

/** Of whoever calls through a proxy that has yet to say so: it opens thousands for a flood, and among them those of others. */
const unknown = ''

/** Connections on which somebody signed in has a stream, or a call that is being carried out: others limit these. */
export const ofPeople = new WeakSet<Duplex>()

interface Open {
  /** None while a proxy or somebody signed in keeps the connection for the next call, which is some seconds. */
  address: string | null
  bytes: number
  /** When something was last seen to move. */
  moved: number
}

interface Stranger {
  socket: Socket
  address: string
  moved: number
  /** Among those of its address; the one that has moved last is the first. */
  place: number
}

/**
 * All other connections make room for each other, whether they say nothing, half of a call or nothing more, or leave an
 * answer lying. An address that has more than others loses those first, until it has as many, and of its own what has been
 * still for longest: whoever has a few keeps them, from however many addresses ever new ones come. The returned function is
 * told of a call that makes a WebSocket of one.
 */
export function limitStrangers(server: Server, isBehindProxy: boolean): (request: IncomingMessage) => void {
  const open = new Map<Socket, Open>()
  let arrived = 0

  function look() {
    arrived = 0
    const now = performance.now()
    const strangers: Stranger[] = []
    for (const [socket, one] of open) {
      const bytes = socket.bytesRead + socket.bytesWritten
      const isOfPeople = ofPeople.has(socket)
      if (isOfPeople || bytes !== one.bytes) Object.assign(one, { bytes, moved: now })
      const { address, moved } = one
      if (!isOfPeople && address !== null) strangers.push({ socket, address, moved, place: 0 })
    }
    strangers.sort((one, other) => one.moved - other.moved)
    const counts = new Map<string, number>()
    for (const one of strangers.toReversed()) {
      one.place = (counts.get(one.address) ?? 0) + 1
      counts.set(one.address, one.place)
    }
    strangers.sort((one, other) => other.place - one.place)
    const still = strangers.filter(({ moved }) => now - moved > aWhile)
    endFirst(still, mostStill)
    endFirst(
      strangers.filter(({ address }) => address !== unknown),
      most,
    )
  }

  const hear = (request: IncomingMessage) => {
    const one = open.get(request.socket)
    if (one) one.address = withNeighbours(callerOf(request, isBehindProxy))
    return one
  }
  server.on('request', (request, response) => {
    const one = hear(request)
    response.once('close', () => {
      if (one && (isBehindProxy || callingPerson(request) !== undefined)) one.address = null
    })
  })
  server.on('connection', (socket) => {
    const address = isBehindProxy ? unknown : (socket.remoteAddress ?? '')
    open.set(socket, { address, bytes: 0, moved: performance.now() })
    socket.once('close', () => open.delete(socket))
    arrived += 1
    if (arrived > many) look()
  })
  const timer = setInterval(look, betweenLooks).unref()
  server.once('close', () => clearInterval(timer))
  return hear
}

function endFirst(connections: Stranger[], mayStay: number): void {
  const open = connections.filter(({ socket }) => !socket.destroyed)
  for (const { socket } of open.slice(0, Math.max(0, open.length - mayStay))) socket.destroy()
}
