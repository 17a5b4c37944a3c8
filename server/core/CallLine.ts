import { createHash } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { withNeighbours } from './addressOf'

/** Sign-ins that have counted lately, as hashes. */
const known = new Set<string>()
const mostKnown = 10_000

const hashOf = (authorization: string) => createHash('sha256').update(authorization).digest('base64')

/** Their next calls come before those of strangers. */
export function remember(authorization: string): void {
  const hash = hashOf(authorization)
  known.delete(hash)
  known.add(hash)
  const [oldest = ''] = known
  if (known.size > mostKnown) known.delete(oldest)
}

/** As far as can be told without asking the database. */
export const isOfPerson = ({ headers: { authorization } }: IncomingMessage): boolean =>
  authorization !== undefined && known.has(hashOf(authorization))

/** Calls of one sender that may wait. As many phones may share an address, and all come back after a restart. */
const mostWaiting = 1000

/** One call of each sender after the other, however many somebody sends. */
export class Line {
  private readonly senders = new Map<string, (() => void)[]>()
  length = 0

  /** False when too many of this sender wait already. */
  add(sender: string, begin: () => void): boolean {
    const own = this.senders.get(sender) ?? []
    if (own.length >= mostWaiting) return false
    own.push(begin)
    this.senders.set(sender, own)
    this.length += 1
    return true
  }

  take(): (() => void) | undefined {
    const [first] = this.senders
    if (!first) return undefined
    this.length -= 1
    const [sender, own] = first
    const begin = own.shift()
    this.senders.delete(sender)
    if (own.length > 0) this.senders.set(sender, own)
    return begin
  }
}

/**
 * The event loop takes in one new connection in each of its rounds, however many wait. So only one call begins in each:
 * all that come over open connections would keep new ones out for a minute. Every other turn is for people who are signed in.
 */
export class CallLine {
  private readonly people = new Line()
  private readonly strangers = new Line()
  private wasForPeople = false
  private isRoundTaken = false

  /** False when too many of the same sender wait already. */
  add(request: IncomingMessage, address: string, begin: () => void): boolean {
    const hasPlace = isOfPerson(request)
      ? this.people.add(request.headers.authorization ?? '', begin)
      : this.strangers.add(withNeighbours(address), begin)
    this.next()
    return hasPlace
  }

  private next(): void {
    if (this.isRoundTaken) return
    const isForPeople = this.people.length > 0 && (!this.wasForPeople || this.strangers.length === 0)
    const begin = (isForPeople ? this.people : this.strangers).take()
    if (!begin) return
    this.wasForPeople = isForPeople
    this.isRoundTaken = true
    setImmediate(() => {
      this.isRoundTaken = false
      this.next()
    })
    begin()
  }
}
