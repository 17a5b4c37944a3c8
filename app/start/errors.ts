import { getLogger } from '../core/log'

/** What no code has dealt with: it is logged, and the app goes on. */
export function logGlobalError(error: unknown): void {
  const stack = error instanceof Error ? error.stack : ''
  getLogger('AppLog').info(`全局异常: ${error} \n ${stack}`)
}

export function catchGlobalErrors(): void {
  window.addEventListener('error', (event) => logGlobalError(event.error ?? event.message))
  window.addEventListener('unhandledrejection', (event) => logGlobalError(event.reason))
}
