import { getLogger } from '../core/log'
import { host } from './bridge'
import { crashReporter } from './CrashReporter'

/** What no code has dealt with: it is logged and reported, and the app goes on. */
export function handleGlobalError(error: unknown): void {
  const stack = (error instanceof Error && error.stack) || ''
  getLogger('AppLog').info(`全局异常: ${error} \n ${stack}`)
  reportApmError(error, stack)
  crashReporter().submitCrashReport(String(error), stack)
}

function reportApmError(error: unknown, stacktrace: string): void {
  console.debug(`[APM] platform error occurred: ${error}\n${stacktrace}`)
  getLogger('mx_apm').severe(`uncaught error: ${error}\n${stacktrace}`)
  const error_type = error instanceof Error ? error.name : typeof error
  // A report that fails must not be the next error to report.
  host.invoke('mx_apm', 'reportError', { error_type, error_msg: String(error), stacktrace }).catch(() => {})
}

/** A fast scroll through a long list: the browser measures the rest in its next frame. Nothing went wrong. */
const isLateMeasuring = (message: string) => message.startsWith('ResizeObserver loop')

export function installApmErrorHooks(): void {
  window.addEventListener('error', ({ error, message }) => {
    if (!isLateMeasuring(message)) handleGlobalError(error ?? message)
  })
  window.addEventListener('unhandledrejection', (event) => handleGlobalError(event.reason))
}
