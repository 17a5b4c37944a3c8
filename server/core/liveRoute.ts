import type { Context } from 'hono'
import { TMMessageBodyType } from '../../shared/records/message'
import type { Api } from './Api'
import type { LiveMessages } from './LiveMessages'
import { Refusal } from './Refusal'

const heartbeat = 15_000

/**
 * Lines of JSON for `fetch`: the token travels in a header, which a browser's own event stream can't send. An
 * empty line now and then shows that the connection lives.
 */
export function liveRoute(api: Api) {
  return async (context: Context): Promise<Response> => {
    const { live, keys } = api.services
    const token = context.req.header('Authorization')?.slice('Bearer '.length) ?? ''
    const after = Number(context.req.query('after') || Number.NaN)
    const lines = await api.callerOf(context).then(
      ({ id }) => linesFor(live, id, keys.hash(token), Number.isNaN(after) ? null : after),
      (error) => {
        if (!(error instanceof Refusal)) throw error
        return endedSession
      },
    )
    const headers = { 'Content-Type': 'application/x-ndjson', 'Cache-Control': 'no-store, no-transform' }
    return new Response(lines, { headers })
  }
}

/** The window asks the server because of this message, and is signed out there. */
const endedSession = `${JSON.stringify({ id: 0, text: JSON.stringify({ type: TMMessageBodyType.state.number }) })}\n`

function linesFor(
  live: LiveMessages,
  userId: number,
  tokenHash: string,
  after: number | null,
): ReadableStream {
  const utf8 = new TextEncoder()
  let close = () => {}
  return new ReadableStream({
    async start(controller) {
      const write = (line: string) => controller.enqueue(utf8.encode(`${line}\n`))
      const beat = setInterval(() => write(''), heartbeat)
      const end = () => {
        close()
        controller.close()
      }
      const leave = await live.open({ userId, tokenHash, write, end }, after)
      close = () => {
        clearInterval(beat)
        leave()
      }
    },
    cancel: () => close(),
  })
}
