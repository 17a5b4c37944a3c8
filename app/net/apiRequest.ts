import { isJsonObject, type JsonObject } from '../../shared/json'
import { generateCompactUuid } from '../../shared/records/message'
import { getLogger } from '../core/log'
import { readManifestValueOrNull } from '../core/manifest'
import { getOnlineConfig } from '../core/onlineConfig'
import { lookupServiceOrNull } from '../core/serviceRegistry'
import { single } from '../core/single'
import { ApiResponse } from './ApiResponse'
import { lastGoodReply } from './cacheInterceptors'
import { type EncryptType, resolveEncryptType } from './encryption'
import { notOfServer, selectEnvelopeParser, unreadableReply } from './envelope'
import { HttpError, type HttpResponse, type RequestExtras } from './HttpClient'
import { requestFailed } from './interceptors'
import { type NetClientManager, netClientManager } from './NetClientManager'
import { bearerHeader, NetHostAdapter } from './NetHostAdapter'
import { shortText } from './NetLogInterceptor'
import { microsNow } from './RequestTrace'
import { loadServerSettings, serverSettings } from './serverSettings'

/** Reads the data of a reply: a record does. */
export interface Reader<Data> {
  fromJson(json: JsonObject): Data
}

export interface RequestOptions {
  bizType?: string
  encryptType?: EncryptType
  headers?: Record<string, string>
  /** JSON when nothing is said. */
  contentType?: string
  /** For the interceptors. */
  extras?: RequestExtras
  /**
   * Names what is asked for. A call that is made again under the same name, because its answer was lost or its content
   * corrected, is carried out once.
   */
  requestId?: string
  /** Somebody waits for it, and is told when it fails. Without a word of the caller that holds for every change. */
  isAsked?: boolean
}

interface Call extends RequestOptions {
  method: string
  path: string
  query?: Record<string, unknown>
  body?: unknown
}

const netLog = getLogger('网络日志')

const requestOptionsSwitch = single(() => ({ value: null as number | null }))

/** Each call has options of its own, however the server's switch for them stands: only the log tells of it. */
function noteRequestOptionsSwitch(): void {
  const known = requestOptionsSwitch()
  if (known.value !== null) return
  if (lookupServiceOrNull(NetHostAdapter)) known.value = getOnlineConfig('mxnet.request.options.enable', 0)
  netLog.info(`request options: config value: ${known.value}`)
}

/** Brings a call to the client of its business type. A call's headers stay with that call. */
export async function netRequest(call: Call, clients = netClientManager()): Promise<HttpResponse> {
  try {
    return await dispatch(call, clients)
  } catch (error) {
    netLog.warning(`请求异常: ${error}`, error)
    throw error
  }
}

async function dispatch(call: Call, clients: NetClientManager): Promise<HttpResponse> {
  const { method, path, query = {}, body, bizType = '', headers = {}, contentType, extras } = call
  const section = bizType || 'api'
  const encryptType =
    call.encryptType ?? resolveEncryptType(readManifestValueOrNull('', `${section}/encrypt`) ?? '')
  const requestId = call.requestId || headers['X-Request-ID'] || generateCompactUuid()
  noteRequestOptionsSwitch()
  const send = () =>
    clients.clientForBizType(bizType).send({
      method,
      path,
      query: { ...query },
      body,
      headers: {
        ...headers,
        ...(contentType && { 'Content-Type': contentType }),
        'X-Request-ID': requestId,
      },
      extras: {
        ...extras,
        bizType: section,
        adaptBaseUrl: true,
        encryptType,
        'mx_net.trace.start_at_micros': microsNow(),
      },
    })
  const { rsaPublicKey } = serverSettings()
  const hasNewKey = () => serverSettings().rsaPublicKey !== rsaPublicKey
  let response = await send()
  if (!response.untrusted) return response
  // The server's data may have been reset, and with it its keys. It could not read this call then.
  if (!hasNewKey()) await loadServerSettings()
  if (hasNewKey()) response = await send()
  return response.untrusted ? ((await lastGoodReply(response.request)) ?? response) : response
}

function convertEnvelopeData<Data>(raw: unknown, reader: Reader<Data> | null): Data | null {
  if (raw === null || raw === undefined) return null
  if (!reader) return raw as Data
  const read = (value: unknown) => {
    if (!isJsonObject(value)) throw new TypeError('the data holds something that is no object')
    return reader.fromJson(value)
  }
  try {
    return Array.isArray(raw) ? (raw.map(read) as Data) : read(raw)
  } catch (error) {
    netLog.info(`数据解析异常,请检查。服务器下发原始数据:${shortText(raw)}`)
    netLog.info(`异常信息:${error}, 解析异常的类：${shortText(String(reader))}`)
    throw error
  }
}

async function requestAsEnvelope<Data>(call: Call, reader: Reader<Data> | null): Promise<ApiResponse<Data>> {
  try {
    const response = await netRequest(call)
    if (response.untrusted) return new ApiResponse<Data>(-1, null, notOfServer)
    const { code, data, msg } = selectEnvelopeParser(call.bizType ?? '', response)(response)
    return new ApiResponse(code, convertEnvelopeData(data, reader), msg, response.isKept)
  } catch (error) {
    if (error instanceof HttpError)
      return new ApiResponse<Data>(error.response?.status ?? -1, null, error.message || '请求异常')
    return new ApiResponse<Data>(-1, null, unreadableReply(error))
  }
}

/** The road of every call. A failure is logged once and told to the app, which tells the person: no caller has to. */
export async function apiRequest<Data>(call: Call, reader: Reader<Data> | null): Promise<ApiResponse<Data>> {
  const caller = bearerHeader()
  const response = await requestAsEnvelope(call, reader)
  const isAsked = call.isAsked ?? call.method !== 'GET'
  // What was kept can be shown, but who asked for news has to know that there are none.
  const outcome = isAsked && response.isKept ? new ApiResponse(-1, null, requestFailed) : response
  const app = lookupServiceOrNull(NetHostAdapter)
  if (!outcome.isSuccess) {
    netLog.info(`请求异常: code= ${outcome.code}, msg=${outcome.msg}`)
    // An answer to an earlier sign-in would end the present one.
    if (caller === bearerHeader()) app?.handleSessionError(outcome, isAsked)
  } else if (isAsked && call.method !== 'GET') app?.handleSaved()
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

/** The same for data that is a list. */
export function apiGetList<Item>(
  path: string,
  /** Reads one of them. */
  reader: Reader<Item>,
  options?: RequestOptions,
): Promise<ApiResponse<Item[]>> {
  return apiRequest<Item[]>({ ...options, method: 'GET', path }, reader as Reader<never>)
}

export function apiDelete<Data = JsonObject>(
  path: string,
  reader: Reader<Data> | null = null,
  query?: Params,
  options?: RequestOptions,
) {
  return apiRequest({ ...options, method: 'DELETE', path, query }, reader)
}

export function apiPost<Data = JsonObject>(
  path: string,
  body?: Params | FormData,
  reader: Reader<Data> | null = null,
  options?: RequestOptions,
) {
  return apiRequest({ ...options, method: 'POST', path, body }, reader)
}

export function apiPut<Data = JsonObject>(
  path: string,
  body?: Params,
  reader: Reader<Data> | null = null,
  options?: RequestOptions,
) {
  return apiRequest({ ...options, method: 'PUT', path, body }, reader)
}

export function requestPatch<Data = JsonObject>(
  path: string,
  body?: Params,
  reader: Reader<Data> | null = null,
) {
  return apiRequest({ method: 'PATCH', path, body }, reader)
}
