import { createHash } from 'node:crypto'
import type { IncomingMessage } from 'node:http'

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

/** One call of each sender after the other, however many somebody sends. */
class Line {
  private readonly senders = new Map<string, (() => void)[]>()
  length = 0

  add(sender: string, begin: () => void): void {
    this.length += 1
    const own = this.senders.get(sender)
    if (own) own.push(begin)
    else this.senders.set(sender, [begin])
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

/** Calls of strangers that may wait. */
const mostWaiting = 300

/**
 * The event loop takes in one new connection in each of its rounds, however many wait. So only one call begins in each:
 * all that come over open connections would keep new ones out for a minute. Every other turn is for people who are signed in.
 */
export class CallLine {
  private readonly people = new Line()
  private readonly strangers = new Line()
  private wasForPeople = false
  private isRoundTaken = false

  /** False when too many strangers wait already. */
  add(request: IncomingMessage, address: string, begin: () => void): boolean {
    if (isOfPerson(request)) this.people.add(request.headers.authorization ?? '', begin)
    else if (this.strangers.length < mostWaiting) this.strangers.add(address, begin)
    else return false
    this.next()
    return true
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
