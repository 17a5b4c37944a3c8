import { getLogger } from '../core/log'
import { type HttpError, type HttpRequest, type HttpResponse, type Interceptor, urlOf } from './HttpClient'
import { bearerHeader } from './NetHostAdapter'

const netLog = getLogger('网络日志')
const line = '─'.repeat(43)
/** A full month would fill the log of a day. */
const longestText = 4000

function block(title: string, content: Record<string, unknown>): string {
  const lines = Object.entries(content).map(([label, value]) => `│ ${label}: ${shortText(value)}`)
  return [title, `┌${line}`, ...lines, `└${line}\n`].join('\n')
}

export function shortText(value: unknown): string {
  const text = typeof value === 'string' ? value : (JSON.stringify(value) ?? 'null')
  return text.length > longestText ? `${text.slice(0, longestText)}… (${text.length})` : text
}

/** In short, for clients without whole reports. */
export function describeRequest(request: HttpRequest): string {
  const { search } = new URL(urlOf(request))
  return `请求: ${request.path}\n参数:${search.slice(1)}\n内容:${shortText(request.body)}`
}

const reportId = ({ headers }: HttpRequest) => headers.traceparent ?? headers['X-Request-ID']
const address = (request: HttpRequest) => urlOf({ ...request, query: {} })

/** Writes one report for each call when it has ended, so that calls at the same time don't mix their lines. */
export class NetLogInterceptor implements Interceptor {
  private readonly started = new WeakMap<HttpRequest, { report: string; caller: string }>()

  onRequest(request: HttpRequest): void {
    const { method, headers, body, extras } = request
    const { searchParams } = new URL(urlOf(request))
    const report = block(`🌐 [网络请求] ID:${reportId(request)}`, {
      请求地址: address(request),
      请求方法: method,
      请求头: headers,
      参数: Object.fromEntries(searchParams),
      请求体内容: body instanceof FormData ? String(body) : JSON.stringify(body),
      是否加密: `${extras.encryptType ?? 'none'}, X-Encryption-Key=${headers['X-Encryption-Key'] ?? null}`,
    })
    this.started.set(request, { report, caller: bearerHeader() })
  }

  onResponse({ request, status, data }: HttpResponse): void {
    const content = { 请求地址: address(request), 响应状态: status, 响应数据: data }
    this.write(request, block(`✅ [请求成功] ID:${reportId(request)}`, content))
  }

  onError({ kind, message, request, response }: HttpError): undefined {
    const content = {
      请求地址: address(request),
      错误类型: kind,
      错误Code: response?.status,
      错误内容: message,
      错误响应: `${response?.statusText ?? null}:${shortText(response?.data)}`,
    }
    this.write(request, block(`❌ [请求失败] ID:${reportId(request)}`, content))
  }

  private write(request: HttpRequest, end: string): void {
    const start = this.started.get(request)
    this.started.delete(request)
    // The log of somebody who has signed out meanwhile is gone.
    const isOver = start?.caller && start.caller !== bearerHeader()
    if (start && !isOver) netLog.info(`${start.report}\n${end}`)
  }
}
