import { createHash } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { withNeighbours } from './addressOf'
import { Latest } from './Latest'
import { inRound } from './rounds'
import type { Person } from './TurnOrder'

/** Whose sign-ins have counted lately, by their hashes. */
const known = new Latest<Person>()

const hashOf = (authorization: string) => createHash('sha256').update(authorization).digest('base64')

/** Their next calls are told from those of strangers before anybody asks the database. */
export const remember = (authorization: string, person: Person) =>
  void known.set(hashOf(authorization), person)

/** Their sign-ins have ended: what somebody's old phone goes on asking for is no longer theirs. */
export const forget = (person: Person) => known.forget(person)

export const callingPerson = ({ headers: { authorization } }: IncomingMessage): Person | undefined =>
  authorization === undefined ? undefined : known.get(hashOf(authorization))

/** Of one sender. As many phones may share an address, and all come back after a restart. */
const mostWaiting = 1000
/**
 * Strangers' networks of which something waits: after a restart these are all phones. Whoever comes next is looked for among
 * all, and with ever more of them nothing else would go on, for minutes after the last call.
 */
const mostNetworks = 5000
const waiting = new Map<Person, number>()

/**
 * Calls begin one by one: the event loop takes in one new connection in each of its rounds, and all calls that come over
 * open ones would keep new ones out for a minute. False when too many wait already, of the same sender or of strangers.
 */
export function beginInTurn(request: IncomingMessage, address: string, begin: () => void): boolean {
  const network = withNeighbours(address)
  const known = callingPerson(request)
  const person = known ?? network
  const before = waiting.get(person) ?? 0
  const isOneTooMany = !known && before === 0 && waiting.size >= mostNetworks
  if (before >= mostWaiting || isOneTooMany) return false
  waiting.set(person, before + 1)
  const goOn = () => {
    const left = (waiting.get(person) ?? 0) - 1
    if (left > 0) waiting.set(person, left)
    else waiting.delete(person)
    begin()
  }
  inRound({ person, network, isStranger: known === undefined, goOn })
  return true
}
