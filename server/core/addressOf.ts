import { getConnInfo } from '@hono/node-server/conninfo'
import type { Context } from 'hono'

export interface Network {
  /** Under which the server is reached besides localhost. */
  names: readonly string[]
  /** Which tells in "X-Forwarded-For" who calls, and in "X-Forwarded-Proto" whether over https. */
  isBehindProxy: boolean
}

/**
 * Where in the network a call comes from; several phones may share it. Nothing where everybody calls from this machine.
 * Of the list that comes through a proxy only the last address is its own, the others are the caller's words.
 */
export function addressOf(context: Context, { names, isBehindProxy }: Network): string | null {
  const forwarded = isBehindProxy && context.req.header('X-Forwarded-For')?.split(',').at(-1)?.trim()
  if (forwarded) return forwarded
  return names.length > 0 ? (getConnInfo(context).remote.address ?? null) : null
}

/** The address that was called, as the caller knows it. */
export function calledAddress({ req }: Context, { isBehindProxy }: Network): URL {
  const address = new URL(req.url)
  if (isBehindProxy && req.header('X-Forwarded-Proto') === 'https') address.protocol = 'https'
  return address
}
