import type { JsonObject } from '../../../shared/json'
import type { AppRouter } from '../../core/router'
import type { JsHandlers } from './JsBridge'

/** What a web page is shown with, and what it may ask for. */
export interface WebContainerConfig {
  url: string
  /** Sent with the first request by POST. */
  form?: Record<string, string> | undefined
  /** They take the place of the container's own of the same name. */
  handlers?: JsHandlers
  /** With it the page may move the app. */
  router?: AppRouter | null
  userToken?: string
  apiBaseUrl?: string
  extraData?: JsonObject
  /** The phone's back key goes back inside the page first. */
  needPopControl?: boolean
  onPageFinished?(): void
  /** Told of links that no app on the phone opens. */
  onUnhandledLink?(address: string): void
  closePage(): void
}
