import { setBuildSettings } from '../core/manifest'
import type { HttpRequest } from './HttpClient'
import { netClientManager } from './NetClientManager'

type Answer = unknown | ((request: HttpRequest) => unknown)

/**
 * Plays the server for a view model: answers by "METHOD /path" with the data of a success, or with a whole
 * {code, data, msg}, which may be one that was kept. Gives the calls that were made.
 */
export function answerCalls(answers: Record<string, Answer>): HttpRequest[] {
  const calls: HttpRequest[] = []
  setBuildSettings({ origin: 'http://pocket.test', debug: true })
  netClientManager().initNetClient({
    baseUrl: 'http://pocket.test',
    interceptors: [],
    timeouts: { connect: 0, send: 0, receive: 0 },
    async transport(request) {
      calls.push(request)
      const answer = answers[`${request.method} ${request.path}`]
      const data = await (typeof answer === 'function' ? answer(request) : answer)
      const isWhole = typeof data === 'object' && data !== null && 'code' in data
      const body = isWhole ? data : { code: data === undefined ? 404 : 200, data: data ?? null, msg: '' }
      const isKept = isWhole && 'isKept' in data
      return { request, status: 200, statusText: '', headers: {}, data: body, isKept }
    },
  })
  return calls
}
