import type { MiddlewareHandler } from 'hono'

const isLocal = (name: string) => name === '127.0.0.1' || /^([a-z0-9-]+\.)?localhost$/.test(name)

interface Names {
  /** Under which this server is reached besides localhost, as through a proxy. */
  names: readonly string[]
  /** Where the app stands; the port that was called unless told. */
  appPort?: number
}

/**
 * Answers only calls to its own names: a foreign page whose name was made to point to this machine gets nothing. What
 * is answered shows in no frame but the app's.
 */
export function ownNames({ names, appPort }: Names): MiddlewareHandler {
  return async (context, next) => {
    const { hostname, port } = new URL(context.req.url)
    if (!isLocal(hostname) && !names.includes(hostname))
      return context.text('Not the name of this server.', 421)
    await next()
    const at = `:${appPort ?? (port || 80)}`
    const app = ['localhost', '*.localhost', '127.0.0.1'].map((name) => `http://${name}${at}`)
    const ancestors = [...app, ...names.flatMap((name) => [`http://${name}:*`, `https://${name}:*`])]
    context.header('Content-Security-Policy', `frame-ancestors ${ancestors.join(' ')}`, { append: true })
    context.header('X-Content-Type-Options', 'nosniff')
  }
}
