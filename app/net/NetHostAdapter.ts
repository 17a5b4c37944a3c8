import { getStoreValue, StoreBox } from '../core/StoreBox'
import { lookupServiceOrNull } from '../core/serviceRegistry'
import type { ApiResponse } from './ApiResponse'
import type { RequestTrace } from './RequestTrace'

/** What the net layer asks of the app. The app registers one. */
export abstract class NetHostAdapter {
  /** Empty when nobody is signed in. */
  abstract bearerToken(): string
  /** Told of every reply that is no success. */
  abstract handleSessionError(response: ApiResponse<unknown>): void
  /** Told of every call that has ended, however it ended. */
  abstract handleRequestTrace(trace: RequestTrace): void
}

/** The header by which the server knows who calls; empty when nobody is signed in. */
export function bearerHeader(): string {
  const adapter = lookupServiceOrNull(NetHostAdapter)
  const token = adapter
    ? adapter.bearerToken()
    : getStoreValue('', 'mxMidLoginToken', new StoreBox('mxlogin.store'))
  return token && `Bearer ${token}`
}
