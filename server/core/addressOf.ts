import type { IncomingMessage } from 'node:http'
import { isIPv6, type Socket } from 'node:net'
import { getConnInfo } from '@hono/node-server/conninfo'
import type { Context } from 'hono'

/** Characters; a proxy names addresses, but nobody checks it. */
const longestName = 50

export interface Network {
  /** Under which the server is reached besides localhost. */
  names: readonly string[]
  /** Which tells in "X-Forwarded-For" who calls, and in "X-Forwarded-Proto" whether over https. */
  isBehindProxy: boolean
}

/**
 * Where in the network a call comes from; several phones may share it. Of IPv6 every home has a whole network, and with it
 * more addresses than anybody could count. Nothing where everybody calls from this machine.
 * Of the list that comes through a proxy only the last address is its own, the others are the caller's words.
 */
export function addressOf(context: Context, { names, isBehindProxy }: Network): string | null {
  const forwarded = isBehindProxy && lastOf(context.req.header('X-Forwarded-For'))
  if (forwarded) return networkOf(forwarded)
  if (names.length === 0) return null
  const { address } = getConnInfo(context).remote
  return address ? networkOf(address) : null
}

/** The same before anything else is known of a call, also where everybody calls from this machine. */
export function callerOf({ headers, socket }: IncomingMessage, isBehindProxy: boolean): string {
  const forwarded = isBehindProxy && lastOf(headers['x-forwarded-for']?.toString())
  return networkOf(forwarded || (socket.remoteAddress ?? ''))
}

const lastOf = (list: string | undefined) => list?.split(',').at(-1)?.trim()

/** Some proxies name the port too. */
function networkOf(named: string): string {
  const address = /^\[(.+)\]/.exec(named)?.[1] ?? named.replace(/^([\d.]+):\d+$/, '$1')
  if (!isIPv6(address)) return address.slice(0, longestName)
  // The same notation for all: "2001:DB8::1" has as few zeros as "2001:db8:0:0::1".
  const full = new URL(`http://[${address.replace(/%.*/, '')}]`).hostname.slice(1, -1)
  const ofIPv4 = /^::ffff:([\da-f]+):([\da-f]+)$/.exec(full)
  if (ofIPv4) {
    const [high = 0, low = 0] = ofIPv4.slice(1).map((group) => Number.parseInt(group, 16))
    return [high >> 8, high & 255, low >> 8, low & 255].join('.')
  }
  const [start = '', end] = full.split('::').map((groups) => groups.split(':').filter(Boolean))
  const zeros = end ? Array(8 - start.length - end.length).fill('0') : []
  return `${[...start, ...zeros, ...(end ?? [])].slice(0, 4).join(':')}::/64`
}

/** With an IPv6 network those that one customer may have beside it, and some neighbours. */
export const withNeighbours = (address: string): string => address.replace(/:[\da-f]+::\/64$/, '::/48')

/** On which the call has come. */
export const connectionOf = ({ env }: Context): Socket => env.incoming.socket

/** The address that was called, as the caller knows it. */
export function calledAddress({ req }: Context, { isBehindProxy }: Network): URL {
  const address = new URL(req.url)
  if (isBehindProxy && req.header('X-Forwarded-Proto') === 'https') address.protocol = 'https'
  return address
}
