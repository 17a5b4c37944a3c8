import type { MiddlewareHandler } from 'hono'

/** Names have no longer parts; each picture in an answer is told with the name that was called. */
const isLocal = (name: string) => name === '127.0.0.1' || /^([a-z0-9-]{1,63}\.)?localhost$/.test(name)

interface Names {
  /** Under which this server is reached besides localhost, as through a proxy. */
  names: readonly string[]
  /** Where the app stands; the port that was called unless told. */
  appPort?: number
}

/** A foreign page may have made its own name point to this machine. */
export const isOwnName = (hostname: string, names: readonly string[]) =>
  isLocal(hostname) || names.includes(hostname)

/**
 * Answers only calls to its own names: a foreign page whose name was made to point to this machine gets nothing. What
 * is answered shows in no frame but the app's.
 */
export function ownNames({ names, appPort }: Names): MiddlewareHandler {
  return async (context, next) => {
    const { hostname, port } = new URL(context.req.url)
    if (!isOwnName(hostname, names)) return context.text('Not the name of this server.', 421)
    await next()
    const at = `:${appPort ?? (port || 80)}`
    const app = ['localhost', '*.localhost', '127.0.0.1'].map((name) => `http://${name}${at}`)
    const ancestors = [...app, ...names.flatMap((name) => [`http://${name}:*`, `https://${name}:*`])]
    context.header('Content-Security-Policy', `frame-ancestors ${ancestors.join(' ')}`, { append: true })
    context.header('X-Content-Type-Options', 'nosniff')
  }
}

/**
 * Whether a browser says that somebody else's page calls. Older ones name only its origin, and behind a proxy that
 * differs from the address that was called by more than its host.
 */
export function isOfForeignPage(
  header: (name: string) => string | undefined,
  names: readonly string[],
): boolean {
  const site = header('sec-fetch-site')
  if (site) return site !== 'same-origin' && site !== 'none'
  const origin = header('origin')
  if (!origin) return false
  const host = origin.replace(/^https?:\/\//, '')
  return host !== header('host') && !names.includes(host.replace(/:\d+$/, ''))
}

/** A page of somebody else may lead here, and changes nothing. */
export function refuseForeignPages(names: readonly string[]): MiddlewareHandler {
  return async (context, next) => {
    const isReading = ['GET', 'HEAD', 'OPTIONS'].includes(context.req.method)
    if (!isReading && isOfForeignPage((name) => context.req.header(name), names))
      return context.text('Not for pages of others.', 403)
    await next()
  }
}
