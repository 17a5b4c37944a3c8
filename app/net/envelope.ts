import { isJsonObject, type JsonObject, jsonMapOf } from '../../shared/json'
import { readManifestValueOrNull } from '../core/manifest'
import type { HttpResponse } from './HttpClient'

export interface Envelope {
  code: number
  data: unknown
  msg: string
}

type EnvelopeParser = (response: HttpResponse) => Envelope

const decoded = (data: unknown): unknown => (typeof data === 'string' ? JSON.parse(data) : data)
const isSuccess = (code: number) => Math.trunc(code / 100) === 2

export function objectOf(data: unknown): JsonObject {
  const body = decoded(data)
  if (!isJsonObject(body)) throw new TypeError('the reply is no object')
  return body
}

function expect<Value extends number | string>(value: unknown, missing: Value, key: string): Value {
  if (value === undefined || value === null) return missing
  const fits = typeof missing === 'number' ? Number.isInteger(value) : typeof value === 'string'
  if (!fits) throw new TypeError(`"${key}" of the reply is ${JSON.stringify(value)}`)
  return value as Value
}

/** {code, data, msg}, as the bookkeeping server answers. */
export function parseDefaultEnvelope(response: HttpResponse): Envelope {
  const body = objectOf(response.data)
  return { code: expect(body.code, -1, 'code'), data: body.data ?? null, msg: expect(body.msg, '', 'msg') }
}

function lenientInteger(value: unknown): number | null {
  if (typeof value === 'number') return Math.trunc(value)
  return typeof value === 'string' && /^[+-]?\d+$/.test(value.trim()) ? Number(value) : null
}

/** The whole body is the data; a failure is told by the status. */
export function parseKitEnvelope({ status, statusText, data }: HttpResponse): Envelope {
  const body = decoded(data)
  if (isSuccess(status)) return { code: status, data: body, msg: 'success' }
  const { err_code, code, message } = jsonMapOf(body)
  return {
    code: lenientInteger(err_code) ?? lenientInteger(code) ?? status,
    data: null,
    msg: message === undefined || message === null ? statusText : String(message),
  }
}

/** The status, unless the body brings a code and a message of its own. */
export function parseStatusEnvelope({ status, statusText, data }: HttpResponse): Envelope {
  try {
    const body = objectOf(data)
    const code = expect(body.code, status, 'code')
    return { code, data: isSuccess(code) ? body : null, msg: expect(body.message, statusText, 'message') }
  } catch (error) {
    return { code: status, data: null, msg: unreadableReply(error) }
  }
}

const parsersByResponseType: Record<number, EnvelopeParser> = { 1: parseStatusEnvelope }
const kitContentType = 'application/vnd.mx-kit.v1+json'

export function selectEnvelopeParser(bizType: string, response: HttpResponse): EnvelopeParser {
  const contentType = response.headers['content-type']?.split(';')[0]?.trim().toLowerCase()
  if (contentType === kitContentType) return parseKitEnvelope
  const responseType = readManifestValueOrNull(0, `${bizType || 'api'}/responseType`)
  return parsersByResponseType[responseType ?? 0] ?? parseDefaultEnvelope
}

export function unreadableReply(error: unknown): string {
  return `响应数据异常: ${error instanceof Error ? error.message : error}`
}

/** Somebody else has answered, such as a hotel that wants a sign-in: for people that is no network. */
export const notOfServer = unreadableReply('加密签名验证失败')
