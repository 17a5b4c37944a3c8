import { getLogger } from '../core/log'
import { lookupServiceOrNull } from '../core/serviceRegistry'
import { type HttpError, type HttpRequest, type HttpResponse, type Interceptor, urlOf } from './HttpClient'
import { NetHostAdapter } from './NetHostAdapter'
import { microsNow, RequestTrace, type TraceMetrics } from './RequestTrace'
import { randomHex } from './randomHex'

/** Zeros alone would be no id. */
const traceIdOf = (length: number) => randomHex(length).replace(/^0+$/, (zeros) => `${zeros.slice(1)}1`)

/** The header by which servers behind each other recognise one call. */
export class TraceInterceptor implements Interceptor {
  onRequest({ headers }: HttpRequest): void {
    headers.traceparent ||= `00-${traceIdOf(16)}-${traceIdOf(8)}-01`
  }
}

/** Measures each call, and tells the app how it went. */
export class ErrorPhaseInterceptor implements Interceptor {
  onRequest(request: HttpRequest): void {
    request.extras.trace = new RequestTrace(
      request.headers['X-Request-ID'] ?? '',
      request.method,
      urlOf(request),
      request.extras['mx_net.trace.start_at_micros'] ?? microsNow(),
    )
  }

  onResponse(response: HttpResponse): void {
    this.finish(response.request, response)
  }

  onError({ kind, message, request, response }: HttpError): undefined {
    const errorPhase = kind === 'status' || kind === 'other' ? 'request' : kind
    this.finish(request, response, { error: message, errorPhase })
  }

  private finish(request: HttpRequest, response?: HttpResponse, failure: TraceMetrics = {}): void {
    const { trace } = request.extras
    if (!trace) return
    delete request.extras.trace
    const requestBytes = estimated('request', () => {
      const { search } = new URL(urlOf(request))
      return bodyByteLength(request.body) + bodyByteLength(search.slice(1)) + bodyByteLength(request.headers)
    })
    const reply = response && {
      statusCode: response.status,
      responseBytes: estimated(
        'response',
        () => bodyByteLength(response.data) + bodyByteLength(response.headers),
      ),
    }
    trace.finishTrace({ requestBytes, ...reply, ...failure })
    lookupServiceOrNull(NetHostAdapter)?.handleRequestTrace(trace)
  }
}

/** A call doesn't fail because it can't be measured. */
function estimated(what: 'request' | 'response', measure: () => number): number | undefined {
  try {
    return measure()
  } catch (error) {
    getLogger('网络日志').fine(`trace ${what} bytes estimate failed: ${error}`)
    return undefined
  }
}

function bodyByteLength(content: unknown): number {
  if (content === undefined || content === null) return 0
  if (content instanceof Blob) return content.size
  return utf8Length(typeof content === 'string' ? content : JSON.stringify(content))
}

/** Counted without a copy: the text may be a month of thousands of bills. */
function utf8Length(text: string): number {
  let length = text.length
  for (let index = 0; index < text.length; index += 1) {
    const unit = text.charCodeAt(index)
    const isHalf = unit >= 0xd800 && unit < 0xe000
    if (unit > 0x7f) length += unit > 0x7ff && !isHalf ? 2 : 1
  }
  return length
}
