import { getStoreValue, StoreBox } from '../core/StoreBox'
import { lookupServiceOrNull } from '../core/serviceRegistry'
import type { ApiResponse } from './ApiResponse'
import type { RequestTrace } from './RequestTrace'

/** What the net layer asks of the app. The app registers one. */
export abstract class NetHostAdapter {
  /** Empty when nobody is signed in. */
  abstract bearerToken(): string
  /** The partnership whose book is shown; 0 without one. */
  abstract pairId(): number
  /** Told of every reply that is no success, and whether somebody has asked for it. */
  abstract handleSessionError(response: ApiResponse<unknown>, isAsked: boolean): void
  /** Told of every change that was carried out because somebody has asked for it. */
  handleSaved(): void {}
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

/** Whom a reply is for: who is signed in, and in which book. Nobody else may see it later. */
export const replyOwner = (): string =>
  `${bearerHeader()} ${lookupServiceOrNull(NetHostAdapter)?.pairId() ?? 0}`
