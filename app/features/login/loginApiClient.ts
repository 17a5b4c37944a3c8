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

/** With a token of its own when the account isn't signed in yet. */
export async function loginPost(path: string, body: JsonObject, token = ''): Promise<LoginApiResponse> {
  const headers: Record<string, string> = token ? { Authorization: `Bearer ${token}` } : {}
  return readLoginReply(await loginApiClient().send({ method: 'POST', path, body, headers }))
}

export async function loginPatch(path: string, body: JsonObject): Promise<LoginApiResponse> {
  return readLoginReply(await loginApiClient().send({ method: 'PATCH', path, body }))
}
