import { getLogger } from './log'

type EventParameters = Record<string, unknown>

const log = getLogger('AppAnalysis')

/** Records how the app is used. */
export function trackEvent(name: string, parameters: EventParameters = {}): void {
  log.fine(`${name} ${JSON.stringify(parameters)}`)
}

/** The same for events named by area and action, such as "Account.IM". */
export function trackCmgoEvent(name: string, parameters: EventParameters = {}): void {
  trackEvent(name, parameters)
}
