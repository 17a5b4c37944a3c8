import { single } from '../core/single'
import type { HttpRequest, Interceptor } from './HttpClient'

/** What a client adds to each of its requests. */
export interface RequestParams {
  headers: Record<string, string>
  query: Record<string, unknown>
  /** Who calls, where that isn't the person who is signed in. */
  token: string
}

export const emptyRequestParams = (): RequestParams => ({ headers: {}, query: {}, token: '' })

/** Shared by the clients that have none of their own. */
export const commonRequestParams = single(emptyRequestParams)

/** What a request brings itself wins. */
export class CommonParamsInterceptor implements Interceptor {
  constructor(private readonly params = commonRequestParams()) {}

  onRequest(request: HttpRequest): void {
    request.query = { ...this.params.query, ...request.query }
    request.headers = { ...this.params.headers, ...request.headers }
  }
}
