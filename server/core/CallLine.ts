import { createHash } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { withNeighbours } from './addressOf'
import { afterArrivals, noteArrival } from './arrivals'

/** ms after which half of what somebody has had counts no more */
const halfForgotten = 10_000

/** What somebody has lately taken of the server. */
export class Taken {
  private sum = 0
  private at = 0

  /** µs */
  get time(): number {
    return this.sum * 0.5 ** ((performance.now() - this.at) / halfForgotten)
  }

  add(time: number): void {
    this.sum = this.time + time
    this.at = performance.now()
  }
}

/** Sign-ins that have counted lately, as hashes. */
const known = new Map<string, Taken>()
const mostKnown = 10_000

const hashOf = (authorization = '') => createHash('sha256').update(authorization).digest('base64')

/** Their next calls come before those of strangers. The returned function is told how long (µs) a call has taken. */
export function remember(authorization: string): (time: number) => void {
  const hash = hashOf(authorization)
  const taken = known.get(hash) ?? new Taken()
  known.delete(hash)
  known.set(hash, taken)
  const [oldest = ''] = known.keys()
  if (known.size > mostKnown) known.delete(oldest)
  return (time) => taken.add(time)
}

const takenBy = ({ headers: { authorization } }: IncomingMessage): Taken | undefined =>
  authorization === undefined ? undefined : known.get(hashOf(authorization))

/** As far as can be told without asking the database. */
export const isOfPerson = (request: IncomingMessage): boolean => takenBy(request) !== undefined

/** Calls of one sender that may wait. As many phones may share an address, and all come back after a restart. */
const mostWaiting = 1000
/** µs. Among those who have had less it doesn't matter who has had more. */
const little = 10_000

interface Sender {
  name: string
  taken: Pick<Taken, 'time'>
  waiting: (() => void)[]
}

/**
 * One call of each sender after the other, however many somebody sends. Those that have taken much time come last, but
 * every other turn goes to whoever has waited longest.
 */
export class Line {
  private readonly senders = new Map<string, Sender>()
  private isForFirst = false
  length = 0

  constructor(private readonly most = mostWaiting) {}

  /** What the one has taken who comes next. */
  get time(): number {
    return this.least()?.taken.time ?? 0
  }

  /** False when too many of this sender wait already. */
  add(name: string, begin: () => void, taken: Sender['taken'] = new Taken()): boolean {
    const sender = this.senders.get(name) ?? { name, taken, waiting: [] }
    if (sender.waiting.length >= this.most) return false
    sender.waiting.push(begin)
    this.senders.set(name, sender)
    this.length += 1
    return true
  }

  take(): (() => void) | undefined {
    const next = this.next()
    if (!next) return undefined
    this.length -= 1
    const begin = next.waiting.shift()
    this.senders.delete(next.name)
    if (next.waiting.length > 0) this.senders.set(next.name, next)
    return begin
  }

  private next(): Sender | undefined {
    this.isForFirst = !this.isForFirst
    const [first] = this.senders.values()
    return this.isForFirst ? first : this.least()
  }

  private least(): Sender | undefined {
    let [least, time] = [undefined as Sender | undefined, Number.POSITIVE_INFINITY]
    for (const sender of this.senders.values()) {
      const taken = sender.taken.time
      if (taken < little) return sender
      if (taken < time) [least, time] = [sender, taken]
    }
    return least
  }
}

/**
 * The event loop takes in one new connection in each of its rounds, however many wait. So calls begin one by one, and those
 * who have connected meanwhile are let in before the next: all that come over open connections would keep new ones out for
 * a minute. Every other turn is for people who are signed in.
 */
export class CallLine {
  /** By networks, each with the people there: somebody may have hundreds of accounts. */
  private readonly people = new Line(Number.POSITIVE_INFINITY)
  private readonly networks = new Map<string, Line>()
  private readonly strangers = new Line()
  private wasForPeople = false
  private isRoundTaken = false

  /** False when too many of the same sender wait already. */
  add(request: IncomingMessage, address: string, begin: () => void): boolean {
    const network = withNeighbours(address)
    const taken = takenBy(request)
    const hasPlace = taken
      ? this.addPerson(network, request.headers.authorization ?? '', begin, taken)
      : this.strangers.add(network, begin)
    this.next()
    return hasPlace
  }

  private addPerson(network: string, name: string, begin: () => void, taken: Taken): boolean {
    const people = this.networks.get(network) ?? new Line()
    if (!people.add(name, begin, taken)) return false
    this.networks.set(network, people)
    const beginOne = () => {
      const begin = people.take()
      if (people.length === 0) this.networks.delete(network)
      begin?.()
    }
    return this.people.add(network, beginOne, people)
  }

  private next(): void {
    if (this.isRoundTaken) return
    const isForPeople = this.people.length > 0 && (!this.wasForPeople || this.strangers.length === 0)
    const begin = (isForPeople ? this.people : this.strangers).take()
    if (!begin) return
    this.wasForPeople = isForPeople
    this.isRoundTaken = true
    noteArrival()
    afterArrivals(() => {
      this.isRoundTaken = false
      this.next()
    })
    begin()
  }
}
