import type { ApiResponse } from './ApiResponse'

/** What the net layer asks of the app. The app registers one. */
export abstract class NetHostAdapter {
  /** Empty when nobody is signed in. */
  abstract bearerToken(): string
  /** Told of every reply that is no success. */
  abstract handleSessionError(response: ApiResponse<unknown>): void
}
