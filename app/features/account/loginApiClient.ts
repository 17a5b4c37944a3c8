import type { JsonObject } from '../../../shared/json'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { single } from '../../core/single'
import { deviceInfoMap } from '../../net/deviceInfo'
import { type Envelope, parseDefaultEnvelope } from '../../net/envelope'
import { HttpClient, type Interceptor } from '../../net/HttpClient'
import { xhrTransport } from '../../net/xhrTransport'
import { loginAuthStore } from './LoginAuthStore'

const headers: Interceptor = {
  onRequest(request) {
    request.query = { ...deviceInfoMap(), ...request.query }
    request.headers.AESEnable = 'NO'
    const token = loginAuthStore().readStoredToken()
    if (token) request.headers.Authorization = `Bearer ${token}`
  },
}

const connectionFailed: Interceptor = {
  onError: ({ request }) => ({
    request,
    status: -1,
    statusText: '',
    headers: {},
    data: { code: -1, data: null, msg: '连接异常' },
  }),
}

/** The calls before a sign-in travel in clear and have a client of their own. */
export const loginApiClient = single(() => {
  const client = new HttpClient(xhrTransport)
  client.baseUrl = manifestValue('api/url')
  client.timeouts = { send: 5000, receive: 30_000 }
  client.interceptors = [headers, connectionFailed]
  return client
})

export async function loginPost(path: string, body: JsonObject): Promise<Envelope> {
  const response = await loginApiClient().send({ method: 'POST', path, body })
  try {
    return parseDefaultEnvelope(response)
  } catch (error) {
    getLogger('mxlogin网络日志').warning(`${path}: ${error}`)
    return { code: -1, data: null, msg: '连接异常' }
  }
}
