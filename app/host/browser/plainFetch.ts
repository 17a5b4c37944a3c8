import { offline } from './connectivity'

/** A request of the phone itself, neither traced nor tracked: each report would cause the next. */
export function plainFetch(address: string, init: RequestInit = {}): Promise<Response> {
  if (offline.value) return Promise.reject(new Error('no connection'))
  return fetch(address, { signal: AbortSignal.timeout(10_000), ...init })
}
