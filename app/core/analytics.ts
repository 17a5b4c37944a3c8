import { lookupServiceOrNull } from './serviceRegistry'

export type EventParameters = Record<string, unknown>

/** One of the few events by which the use of the app is measured. */
export interface AnalysisEvent {
  name: string
  parameters: EventParameters
}

/** Puts parameters together one by one. */
export class EventProperties {
  readonly parameters: EventParameters = {}

  addProperty(key: string, value: string): this {
    return this.add(key, value)
  }

  addIntProperty(key: string, value: number): this {
    return this.add(key, Math.trunc(value))
  }

  addBoolProperty(key: string, value: boolean): this {
    return this.add(key, value)
  }

  private add(key: string, value: unknown): this {
    this.parameters[key] = value
    return this
  }
}

interface EventOptions {
  /** False for an event that counts once a day and person. */
  repeatable?: boolean
}

/** Where events go. The app registers one. */
export abstract class EventRecorder {
  abstract trackEvent(name: string, parameters: EventParameters, options: EventOptions): void
  abstract trackCmgoEvent(name: string, parameters: EventParameters): void
  abstract trackAnalysisEvent(event: AnalysisEvent): void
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

/** For the measures of use alone: no other event passes. */
export function trackAnalysisEvent(event: AnalysisEvent): void {
  lookupServiceOrNull(EventRecorder)?.trackAnalysisEvent(event)
}

/** What is known of the person for good, such as the time spent in the app. */
export function setUserProperties(properties: EventParameters): void {
  lookupServiceOrNull(EventRecorder)?.setUserProperties(properties)
}
