import type { JsonObject } from '../../../shared/json'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { single } from '../../core/single'
import { HttpClient } from '../../net/HttpClient'
import { DeviceParamsInterceptor } from '../../net/interceptors'
import {
  EnvelopeInterceptor,
  type LoginApiResponse,
  LoginTokenInterceptor,
  readLoginReply,
} from '../../net/loginInterceptors'
import { RequestIds } from '../../net/RequestIds'
import { xhrTransport } from '../../net/xhrTransport'
import { loginAuthStore } from '../account/LoginAuthStore'

/** The calls before a sign-in have a client of their own. */
export const loginApiClient = single(() => {
  const client = new HttpClient(xhrTransport)
  client.baseUrl = manifestValue('api/url')
  client.timeouts = { connect: 5000, send: 5000, receive: 30_000 }
  client.interceptors = [
    new DeviceParamsInterceptor(),
    new LoginTokenInterceptor(() => loginAuthStore().readStoredToken()),
    new EnvelopeInterceptor((message) => getLogger('mxlogin网络日志').info(message)),
  ]
  return client
})

const requestIds = single(() => new RequestIds())

async function send(
  method: string,
  path: string,
  body: JsonObject,
  headers: Record<string, string> = {},
): Promise<LoginApiResponse> {
  const asked = JSON.stringify([path, body])
  headers['X-Request-ID'] = requestIds().idFor(asked)
  const response = await loginApiClient().send({ method, path, body, headers })
  if (response.status !== -1) requestIds().noteAnswer(asked)
  return readLoginReply(response)
}

/** With a token of its own when the account isn't signed in yet. */
export function loginPost(path: string, body: JsonObject, token = ''): Promise<LoginApiResponse> {
  return send('POST', path, body, token ? { Authorization: `Bearer ${token}` } : {})
}

export function loginPatch(path: string, body: JsonObject): Promise<LoginApiResponse> {
  return send('PATCH', path, body)
}
