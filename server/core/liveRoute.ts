import type { Context } from 'hono'
import type { Api, Services } from './Api'
import { lastWord } from './LiveMessages'
import { Refusal } from './Refusal'

const heartbeat = 5000

/**
 * Lines of JSON for `fetch`: the token travels in a header, which a browser's own event stream can't send. An
 * empty line now and then shows that the connection lives.
 */
export function liveRoute(api: Api) {
  return async (context: Context): Promise<Response> => {
    const { keys } = api.services
    const token = context.req.header('Authorization')?.slice('Bearer '.length) ?? ''
    const after = Number(context.req.query('after') || Number.NaN)
    const lines = await api.callerOf(context).then(
      ({ id }) => linesFor(api.services, id, keys.hash(token), Number.isNaN(after) ? null : after),
      (error) => {
        if (!(error instanceof Refusal)) throw error
        return `${lastWord}\n`
      },
    )
    const headers = { 'Content-Type': 'application/x-ndjson', 'Cache-Control': 'no-store, no-transform' }
    return new Response(lines, { headers })
  }
}

function linesFor(
  { live, log }: Services,
  userId: number,
  tokenHash: string,
  after: number | null,
): ReadableStream {
  const utf8 = new TextEncoder()
  let isOver = false
  let stopTelling = () => {}
  /** Possible at any moment: a phone may leave before the stream has begun. */
  const close = () => {
    isOver = true
    stopTelling()
  }
  return new ReadableStream({
    async start(controller) {
      const write = (line: string) => {
        if (!isOver) controller.enqueue(utf8.encode(`${line}\n`))
      }
      const end = () => {
        if (isOver) return
        close()
        controller.close()
      }
      const fail = (error: unknown) => {
        log(`the live stream of user ${userId} ends: ${error}`)
        end()
      }
      const leave = await live.open({ userId, tokenHash, write, end, fail }, after)
      const beat = setInterval(() => write(''), heartbeat)
      stopTelling = () => {
        clearInterval(beat)
        leave()
      }
      if (isOver) stopTelling()
    },
    cancel: close,
  })
}
