import { isJsonObject, type JsonObject } from '../../shared/json'
import { generateCompactUuid } from '../../shared/records/message'
import { getLogger } from '../core/log'
import { readManifestValueOrNull } from '../core/manifest'
import { lookupServiceOrNull } from '../core/serviceRegistry'
import { ApiResponse } from './ApiResponse'
import { type EncryptType, resolveEncryptType } from './encryption'
import { selectEnvelopeParser, unreadableReply } from './envelope'
import { HttpError, type HttpResponse } from './HttpClient'
import { type NetClientManager, netClientManager } from './NetClientManager'
import { NetHostAdapter } from './NetHostAdapter'
import { loadServerSettings, serverSettings } from './serverSettings'

/** Reads the data of a reply: a record does. */
export interface Reader<Data> {
  fromJson(json: JsonObject): Data
}

export interface RequestOptions {
  bizType?: string
  encryptType?: EncryptType
  headers?: Record<string, string>
}

interface Call extends RequestOptions {
  method: string
  path: string
  query?: Record<string, unknown>
  body?: unknown
}

const netLog = getLogger('网络日志')

/** Brings a call to the client of its business type. A call's headers stay with that call. */
export async function netRequest(
  call: Call,
  clients: NetClientManager = netClientManager(),
): Promise<HttpResponse> {
  const { method, path, query = {}, body, bizType = '', headers = {} } = call
  const section = bizType || 'api'
  const encryptType =
    call.encryptType ?? resolveEncryptType(readManifestValueOrNull('', `${section}/encrypt`) ?? '')
  const requestId = headers['X-Request-ID'] || generateCompactUuid()
  const send = () =>
    clients.clientForBizType(bizType).send({
      method,
      path,
      query: { ...query },
      body,
      headers: { ...headers, 'X-Request-ID': requestId },
      extras: { bizType: section, adaptBaseUrl: true, encryptType },
    })
  const { rsaPublicKey } = serverSettings()
  const response = await send()
  if (!response.untrusted) return response
  // The server's data may have been reset, and with it its keys. It could not read this call then.
  if (serverSettings().rsaPublicKey === rsaPublicKey) await loadServerSettings()
  return serverSettings().rsaPublicKey === rsaPublicKey ? response : send()
}

function converted<Data>(raw: unknown, reader: Reader<Data> | null): Data | null {
  if (raw === null || raw === undefined) return null
  if (!reader) return raw as Data
  const read = (value: unknown) => {
    if (!isJsonObject(value)) throw new TypeError('the data holds something that is no object')
    return reader.fromJson(value)
  }
  return Array.isArray(raw) ? (raw.map(read) as Data) : read(raw)
}

async function requestAsEnvelope<Data>(call: Call, reader: Reader<Data> | null): Promise<ApiResponse<Data>> {
  try {
    const response = await netRequest(call)
    if (response.untrusted) return new ApiResponse<Data>(-1, null, unreadableReply('加密签名验证失败'))
    const { code, data, msg } = selectEnvelopeParser(call.bizType ?? '', response)(response)
    return new ApiResponse(code, converted(data, reader), msg)
  } catch (error) {
    if (error instanceof HttpError)
      return new ApiResponse<Data>(error.response?.status ?? -1, null, error.message)
    netLog.info(`数据解析异常,请检查。${call.method} ${call.path}: ${error}`)
    return new ApiResponse<Data>(-1, null, unreadableReply(error))
  }
}

/** The road of every call. A reply that is no success is logged once and told to the app. */
export async function apiRequest<Data>(call: Call, reader: Reader<Data> | null): Promise<ApiResponse<Data>> {
  const response = await requestAsEnvelope(call, reader)
  if (!response.isSuccess) {
    netLog.info(`请求异常: code= ${response.code}, msg=${response.msg}`)
    lookupServiceOrNull(NetHostAdapter)?.handleSessionError(response)
  }
  return response
}

type Params = Record<string, unknown>

export function apiGet<Data = JsonObject>(
  path: string,
  reader: Reader<Data> | null = null,
  query?: Params,
  options?: RequestOptions,
) {
  return apiRequest({ ...options, method: 'GET', path, query }, reader)
}

export function apiDelete<Data = JsonObject>(
  path: string,
  reader: Reader<Data> | null = null,
  query?: Params,
) {
  return apiRequest({ method: 'DELETE', path, query }, reader)
}

export function apiPost<Data = JsonObject>(
  path: string,
  body?: Params,
  reader: Reader<Data> | null = null,
  options?: RequestOptions,
) {
  return apiRequest({ ...options, method: 'POST', path, body }, reader)
}

export function apiPut<Data = JsonObject>(path: string, body?: Params, reader: Reader<Data> | null = null) {
  return apiRequest({ method: 'PUT', path, body }, reader)
}

export function requestPatch<Data = JsonObject>(
  path: string,
  body?: Params,
  reader: Reader<Data> | null = null,
) {
  return apiRequest({ method: 'PATCH', path, body }, reader)
}
