import { lookupServiceOrNull } from './serviceRegistry'

export type EventParameters = Record<string, unknown>

interface EventOptions {
  /** False for an event that counts once a day and person. */
  repeatable?: boolean
}

/** Where events go. The app registers one. */
export abstract class EventRecorder {
  abstract trackEvent(name: string, parameters: EventParameters, options: EventOptions): void
  abstract trackCmgoEvent(name: string, parameters: EventParameters): void
  abstract setUserProperties(properties: EventParameters): void
}

/** Records how the app is used. */
export function trackEvent(name: string, parameters: EventParameters = {}, options: EventOptions = {}): void {
  lookupServiceOrNull(EventRecorder)?.trackEvent(name, parameters, options)
}

/** The same for events named by area and action, such as "Account.IM". They go out only while the server wants them. */
export function trackCmgoEvent(name: string, parameters: EventParameters = {}): void {
  lookupServiceOrNull(EventRecorder)?.trackCmgoEvent(name, parameters)
}

/** What is known of the person for good, such as the time spent in the app. */
export function setUserProperties(properties: EventParameters): void {
  lookupServiceOrNull(EventRecorder)?.setUserProperties(properties)
}
