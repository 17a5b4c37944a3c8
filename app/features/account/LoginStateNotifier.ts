import { Listeners } from '../../core/Observable'
import { single } from '../../core/single'
import { currentLoginToken, loginAuthStore } from './LoginAuthStore'
import type { MXAuthInfo } from './MXAuthInfo'

/** Tells whoever listens that somebody has signed in, couldn't, or has signed out. */
export class LoginStateNotifier {
  private readonly listeners = new Listeners()
  readonly subscribe = this.listeners.subscribe
  readonly notify = this.listeners.notify

  get authInfo(): MXAuthInfo | null {
    return loginAuthStore().readAuthInfo()
  }

  get token(): string {
    return currentLoginToken()
  }
}

export const loginStateNotifier = single(() => new LoginStateNotifier())
