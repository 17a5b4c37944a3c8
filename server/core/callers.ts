import { createHash } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { withNeighbours } from './addressOf'
import { Latest } from './Latest'
import { inRound } from './rounds'

/** Sign-ins that have counted lately, as hashes. */
const known = new Latest<true>()

const hashOf = (authorization = '') => createHash('sha256').update(authorization).digest('base64')

/** Their next calls are told from those of strangers before anybody asks the database. */
export const remember = (authorization: string) => void known.set(hashOf(authorization), true)

export const isOfPerson = ({ headers: { authorization } }: IncomingMessage): boolean =>
  authorization !== undefined && known.get(hashOf(authorization)) !== undefined

/** Of one sender. As many phones may share an address, and all come back after a restart. */
const mostWaiting = 1000
const waiting = new Map<string, number>()

/**
 * Calls begin one by one: the event loop takes in one new connection in each of its rounds, and all calls that come over
 * open ones would keep new ones out for a minute. False when too many of the same sender wait already.
 */
export function beginInTurn(request: IncomingMessage, address: string, begin: () => void): boolean {
  const network = withNeighbours(address)
  const isStranger = !isOfPerson(request)
  const person = isStranger ? network : hashOf(request.headers.authorization)
  const before = waiting.get(person) ?? 0
  if (before >= mostWaiting) return false
  waiting.set(person, before + 1)
  const goOn = () => {
    const left = (waiting.get(person) ?? 0) - 1
    if (left > 0) waiting.set(person, left)
    else waiting.delete(person)
    begin()
  }
  inRound({ person, network, isStranger, goOn })
  return true
}
