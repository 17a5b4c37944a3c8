import { answerDelay, isAnswerLost, offline } from '../host/network'
import { HttpError, type HttpRequest, type HttpResponse, type Transport, urlOf } from './HttpClient'

/** What a proxy answers that finds no server behind it. */
const noServerBehind = [502, 503, 504]

/** XMLHttpRequest and not fetch, because only it tells how far an upload has come. */
export const xhrTransport: Transport = (request, timeouts) =>
  new Promise((resolve, reject) => {
    const xhr = new XMLHttpRequest()
    const fail = (kind: HttpError['kind'], message: string) => reject(new HttpError(kind, message, request))
    if (offline.value) return fail('connect', 'no connection')

    let timer: ReturnType<typeof setTimeout>
    const expectProgressWithin = (ms?: number) => {
      clearTimeout(timer)
      if (ms === undefined) return
      timer = setTimeout(() => {
        xhr.abort()
        fail('timeout', `no answer within ${ms} ms`)
      }, ms)
    }

    xhr.open(request.method, urlOf(request))
    // As text it would lose its byte order mark.
    if (request.extras.isFile) xhr.responseType = 'blob'
    for (const [name, value] of Object.entries(request.headers)) xhr.setRequestHeader(name, value)
    xhr.upload.onprogress = () => expectProgressWithin(timeouts.send)
    xhr.upload.onload = () => expectProgressWithin(timeouts.receive)
    xhr.onprogress = ({ loaded }) => {
      expectProgressWithin(timeouts.receive)
      if (loaded > 0) request.extras.trace?.recordFirstResponseByte()
    }
    xhr.onerror = () => fail('connect', 'no connection to the server')
    xhr.onload = () => {
      if (isAnswerLost(request.method)) return fail('connect', 'the answer got lost')
      if (noServerBehind.includes(xhr.status)) return fail('connect', `no server: status ${xhr.status}`)
      const response: HttpResponse = {
        request,
        status: xhr.status,
        statusText: xhr.statusText,
        headers: headersOf(xhr),
        data: xhr.response,
      }
      const answer = () =>
        xhr.status >= 200 && xhr.status < 300
          ? resolve(response)
          : reject(new HttpError('status', `status ${xhr.status}`, request, response))
      const delay = answerDelay()
      if (delay > 0) setTimeout(answer, delay)
      else answer()
    }
    xhr.onloadend = () => clearTimeout(timer)

    const body = bodyOf(request)
    expectProgressWithin(body === null ? timeouts.receive : timeouts.connect)
    xhr.send(body)
  })

/** A browser sends no body with GET, whatever it is given. */
function bodyOf({ method, body }: HttpRequest) {
  if (method === 'GET' || body === undefined) return null
  if (body instanceof FormData || body instanceof Blob) return body
  return typeof body === 'string' ? body : JSON.stringify(body)
}

function headersOf(xhr: XMLHttpRequest): Record<string, string> {
  const lines = xhr
    .getAllResponseHeaders()
    .trim()
    .split(/[\r\n]+/)
  return Object.fromEntries(
    lines.map((line) => {
      const [name = '', ...value] = line.split(': ')
      return [name.toLowerCase(), value.join(': ')]
    }),
  )
}
