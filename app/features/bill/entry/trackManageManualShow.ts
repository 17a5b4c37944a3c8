import { trackEvent } from '../../../core/analytics'

/** Somebody is on the way to the editor of a bill. */
export function trackManageManualShow(from: string): void {
  trackEvent('manage_manual_show', { from })
}
